/*
 * Pins down the formats of Numbers at their edges: negative, zero, singular, huge and empty input.
 * Only the test of words loads a language; the others rely on the signs that are built in.
 */
#include "app/Numbers.h"

#include "app/LocalizationManager.h"
#include "engine/objects/Engine.h"
#include "engine/objects/TextAsset.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

using namespace std::chrono_literals;

TEST(Numbers, TellWaitingTimes) {
    // 26 hours are one day and two hours. There is no manager here, so the day sign is the
    // fallback "d".
    EXPECT_EQ(ToUserString(24h + 2h + 3min + 4s), "1d 02:03:04");
    EXPECT_EQ(ToUserString(59s), "00:00:59");
    EXPECT_EQ(ToUserString(59s, true), "0d 00:00:59");
    EXPECT_EQ(ToUserString(-5s), "00:00:00");
}

TEST(Numbers, SayInWordsHowLongThingsTake) {
    Engine engine;
    auto texts = std::make_unique<TextAsset>();
    texts->text =
        R"({"general": {"minute": "{0} minute", "minutes": "{0} minutes", "hour": "{0} hour", "hours": "{0} hours"}})";
    // The name has to end in ".english" and be added before the language is loaded, as
    // ReadLanguage picks files by that ending.
    engine.assets.Add("texts/times.english", std::move(texts));
    LocalizationManager& languages = NewObject("Texts").AddComponent<LocalizationManager>();
    languages.languages = {{"English", {"English", true, "en"}}};
    languages.LoadLocalizedText("English", false);
    EXPECT_EQ(InWords(15min), "15 minutes");
    // Zero minutes are left out after full hours.
    EXPECT_EQ(InWords(8h), "8 hours");
    EXPECT_EQ(InWords(1h + 1min), "1 hour 1 minute");
}

TEST(Numbers, StandInThousands) {
    EXPECT_EQ(InThousands(999), "999");
    EXPECT_EQ(InThousands(1234567), "1,234,567");
    // The minus isn't counted as a digit.
    EXPECT_EQ(InThousands(-1000), "-1,000");
}

TEST(Numbers, CountEveryScratchAsDamage) {
    EXPECT_EQ(WholeDamage(0), 0);
    EXPECT_EQ(WholeDamage(83.1f), 84);
    EXPECT_EQ(WholeDamage(84), 84);
    EXPECT_EQ(WholeDamage(1e20f), 1'000'000'000);
}

TEST(Numbers, ShowPlayersIdsInFours) {
    EXPECT_EQ(InFours("48271930"), "4827 1930");
    // A ninth digit starts a group of its own.
    EXPECT_EQ(InFours("482719305"), "4827 1930 5");
    EXPECT_EQ(InFours(""), "");
}

}  // namespace
}  // namespace vorlan
