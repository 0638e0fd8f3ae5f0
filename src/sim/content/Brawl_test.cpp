#include "sim/character/CharacterHelper.h"
#include "sim/character/CharacterOperations.h"
#include "sim/character/CharacterStateData.h"
#include "sim/combat/LinkChecks.h"
#include "sim/combat/PlayerModifierConfiguration.h"
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/content/RandomPresses.h"
#include "sim/kernel/SimAssetDB.h"

#include <gtest/gtest.h>

#include <functional>
#include <set>

using namespace vorlan;
using namespace vorlan::sim;

// As many fighters as a match can hold, pressing whatever comes to their minds.
class BrawlTest : public testing::TestWithParam<const char*> {
protected:
    static void SetUpTestSuite() {
        RegisterSimulationAssets();
        SimAssetDB::Init(LoadContent(VORLAN_CONTENT));
    }
    static void TearDownTestSuite() { SimAssetDB::Dispose(); }

    void Start(int32_t newSeed) {
        seed = newSeed;
        MatchRequest request{.Arena = GetParam(), .Mode = "time", .Seed = seed};
        for (int i = 0; i < 5; ++i)
            for (const char* fighter : {"Spartacus", "Thor", "Anubis", "Cupid"}) request.Players.push_back(fighter);
        setup = PrepareMatch(request);
        for (RuntimePlayer& player : setup.Players)
            for (const char* perk : {"FleetFoot", "SecondWind", "Adrenaline", "Vigour", "HeavyShield", "Triumph"})
                player.PlayerConfig.Modifiers.emplace_back(perk);
        made = setup.FrameMaker()();
        made->Start();
    }
    Frame& Now() { return static_cast<Frame&>(*made); }

    void Play(int ticks, const std::function<Input(int seat, int tick)>& press) {
        for (int i = 0; i < ticks; ++i) {
            SimTickInput input{.Tick = Now().Number + 1};
            for (int seat = 0; seat < setup.Session.PlayerCount; ++seat)
                input.Seats.push_back({.Input = WriteInput(press(seat, input.Tick)),
                    .Payload = input.Tick == 1 ? setup.PlayerPayload(seat) : std::vector<uint8_t>{}});
            made->Simulate(input, true);
            ASSERT_EQ(FindLooseLinks(Now()), "");
        }
    }
    void PlayAtRandom(int ticks) {
        Play(ticks, [&](int seat, int tick) { return RandomPresses(seed, seat, tick); });
    }
    static Input Rest(int, int) { return {}; }

    int32_t seed = 0;

private:
    MatchSetup setup;
    std::unique_ptr<SimFrameBase> made;
};

TEST_P(BrawlTest, NobodyIsHeldByWhoHasLetGo) {
    Start(1);
    bool wasHeld = false, hadItem = false, hung = false;
    std::set<std::string> perks;
    for (int i = 0; i < 600; ++i) {
        PlayAtRandom(10);
        for (const Character& character : Now().GetAllCharacters()) {
            wasHeld |= IsGrabbed(character);
            hadItem |= character.CharacterItemInfo.IsHoldingItem();
            hung |= CharacterHelper::CheckCharacterState(character, CharacterStateType::Hang);
            const CharacterModifierInfo& modifiers = character.CharacterModifierInfo;
            for (int i = 0; i < modifiers.PlayerModifiersCount; ++i)
                perks.insert(modifiers.PlayerModifiers[size_t(i)].Asset_.Asset()->Guid);
        }
    }
    EXPECT_TRUE(wasHeld && hadItem && hung) << "nothing has put the links to the test";
    EXPECT_GE(perks.size(), 5u);  // the one for blocking is rare
}

// Whatever happened to a fighter, it gets over it and can begin anew.
TEST_P(BrawlTest, EverybodyComesToRestAndCanActAgain) {
    for (int32_t match = 1; match <= 10; ++match) {
        Start(match);
        PlayAtRandom(700 + 37 * match);
        Play(400, Rest);
        for (const Character& character : Now().GetAllCharacters()) {
            const std::string& state = character.CharacterState.CurrentState()->StateName;
            // Two that rest at one ledge push each other off in turn.
            EXPECT_TRUE(state == "Idle" || state == "Hang" || state == "Jump") << "match " << match << ": " << state;
            EXPECT_EQ(character.CharacterInfo.RequestAnimState, RequestAnimState::None) << state;
            EXPECT_FALSE(character.CharacterInfo.IsInPrimary()) << state;
        }
        Play(2, [](int, int) { return Input{.HeavyAttack = true}; });
        for (const Character& character : Now().GetAllCharacters())
            if (CharacterHelper::CheckCharacterState(character, CharacterStateType::None))
                ADD_FAILURE() << "match " << match << ": " << Now().GetPlayerConfig(character).UserName
                              << " doesn't strike";
    }
}

INSTANTIATE_TEST_SUITE_P(Arenas, BrawlTest, testing::Values("ruin", "shrine"));
