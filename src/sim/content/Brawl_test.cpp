/*
 * Plays whole matches with random presses in four arenas and checks that no link is left loose and
 * that everybody can act again afterwards. Start prepares a match and has to come first, Play
 * takes it forward tick by tick, and ExpectRestAndStrength lets it calm down and then asks for a
 * strike. TricksTest does the same with content changed so that attacks and states transform,
 * summon, swallow and heal. Its last test compares a match with one that went through rollbacks
 * and snapshots.
 */
#include "base/Log.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/Holds.h"
#include "sim/combat/CharacterChecks.h"
#include "sim/content/RandomPresses.h"
#include "sim/content/ShippedContent.h"
#include "sim/kernel/SyncTest.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/PlayerModifierConfiguration.h"

#include <functional>
#include <map>
#include <set>

using namespace vorlan;
using namespace vorlan::sim;

// As many fighters as a match can hold, pressing whatever comes to their minds.
class BrawlTest : public ShippedContent, public testing::WithParamInterface<const char*> {
protected:
    // Five of each of the four fighters make 20 players, three of each make 12. The seed is kept
    // because PlayAtRandom draws its presses from it, too.
    void Start(int32_t newSeed, int ofEach = 5) {
        seed = newSeed;
        MatchRequest request{.Arena = GetParam(), .Mode = "time", .Seed = seed};
        for (int i = 0; i < ofEach; ++i)
            for (const char* fighter : {"Spartacus", "Thor", "Anubis", "Cupid"}) request.Players.push_back(fighter);
        setup = PrepareMatch(request);
        for (RuntimePlayer& player : setup.Players)
            for (const char* perk : {"FleetFoot", "SecondWind", "Adrenaline", "Vigour", "HeavyShield", "Triumph"})
                player.PlayerConfig.Modifiers.emplace_back(perk);
        made = setup.FrameMaker()();
        made->Start();
    }
    Frame& Now() { return static_cast<Frame&>(*made); }

    using Press = std::function<Input(int seat, int tick)>;
    // A seat's payload goes in with tick 1 alone; in later ticks it is empty. The seats are filled
    // in order, so a seat's index is its number.
    SimTickInput InputOf(int tick, const Press& press) const {
        SimTickInput input{.Tick = tick};
        for (int seat = 0; seat < setup.Session.PlayerCount; ++seat)
            input.Seats.push_back({.Input = WriteInput(press(seat, tick)),
                .Payload = tick == 1 ? setup.PlayerPayload(seat) : std::vector<uint8_t>{}});
        return input;
    }
    void Play(int ticks, const Press& press) {
        for (int i = 0; i < ticks; ++i) {
            made->Simulate(InputOf(Now().Number + 1, press), true);
            // Looked at after every tick, so a failure shows up in the tick that caused it. A
            // failed ASSERT only leaves Play, and the calling test goes on.
            ASSERT_EQ(FindLooseLinks(Now()), "");
        }
    }
    // The presses follow the number of the tick, which goes on from call to call. Playing 10 ticks
    // twice thus asks for the same presses as playing 20 at once.
    void PlayAtRandom(int ticks) {
        Play(ticks, [&](int seat, int tick) { return RandomPresses(seed, seat, tick); });
    }
    static Input Rest(int, int) { return {}; }

