/*
 * Checks sources, events, mixing, the limiter and the shipped clips. Most tests need no sound
 * card: they move the engine's clock with Step and, where samples matter, call Mix themselves as
 * the card's thread would. Short clips of a steady value are built in memory, so that lengths and
 * levels are known beforehand. Tests that switch AudioClip::AreHeard on set it back at their end,
 * because it is shared by all of them.
 */
#include "base/Json.h"
#include "base/Log.h"
#include "base/TemporaryFolder.h"
#include "engine/objects/Engine.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Limiter.h"
#include "engine/sound/SoundEventEmitter.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <thread>

namespace vorlan {
namespace {

// A file of silence, or of another steady value.
std::vector<uint8_t> Wav(float seconds, uint8_t value = 128) {
    // One channel with one byte per sample, so the frequency is also the number of bytes per
    // second. Unsigned 8-bit samples have their zero at 128, and 160 stands for (160 - 128) / 128
    // = 0.25.
    constexpr uint32_t Frequency = 8000;
    auto size = uint32_t(seconds * Frequency);
    std::vector<uint8_t> file(44 + size, value);
    std::memcpy(file.data(), "RIFF\0\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0", 24);
    // These are the remaining 20 bytes of the 44-byte header: sample rate, bytes per second, 1
    // byte per frame with 8 bits per sample, and the name and length of the data chunk. They are
    // copied as they lie in memory, which needs a little-endian machine.
    const uint32_t numbers[] = {Frequency, Frequency, 8u << 16 | 1, 0x61746164, size};
    std::memcpy(file.data() + 24, numbers, sizeof(numbers));
    // The RIFF size counts what follows its own field: all but the first 8 of 44 + size bytes. Two
    // seconds give 16000 + 36.
    uint32_t rest = size + 36;
    std::memcpy(file.data() + 4, &rest, 4);
    return file;
}

class SoundTest : public testing::Test {
protected:
    void Step(float seconds) { engine.Step(seconds); }

    // The engine has to stay the first member, since the clip is added to its assets while the
    // fixture is built.
    Engine engine;
    AudioClip& clip = engine.assets.Add("hit", std::make_unique<AudioClip>(Wav(2)));
    SceneObject& object = NewObject("speaker");
};

TEST_F(SoundTest, SourcePlaysAsLongAsItsClipByTheEnginesClock) {
    AudioSource& source = object.AddComponent<AudioSource>();
    source.clip = clip;
    source.Play();
    // The clip lasts 2 seconds: 1.9 is just before its end, and 0.2 more is past it.
    Step(1.9f);
    EXPECT_TRUE(source.IsPlaying());
    Step(0.2f);
    EXPECT_FALSE(source.IsPlaying());

    source.loop = true;
    source.Play();
    Step(100);
    EXPECT_TRUE(source.IsPlaying());
    object.SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_THROW(AudioClip(std::vector<uint8_t>{1, 2, 3}), std::runtime_error);
}

TEST_F(SoundTest, EventsComeFromBanksAndEndWithThem) {
    SoundBanks& banks = SoundBanks::Current();
    EXPECT_THROW(banks.CreateInstance("event:/hit"), UnknownSoundEvent);
    // The refused bank must leave no event behind, and the same path is loaded properly right
    // after it.
    EXPECT_THROW(banks.Load("sfx", R"({"events": [{"path": "event:/hit", "clips": ["nothing"]}]})"), JsonError);
    EXPECT_GT(banks.Load("sfx", R"({"controls": ["vca:/VCA_SFX"], "events": [
        {"path": "event:/hit", "clips": ["hit"], "control": "vca:/VCA_SFX"}, {"path": "event:/wind", "clips": ["hit"], "loops": true}]})"),
        0);
    EXPECT_TRUE(banks.Control("vca:/VCA_SFX").IsValid());
    EXPECT_FALSE(banks.Control("vca:/VCA_Music").IsValid());

    auto& emitter = object.AddComponent<SoundEventEmitter>();
    emitter.event = "event:/wind";
    EXPECT_FALSE(emitter.HasValidInstance());
    emitter.Play();
    auto hit = banks.CreateInstance("event:/hit");
    hit->Start();
    banks.Play("event:/hit", &object);
    // Longer than the clip of 2 seconds, so the hit has ended while the looping wind goes on.
    Step(3);
    EXPECT_TRUE(emitter.IsPlaying());
    EXPECT_FALSE(hit->IsPlaying());
    banks.UnloadAll();
    // The emitter still holds its instance here, but UnloadAll has taken the event from it.
    EXPECT_FALSE(emitter.HasValidInstance());
    EXPECT_FALSE(emitter.IsPlaying());
    EXPECT_THROW(banks.Play("event:/hit"), UnknownSoundEvent);
}

