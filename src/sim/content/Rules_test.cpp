/*
 * Plays matches tick by tick without anybody at the controls and checks when they end and how the
 * teams are ranked. Begin starts a match and steps it to the gameplay phase; after that Play
 * advances it by one tick, with input built from the fixture's fields. A test steers the match by
 * changing late, ofFirst or gone between ticks, or by writing lives, positions and totals straight
 * into the frame. State and Winner then read the result from that same frame.
 */
#include "sim/character/CharacterSpecialAbility.h"
#include "sim/content/ShippedContent.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/tuning/PlayerModifierConfiguration.h"

#include <algorithm>
#include <functional>
#include <set>

using namespace vorlan;
using namespace vorlan::sim;

// Whole matches whose players press nothing: the test decides who falls, and when.
class RulesTest : public ShippedContent {
protected:
    // Empties arrived because one test may begin several matches, and each needs its payloads sent
    // anew. The fields late, ofFirst and gone are kept, so a test sets them before Begin if they
    // are to count from the first tick.
    void Begin(const MatchRequest& request) {
        arrived.clear();
        setup = PrepareMatch(request);
        frame = StartMatch(setup);
        Until([this] { return State().Phase == GamePhase::Gameplay; });
    }
    const GameState& State() const { return frame->Global().GameState; }

    void Play() {
        SimTickInput input{.Tick = frame->Number + 1};
        // A payload goes out once a match, on the first tick on which its seat isn't late: insert
        // reports true only for a seat that is new to arrived. The check of late comes first, so a
        // seat that is held back isn't marked as arrived. Only seat 0 gets ofFirst, the others
        // press nothing.
        for (int seat = 0; seat < setup.Session.PlayerCount; ++seat)
            input.Seats.push_back({.Flags = seat == gone ? NeverReturns : SimInputFlags::None,
                .Input = WriteInput(seat == 0 ? ofFirst : Input{}),
                .Payload = !late.contains(seat) && arrived.insert(seat).second ? setup.PlayerPayload(seat)
                                                                               : std::vector<uint8_t>{}});
        frame->Simulate(input, true);
        frame->Reset();
    }
    // False when it doesn't come to that within five minutes.
    bool Until(const std::function<bool()>& condition) {
        // At 60 ticks a second this is 18,000 ticks. The condition is tested before each tick, so
        // one that already holds plays none. It is asked once more for the result, so a condition
        // with side effects must bear being called twice on the same tick.
        for (int i = 0; i < 60 * 60 * 5 && !condition(); ++i) Play();
        return condition();
    }

    // With his last life, by his seat.
    void DropForGood(std::initializer_list<int32_t> seats) {
        // All the named seats are moved before a tick is played, so those of one call fall
        // together, while those of separate calls fall one after the other. Ranking tests depend
        // on that difference.
        for (Character& character : frame->GetAllCharacters()) {
            if (std::ranges::count(seats, character.Fields.Player.Seat()) == 0) continue;
            character.CharacterInfo.GeneralInfo.Lifes = 1;
            character.Transform2D.Position = {character.Transform2D.Position.X, -14};
        }
        // Gives the simulation time to count the fall before the caller looks at the state.
        for (int i = 0; i < 5; ++i) Play();
    }
    int32_t Winner() const { return State().GameType()->GetWinningTeam(*frame).TeamId; }

    MatchSetup setup;
    std::unique_ptr<Frame> frame;
    std::set<int> late;     // seats that keep their records back
    std::set<int> arrived;  // those of these seats have
    Input ofFirst{};        // what the first one presses after all
    // Seats count from 0, so -1 matches none of them.
    int gone = -1;          // the seat of somebody who has left for good

private:
    static constexpr SimInputFlags NeverReturns = SimInputFlags::PlayerNotPresent | SimInputFlags::PlayerGaveUp;
};

class LastLifeTest : public RulesTest, public testing::WithParamInterface<std::string> {
protected:
    // Leaves behind whatever he can: creatures, traps, shots and his old shape.
    void UseAllSpecials() {
        // Tries the special with the stick down, right, left and at rest, 45 ticks each, 180 in
        // all.
        for (FixedVector2 stick : {FixedVector2{0, -1}, {1, 0}, {-1, 0}, {0, 0}}) {
            for (Character& character : frame->GetAllCharacters())
                if (character.Fields.Player.Seat() == 0) {
                    // A special may have carried him off or spent his charge, so each one starts
                    // from the same spot with the meter for damage done filled again.
                    character.Transform2D.Position = {0, 0.95_fp};
                    IncrementValue(*frame, character, CharacterSpecialAbilityTypes::DamageDone, 1000);
                }
            for (int tick = 0; tick < 45; ++tick) {
                // Four ticks of pressing, then 41 of nothing. The last tick leaves ofFirst empty,
                // so he presses nothing while the test goes on.
                ofFirst = tick < 4 ? Input{.Directional = stick, .SpecialAttack = true} : Input{};
                Play();
            }
        }
    }
};

