#include "engine/sound/Sound.h"

#include "base/Log.h"
#include "engine/objects/Engine.h"
#include "engine/sound/Limiter.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <limits>

namespace vorlan {

static bool isOpen = false;
static std::atomic<int> mixes = 0;  // that the sound card has asked for

// Sounds are added up as floats, which don't clip, and the sum is kept in bounds.
static void Limit(void* limiter, Uint8* bytes, int size) {
    static_cast<Limiter*>(limiter)->Apply({reinterpret_cast<float*>(bytes), size_t(size) / sizeof(float)});
    ++mixes;
}

Sound::Sound(Engine& engine)
    : engine(engine),
      eachFrame(engine.At(FrameStage::Drawing).Add([this] { Update(); })),
      whenPaused(engine.Paused.Add([](bool paused) { paused ? Mix_Pause(-1) : Mix_Resume(-1); })) {}

Sound::~Sound() { Mix_HaltChannel(-1); }

Sound& Sound::Current() { return Engine::Current().Part<Sound>(); }

void Sound::UseSoundCard() {
    static Limiter limiter(AudioClip::Frequency);
    isOpen = Mix_OpenAudioDevice(AudioClip::Frequency, AUDIO_F32SYS, AudioClip::Sides, 1024, nullptr, 0) == 0;
    if (!isOpen) return LogWarning("No sound: {0}", Mix_GetError());
    AudioClip::AreHeard = true;
    Mix_SetPostMix(Limit, &limiter);
    Mix_AllocateChannels(ChannelCount);
}

std::shared_ptr<Voice> Sound::Play(const AudioClip& clip, float volume, float pan, bool loops) {
    auto voice = std::make_shared<Voice>();
    voice->volume = volume;
    voice->pan = pan;
    voice->clip = const_cast<AudioClip*>(&clip);
    voice->end = loops ? std::numeric_limits<double>::infinity() : engine.time.unscaledElapsed + clip.Length();
    voice->channel = isOpen ? Mix_PlayChannel(-1, clip.chunk.get(), loops ? -1 : 0) : -1;
    if (voice->channel >= 0) channels[size_t(voice->channel)] = voice.get();
    voices.push_back(voice);
    Apply(*voice);
    return voice;
}

std::array<std::shared_ptr<Voice>, 2> Sound::LoopTogether(const AudioClip& first, const AudioClip& second) {
    for (;;) {
        const int before = mixes;
        std::array voices{Play(first, 0, 0, true), Play(second, 0, 0, true)};
        if (mixes == before) return voices;
        for (const auto& voice : voices) voice->Stop();  // the sound card has asked between the two
    }
}

void Sound::Silence(const Voice& voice) {
    if (voice.channel < 0 || channels[size_t(voice.channel)] != &voice) return;  // somebody else plays there by now
    if (voice.fadeSeconds > 0) Mix_FadeOutChannel(voice.channel, int(voice.fadeSeconds * 1000));
    else Mix_HaltChannel(voice.channel);
    channels[size_t(voice.channel)] = nullptr;
}

void Sound::Apply(const Voice& voice) const {
    if (voice.channel < 0) return;
    float loudness = std::clamp(voice.volume * listenerVolume, 0.0f, 1.0f);
    Mix_Volume(voice.channel, int(std::lround(loudness * MIX_MAX_VOLUME)));
    float right = std::clamp((voice.pan + 1) / 2, 0.0f, 1.0f);
    Mix_SetPanning(
        voice.channel, uint8_t(255 * std::min(1.0f, 2 - 2 * right)), uint8_t(255 * std::min(1.0f, 2 * right)));
}

void Sound::Update() {
    for (const auto& voice : voices) {
        if (!voice->clip || engine.time.unscaledElapsed >= voice->end) voice->Stop();
        if (voice->isPlaying) Apply(*voice);
        else Silence(*voice);
    }
    std::erase_if(voices, [](const auto& voice) { return !voice->isPlaying; });
}

}  // namespace vorlan