TEST_F(SoundTest, WhatHappensOnOneSideIsHeardThere) {
    AudioClip::AreHeard = true;
    engine.assets.Add("tone", std::make_unique<AudioClip>(Wav(2, 160)));
    SoundBanks& banks = SoundBanks::Current();
    banks.Load("sfx", R"({"events": [{"path": "event:/hit", "clips": ["tone"]}]})");
    banks.listener = {1, 0, -9};
    const auto hear = [&](float place) {
        object.transform.SetPosition({place, 0, 0});
        const auto hit = banks.Play("event:/hit", &object);
        // A voice begins at the end of a frame, so there is nothing to mix before this step.
        Step(0.1f);
        std::array<float, 4800> heard{};
        Sound::Current().Mix(heard);
        // Ends this hit before the next place is tried, so that the two aren't mixed together.
        hit->Stop(StopMode::Immediate);
        Step(1);
        // Left and right take turns: the even index is left, the odd one right, and both belong to
        // the same moment.
        return std::array{heard[4000], heard[4001]};
    };
    const float full = hear(1)[0];
    EXPECT_GT(full, 0.2f);
    EXPECT_EQ(hear(1), (std::array{full, full}));
    // The listener stands at x = 1, so 7 is 6 to the right, half of the hearing range of 12: the
    // left side drops to a half. -30 is far beyond the range, and nothing is left on the right.
    EXPECT_EQ(hear(7), (std::array{full / 2, full}));
    EXPECT_EQ(hear(-30), (std::array{full, 0.0f}));
    AudioClip::AreHeard = false;
}

TEST_F(SoundTest, AShortSoundIsHeardWholeThoughItsFrameTookLong) {
    AudioClip::AreHeard = true;
    const AudioClip click(Wav(0.1f, 160));
    Sound::Current().Play(click);
    Step(0.016f);
    size_t count = 0;
    for (int i = 0; i < 30; ++i) {
        std::array<float, 2 * 800> heard;
        Sound::Current().Mix(heard);
        // The click has a steady value other than zero, so all samples that aren't zero belong to
        // it. Its 0.1 seconds fill 9600 numbers, which is 6 of these 30 buffers.
        count += heard.size() - size_t(std::ranges::count(heard, 0.0f));
        // The first frame lasts 0.25 seconds, longer than the whole click. By the engine's clock
        // it is over then, but what hasn't been mixed yet must still be heard.
        Step(i == 0 ? 0.25f : 0.016f);
    }
    EXPECT_EQ(count, click.Samples()->size());
    AudioClip::AreHeard = false;
}

