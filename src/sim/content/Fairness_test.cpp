/*
 * Plays scripted duels and duels of bots and sets bounds to what comes of them: how long one
 * repeated move holds somebody, what a full shield stands, whether the seat matters, and how bots
 * act after a stun and while they turn. The scripts read the frame and write the buttons of the
 * next tick from it; the bots play by themselves from numbered seeds and are only watched. Limits
 * for bots are counts over all duels of a test, so they have to be set anew when the number of
 * duels changes.
 */
#include "sim/character/Holds.h"
#include "sim/content/ShippedContent.h"
#include "sim/content/Sparring.h"

#include <algorithm>
#include <map>

using namespace vorlan;
using namespace vorlan::sim;

class FairnessTest : public ShippedContent, public testing::WithParamInterface<std::string> {
protected:
    // On this tick the fighters are put in their places; from the next one on they press buttons
    // and are measured.
    static constexpr int TicksUntilGo = 280;

    // The one at `seat`, who may be away.
    static Character* At(Frame& frame, int32_t seat) {
        for (Character& character : frame.GetAllCharacters())
            if (character.Fields.Player.Seat() == seat) return &character;
        return nullptr;
    }

    // Runs after the other and presses the same button as often as it can.
    static Input Chase(const Character& hunter, const Character& prey, SimButton Input::* button, FixedVector2 stick) {
        const Fixed way = prey.Transform2D.Position.X - hunter.Transform2D.Position.X;
        const int side = FixedMath::ToSign(way);
        Input input{};
        // With the hunter at -2 and the prey at -1, `way` and `side` are 1, and he presses if he
        // looks right. Once the prey is behind him, at -3, `side` is -1, and he has to turn first.
        if (FixedMath::Abs(way) > Fixed(3) / 2 || hunter.CollisionInfo.faceDir != side) {
            input.Directional = {side, 0};
        } else {
            // The stick is given as for somebody who looks right, so {1, 0} becomes {-1, 0} when
            // the prey is on the left.
            input.Directional = {stick.X * side, stick.Y};
            input.*button = true;
        }
        return input;
    }

    // The most ticks on end for which somebody who tries to jump away could do nothing.
    static int LongestHelplessness(const std::string& fighter, SimButton Input::* button, FixedVector2 stick) {
        const MatchSetup setup = PrepareMatch({.Mode = "time", .Players = {fighter, "Spartacus"}, .Items = false});
        const std::unique_ptr<Frame> match = StartMatch(setup);
        Frame& frame = *match;
        int longest = 0, current = 0;
        for (int tick = 1; tick <= TicksUntilGo + 600; ++tick) {
            Character *hunter = At(frame, 0), *prey = At(frame, 1);
            SimTickInput input{.Tick = tick, .Seats = std::vector<SimSeatInput>(2)};
            if (tick == 1)
                for (int seat : {0, 1}) input.Seats[size_t(seat)].Payload = setup.PlayerPayload(seat);
            if (tick == TicksUntilGo) {
                // Each run starts alike: a unit apart, the prey with 60 damage and without
                // protection, so that the first blow can count.
                hunter->Transform2D.Position.X = -2;
                prey->Transform2D.Position.X = -1;
                prey->CharacterInfo.GeneralInfo.TotalDamage = 60;
                prey->CharacterInfo.GeneralInfo.InvurnableFrames = 0;
            }
            // Buttons go in on every other tick only. In between both let go, which makes each
            // press a new one.
            if (tick > TicksUntilGo && tick % 2 == 0) {
                input.Seats[0].Input = WriteInput(Chase(*hunter, *prey, button, stick));
                input.Seats[1].Input = WriteInput({.Directional = {1, 0}, .Jump = true});
            }
            frame.Simulate(input, true);
            if (tick <= TicksUntilGo) continue;
            const CharacterInfo& info = prey->CharacterInfo;
            // A move that drives him out doesn't hold him, so the count ends with what there was
            // until then.
            if (info.GeneralInfo.IsDead) break;
            const bool isHelpless = info.IsInPrimary() || info.FreezeFrameData.IsFreezing();
            // A single free tick starts the count again: 20 helpless ticks, a free one and 35 more
            // give 35.
            current = isHelpless ? current + 1 : 0;
            longest = std::max(longest, current);
        }
        return longest;
    }
};

TEST_P(FairnessTest, NoBlowRepeatedHoldsSomebodyForGood) {
    int longest = 0;
    for (SimButton Input::* button : {&Input::NormalAttack, &Input::SpecialAttack, &Input::HeavyAttack, &Input::Grab})
        for (FixedVector2 stick : {FixedVector2{0, 0}, {1, 0}, {0, 1}, {0, -1}}) {
            const int ticks = LongestHelplessness(GetParam(), button, stick);
            // Three seconds at sixty ticks each.
            EXPECT_LT(ticks, 180) << "stick " << stick.X.ToInt() << ", " << stick.Y.ToInt();
            longest = std::max(longest, ticks);
        }
    // A move that misses stays below the limit as well, so at least one of the sixteen runs has to
    // hold him for more than half a second.
    EXPECT_GT(longest, 30) << "nothing has hit";
}