// Runs four matches for each fighter: a duel, two teams of two, survival alone and a duel on time.
// Whatever the specials have left in the arena must not keep the match going once seat 0 is out.
TEST_P(LastLifeTest, IsTheEndWhateverHeLeavesBehind) {
    const std::string& fighter = GetParam();
    for (const MatchRequest& request :
        {MatchRequest{.Players = {fighter, "Thor"}}, {.Players = {fighter, "Thor", "Cupid", "Thor"}, .Teams = 2},
            {.Mode = "survival", .Players = {fighter}}, {.Mode = "time", .Players = {fighter, "Thor"}}}) {
        Begin(request);
        UseAllSpecials();
        // Seats 0 and 2 are one team, so his partner has to fall first for his own fall to decide
        // the match.
        if (request.Teams == 2) DropForGood({2});
        EXPECT_TRUE(State().IsPlaying()) << request.Mode;
        // In a match on time a fall alone doesn't end it, so he also has to be reported as gone.
        // This is set before DropForGood because that plays the ticks which carry the flags, and
        // is undone afterwards because the field outlives this match.
        if (request.Mode == "time") gone = 0;
        DropForGood({0});
        gone = -1;
        EXPECT_FALSE(State().IsPlaying()) << request.Mode << " for " << request.Players.size();
        // Alone in survival there is no other team that could win. In the other three matches the
        // opponents are team 1.
        if (request.Players.size() > 1) EXPECT_EQ(Winner(), 1) << request.Mode;
    }
}

// The fighter's name becomes the test's name, so it must be unique and consist of characters that
// gtest accepts there.
INSTANTIATE_TEST_SUITE_P(
    Fighters, LastLifeTest, testing::ValuesIn(AllFighters()), [](const auto& info) { return info.param; });

// The fifth character is the creature that seat 0 calls with his special. Waiting for four again
// lets it go before seat 2 falls. The ranking is the falls in reverse: seat 3 still stands, seat 0
// fell first.
TEST_F(RulesTest, WhoFallsLaterIsAheadHoweverLongACreatureOutlivesTheOther) {
    Begin({.Players = {"Athena", "Thor", "Cupid", "Anubis"}});
    ofFirst = {.Directional = {0, -1}, .SpecialAttack = true};
    EXPECT_TRUE(Until([this] { return frame->CharacterCount() == 5; }));
    DropForGood({0});
    DropForGood({1});
    EXPECT_TRUE(Until([this] { return frame->CharacterCount() == 4; }));
    DropForGood({2});
    EXPECT_FALSE(State().IsPlaying());
    EXPECT_EQ(State().GameType()->GetWinningTeamsInOrder(*frame), (TeamOrder{3, 2, 1, 0}));
}

TEST_F(RulesTest, NoBlowIsHardEnoughToFlyPastTheBorders) {
    for (int power : {600, 6'000, 60'000, 6'000'000}) {
        for (int degree : {0, 45, 90, 180}) {
            Begin({.Players = {"Spartacus", "Thor"}});
            const EntityRange<Character> fighters = frame->GetAllCharacters();
            // This reference is kept while the ticks below are played, so it counts on the fighter
            // keeping his place in the frame.
            CharacterInfo& info = (*fighters.begin()).CharacterInfo;
            // The knockback is written into the state instead of coming from a blow, so that its
            // power can be chosen freely. The stun of 300 frames outlasts the 60 ticks played, and
            // clearing KnockbackInfo first leaves nothing over from before.
            info.PrimaryAnimState = PrimaryAnimState::KnockbackStart;
            info.StunnedInfo.StunnedFrames = 300;
            info.KnockbackInfo = {};
            info.KnockbackInfo.Power = power;
            info.KnockbackInfo.AttackDegree = degree;
            info.KnockbackInfo.Direction = 1;
            for (int tick = 0; tick < 60; ++tick) Play();
            // Exactly one: with none he would have left the arena unnoticed, with two he would
            // have been counted twice.
            EXPECT_EQ(info.GeneralInfo.TotalDeaths, 1) << power << " at " << degree;
        }
    }
}

