#pragma once

#include "base/Listeners.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/Limiter.h"

#include <memory>
#include <mutex>
#include <span>
#include <vector>

namespace vorlan {

class Engine;

// A clip that is being played. It ends by the engine's clock, with or without a sound card.
class Voice {
public:
    float volume = 1;  // may be changed while it plays
    float pan = 0;     // -1 left, 1 right

    bool IsPlaying() const { return isPlaying; }
    void Stop(float fade = 0) {
        isPlaying = false;
        fadeSeconds = fade;
    }

private:
    friend class Sound;
    void AddTo(std::span<float> target);

    Ref<AudioClip> clip;
    double end = 0;
    float fadeSeconds = 0;
    bool isPlaying = true, loops = false;

    // From here on it is the mixing thread's, too.
    AudioClip::SharedSamples samples;  // none where nobody listens
    size_t next = 0;
    float left = 0, right = 0;
    float rest = 1, fall = 0;  // how much of both is left after it was stopped, and what goes with each sample
};

class Sound {
public:
    explicit Sound(Engine& engine);
    ~Sound();
    static Sound& Current();

    // Without a call nothing is heard, which is what tests want, and no thread mixes.
    void UseSoundCard();

    float listenerVolume = 1;

    // It begins at the end of this frame, as loud as it is by then, together with all others of the frame.
    std::shared_ptr<Voice> Play(const AudioClip& clip, float volume = 1, float pan = 0, bool loops = false);

    // What is heard next, left and right in turn. The sound card's thread asks for it.
    void Mix(std::span<float> target);

private:
    void Update();
    void Apply(Voice& voice) const;

    Engine& engine;
    Subscription eachFrame;
    Subscription whenPaused;
    std::vector<std::shared_ptr<Voice>> coming;

    std::mutex mixing;  // guards what follows
    std::vector<std::shared_ptr<Voice>> voices;
    Limiter limiter{AudioClip::Frequency};
    bool isPaused = false;
};

}  // namespace vorlan
