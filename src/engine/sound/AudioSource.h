#pragma once

#include "engine/objects/Component.h"
#include "engine/sound/Sound.h"

namespace vorlan {

// Plays one clip at a time. Falls silent when its object is deactivated.
class AudioSource : public Component {
public:
    Ref<AudioClip> clip;
    float volume = 1;
    bool loop = false;
    bool playsWhenEnabled = false;

    void Play();
    void Stop();
    bool IsPlaying() const { return voice && voice->IsPlaying(); }

private:
    void OnEnable() override;
    void OnLateFrame() override;
    void OnDisable() override;

    std::shared_ptr<Voice> voice;
};

}  // namespace vorlan
