/*
 * Measures how often hard bots get back to the arena and fails when too few do. RecoveryTest drops
 * a lone bot at fixed places beside the arena. LaunchTest watches whole fights and plays each
 * recovery on in a copy of the frame, first with scripted presses to learn whether there is a way
 * back, then with the bot thinking for itself. Only those with a known way back count, so hopeless
 * ones don't lower the score. Both run for each pair of arena and fighter.
 */
#include "sim/content/ShippedContent.h"
#include "sim/tuning/CharacterStateData.h"

#include <set>

using namespace vorlan;
using namespace vorlan::sim;

// Hard bots, put beside the arena as a blow would leave them.
class RecoveryTest : public ShippedContent, public testing::WithParamInterface<std::tuple<std::string, std::string>> {
protected:
    static std::string Fighter() { return std::get<1>(GetParam()); }
    static std::unique_ptr<Frame> NewMatch(const std::vector<std::string>& fighters, int seed) {
        return StartMatch(PrepareMatch({.Arena = std::get<0>(GetParam()),
            .Mode = "time",
            .Bots = fighters,
            .Difficulty = "hard",
            .Items = false,
            .Seed = seed}));
    }

    bool ComesBack(FixedVector2 place, FixedVector2 velocity, int seed) {
        auto match = NewMatch({Fighter()}, seed);
        Frame& frame = *match;
        int tick = 0;
        // Ticks are numbered from 1 without gaps, through the opening phase and the flight alike.
        auto play = [&] { frame.Simulate({.Tick = ++tick}, true), frame.Reset(); };
        while (frame.Global().GameState.Phase != GamePhase::Gameplay) play();
        Character& bot = *frame.GetAllCharacters().begin();
        bot.Transform2D.Position = place;
        bot.CharacterInfo.GeneralInfo.Velocity = velocity;
        // The flag still tells of the ground he stood on before he was moved.
        bot.CollisionInfo.below = false;
        // Neither dead nor standing after 360 ticks counts as not coming back.
        for (int i = 0; i < 60 * 6; ++i) {
            play();
            if (bot.CharacterInfo.GeneralInfo.IsDead) return false;
            if (bot.CollisionInfo.below) return true;
        }
        return false;
    }
};

// From all these places a jump and the special up lead back.
TEST_P(RecoveryTest, BringsBotsBackToTheArena) {
    int tries = 0, returns = 0;
    // The side mirrors the place and the sideways speed: {9, 3} becomes {-9, 3}, with a speed of
    // {-2, -2}. So he is moving outwards and down on either side.
    for (int side : {-1, 1})
        for (FixedVector2 place : {FixedVector2{9, 3}, {10, 1}, {11, 4}, {12, 6}, {9, -2}, {10, -3}})
            for (int seed = 1; seed <= 5; ++seed, ++tries)
                returns += ComesBack({place.X * side, place.Y}, {side * 2, -2}, seed);
    // Two sides, six places and five seeds make 60 tries, of which 54 must succeed: 53 would give
    // 88 in whole numbers.
    EXPECT_GE(returns * 100 / tries, 90) << returns << " of " << tries;
}

// --- Launches of real fights ------------------------------------------------------------------------------------------

// When to press what, in ticks from the launch's end.
struct WayBack {
    int Jump;
    int Special;
    int Dodge;
};
// Lies beyond the 240 ticks that Returns plays, so the button stays up. A dodge 30 ticks after
// such a special never comes either.
constexpr int Never = 1000;

class LaunchTest : public RecoveryTest {
protected:
    // Whether the bot stands or hangs on the arena again, with the others out of its way. Without a plan it thinks.
    bool Returns(const Frame& launch, EntityRefCharacter bot, const WayBack* plan) {
        // The launch itself stays untouched, so many plans can start from the same moment.
        copy->CopyFrom(launch);
        for (Character& character : copy->GetAllCharacters()) {
            CharacterBotInfo& info = character.CharacterInfo.CharacterBotInfo;
            // Only the bot in question thinks, and only without a plan; with one, its own thinking
            // would get in the way of the scripted presses.
            info.ExecuteHFSM = character.EntityRef() == bot && !plan;
            // Otherwise the presses from the moment of the launch would stay in force for those
            // who no longer think.
            info.BotInput = {};
        }
        for (int tick = 0; tick < 240; ++tick) {
            if (plan) Steer(*copy->GetCharacter(bot), *plan, tick);
            copy->Simulate({.Tick = copy->Number + 1}, true);
            copy->Reset();
            const Character* character = copy->GetCharacter(bot);
            // The character is looked up again after each tick, as it may be gone by then, which
            // counts as lost.
            if (!character || character->CharacterInfo.GeneralInfo.IsDead) return false;
            if (character->CollisionInfo.below || !character->Fields.LinkedEdgeGrab.IsNone()) return true;
        }
        return false;
    }

