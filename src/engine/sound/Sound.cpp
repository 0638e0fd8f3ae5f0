/*
 * Mixes the playing voices for the sound card. Two threads meet here: the game's thread starts
 * voices with Play and adjusts them once a frame in Update, and SDL's audio thread calls Fill,
 * which has Mix add them up. The mutex mixing guards voices and isPaused; asking guards heard and
 * so the life of the Sound, and where both are needed asking is taken first. Voices end by the
 * engine's clock, even when nothing is heard.
 */
#include "engine/sound/Sound.h"

#include "base/Log.h"
#include "engine/objects/Engine.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <limits>
#include <thread>

namespace vorlan {

Sound::Sound(Engine& engine)
    : engine(engine),
      eachFrame(engine.At(FrameStage::Drawing).Add([this] { Update(); })),
      whenPaused(engine.Paused.Add([this](bool paused) {
          const std::lock_guard lock(mixing);
          isPaused = paused;
      })) {}

// Whoever asks for sound outlives the engine: where the system's sound server hangs, nobody could wait for his end.
static std::mutex asking;
static Sound* heard = nullptr;

Sound::~Sound() {
    // Waits for a Mix that is under way, so the audio thread doesn't work on a destroyed Sound.
    const std::lock_guard lock(asking);
    if (heard == this) heard = nullptr;
}

Sound& Sound::Current() { return Engine::Current().Part<Sound>(); }

static void Fill(void*, Uint8* bytes, int size) {
    const std::span samples(reinterpret_cast<float*>(bytes), size_t(size) / sizeof(float));
    const std::lock_guard lock(asking);
    if (heard) heard->Mix(samples);
    else std::ranges::fill(samples, 0.0f);
}

static SDL_AudioDeviceID OpenSoundCard() {
    SDL_AudioSpec wish{};
    wish.freq = AudioClip::Frequency;
    wish.format = AUDIO_F32SYS;
    wish.channels = AudioClip::Sides;
    wish.samples = 1024;
    wish.callback = Fill;
    // With no changes allowed, SDL converts for the card itself, and Fill can count on this
    // format.
    const SDL_AudioDeviceID device = SDL_OpenAudioDevice(nullptr, 0, &wish, nullptr, 0);
    SDL_PauseAudioDevice(device, false);
    return device;
}

void Sound::UseSoundCard() {
    SDL_AudioDeviceID device = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 ? OpenSoundCard() : 0;
    if (!device) return LogWarning("No sound: {0}", SDL_GetError());
    AudioClip::AreHeard = true;
    {
        const std::lock_guard lock(asking);
        heard = this;
    }
    // Systems start their sound server anew, and headphones are unplugged. To close the one and open the other may take
    // longer than a frame.
    std::thread([device]() mutable {
        for (;;) {
            std::this_thread::sleep_for(std::chrono::seconds(1));
            // A device that failed to open is 0, which SDL reports as stopped too, so the next
            // second brings another attempt.
            if (SDL_GetAudioDeviceStatus(device) != SDL_AUDIO_STOPPED) continue;
            SDL_CloseAudioDevice(device);
            device = OpenSoundCard();
        }
    }).detach();
}

std::shared_ptr<Voice> Sound::Play(const AudioClip& clip, float volume, float pan, bool loops) {
    auto voice = std::make_shared<Voice>();
    voice->volume = volume;
    voice->pan = pan;
    voice->clip = const_cast<AudioClip*>(&clip);
    voice->loops = loops;
    voice->end = loops ? std::numeric_limits<double>::infinity() : engine.time.unscaledElapsed + clip.Length();
    if (AudioClip::AreHeard) voice->samples = clip.Samples();
    // Mix reads voices and not coming, so no lock is needed; the voice is heard after the next
    // Update.
    coming.push_back(voice);
    return voice;
}

void Sound::Apply(Voice& voice) const {
    const double now = engine.time.unscaledElapsed;
    if (!voice.clip) voice.Stop();
    if (now >= voice.end) {
        voice.isPlaying = false;  // the sound card is a little behind, and plays the rest
    } else if (voice.isPlaying) {
        const float loudness = std::clamp(voice.volume * listenerVolume, 0.0f, 1.0f);
        // The middle leaves both sides full; a pan of 0.25 gives 0.75 on the left and 1 on the
        // right.
        voice.left = loudness * std::clamp(1 - voice.pan, 0.0f, 1.0f);
        voice.right = loudness * std::clamp(1 + voice.pan, 0.0f, 1.0f);
    } else if (voice.fall == 0) {
        const float seconds = std::max(voice.fadeSeconds, 0.005f);  // a sudden end would click
        // 5 ms are 240 pairs of samples, so AddTo takes 1/240 from rest for each. Once fall isn't
        // 0 the fade isn't started again.
        voice.fall = 1 / (seconds * AudioClip::Frequency);
        voice.end = now + seconds;
    }
}

void Sound::Update() {
    constexpr double Behind = 0.5;  // seconds at most, after the longest frame
    const std::lock_guard lock(mixing);
    voices.insert(voices.end(), coming.begin(), coming.end());
    coming.clear();
    for (const auto& voice : voices) Apply(*voice);
    // A loop's end is infinite until it is stopped, so it stays.
    std::erase_if(voices, [&](const auto& voice) { return engine.time.unscaledElapsed > voice->end + Behind; });
}

void Voice::AddTo(std::span<float> target) {
    // There are none when the voice began before a sound card was in use.
    if (!samples || samples->empty()) return;
    for (size_t i = 0; i + 1 < target.size() && rest > 0; i += 2) {
        if (next >= samples->size() && !loops) return;
        next %= samples->size();
        target[i] += (*samples)[next++] * left * rest;
        target[i + 1] += (*samples)[next++] * right * rest;
        rest -= fall;
    }
}

void Sound::Mix(std::span<float> target) {
    // Done before the check for a pause, which then gives silence while the voices keep their
    // places.
    std::ranges::fill(target, 0.0f);
    const std::lock_guard lock(mixing);
    if (isPaused) return;
    for (const auto& voice : voices) voice->AddTo(target);
    limiter.Apply(target);
}

}  // namespace vorlan