// A file stands for the sound card here. The first one takes nothing, as when the system's sound server ends.
TEST_F(SoundTest, AnotherSoundCardTakesThePlaceOfOneThatHasGone) {
    const TemporaryFolder folder;
    const std::filesystem::path card = folder.Path / "card";
    // Each write to /dev/full fails as if the disk were full, so the first card breaks down as
    // soon as it is given samples.
    std::filesystem::create_symlink("/dev/full", card);
    setenv("SDL_AUDIODRIVER", "disk", true);
    setenv("SDL_DISKAUDIOFILE", card.c_str(), true);
    Sound::Current().UseSoundCard();
    // Once the link is gone, a card that is opened anew creates an ordinary file under this name.
    // Its appearance is the sign that the change has happened; the wait is at most 6000 * 10 ms, a
    // minute.
    std::filesystem::remove(card);
    for (int tries = 0; tries < 6000 && !std::filesystem::exists(card); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_TRUE(std::filesystem::remove(card));
    AudioClip::AreHeard = false;
}

TEST(LimiterTest, KeepsManySoundsBelowFullScaleAndLeavesFewAlone) {
    Limiter limiter(48000);
    auto loudest = [&](float level, int count) {
        std::vector<float> samples(size_t(2 * count));
        // Samples on the left alone are enough. 1000 of them take the sine through about 16
        // rounds, so its peak is surely met.
        for (int i = 0; i < count; ++i) samples[size_t(2 * i)] = level * std::sin(float(i) * 0.1f);
        limiter.Apply(samples);
        return *std::ranges::max_element(samples);
    };
    EXPECT_NEAR(loudest(0.5f, 1000), 0.5f, 0.001f);
    // A level of 12 needs a factor of about 1/12. The limiter keeps its state between calls, so
    // the quiet sound after it is still held down, and half a second of silence lets it recover.
    // The order of these calls matters.
    EXPECT_LE(loudest(12, 1000), 1);
    EXPECT_LT(loudest(0.5f, 1000), 0.2f);  // it doesn't jump back
    loudest(0, 24000);
    EXPECT_NEAR(loudest(0.5f, 1000), 0.5f, 0.02f);
}

// How loud a clip gets on a phone, whose loudspeaker leaves out everything deep.
double LoudnessOnPhone(const AudioClip& clip) {
    constexpr double Share = 0.045;  // takes away what lies below 350 Hz
    constexpr size_t Window = 48000 / 10;
    double low[2]{}, lower[2]{}, sum = 0, loudest = 0;
    std::vector<double> power;
    const std::vector<float>& samples = *clip.Samples();
    for (size_t i = 0; i < samples.size(); ++i) {
        double sample = samples[i];
        // Two low-pass filters in a row, with separate states for left and right, are taken away
        // from the sample. A first sample of 1 leaves 0.955 after one and about 0.912 after both.
        for (double* below : {&low[i % 2], &lower[i % 2]}) {
            *below += (sample - *below) * Share;
            sample -= *below;
        }
        power.push_back(sample * sample);
        sum += power.back();
        // The sum covers the last 100 ms, 4800 samples on each of two sides. The loudest such
        // window is returned as a plain sum, good for comparing clips but no level in itself.
        if (i >= 2 * Window) sum -= power[i - 2 * Window];
        loudest = std::max(loudest, sum);
    }
    return loudest;
}

TEST_F(SoundTest, ShippedSoundsAreCleanAndGrowWithTheBlow) {
    engine.assets.Open(VORLAN_CONTENT);
    const LogCapture log;
    const std::vector<AudioClip*> sounds = engine.assets.LoadAll<AudioClip>("sounds");
    const std::vector<AudioClip*> pieces = engine.assets.LoadAll<AudioClip>("music");
    EXPECT_TRUE(sounds.size() > 20 && pieces.size() > 2);
    // A clip that fails to load would otherwise slip through the checks below unnoticed.
    EXPECT_EQ(log.errors, "") << "what can't be loaded isn't looked at";
    for (const AudioClip* sound : sounds) {
        const std::vector<float>& samples = *sound->Samples();
        const auto isHeard = [](float sample) { return std::abs(sample) > 0.01f; };
        const auto start = std::find_if(samples.begin(), samples.end(), isHeard) - samples.begin();
        const double latest = sound->name.ends_with("_name") ? 0.06 : 0.034;  // a fighter's name answers no blow
        // The index counts both sides, hence the 2: 0.034 seconds are 3264 numbers.
        EXPECT_LT(start, 2 * 48000 * latest) << sound->name << " comes late";
        const auto isCut = [](float sample) { return std::abs(sample) >= 1; };
        EXPECT_TRUE(std::none_of(samples.begin(), samples.end(), isCut)) << sound->name << " is too loud";
        // These may end at any level, as they aren't meant to come to an end.
        const bool isEndless =
            sound->name == "sounds/crowd" || sound->name == "sounds/fire" || sound->name.starts_with("sounds/ambience");
        const bool fadesOut = isEndless || std::abs(samples.back()) < 0.03f;
        EXPECT_TRUE(fadesOut) << sound->name << " ends with a click";
    }
    for (const AudioClip* music : pieces)
        EXPECT_NEAR(float(music->Samples()->size()) / (2 * 48000), music->Length(), 0.001f) << music->name;
    double last = 0;
    for (const char* name :
        {"weapons/step_stone_1", "weapons/sword_swing_1", "hit_light_1", "hit_medium_1", "hit_heavy_1"}) {
        const double loudness = LoudnessOnPhone(*engine.assets.Load<AudioClip>("sounds/" + std::string(name)));
        // The names are listed from the softest to the loudest, and each has to exceed the one
        // before it.
        EXPECT_GT(loudness, last) << name;
        last = loudness;
    }
}

}  // namespace
}  // namespace vorlan
