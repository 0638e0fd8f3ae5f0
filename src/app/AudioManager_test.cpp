/*
 * Checks two helpers of the shell. The first test changes the music's volume through one
 * AudioManager and lets later ones read the stored text from the preferences, once as it was and
 * once spoiled. The second turns names from the code into words.
 */
#include "app/AudioManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Preferences.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(AudioManagerTest, KeepsWhatThePlayerHasSetAndStartsAnewWhenItCantBeRead) {
    Engine engine;
    AudioManager& audio = NewObject("Audio").AddComponent<AudioManager>();
    EXPECT_FLOAT_EQ(audio.GetVolume(AudioTypes::SFX), audio.defaultVolume);
    VolumeConfiguration volumes = audio.Volumes();
    volumes.musicVolume = 0.5f;
    audio.SetVolumes(volumes);
    const std::string stored = Preferences::Current().GetString(AudioManager::VOLUME_PREFS);

    // The spoiled text is no JSON, so music falls back to 0.2 as well. Nobody changed Master,
    // which is 0.2 in both rounds.
    for (const auto& [text, music] : {std::pair(stored, 0.5f), std::pair(std::string("{nonsense"), 0.2f)}) {
        Preferences::Current().SetString(AudioManager::VOLUME_PREFS, text);
        AudioManager& later = NewObject("Later").AddComponent<AudioManager>();
        EXPECT_FLOAT_EQ(later.GetVolume(AudioTypes::Music), music) << text;
        EXPECT_FLOAT_EQ(later.GetVolume(AudioTypes::Master), 0.2f);
    }
}

TEST(VorlanManagerTest, NamesAreReadableAsWords) {
    EXPECT_EQ(VorlanManager::CamelCaseToWhiteSpaces("LargeCreature"), "Large Creature");
    EXPECT_EQ(VorlanManager::CamelCaseToWhiteSpaces("Level2"), "Level 2");
    // A run of capitals stays one word up to its last letter, which begins the next: NPCName gives
    // NPC Name.
    EXPECT_EQ(VorlanManager::CamelCaseToWhiteSpaces("theNPCName"), "The NPC Name");
}

}  // namespace
}  // namespace vorlan
