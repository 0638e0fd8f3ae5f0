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
#include <mutex>

namespace vorlan {
namespace {

constexpr int Frequency = 48000, Sides = 2;

bool isOpen = false;
std::atomic<int> mixes = 0;  // that the sound card has asked for

// Sounds are added up as floats, which don't clip, and the sum is kept in bounds.
void Limit(void* limiter, Uint8* bytes, int size) {
    static_cast<Limiter*>(limiter)->Apply({reinterpret_cast<float*>(bytes), size_t(size) / sizeof(float)});
    ++mixes;
}

bool Open(const char* driver) {
    static Limiter limiter(Frequency);
    if (driver) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);  // a sound card that failed would stay chosen
        SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, driver, SDL_HINT_OVERRIDE);
    }
    isOpen = Mix_OpenAudioDevice(Frequency, AUDIO_F32SYS, Sides, 1024, nullptr, 0) == 0;
    if (isOpen) Mix_SetPostMix(Limit, &limiter);
    return isOpen;
}

// SDL_mixer decodes only for an open device. "dummy" swallows everything.
void OpenAny() {
    static std::mutex mutex;  // clips may be read on any thread
    const std::scoped_lock lock(mutex);
    if (!isOpen && !Open("dummy")) throw std::runtime_error(Mix_GetError());
}

std::unique_ptr<Asset> ReadClip(const AssetFile& file) {
    return std::make_unique<AudioClip>(
        std::span(reinterpret_cast<const uint8_t*>(file.bytes.data()), file.bytes.size()));
}
[[maybe_unused]] const bool readsOgg = AssetLibrary::AddLoader(".ogg", ReadClip, AssetLibrary::Thread::Any);
[[maybe_unused]] const bool readsWav = AssetLibrary::AddLoader(".wav", ReadClip, AssetLibrary::Thread::Any);

}  // namespace

// SDL_mixer prepares a decoder when it reads the first file of that kind, which only one thread may do at a time.
AudioClip::AudioClip(std::span<const uint8_t> file) : samples(nullptr) {
    OpenAny();
    auto decode = [&] { return Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1); };
    static std::once_flag firstWave, firstOther;
    std::call_once(!file.empty() && file[0] == 'R' ? firstWave : firstOther, [&] { samples = decode(); });
    if (!samples) samples = decode();
    if (!samples) throw std::runtime_error(Mix_GetError());
    length = float(samples->alen) / float(sizeof(float) * Sides * Frequency);
}

AudioClip::~AudioClip() { Mix_FreeChunk(samples); }  // silences the channels that play it

std::span<const float> AudioClip::Samples() const {
    return {reinterpret_cast<const float*>(samples->abuf), samples->alen / sizeof(float)};
}

Sound::Sound(Engine& engine)
    : engine(engine),
      eachFrame(engine.At(FrameStage::Drawing).Add([this] { Update(); })),
      whenPaused(engine.Paused.Add([](bool paused) { paused ? Mix_Pause(-1) : Mix_Resume(-1); })) {
    OpenAny();
    Mix_AllocateChannels(int(channels.size()));
}

Sound::~Sound() { Mix_HaltChannel(-1); }

Sound& Sound::Current() { return Engine::Current().Part<Sound>(); }

bool Sound::UseSoundCard() {
    if (isOpen) throw std::logic_error("the sound card has to be opened before the first sound is loaded");
    if (Open(nullptr)) return true;
    LogWarning("No sound: {0}", Mix_GetError());
    return false;
}

std::shared_ptr<Voice> Sound::Play(const AudioClip& clip, float volume, float pan, bool loops) {
    auto voice = std::make_shared<Voice>();
    voice->volume = volume;
    voice->pan = pan;
    voice->clip = const_cast<AudioClip*>(&clip);
    voice->end = loops ? std::numeric_limits<double>::infinity() : engine.time.unscaledElapsed + clip.Length();
    voice->channel = Mix_PlayChannel(-1, clip.samples, loops ? -1 : 0);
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