// Seats 0 and 2 are team 0, seats 1 and 3 team 1. After the first two falls each team still has
// one fighter; the third leaves team 0 with nobody.
TEST_F(RulesTest, ATeamLivesAsLongAsOneOfItsMembers) {
    Begin({.Players = {"Spartacus", "Thor", "Anubis", "Cupid"}, .Teams = 2});
    DropForGood({0});
    EXPECT_TRUE(State().IsPlaying());
    DropForGood({1});
    EXPECT_TRUE(State().IsPlaying());
    DropForGood({2});
    EXPECT_FALSE(State().IsPlaying());
    EXPECT_EQ(Winner(), 1);
    EXPECT_EQ(State().GameType()->GetWinningTeamsInOrder(*frame)[0], 1);
}

// His record comes when he likes.
TEST_F(RulesTest, WhoComesLateHasNoMoreLivesThanAnybodyWhoStillFights) {
    // Set before Begin, which already plays ticks and would otherwise send these records.
    late = {2, 3};
    Begin({.Players = {"Spartacus", "Thor", "Anubis", "Cupid"}});
    const auto livesOf = [this](int32_t seat) {
        for (const Character& character : frame->GetAllCharacters())
            if (character.Fields.Player.Seat() == seat) return character.CharacterInfo.GeneralInfo.Lifes;
        return 0;
    };
    EXPECT_EQ(livesOf(2), 0);
    // Even seats get 2 lives and odd ones 3, so seat 0 has the fewest. Seat 2 must come in with
    // those 2.
    for (Character& character : frame->GetAllCharacters())
        character.CharacterInfo.GeneralInfo.Lifes = 2 + character.Fields.Player.Seat() % 2;
    late = {3};
    Play();
    EXPECT_EQ(livesOf(2), 2);
    // Seat 1 is out now. Were he still counted among the others, seat 3 would come in with fewer
    // than 2 lives.
    DropForGood({1});
    late = {};
    Play();
    EXPECT_EQ(livesOf(3), 2) << "those who are out don't count";
}

TEST_F(RulesTest, TheLastTwoWhoFallTogetherEndTheMatch) {
    Begin({.Players = {"Spartacus", "Thor", "Anubis"}});
    // Seats 0 and 2 have done 10 damage, seat 1 none. Seats 1 and 2 fall in the same tick, so
    // damage puts 2 ahead of 1, while seat 0 stays last in spite of his 10 because he fell
    // earlier.
    for (Character& character : frame->GetAllCharacters())
        character.CharacterInfo.GeneralInfo.TotalDamageDone = 10 * (character.Fields.Player.Seat() != 1);
    DropForGood({0});
    EXPECT_TRUE(State().IsPlaying());
    DropForGood({1, 2});
    EXPECT_FALSE(State().IsPlaying());
    EXPECT_EQ(State().GameType()->GetWinningTeamsInOrder(*frame), (TeamOrder{2, 1, 0})) << "he was out before them";
}

TEST_F(RulesTest, TimeRunsOutAndTheTeamWithFewerDeathsWins) {
    Begin({.Mode = "time", .Players = {"Spartacus", "Thor", "Anubis", "Cupid"}, .Teams = 2});
    // Team 0 has now lost both its fighters and team 1 one of them, yet the match runs on until
    // the time is up.
    DropForGood({0, 1, 2});
    EXPECT_TRUE(Until([this] { return !State().IsPlaying(); }));
    EXPECT_EQ(State().TimeLeft, Fixed(0));
    EXPECT_EQ(Winner(), 1);
}

TEST_F(RulesTest, TimeRunsOutWhileAllLiveAndTheirKnockoutsOrderThem) {
    Begin({.Players = {"Spartacus", "Thor", "Anubis"}});
    // Knockouts equal the seat number, 0, 1 and 2, so the expected order is the seats backwards.
    for (Character& character : frame->GetAllCharacters())
        character.CharacterInfo.GeneralInfo.TotalKills = character.Fields.Player.Seat();
    frame->Global().GameState.TimeLeft = 1;
    EXPECT_TRUE(Until([this] { return !State().IsPlaying(); }));
    EXPECT_EQ(Winner(), 2);
    EXPECT_EQ(frame->Global().GameState.GameType()->GetWinningTeamsInOrder(*frame), (TeamOrder{2, 1, 0}));
}

