#pragma once

#include "app/AudioTypes.h"
#include "engine/objects/Component.h"
#include "engine/sound/AudioClip.h"

#include <vector>

namespace vorlan {

// Plays a list of clips on the source of its object: some once, then others over and over. It is silent while a sound
// bank plays for the same object.
class AudioPlayManager : public Component {
public:
    AudioTypes audioType = AudioTypes::Music;
    std::vector<Ref<AudioClip>> playables;
    std::vector<Ref<AudioClip>> loopables;

private:
    void OnStart() override;
    void OnFrame() override;
    AudioClip* NextClip();

    size_t indexOfSong = 0;
    bool playablesDone = false;
};

}  // namespace vorlan
