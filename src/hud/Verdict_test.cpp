/*
 * Plays short matches tick by tick through real input flags and then asks for the verdict. The
 * first tick hands in the players' payloads, later ones carry what each seat does, and the tests
 * read the frame afterwards. One test ends a fighter by signal and another runs the clock out by
 * hand, so that neither has to be fought for.
 */
#include "hud/Verdict.h"

#include "app/LocalizationManager.h"
#include "engine/objects/Engine.h"
#include "sim/content/ShippedContent.h"

namespace vorlan {
namespace {

using VerdictTest = sim::ShippedContent;

TEST_F(VerdictTest, OnlyWhoHasGivenUpHasLeftTheWinToOthers) {
    Engine engine;
    using Flags = sim::SimInputFlags;
    // Absence alone must not count as leaving; it takes PlayerGaveUp as well.
    const struct {
        Flags goes;
        bool hasLeft;
    } cases[] = {{Flags::None, false}, {Flags::PlayerNotPresent, false},  // a bot fights on for him
        {Flags::PlayerNotPresent | Flags::PlayerGaveUp, true}};
    for (const auto& [goes, hasLeft] : cases) {
        const sim::MatchSetup setup = sim::PrepareMatch({.Players = {"Thor", "Cupid"}});
        const auto match = StartMatch(setup);
        // The payloads go in with tick 1, before the loop runs ticks 2 to 100 with the flags under
        // test.
        match->Simulate(
            {1, {{Flags::None, {}, setup.PlayerPayload(0)}, {Flags::None, {}, setup.PlayerPayload(1)}}}, true);
        while (match->Number < 100) match->Simulate({match->Number + 1, {{}, {.Flags = goes}}}, true);
        EXPECT_EQ(!WhoHasLeft(*match).empty(), hasLeft) << int(goes);
    }
}

TEST_F(VerdictTest, WhoWasBeatenBeforeHeWentHasntLeft) {
    Engine engine;
    using Flags = sim::SimInputFlags;
    // With three players, one can be beaten while two are still there to fight on.
    const sim::MatchSetup setup = sim::PrepareMatch({.Players = {"Thor", "Cupid", "Spartacus"}});
    const auto match = StartMatch(setup);
    sim::SimTickInput first{1, {}};
    for (int seat : {0, 1, 2}) first.Seats.push_back({Flags::None, {}, setup.PlayerPayload(seat)});
    match->Simulate(first, true);
    const auto simulate = [&](int ticks, Flags thor, Flags cupid) {
        for (int i = 0; i < ticks; ++i)
            match->Simulate({match->Number + 1, {{.Flags = thor}, {.Flags = cupid}, {}}}, true);
    };
    simulate(100, Flags::None, Flags::None);
    sim::Character& beaten = *match->GetCharacter(*match->AllCharactersOrderedByRoomIndex().begin());
    // On his last life, the death signalled next makes him game over at once instead of bringing
    // him back.
    beaten.CharacterInfo.GeneralInfo.Lifes = 1;
    match->Signals.OnCharacterDeath(beaten.EntityRef());
    simulate(100, Flags::PlayerNotPresent, Flags::None);
    EXPECT_TRUE(beaten.CharacterInfo.GeneralInfo.IsGameOver);
    EXPECT_FALSE(beaten.CharacterInfo.CharacterBotInfo.IsBot) << "he has fought himself";
    EXPECT_EQ(WhoHasLeft(*match), "");
    // Both are merely absent first, and give up in the ticks after that.
    simulate(10, Flags::PlayerNotPresent, Flags::PlayerNotPresent);
    constexpr Flags GivesUp = Flags::PlayerNotPresent | Flags::PlayerGaveUp;
    simulate(10, GivesUp, GivesUp);
    // Both gave up, yet this is the text for a single leaver: the beaten one never became a bot,
    // so WhoHasLeft passes him over.
    EXPECT_EQ(WhoHasLeft(*match), LocalizationManager::GetLocalizedValue("match.decided.left"));
}

TEST_F(VerdictTest, ADrawIsDecidedBySomethingToo) {
    Engine engine;
    const sim::MatchSetup setup = sim::PrepareMatch({.Players = {"Thor", "Cupid"}});
    const auto match = StartMatch(setup);
    match->Simulate({1, {{{}, {}, setup.PlayerPayload(0)}, {{}, {}, setup.PlayerPayload(1)}}}, true);
    while (match->Number < 100) match->Simulate({match->Number + 1, {{}, {}}}, true);
    EXPECT_EQ(WhatDecided(*match), "") << "as long as there is time";
    // Nobody has struck, so the scores are equal and the winner's isn't greater: that leaves the
    // seat. The lookup gives back the key itself here.
    match->Global().GameState.TimeLeft = 0;
    EXPECT_EQ(WhatDecided(*match), "match.decided.seat");
}

}  // namespace
}  // namespace vorlan