TEST_F(RulesTest, TimeRunsOutWithoutAKnockoutAndWhoHasDoneMoreDamageWins) {
    for (const char* mode : {"time", "lives"}) {
        Begin({.Mode = mode, .Players = {"Spartacus", "Thor"}});
        // Damage is 10 for seat 0 and 11 for seat 1. With no knockouts on either side this
        // difference of one has to decide in both modes.
        for (Character& character : frame->GetAllCharacters())
            character.CharacterInfo.GeneralInfo.TotalDamageDone = 10 + character.Fields.Player.Seat();
        frame->Global().GameState.TimeLeft = 1;
        EXPECT_TRUE(Until([this] { return !State().IsPlaying(); }));
        EXPECT_EQ(Winner(), 1) << mode;
    }
}

TEST_F(RulesTest, WhoIsSavedFromHisLastFallStandsAndCanAct) {
    Begin({.Players = {"Spartacus", "Thor"}});
    Character& saved = *frame->GetAllCharacters().begin();
    CharacterModifierInfo& modifiers = saved.CharacterModifierInfo;
    // Takes the first free slot and raises the count in one step.
    modifiers.PlayerModifiers[size_t(modifiers.PlayerModifiersCount++)] = {
        .Asset_ = SimAssetDB::Find<PlayerModifierConfiguration>("SecondWind"), .FramesAlives = {1000}};
    Play();
    // Puts him on his last life, stunned, flying and far below the arena. Saving him has to undo
    // all of it: a stun of 100 frames would outlast the 60 ticks, and a velocity of 40 would carry
    // him away from the middle.
    CharacterInfo& info = saved.CharacterInfo;
    info.GeneralInfo.Lifes = 1;
    info.StunnedInfo.StunnedFrames = 100;
    info.PrimaryAnimState = PrimaryAnimState::KnockBackLoop;
    info.KnockbackInfo = {.Applied = true, .Velocity = {40, 0}};
    saved.Transform2D.Position = {0, -14};
    for (int i = 0; i < 60; ++i) Play();
    EXPECT_EQ(info.GeneralInfo.TotalDeaths, 0);
    EXPECT_LT(FixedMath::Abs(saved.Transform2D.Position.X), Fixed(1));
    EXPECT_FALSE(info.IsInPrimary());
}

TEST_F(RulesTest, BotsBesideAPlayerBringNoMoreCreatures) {
    Begin({.Mode = "survival", .Players = {"Spartacus"}, .Bots = {"Thor", "Anubis", "Cupid"}});
    EXPECT_TRUE(Until([this] { return State().Survival.CurrentWave.Number == 1; }));
    // A player alone meets five in the first wave too, as the next test shows.
    EXPECT_EQ(State().Survival.CurrentWave.TotalCreatures, 5);
}

TEST_F(RulesTest, WavesGrowUntilTheLastDefenderFalls) {
    Begin({.Mode = "survival", .Players = {"Spartacus"}});
    EXPECT_TRUE(frame->Global().GameStarted);
    const SurvivalWave& wave = State().Survival.CurrentWave;
    std::vector<int32_t> sizes;
    // The condition also does the work: before each tick it writes heavy damage on the creatures
    // and renews the defender's two frames of invulnerability.
    EXPECT_TRUE(Until([&] {
        for (Character& character : frame->GetAllCharacters()) {
            CharacterGeneralInfo& info = character.CharacterInfo.GeneralInfo;
            if (character.CreatureInfo.IsCreature) info.TotalDamage = 1000;
            else info.InvurnableFrames = 2;
        }
        EXPECT_LE(wave.MaxConcurrentCreatures.CurrentValue, wave.MaxConcurrentCreatures.TotalValue);
        // The number of sizes noted is the number of waves seen, so each wave is noted once, when
        // its number first exceeds that. The extra call at the end of Until adds nothing, as six
        // is not more than six.
        if (wave.Number > int32_t(sizes.size())) sizes.push_back(wave.TotalCreatures);
        return sizes.size() == 6;
    }));
    EXPECT_EQ(sizes, std::vector<int32_t>({5, 6, 7, 8, 11, 14}));
    DropForGood({0});
    EXPECT_FALSE(State().IsPlaying());
}
