#pragma once

#include "engine/sound/AudioSource.h"
#include "match/view/EffectConfigAsset.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace vorlan {

// Everything that is heard of one fighter. He may be heard several times at once.
class CharacterAudioManager : public Component {
public:
    Ref<AudioSource> source;  // copied for every clip that sounds beside others, never played itself

    void PlayAudio(const EffectConfigAudio& audio);
    AudioSource* PlayAudio(AudioClip& clip);                                  // none without a source to copy
    std::shared_ptr<SoundEventInstance> PlayEvent(const std::string& event);  // none when there is no such event
    void StopAudio(const EffectConfigAudio& audio);

    AudioSource* FindAudioSourceByClip(const AudioClip& clip) const;

private:
    AudioSource* GetAvailableSource();

    std::vector<Ref<AudioSource>> audioSources;
    std::map<std::string, std::shared_ptr<SoundEventInstance>> events;  // the last of each
};

}  // namespace vorlan