    // Tries up to 6 * 8 * 2 = 96 plans and stops at the first that works. A no means only that
    // none of these plans leads back, not that there is no way at all.
    bool HasWayBack(const Frame& launch, EntityRefCharacter bot) {
        for (int jump : {Never, 0, 10, 20, 30, 40})
            for (int special : {Never, 0, 10, 20, 30, 40, 50, 60})
                for (int dodge : {Never, special + 30}) {
                    const WayBack plan{jump, special, dodge};
                    if (Returns(launch, bot, &plan)) return true;
                }
        return false;
    }

    // Made once with the same two fighters as the fights below, and overwritten by each call of
    // Returns.
    std::unique_ptr<Frame> copy = NewMatch({Fighter(), "Spartacus"}, 1);

private:
    static void Steer(Character& bot, const WayBack& plan, int tick) {
        constexpr int Held = 10;
        Input& input = bot.CharacterInfo.CharacterBotInfo.BotInput;
        auto hold = [&](SimButton& button, int since) {
            // A button due at 20 is down from tick 20 to 29. It is updated on each tick, also when
            // up, so that its release is noted.
            button.Update(tick + 1, tick >= since && tick < since + Held);
        };
        hold(input.Jump, plan.Jump);
        hold(input.SpecialAttack, plan.Special);
        hold(input.Defend, plan.Dodge);
        const int home = bot.Transform2D.Position.X > 0 ? -1 : 1;
        // Up is held together with the special or the dodge, so the buttons have to be set before
        // this line reads them.
        input.Directional = {home, input.SpecialAttack || input.Defend ? 1 : 0};
    }
};

// Of the launches that leave a way back, hard bots survive most.
TEST_P(LaunchTest, BringsBotsBackWhereThereIsAWay) {
    int possible = 0, returns = 0;
    for (int seed = 1; seed <= 2; ++seed) {
        auto match = NewMatch({Fighter(), "Spartacus"}, seed);
        // Slots whose present recovery has already been counted. A recovery lasts many ticks, but
        // insert succeeds on the first only; leaving that state makes room for the next one.
        std::set<int> recovering;
        for (int tick = 1; tick <= 60 * 120 && match->Global().GameState.Phase != GamePhase::GameOver; ++tick) {
            match->Simulate({.Tick = tick}, true);
            match->Reset();
            for (const Character& bot : match->GetAllCharacters()) {
                const int slot = bot.EntityRef()._index;
                if (bot.CharacterInfo.CharacterBotInfo.BotState != CharacterBotState::Recovering)
                    recovering.erase(slot);
                else if (recovering.insert(slot).second && HasWayBack(*match, bot.EntityRef())) {
                    ++possible;
                    // Starts from the very frame in which a plan has just worked, this time
                    // without one.
                    returns += Returns(*match, bot.EntityRef(), nullptr);
                }
            }
        }
    }
    // Without this, a run with no launches would pass the next line as 0 >= 0.
    EXPECT_GE(possible, 10) << "too few to judge";
    // Multiplied out rather than divided, so nothing is rounded and a count of 0 does no harm. Of
    // 10 launches 8 must end well.
    EXPECT_GE(returns * 100, possible * 80) << returns << " of " << possible;
}

const auto Everywhere = testing::Combine(testing::Values("ruin", "shrine"), testing::ValuesIn(AllFighters()));
// Gives names such as ruin_Thor, since GoogleTest takes only letters, digits and underscores here.
constexpr auto NameOfPair = [](const auto& test) { return std::get<0>(test.param) + "_" + std::get<1>(test.param); };
INSTANTIATE_TEST_SUITE_P(Bots, RecoveryTest, Everywhere, NameOfPair);
INSTANTIATE_TEST_SUITE_P(Bots, LaunchTest, Everywhere, NameOfPair);