INSTANTIATE_TEST_SUITE_P(
    Fighters, FairnessTest, testing::ValuesIn(AllFighters()), [](const auto& info) { return info.param; });

class FreshShieldTest : public Sparring, public testing::WithParamInterface<std::string> {};

TEST_P(FreshShieldTest, SurvivesAnySmash) {
    for (const FixedVector2 stick : {FixedVector2{1, 0}, {0, -1}}) {
        Begin(GetParam(), "WukongJunior");  // nobody's shield is weaker
        Stand(-0.6, 0.6);
        const Fixed fresh = Of(1).CharacterInfo.GeneralInfo.ShieldAmount;
        Fixed worst = fresh;
        for (int tick = 0; tick < 60; ++tick) {
            // The smash is pressed for two ticks and let go, while the shield is up from the same
            // first tick to the end.
            Play(tick < 2 ? Press(stick, &Input::HeavyAttack) : Input{}, {.Defend = true});
            // The lowest value counts, so it doesn't matter what becomes of the shield after the
            // blow.
            worst = FixedMath::Min(worst, Of(1).CharacterInfo.GeneralInfo.ShieldAmount);
        }
        EXPECT_GT(worst, 0) << stick.X.ToInt();
        // A shield fades while it is held, so a small loss proves nothing; it takes more than 12
        // to count as a hit.
        EXPECT_LT(worst, fresh - 12) << "it was not hit";
    }
}

INSTANTIATE_TEST_SUITE_P(
    Fighters, FreshShieldTest, testing::ValuesIn(AllFighters()), [](const auto& info) { return info.param; });

struct Encounter {
    const char *One, *Other;
    // What each holds for the first three ticks: the first these, the other the answers.
    Input Presses, Answers;
};

class SeatsTest : public Sparring, public testing::WithParamInterface<Encounter> {
protected:
    struct Outcome {
        // Without a sign, so that a fighter can be compared with himself on the other side.
        double Damage, Way;  // out of the middle
        bool IsHeld;
    };
    // Copies plain values out, because the second meeting begins a new match. It hides the
    // function of the same name in Sparring, which is therefore called by its full name.
    Outcome Of(int seat) {
        const Character& fighter = Sparring::Of(seat);
        return {Damage(seat), std::abs(X(seat)), IsGrabbed(fighter) || IsAbsorbed(fighter)};
    }
};

// Both reach each other on the same tick.
TEST_P(SeatsTest, DecideNothing) {
    const auto& [one, other, presses, answers] = GetParam();
    const auto meet = [&](const char* first, const char* second, const Input& ofFirst, const Input& ofSecond) {
        Begin(first, second);
        Stand(-0.6, 0.6);
        Play(3, ofFirst, ofSecond);
        Play(30, {}, {});
    };
    meet(one, other, presses, answers);
    const Outcome expected[] = {Of(0), Of(1)};
    // The same meeting with the seats changed. Who sat at 0 now sits at 1, hence the `1 - seat`
    // below.
    meet(other, one, answers, presses);
    for (int seat : {0, 1}) {
        const Outcome outcome = Of(1 - seat);
        EXPECT_EQ(outcome.Damage, expected[seat].Damage) << seat;
        EXPECT_NEAR(outcome.Way, expected[seat].Way, 0.2) << seat;
        EXPECT_FALSE(outcome.IsHeld || expected[seat].IsHeld) << seat;
    }
    // If neither is struck, they have to be pushed apart, from 0.6 out of the middle to more than
    // 1; otherwise they would stand as before and the same would come again.
    const bool isStruck = expected[0].Damage + expected[1].Damage > 0;
    EXPECT_TRUE(isStruck || expected[0].Way > 1) << "they would go on grabbing";
}

INSTANTIATE_TEST_SUITE_P(Grabs, SeatsTest,
    testing::Values(Encounter{"Spartacus", "Thor", {.Grab = true}, {.Grab = true}},
        Encounter{"Fujin", "Fujin", {.SpecialAttack = true}, {.SpecialAttack = true}},
        Encounter{"Fujin", "Cupid", {.SpecialAttack = true}, {.Directional = {0, -1}, .HeavyAttack = true}}));

using StunsEndTest = ShippedContent;