    void ExpectRestAndStrength() {
        // Creatures and others without a player don't count, nor does a body that is already due
        // to be removed, such as one that has been transformed.
        auto isPlayers = [](const Character& character) {
            return !character.Fields.Player.IsNone() && character.CharacterInfo.DestroyOnFrame == 0;
        };
        Play(60, Rest);  // somebody may be about to call a creature
        // At least 60 ticks have been played, so frame 1 is long past and the creatures are due at
        // once.
        for (Character& character : Now().GetAllCharacters())
            if (character.CreatureInfo.IsCreature) character.CharacterInfo.DestroyOnFrame = 1;  // they don't rest
        Play(400, Rest);
        for (const Character& character : Now().GetAllCharacters())
            if (isPlayers(character) && character.CharacterInfo.IsInPrimary()) Play(120, Rest);  // a late bomb
        for (const Character& character : Now().GetAllCharacters()) {
            if (!isPlayers(character)) continue;
            const std::string& state = character.CharacterState.CurrentState()->StateName;
            // Two that rest at one ledge push each other off in turn.
            const bool isAtLedge = state == "Hang" || state == "Jump" || state == "Fall" || state == "Land";
            EXPECT_TRUE(state == "Idle" || isAtLedge) << "match " << seed << ": " << state;
            // Who is busy at a ledge may still have a request open. For an idle fighter, one left
            // over would show that it hasn't come to rest.
            if (!isAtLedge) EXPECT_EQ(character.CharacterInfo.RequestAnimState, RequestAnimState::None) << state;
            EXPECT_FALSE(character.CharacterInfo.IsInPrimary()) << state;
        }
        Play(12, [](int, int) { return Input{.HeavyAttack = true}; });  // who has just landed strikes a little later
        // The state type None means that the heavy attack, held for 12 ticks, has led to nothing.
        // Here those at a ledge are no exception: by now they have to strike as well.
        for (const Character& character : Now().GetAllCharacters())
            if (isPlayers(character) && CheckCharacterState(character, CharacterStateType::None))
                ADD_FAILURE() << "match " << seed << ": " << Now().GetPlayerConfig(character).UserName
                              << " doesn't strike";
    }

    // The seed and the setup are open to derived tests, which build inputs and frames from them;
    // the running match is reached through Now().
    int32_t seed = 0;
    MatchSetup setup;

private:
    std::unique_ptr<SimFrameBase> made;
};

TEST_P(BrawlTest, NobodyIsHeldByWhoHasLetGo) {
    Start(1);
    bool wasHeld = false, hadItem = false, hung = false;
    std::set<std::string> perks;
    // This makes 6000 ticks, with a look at the fighters after every tenth. The loose links are
    // sought by Play in each tick, while the flags here only prove that holds, items and ledges
    // occurred at all.
    for (int i = 0; i < 600; ++i) {
        PlayAtRandom(10);
        for (const Character& character : Now().GetAllCharacters()) {
            wasHeld |= IsGrabbed(character);
            hadItem |= character.CharacterItemInfo.IsHoldingItem();
            hung |= CheckCharacterState(character, CharacterStateType::Hang);
            const CharacterModifierInfo& modifiers = character.CharacterModifierInfo;
            for (int i = 0; i < modifiers.PlayerModifiersCount; ++i)
                perks.insert(modifiers.PlayerModifiers[size_t(i)].Asset_.Asset()->Guid);
        }
    }
    EXPECT_TRUE(wasHeld && hadItem && hung) << "nothing has put the links to the test";
    // Six perks were handed out, so one of them may fail to appear.
    EXPECT_GE(perks.size(), 5u);  // the one for blocking is rare
}

// Whatever happened to a fighter, it gets over it and can begin anew.
TEST_P(BrawlTest, EverybodyComesToRestAndCanActAgain) {
    // The matches differ in seed and in length, from 737 ticks to 1070, so the presses stop at a
    // different moment in each.
    for (int32_t match = 1; match <= 10; ++match) {
        Start(match);
        PlayAtRandom(700 + 37 * match);
        ExpectRestAndStrength();
    }
}

// The same fighters with everything that states and attacks can do, whether or not anybody makes use of it yet.
class TricksTest : public BrawlTest {
protected:
    // Runs once, before the first test of this suite. The assets are changed while the list is
    // still at hand, as Init takes it over at the end.
    static void SetUpTestSuite() {
        AssetList assets = LoadContent(VORLAN_CONTENT);
        auto state = [&](std::string_view guid) -> CharacterStateData& {
            return Find<CharacterStateData>(assets, guid);
        };
        auto attack = [&](std::string_view guid) -> AttackData& { return Find<AttackData>(assets, guid); };

        // Each of the two turns into the other, so a fighter can change back and forth within one
        // match.
        state("Thor/SpecialSide").Transformation = {.FrameData = {10, 30}, .Character = "CupidProperties"};
        state("Cupid/SpecialSide").Transformation = {.FrameData = {10, 30}, .Character = "ThorProperties"};
        state("Anubis/SpecialSide").Creature = {.FrameData = {5, 10}, .Creature = "SmallCreature"};
        AttackData& swallow = attack("Spartacus/SpecialSide/Attack");
        swallow.General.HitType = AttackType::Absorb;
        swallow.Absorb = {.HoldOffset = {0.5_fp, 0.5_fp}, .DurationInFrames = 60};
        attack("Spartacus/HeavyForward/Attack").General.HitType = AttackType::AbsorbShoot;
        attack("Spartacus/HeavyUp/Attack").General.HitType = AttackType::Reflector;
        attack("Spartacus/HeavyUp/Attack").Reflector.reflectTypes = {
            ReflectorTypes::Melee, ReflectorTypes::Projectile, ReflectorTypes::Character};
        attack("Anubis/HeavyForward/Attack").General.HitType = AttackType::RemoteGrab;
        attack("Cupid/HeavyForward/Attack").General.HitType = AttackType::HealArea;
        CharacterModifierData& grow = attack("Thor/HeavyForward/Attack").OnHitSelfModifiers;
        grow.Enabled = true;
        // The growth lasts 90 frames and the test below looks every 5 ticks, so it can't slip
        // through between two looks.
        grow.Modifier.FramesAlive = 90;
        grow.Modifier.Size = {true, 1.5_fp};
        SimAssetDB::Init(std::move(assets));
    }

private:
    template <class Asset>
    static Asset& Find(AssetList& assets, std::string_view guid) {
        // The GUID has to be one of the loaded content. An asset of another type throws
        // std::bad_cast.
        return dynamic_cast<Asset&>(**std::ranges::find(assets, guid, [](const auto& asset) { return asset->Guid; }));
    }
};

