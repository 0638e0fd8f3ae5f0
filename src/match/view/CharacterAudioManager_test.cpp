/*
 * Checks that clips of one fighter share a growing set of sources, and that stopping an event ends
 * it for one fighter alone. The fixture builds its clips in memory and needs no sound files.
 */
#include "match/view/CharacterAudioManager.h"

#include "engine/objects/Engine.h"

#include <gtest/gtest.h>

#include <cstring>

namespace vorlan {
namespace {

class CharacterAudioManagerTest : public testing::Test {
protected:
    CharacterAudioManagerTest() { fighter.source = NewObject("Clip").AddComponent<AudioSource>(); }

    AudioClip& Clip(const char* name, uint32_t seconds) {
        constexpr uint32_t Frequency = 8000;
        const uint32_t size = seconds * Frequency, rest = size + 36;
        // A header of 44 bytes, then one byte for each sample; 128 is silence in 8-bit WAV. One
        // second makes 8000 bytes of sound.
        std::vector<uint8_t> wav(44 + size, 128);
        std::memcpy(wav.data(), "RIFF\0\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0", 24);
        const uint32_t numbers[] = {Frequency, Frequency, 8u << 16 | 1, 0x61746164, size};
        std::memcpy(wav.data() + 24, numbers, sizeof(numbers));
        std::memcpy(wav.data() + 4, &rest, 4);
        return engine.assets.Add(name, std::make_unique<AudioClip>(wav));
    }

    // Must stand before the fighter: members are made in this order, and the fighter's object
    // needs an engine.
    Engine engine;
    CharacterAudioManager& fighter = NewObject("Fighter").AddComponent<CharacterAudioManager>();
};

TEST_F(CharacterAudioManagerTest, SoundsPlayBesideEachOtherAndTakeTheFirstFreeSource) {
    AudioClip &shout = Clip("shout", 1), &wind = Clip("wind", 9), &step = Clip("step", 1);
    AudioSource* first = fighter.PlayAudio(shout);
    AudioSource* second = fighter.PlayAudio(wind);
    EXPECT_NE(first, second);
    // Long enough to end the clip of one second but not the one of nine, so only the first source
    // is free again.
    engine.Step(2);
    EXPECT_EQ(fighter.PlayAudio(step), first);
    // Both sources are busy now, so a third one is made.
    EXPECT_NE(fighter.PlayAudio(shout), second);

    EffectConfigAudio effect;
    effect.audioClip = wind;
    fighter.StopAudio(effect);
    EXPECT_FALSE(second->IsPlaying());
    EXPECT_TRUE(first->IsPlaying());
}

TEST_F(CharacterAudioManagerTest, StoppingAnEventSilencesNobodyElse) {
    Clip("hum", 9);
    SoundBanks::Current().Load("test", R"({"events": [{"path": "event:/hum", "clips": ["hum"]}]})");
    EffectConfigAudio effect;
    effect.bankEvent = "event:/hum";
    auto& other = NewObject("Other").AddComponent<CharacterAudioManager>();
    auto own = fighter.PlayEvent(effect.bankEvent), others = other.PlayEvent(effect.bankEvent);
    fighter.StopAudio(effect);
    EXPECT_FALSE(own->IsPlaying());
    EXPECT_TRUE(others->IsPlaying());
}

}  // namespace
}  // namespace vorlan
