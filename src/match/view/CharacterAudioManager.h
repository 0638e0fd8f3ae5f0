#pragma once

#include "engine/sound/AudioSource.h"
#include "match/view/EffectConfigAsset.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan::sim {
struct CharacterStateData;
}

namespace vorlan {

// Everything that is heard of one fighter. He may be heard several times at once, but has only one voice.
class CharacterAudioManager : public Component {
public:
    Ref<AudioSource> source;       // copied for every clip that sounds beside others, never played itself
    std::string weapon = "fists";  // what he strikes with, as the sound banks call it
    std::string voice;             // likewise; without one he fights in silence

    void PlayAudio(const EffectConfigAudio& audio);
    AudioSource* PlayAudio(AudioClip& clip);  // none without a source to copy
    // Events may leave open what he strikes with, and what he stands on: "event:/weapon/{weapon}/swing", "event:/step/{ground}".
    std::shared_ptr<SoundEventInstance> PlayEvent(const std::string& event);  // none when there is no such event
    void StopAudio(const EffectConfigAudio& audio);

    void Shout(std::string_view occasion);  // "victory"; the last shout ends
    void ShoutWithBlow(const sim::CharacterStateData& state);
    void CryOut(float damage, float launchPower);

    AudioSource* FindAudioSourceByClip(const AudioClip& clip) const;

private:
    AudioSource* GetAvailableSource();

    std::vector<Ref<AudioSource>> audioSources;
    std::map<std::string, std::shared_ptr<SoundEventInstance>> events;  // the last of each
    std::shared_ptr<SoundEventInstance> shout;
    int silentBlows = 0;  // light ones until he is heard again
};

}  // namespace vorlan