// Each of the ten matches runs for 300 times 5 ticks. The counts add up over all of them, so a
// trick needs to be seen in just one match.
TEST_P(TricksTest, LeaveNobodyBehind) {
    const LogCapture log;
    std::map<std::string, int> seen;
    for (int32_t match = 1; match <= 10; ++match) {
        Start(match, 3);  // there has to be room for creatures and successors
        for (int i = 0; i < 300; ++i) {
            PlayAtRandom(5);
            for (const Character& character : Now().GetAllCharacters()) {
                const CharacterInfo& info = character.CharacterInfo;
                seen["absorbed"] += IsAbsorbed(character);
                seen["pulled"] += IsGrabbed(character) && info.GrabInfo.RemoteGrab;
                // A body that is due to go without being a creature is taken for one whose
                // successor is in play. This is counted before ExpectRestAndStrength marks the
                // creatures.
                seen["transformed"] += info.DestroyOnFrame > 0 && !character.CreatureInfo.IsCreature;
                seen["summoned"] += character.CreatureInfo.IsCreature;
                seen["grown"] += character.CharacterModifierInfo.ActiveModifier.Size.GetValue() > 1;
            }
        }
        ExpectRestAndStrength();
    }
    for (const char* trick : {"absorbed", "pulled", "transformed", "summoned", "grown"})
        EXPECT_GT(seen[trick], 0) << trick;
    // Nothing at all may be logged. Cutting the text at 2000 characters only keeps the message of
    // a failure readable.
    EXPECT_EQ(log.text.substr(0, 2000), "");
}

TEST_P(TricksTest, HappenAgainAfterRollbacksAndSnapshots) {
    // The match started here isn't played; what counts is the setup, from which RunSyncTest gets
    // its frames and inputs.
    Start(1, 3);
    auto pressed = [this](int ofSeed) {
        // The inner function is called after `pressed` has returned, so it holds the seed by
        // value. Seed 1 gives the true presses and seed 2 the wrong ones.
        return [this, ofSeed](int tick) {
            return InputOf(tick, [ofSeed](int seat, int at) { return RandomPresses(ofSeed, seat, at); });
        };
    };
    const SyncTestResult result = RunSyncTest({.NewFrame = setup.FrameMaker(),
        .Input = pressed(1),
        .WrongInput = pressed(2),
        .Ticks = 1500,
        .PredictedTicks = 6,
        .RestoreInterval = 100});
    EXPECT_TRUE(result.Passed()) << "tick " << result.Tick << ": " << result.Difference;
}

constexpr auto NameOfArena = [](const auto& test) { return std::string(test.param); };
// The tests written for BrawlTest don't run again with the tricks, although TricksTest derives
// from it: tests belong to the suite they are declared with.
INSTANTIATE_TEST_SUITE_P(Arenas, TricksTest, testing::Values("ruin", "shrine", "fang", "lake"), NameOfArena);
INSTANTIATE_TEST_SUITE_P(Arenas, BrawlTest, testing::Values("ruin", "shrine", "fang", "lake"), NameOfArena);
