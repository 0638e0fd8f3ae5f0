/*
 * Plays short matches of a shooter against Spartacus and compares the predicted hit tick with the
 * tick on which damage really arrives. Up to the go tick the match only runs in; then both
 * fighters are placed by hand, the shot is pressed one tick later, and after each simulated tick
 * the target asks for a prediction until it gets one. Each Shot in the list at the end is one such
 * match.
 */
#include "sim/bots/HitPrediction.h"
#include "sim/content/ShippedContent.h"

using namespace vorlan;
using namespace vorlan::sim;

namespace {

struct Shot {
    const char* Fighter;
    FixedVector2 Stick;
    int Side;         // where the target stands
    int TargetMoves;  // so many ticks after the shot it is put in the way, 0 if it stands there from the start
};

void PrintTo(const Shot& shot, std::ostream* stream) {
    *stream << shot.Fighter << " " << shot.Stick.Y.ToInt() << " " << shot.Side << " " << shot.TargetMoves;
}

class HitPredictionTest : public ShippedContent, public testing::WithParamInterface<Shot> {
protected:
};

// Someone shoots at a target that stands still. From the first time it sees the hit coming, the tick must be right.
TEST_P(HitPredictionTest, ForeseesTheTickOfTheHit) {
    // The prediction looks 12 ticks ahead, and a hit must be foreseen at least 6 ticks before it
    // lands.
    constexpr int TicksUntilGo = 280, TicksAhead = 12;
    const Shot& shot = GetParam();
    const MatchSetup setup = PrepareMatch({.Mode = "time", .Players = {shot.Fighter, "Spartacus"}, .Items = false});
    const std::unique_ptr<Frame> match = StartMatch(setup);
    Frame& frame = *match;
    Character *shooter = nullptr, *target = nullptr;
    int foreseen = 0, foreseenAt = 0;
    for (int tick = 1; tick <= TicksUntilGo + 150; ++tick) {
        SimTickInput input{.Tick = tick, .Seats = std::vector<SimSeatInput>(2)};
        if (tick == 1)
            for (int seat : {0, 1}) input.Seats[size_t(seat)].Payload = setup.PlayerPayload(seat);
        if (tick == TicksUntilGo) {
            for (Character& character : frame.GetAllCharacters())
                (character.Fields.Player.Seat() == 0 ? shooter : target) = &character;
            // With Side 1 the shooter stands at -2 and faces right, with the target at 2. A target
            // that moves waits at -5, behind the shooter's back, until it is put at 0.
            shooter->Transform2D.Position.X = -2 * shot.Side;
            shooter->CollisionInfo.faceDir = shot.Side;
            target->Transform2D.Position.X = (shot.TargetMoves ? -5 : 2) * shot.Side;
            // Leftover invulnerability would keep the damage at 0, and the damage is how the hit
            // is noticed.
            target->CharacterInfo.GeneralInfo.InvurnableFrames = 0;
            target->CharacterInfo.CharacterBotInfo.BotState = CharacterBotState::Attacking;  // as bots do that look out
        }
        if (tick == TicksUntilGo + 1)
            input.Seats[0].Input = WriteInput({.Directional = shot.Stick, .SpecialAttack = true});
        if (shot.TargetMoves && tick == TicksUntilGo + shot.TargetMoves) target->Transform2D.Position.X = 0;
        frame.Simulate(input, true);
        if (tick <= TicksUntilGo) continue;
        if (target->CharacterInfo.GeneralInfo.TotalDamage > 0) {
            EXPECT_EQ(foreseen, tick);
            EXPECT_GE(tick - foreseenAt, TicksAhead / 2) << "seen too late to do anything";
            return;
        }
        // The first prediction stands and isn't refreshed, so a later, better one can't hide a
        // wrong start. 0 means that nothing is seen yet.
        if (foreseen) continue;
        foreseen = PredictProjectileHit(frame, *target, TicksAhead, 5).Frame;
        foreseenAt = tick;
    }
    FAIL() << "nobody was hit";
}

INSTANTIATE_TEST_SUITE_P(Shots, HitPredictionTest,
    testing::Values(Shot{"Spartacus", {0, 0}, 1, 0}, Shot{"Cupid", {0, 0}, -1, 0}, Shot{"Cupid", {0, -1}, 1, 0},
        Shot{"Anubis", {0, 0}, -1, 0}, Shot{"Thor", {0, 0}, 1, 0}, Shot{"Thor", {0, 0}, -1, 45}));

}  // namespace