// Who only stands there when his stun ends beside somebody is struck again.
TEST_F(StunsEndTest, HardBotsDefendThemselvesAtOnce) {
    constexpr int Soon = 12;  // ticks
    auto isWaiting = [](const Character& bot) {
        using enum CharacterStateType;
        // What counts as no answer: besides idling, walking and landing also the states of being
        // thrown about, which are none of his own doing.
        constexpr CharacterStateType Idle[] = {None, Walk, Fall, Land, Flinch, KnockbackStart, KnockbackLoop};
        return std::ranges::find(Idle, bot.CharacterInfo.ActiveState) != std::end(Idle);
    };
    int answers = 0, waits = 0;
    const std::vector<std::string> fighters = AllFighters();
    for (size_t seed = 1; seed <= 3 * fighters.size(); ++seed) {
        // With ten fighters, seed 3 pairs number 3 with number (5 * 3 + 1) % 10 = 6.
        const std::string &one = fighters[seed % fighters.size()], &other = fighters[(5 * seed + 1) % fighters.size()];
        const auto match =
            StartMatch(PrepareMatch({.Bots = {one, other}, .Difficulty = "hard", .Items = false, .Seed = int(seed)}));
        // Both maps go by the fighter's index in the frame. This one holds an entry from the end
        // of a stun until it is settled what he made of it.
        std::map<int, int> freeSince;
        std::map<int, bool> wasStunned;
        for (int tick = 1; tick <= 60 * 90 && !match->Global().GameState.EndgameSent; ++tick) {
            match->Simulate({.Tick = tick}, true);
            match->Reset();
            for (const Character& bot : match->GetAllCharacters()) {
                const int place = bot.EntityRef()._index;
                const bool isStunned = bot.CharacterInfo.IsInKnockback();
                const Character* other = match->GetCharacter(bot.CharacterInfo.CharacterBotInfo.Targets.Opponent);
                // True on the tick in which the stun ends. The exchange has to stay in front:
                // behind another condition it would be skipped on some ticks, and the old value
                // would be out of date.
                if (std::exchange(wasStunned[place], isStunned) && !isStunned && other &&
                    FixedVector2::Distance(other->Transform2D.Position, bot.Transform2D.Position) < 2)
                    freeSince[place] = tick;
                const auto free = freeSince.find(place);
                if (free == freeSince.end()) continue;
                const bool isCaught = isStunned || IsGrabbed(bot);
                const bool isOver = isCaught || !isWaiting(bot) || tick - free->second > Soon;
                if (!isOver) continue;
                // Free at tick 100, he has answered if he does something by tick 112, and has
                // waited if he does nothing until 113. Who is stunned or grabbed again before that
                // counts as neither.
                if (!isCaught) ++(isWaiting(bot) ? waits : answers);
                freeSince.erase(free);
            }
        }
    }
    // Without cases the comparison below would pass with 0 against 0.
    EXPECT_GT(answers, 10);
    EXPECT_GE(answers, 2 * waits);
}

class PoiseTest : public ShippedContent {
protected:
    // The ticks in which each bot of so many duels turns round.
    static std::vector<std::vector<int>> PlayDuels(const char* arena, const char* difficulty, size_t count) {
        const std::vector<std::string> fighters = AllFighters();
        std::vector<std::vector<int>> turns;
        for (size_t seed = 1; seed <= count; ++seed) {
            // When the seed is a multiple of the number of fighters both indices are 0, and a
            // fighter meets himself.
            const std::string &one = fighters[seed % fighters.size()], &other = fighters[5 * seed % fighters.size()];
            const auto match = StartMatch(PrepareMatch(
                {.Arena = arena, .Bots = {one, other}, .Difficulty = difficulty, .Items = false, .Seed = int(seed)}));
            std::map<int, std::pair<int, std::vector<int>>> bots;  // where each looks, and his turns
            for (int tick = 1; tick <= 60 * 60 && !match->Global().GameState.EndgameSent; ++tick) {
                match->Simulate({.Tick = tick}, true);
                match->Reset();
                for (const Character& bot : match->GetAllCharacters()) {
                    auto& [side, ticks] = bots[bot.EntityRef()._index];
                    // `side` starts at 0, which is the opposite of neither direction, so the first
                    // tick doesn't pass for a turn.
                    if (std::exchange(side, bot.CollisionInfo.faceDir) == -bot.CollisionInfo.faceDir)
                        ticks.push_back(tick);
                }
            }
            for (auto& [place, bot] : bots) turns.push_back(std::move(bot.second));
        }
        return turns;
    }

    // How often a bot turns round so many times within so many ticks.
    static int Count(const std::vector<std::vector<int>>& turns, size_t times, int ticks) {
        int count = 0;
        for (const std::vector<int>& each : turns)
            for (size_t last = times - 1; last < each.size(); ++last) {
                if (each[last] - each[last - times + 1] > ticks) continue;
                ++count;
                // No turn is counted in two groups. For turns at 10, 12, 14 and 40, two times
                // within 5 ticks, 10 and 12 make one group; the next would be 14 and 40, too far
                // apart, so the count is 1.
                last += times - 1;
            }
        return count;
    }
};

// Somebody who turns round every few ticks seems to stand in two places.
TEST_F(PoiseTest, BotsDontFlicker) {
    const auto turns = PlayDuels("ruin", "hard", 13);
    // A turn and back within 5 ticks is one flicker, and the limit is for all thirteen duels
    // together.
    EXPECT_LT(Count(turns, 2, 5), 250);
}

// Where there is little room, and mostly somebody in the way. Beginners stroll most.
TEST_F(PoiseTest, BotsDontTwitchWhileTheyStroll) {
    const auto turns = PlayDuels("fang", "easy", 26), ofBeginners = PlayDuels("ruin", "beginner", 26);
    // Nine turns within two seconds are more than strolling to and fro calls for.
    EXPECT_LT(Count(turns, 9, 120), 35);
    EXPECT_LT(Count(ofBeginners, 9, 120), 5);
}
