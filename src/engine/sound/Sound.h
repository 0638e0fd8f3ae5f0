#pragma once

#include "base/Listeners.h"
#include "engine/sound/AudioClip.h"

#include <array>
#include <memory>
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
    Ref<AudioClip> clip;
    double end = 0;
    int channel = -1;  // none without a sound card, or when all were taken
    float fadeSeconds = 0;
    bool isPlaying = true;
};

class Sound {
public:
    explicit Sound(Engine& engine);
    ~Sound();
    static Sound& Current();

    // Without a call nothing is heard, which is what tests want, and no thread mixes.
    static void UseSoundCard();

    float listenerVolume = 1;

    std::shared_ptr<Voice> Play(const AudioClip& clip, float volume = 1, float pan = 0, bool loops = false);
    // Both loop, still silent, and begin with the same sample, so that they stay together.
    std::array<std::shared_ptr<Voice>, 2> LoopTogether(const AudioClip& first, const AudioClip& second);

private:
    void Update();
    void Silence(const Voice& voice);
    void Apply(const Voice& voice) const;

    Engine& engine;
    Subscription eachFrame;
    Subscription whenPaused;
    static constexpr int ChannelCount = 64;
    std::array<const Voice*, ChannelCount> channels{};  // who plays there
    std::vector<std::shared_ptr<Voice>> voices;
};

}  // namespace vorlan
