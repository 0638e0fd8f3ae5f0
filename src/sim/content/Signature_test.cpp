/*
 * Plays scripted presses between two fighters and checks each special by what it leaves behind:
 * damage, positions, state names and creatures. Several tests keep a frame with Remember and go
 * back to it with GoBackTo, so that variations start from the same tick. The duels at the end
 * press nothing and count how often bots use a trick on their own. State names, distances and
 * limits depend on the shipped content, so a change of tuning can fail a test here although no
 * code has changed.
 */
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterSpecialAbility.h"
#include "sim/content/Sparring.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

#include <map>
#include <set>

// The rule that each fighter breaks, in the hands of a player and in those of a bot.
namespace vorlan::sim {
namespace {

// A pointer to a member, so that Press can be told which button to hold, as with
// &Input::NormalAttack.
constexpr SimButton Input::* Special = &Input::SpecialAttack;

class SignatureTest : public Sparring {
protected:
    // The one that somebody's fighter has called, if any.
    const Character* Creature() {
        // The dead are skipped, so a creature that is still in the frame after its death counts as
        // gone. The pointer leads into the frame and should be fetched again after each Play.
        for (const Character& character : frame->GetAllCharacters())
            if (character.CreatureInfo.IsCreature && !character.CharacterInfo.GeneralInfo.IsDead) return &character;
        return nullptr;
    }
    const Attack* Blow() {
        // An attack counts only once its body is active, so waiting for this stops at the moment
        // when it can strike and its shape can be measured.
        for (const Attack& attack : frame->GetAllAttacks())
            if (attack.DynamicBody.IsActive()) return &attack;
        return nullptr;
    }
    // What a special does to the other one when its button is held for so long.
    double DamageAfter(int ticksHeld, FixedVector2 stick = {0, 0}) {
        // The two stand 1.4 apart. The 100 ticks after the button is let go leave time for the
        // blow to come and land.
        Stand(-4, -2.6);
        Play(ticksHeld, Press(stick, Special));
        Play(100, {});
        return Damage(1);
    }
};

// Whoever does nothing else is struck more often than not.
TEST_F(SignatureTest, SpartacusShieldThrowsBlowsBackButIsNoPlaceToLive) {
    Begin("Spartacus", "Thor");
    Stand(-4, -3);
    const Input shield = Press({0, -1}, Special);
    Play(40, shield);
    int thrownBack = 0, struck = 0;
    // Forty passes try the blow at forty successive moments of the raised shield. Each pass plays
    // Thor's attack, counts who was hurt, goes back to the remembered frame and moves on by a
    // single tick. Without going back, damage from earlier passes would be counted again. One pass
    // may add to both counts.
    for (int wait = 0; wait < 40; ++wait) {
        const std::unique_ptr<Frame> begun = Remember();
        Play(3, shield, Press({0, 0}, &Input::NormalAttack));
        Play(30, shield);
        thrownBack += Damage(1) > 0;
        struck += Damage(0) > 0;
        GoBackTo(*begun);
        Play(shield);
    }
    EXPECT_GT(thrownBack, 10);
    EXPECT_GT(struck, 20);
}

TEST_F(SignatureTest, WukongsStaffGrowsAndAHairBecomesASecondOne) {
    Begin("WukongJunior", "Spartacus");
    // Indexed by isHeld: 0 for a tap of 3 ticks, 1 for a button held for 120.
    double reach[2];
    for (bool isHeld : {false, true}) {
        Stand(-4, 6);
        Play(isHeld ? 120 : 3, Press({0, 0}, Special));
        TicksUntil([this] { return Blow(); }, {});
        ASSERT_EQ(State(), "StaffFalls");
        reach[isHeld] = Blow()->DynamicBody.Shape.BoxExtents.X.ToDouble();
    }
    EXPECT_GT(reach[1], reach[0] * 1.5);

    Stand(-4, 6);
    Play(3, Press({0, -1}, Special));
    Play(40, {});
    ASSERT_TRUE(Creature());
    EXPECT_EQ(Creature()->CreatureInfo.Owner, EntityRefCharacter(Of(0).EntityRef()));
    Play(3, Press({0, -1}, Special));  // not before the first is gone
    Play(40, {});
    // Counts all creatures, whereas Creature would stop at the first and hide a second one.
    int creatures = 0;
    for (const Character& character : frame->GetAllCharacters()) creatures += bool(character.CreatureInfo.IsCreature);
    EXPECT_EQ(creatures, 1);
    // Eleven seconds, by which time the creature must have gone by itself.
    Play(11 * 60, {});
    EXPECT_FALSE(Creature());
}

// The ground is searched to the left of a place and to its right.
TEST_F(SignatureTest, WhoIsOutsideCallsAsFarFromTheLeftAsFromTheRight) {
    for (const char* fighter : {"WukongJunior", "Athena"}) {
        Begin(fighter, "Spartacus");
        Play(120, {});
        const std::unique_ptr<Frame> outset = Remember();
        for (bool looksOut : {false, true}) {
            // Twelve places, 9 to 20, are tried on each side with position and facing mirrored. A
            // search of the ground that favoured one direction would give the two sides different
            // counts.
            std::map<int, int> calls;
            for (int side : {-1, 1})
                for (int place = 9; place <= 20; ++place) {
                    GoBackTo(*outset);
                    Place(0, {place * side, 1}, looksOut ? side : -side);
                    Play(22, Press({0, -1}, Special));
                    calls[side] += Creature() != nullptr;
                }
            // Without this, two counts of zero would pass as equal.
            EXPECT_GT(calls[1], 0) << fighter;
            EXPECT_EQ(calls[-1], calls[1]) << fighter << (looksOut ? " looks out" : " looks in");
        }
    }
}

TEST_F(SignatureTest, TheDjinnHoversAndItsWishesDiffer) {
    Begin("Djinn", "Spartacus");
    Stand(-2.5, 6);
    Play(3, Press({0, 1}, Special));
    Play(25, {});
    // Noted 28 ticks after the special began; 50 ticks later he must still be within 0.1 of it.
    const Fixed height = Of(0).Transform2D.Position.Y;
    EXPECT_GT(height, Fixed(2));
    Play(50, {});
    EXPECT_LT(FixedMath::Abs(Of(0).Transform2D.Position.Y - height), 0.1_fp);
    Play(3, Press({0, 0}, &Input::NormalAttack));
    Play(2, {});
    EXPECT_EQ(State(), "AirForward");

    std::set<int> wishes;
    for (int i = 0; i < 12; ++i) {
        Stand(-4, 6);
        Play(3, Press({0, 0}, Special));
        // Below 60 a blow has really come, so Blow can be read. A wish that brings none in that
        // time is left out of the set.
        if (TicksUntil([this] { return Blow(); }, {}) < 60) wishes.insert(Blow()->Fields.AttackInfo.Damage.ToInt());
        Play(70, {});
    }
    EXPECT_GE(wishes.size(), 4u);
    // The set is sorted, so its first value is the weakest wish and its last the strongest.
    EXPECT_LT(*wishes.begin(), 8);
    EXPECT_GT(*wishes.rbegin(), 9);
}

TEST_F(SignatureTest, AmaterasusMirrorReturnsWhatFliesAtHerStronger) {
    Begin("Amaterasu", "Spartacus");
    Stand(-4, 1);
    // The spear is thrown first, from five units away, and the mirror goes up 17 ticks later to
    // meet it on its way.
    Play(3, {}, Press({0, 0}, Special));
    Play(14, {});
    Play(3, Press({0, -1}, Special));
    Play(80, {});
    EXPECT_EQ(Damage(0), 0);
    EXPECT_GT(Damage(1), 9) << "a spear hurts by 9";
}

TEST_F(SignatureTest, FenrirDragsHisPreyAndHowlsWhenHeHasTakenEnough) {
    Begin("Fenrir", "Spartacus");
    Stand(-4, -2.9);
    Play(3, Press({0, 0}, &Input::Grab));
    ASSERT_LT(TicksUntil([this] { return State() == "GrabHold"; }, {}), 30);
    Play(10, {});
    Play(3, Press({1, 0}));
    // Taken before the drag so that the distance can be checked: the prey must move by more than 3
    // units before any damage is done to it.
    const double before = X(1);
    const int dragged = TicksUntil([this] { return Damage(1) > 0; }, {});
    EXPECT_LT(dragged, 60);
    EXPECT_GT(X(1) - before, 3);

    Stand(-4, 6);
    // Fenrir's howl is charged by damage taken, unlike Imoogi's flight below, which needs damage
    // done.
    IncrementValue(*frame, Of(0), CharacterSpecialAbilityTypes::DamageTaken, 1000);
    Play(3, Press({0, 0}, Special));
    EXPECT_EQ(State(), "Howl");
    Play(60, {});
    EXPECT_GT(Of(0).CharacterModifierInfo.ActiveModifier.Speed.GetValue(), Fixed(1));
    Play(620, {});
    EXPECT_EQ(Of(0).CharacterModifierInfo.ActiveModifier.Speed.GetValue(), Fixed(1));
}

TEST_F(SignatureTest, ImoogiIsADragonForAMoment) {
    Begin("Imoogi", "Spartacus");
    // The two shapes are told apart by the character data that the fighter uses at the moment.
    const auto form = [this] { return std::string(Of(0).Fields.CharacterData()->Guid); };
    Stand(-4, -1);
    IncrementValue(*frame, Of(0), CharacterSpecialAbilityTypes::DamageDone, 1000);
    Play(3, Press({0, 0}, Special));
    EXPECT_LT(TicksUntil([&] { return form() == "ImoogiDragonProperties"; }, {}), 60);
    Play(2, {});
    EXPECT_EQ(State(), "Flight");
    const int ticks = TicksUntil([&] { return form() == "ImoogiProperties"; }, {});
    EXPECT_GT(ticks, 150);
    EXPECT_LT(ticks, 200);
    EXPECT_GT(Damage(1), 0);
    Play(60, {});
    EXPECT_EQ(State(), "Idle");
    // The flight has spent the charge, which is why it is filled again below.
    EXPECT_FALSE(IsFullyCharged(Of(0)));

    IncrementValue(*frame, Of(0), CharacterSpecialAbilityTypes::DamageDone, 1000);
    Play(3, Press({0, 0}, Special));
    TicksUntil([&] { return State() == "Flight"; }, {});
    // Holding right takes him out of the arena before the flight is over. He must come back in his
    // own shape through Spawn, with invulnerability, and not as a dragon.
    TicksUntil([&] { return State() == "Spawn"; }, Press({1, 0}));  // too far
    Play(3, {});
    EXPECT_EQ(form(), "ImoogiProperties");
    EXPECT_EQ(State(), "Spawn");
    EXPECT_GT(Of(0).CharacterInfo.GeneralInfo.InvurnableFrames, 60);
}

TEST_F(SignatureTest, ImoogiIsStruckAndLostOnceWhileHeTurnsBack) {
    Begin("Imoogi", "Spartacus");
    Stand(-4, 8);
    IncrementValue(*frame, Of(0), CharacterSpecialAbilityTypes::DamageDone, 1000);
    Play(3, Press({0, 0}, Special));
    TicksUntil([&] { return State() == "Flight"; }, {});
    // Close to the end of the flight, so each of the three parts below reaches the change of shape
    // within a few ticks of this frame.
    TicksUntil([&] { return Of(0).CharacterState.FramesAlive == 165; }, {});
    const auto inFlight = Remember();
    const auto turnsBack = [&] { return Of(0).Fields.CharacterData()->Guid == "ImoogiProperties"; };

    Of(0).Transform2D.Position = {0, -8};
    // Names seat 1 as the last to have hit him, so that the knockout is credited to him.
    Of(0).Fields.HitByLastCharacter = Of(1).EntityRef();
    TicksUntil(turnsBack, {});
    // Moves each character of seat 0 and not just Of(0). Should the old and the new shape both be
    // there, both fall, and the death must still count once.
    for (Character& each : frame->GetAllCharacters())
        if (each.Fields.Player.Seat() == 0) each.Transform2D.Position = {0, -14};
    Play(5, {});
    EXPECT_EQ(Of(0).CharacterInfo.GeneralInfo.TotalDeaths, 1);
    EXPECT_EQ(Of(1).CharacterInfo.GeneralInfo.TotalKills, 1);

    int hits = 0;
    for (int wait = 0; wait < 12; ++wait) {
        GoBackTo(*inFlight);
        Play(wait, {});
        // Holds the different damage totals seen: one value if the blow missed, two if it struck
        // once, three if it struck both shapes in turn.
        std::set<double> damages;
        for (int tick = 0; tick < 30; ++tick) {
            // Keeps the opponent one unit to the left and facing him while he is still a dragon,
            // so the blow can reach him around the change.
            if (!turnsBack()) Place(1, Of(0).Transform2D.Position - FixedVector2{1, 0}, 1);
            Play(Input{}, tick < 3 ? Press({0, 0}, &Input::NormalAttack) : Input{});
            damages.insert(Damage(0));
        }
        EXPECT_LE(damages.size(), 2u) << "before the blow and after it, " << wait;
        hits += damages.size() > 1;
    }
    // If none of the twelve blows landed, the limit above would prove nothing.
    EXPECT_GT(hits, 0);

    GoBackTo(*inFlight);
    TicksUntil(turnsBack, {});
    // Ends the match in the middle of the change, when a second character of his might still be
    // there.
    frame->Global().GameState.TimeLeft = 0;
    Play(5, {});
    EXPECT_EQ(frame->CharacterCount(), 2) << "results would name him twice";
}

TEST_F(SignatureTest, TonatiuhBurnsForWhatHeHoldsBack) {
    for (FixedVector2 stick : {FixedVector2{0, 0}, {1, 0}, {0, -1}}) {
        Begin("Tonatiuh", "Spartacus");
        const double tapped = DamageAfter(3, stick);
        EXPECT_GT(tapped, 0);
        Begin("Tonatiuh", "Spartacus");  // the other one may have left the arena
        // Holding for 130 ticks has to give more than 1.4 times the damage of a tap of 3.
        EXPECT_GT(DamageAfter(130, stick), tapped * 1.4);
        EXPECT_GT(Damage(0), 3) << "he burns himself";
    }
}

TEST_F(SignatureTest, AthenasOwlFightsWhereSheSendsIt) {
    Begin("Athena", "Spartacus");
    Stand(-4, 0.5);
    Play(3, Press({1, 0}, Special));
    Play(20, {});
    ASSERT_TRUE(Creature());
    // The owl must appear well ahead of her, towards the opponent, who is 4.5 units away.
    EXPECT_GT(Creature()->Transform2D.Position.X.ToDouble() - X(), 2.5);
    Play(400, {});
    EXPECT_GT(Damage(1), 0);
}

TEST_F(SignatureTest, RaijinsBlowsGrowOnTheBeatAndTheFourthStuns) {
    Begin("Raijin", "Spartacus");
    Stand(-4, -2.8);
    std::vector<double> blows;
    double before = 0;
    for (int i = 0; i < 120 && State(1) != "Grabbed"; ++i) {
        // The first three ticks start the chain. After that the button is pressed only in states
        // whose name begins with Ring, which keeps the presses on the beat.
        Play(State().starts_with("Ring") || i < 3 ? Press({0, 0}, &Input::NormalAttack) : Input{});
        // Damage is a running total, so each rise over the last value is one blow.
        if (Damage(1) > before) blows.push_back(Damage(1) - before);
        before = Damage(1);
    }
    ASSERT_GE(blows.size(), 3u);
    EXPECT_LT(blows[0], blows[1]);
    EXPECT_LT(blows[1], blows[2]);
    EXPECT_EQ(State(1), "Grabbed");

    Stand(-4, -2.8);
    Play(3, Press({0, 0}, &Input::NormalAttack));
    Play(50, {});
    Play(3, Press({0, 0}, &Input::NormalAttack));  // too late: the first one again
    EXPECT_EQ(State(), "Jab1");
}

TEST_F(SignatureTest, FujinSwallowsOthersAndHisWindHurtsNobody) {
    Begin("Fujin", "Spartacus");
    Stand(-4, -3);
    Play(3, Press({0, 0}, Special));
    EXPECT_LT(TicksUntil([this] { return State(1) == "Absorbed"; }, {}), 20);
    EXPECT_EQ(Damage(1), 0);
    Play(6, Press({-1, 0}));
    EXPECT_LT(TicksUntil([this] { return Damage(1) > 0; }, {}), 60);
    Play(20, {});
    // Seat 1 started on Fujin's right, so ending on his left shows that the stick has turned him.
    EXPECT_LT(X(1), X()) << "he has turned round, and blown the other way";

    Begin("Fujin", "Spartacus");
    Stand(-4, -1.5);
    Play(3, Press({1, 0}, Special));
    Play(80, {});
    EXPECT_EQ(Damage(1), 0);
    // From -1.5 the wind has to push him by more than 2 units without hurting him.
    EXPECT_GT(X(1), 0.5);
}

// Who is blown out there never comes back, however fresh he is.
TEST_F(SignatureTest, FujinTakesNobodyOutOfTheArenaWithHim) {
    Begin("Fujin", "Spartacus");
    for (double height : {0.95, 2.2}) {
        Stand(6, 7);
        for (int seat : {0, 1}) Of(seat).Transform2D.Position.Y = Fixed::FromFloat(float(height));
        Play(3, Press({0, 0}, Special));
        // Both start near the right edge and the stick is held towards it, the worst case for
        // carrying somebody out.
        ASSERT_LT(TicksUntil([this] { return State(1) == "Absorbed"; }, Press({1, 0})), 20);
        EXPECT_LT(TicksUntil([this] { return Damage(1) > 0; }, Press({1, 0})), 60);
        EXPECT_TRUE(Stands());
    }
}

TEST_F(SignatureTest, AnubisComesUpBehindWhoeverStandsBeforeHim) {
    Begin("Anubis", "Spartacus");
    for (int agility : {1, 0}) {
        // The setup has changed after Begin, so Start is needed for a match that uses the new
        // value.
        setup.Players[0].PlayerConfig.Empowerments.Agility = agility;
        Start();
        for (double away : {0.9, 2.0, 3.5, 5.0}) {
            Stand(-4, -4 + away);
            Play(150, {});  // the sand has to settle
            Play(3, Press({0, -1}, Special));
            Play(45, {});
            // He started on the left facing right. Facing left with a greater X means that he has
            // come up behind the opponent and turned to him, so the attack below can land without
            // the stick.
            EXPECT_EQ(Of(0).CollisionInfo.faceDir, -1) << away;
            EXPECT_GT(X() - X(1), 0.5) << away;
            Play(3, Press({0, 0}, &Input::NormalAttack));
            Play(20, {});
            EXPECT_GT(Damage(1), 5) << "out of reach from " << away;
        }
    }
    Stand(7.5, -3);
    Play(150, {});
    Play(3, Press({0, -1}, Special));
    Play(45, {});
    EXPECT_TRUE(Stands()) << "nobody was there, nor any ground";
}

TEST_F(SignatureTest, ThorsHammerHitsAgainOnItsWayBackAndNeverFliesThroughTheFloor) {
    Begin("Thor", "Spartacus");
    for (double away : {2.0, 4.0, 6.0}) {
        Stand(-4, -4 + away);
        Play(3, Press({0, 0}, Special));
        TicksUntil([this] { return Damage(1) > 0; }, {});
        const double once = Damage(1);
        // Follows the hammer after its first hit. The total must come to nearly twice that hit,
        // which takes a second one on the way back.
        for (int tick = 0; tick < 90; ++tick) {
            Play({});
            if (Blow()) ASSERT_GT(Blow()->Transform2D.Position.Y, Fixed(0)) << away;
        }
        EXPECT_GT(Damage(1), once * 1.9) << away;
    }
}

// State is compared with the name of the state a fighter is in, so it must be spelled as in the
// content.
struct Habit {
    const char *Fighter, *State, *Against;  // the other one gives cause for it
};
class HabitsTest : public ShippedContent, public testing::WithParamInterface<Habit> {};

TEST_P(HabitsTest, BotsUseItInFourDuelsOfFive) {
    const auto [fighter, trick, against] = GetParam();
    int used = 0;
    // Twenty-five seeds give twenty-five duels, and 20 of them are four in five. A duel stops as
    // soon as the trick is seen, when the match has ended or after 7,200 ticks, which is two
    // minutes.
    for (int seed = 1; seed <= 25; ++seed) {
        const MatchSetup setup =
            PrepareMatch({.Bots = {fighter, against}, .Difficulty = "hard", .Items = false, .Seed = seed});
        const auto frame = StartMatch(setup);
        bool isUsed = false;
        for (int tick = 1; tick <= 60 * 120 && !isUsed && !frame->Global().GameState.EndgameSent; ++tick) {
            frame->Simulate({.Tick = tick}, true);
            frame->Reset();
            for (const Character& character : frame->GetAllCharacters()) {
                const CharacterStateData* state = character.CharacterState.CurrentState();
                // Creatures are left out, so the trick has to be done by a fighter. The state may
                // be null and is checked before its name is read.
                isUsed |= state && !character.CreatureInfo.IsCreature && state->StateName == trick;
            }
        }
        used += isUsed;
    }
    EXPECT_GE(used, 20) << trick;
}

// Fighter and state are joined for the test's name, since a fighter with several tricks would
// otherwise give the same name twice, which gtest doesn't accept.
INSTANTIATE_TEST_SUITE_P(Bots, HabitsTest,
    testing::Values(Habit{"WukongJunior", "Hair", "Thor"}, Habit{"WukongJunior", "StaffFalls", "Thor"},
        Habit{"Djinn", "Special", "Thor"}, Habit{"Djinn", "SpecialUp", "Thor"}, Habit{"Amaterasu", "Mirror", "Cupid"},
        Habit{"Fenrir", "ThrowForward", "Thor"}, Habit{"Fenrir", "Howl", "Thor"}, Habit{"Imoogi", "Flight", "Thor"},
        Habit{"Tonatiuh", "Noon", "Thor"}, Habit{"Athena", "SendOwl", "Thor"}, Habit{"Raijin", "Jab4", "Thor"},
        Habit{"Fujin", "BlowOut", "Thor"}, Habit{"Fujin", "Gust", "Thor"}),
    [](const auto& info) { return std::string(info.param.Fighter) + info.param.State; });

}  // namespace
}  // namespace vorlan::sim
