/*
 * Turns what a fighter wants into the input of a single tick: run up to somebody and make a chosen
 * move, or get back to the arena after being thrown out. Chase decides between walking, jumping
 * and pressing, and leaves the pressing to Press. No state is kept between calls; the tick number
 * alone says when a button is down, so callers have to count it up by one each time.
 */
#include "Moves.h"

#include "sim/character/CharacterData.h"
#include "sim/character/Holds.h"
#include "sim/kernel/FixedMath.h"
#include "sim/tuning/EdgeGrabData.h"
#include "sim/tuning/MapConfig.h"

#include <stdexcept>

using namespace vorlan::sim;

const std::vector<Move> AllMoves = {{"Attack", &Input::NormalAttack, {0, 0}},
    {"AttackUp", &Input::NormalAttack, {0, 1}, false, 3}, {"HeavyForward", &Input::HeavyAttack, {1, 0}},
    {"HeavyUp", &Input::HeavyAttack, {0, 1}, false, 3}, {"HeavyDown", &Input::HeavyAttack, {0, -1}},
    {"Special", &Input::SpecialAttack, {0, 0}}, {"SpecialSide", &Input::SpecialAttack, {1, 0}},
    {"SpecialUp", &Input::SpecialAttack, {0, 1}, false, 4}, {"SpecialDown", &Input::SpecialAttack, {0, -1}},
    {"ThrowForward", &Input::Grab, {1, 0}}, {"ThrowBackward", &Input::Grab, {-1, 0}},
    {"AirForward", &Input::NormalAttack, {0, 0}, true, 2}, {"AirUp", &Input::NormalAttack, {0, 1}, true, 3},
    {"AirDown", &Input::NormalAttack, {0, -1}, true, 2}};

const Move& FindMove(std::string_view name) {
    for (const Move& move : AllMoves)
        if (move.Name == name) return move;
    throw std::logic_error(std::string(name));
}

// A button is down for two ticks of four, so that each press is a new one and not a single long
// hold. The side mirrors the stick: ThrowBackward with side -1 gives -1 * -1 = 1, to the right.
static Input Press(const Character& self, const Move& move, int side, int tick) {
    Input input{.Directional = {move.Stick.X * side, move.Stick.Y}};
    if (move.Button == &Input::Grab && !IsGrabbing(self)) input.Directional = {0, 0};  // the stick is for the throw
    // A stick that was only flicked would make a heavy blow of it.
    constexpr Fixed Flick = 0.17_fp;
    // Only the button is held back until then. The stick goes out at once, or its time would not
    // begin to count.
    const bool isFlicked = move.Button == &Input::NormalAttack && !move.FromAir && move.Stick.Y != 0 &&
                           self.CharacterInfo.HeavyAttackInfo.YTime < Flick;
    if (!isFlicked && !IsGrabbing(self)) input.*move.Button = tick % 4 < 2;
    return input;
}

Input Chase(const Character& self, const Character& prey, const Move& move, Fixed reach, int tick) {
    const FixedVector2 way = prey.Transform2D.Position - self.Transform2D.Position;
    const int side = FixedMath::ToSign(way.X);
    // While he holds somebody the distance no longer matters, and forwards is where he looks.
    if (IsGrabbing(self)) return Press(self, move, self.CollisionInfo.faceDir, tick);
    if (move.FromAir && self.CollisionInfo.below) return {.Directional = {side, 0}, .Jump = true};
    if (FixedMath::Abs(way.X) > reach || self.CollisionInfo.faceDir != side) return {.Directional = {side, 0}};
    return Press(self, move, side, tick);
}

bool IsStriking(const Character& fighter) {
    const CharacterStateType state = fighter.CharacterInfo.ActiveState;
    return state == CharacterStateType::NormalAttack || state == CharacterStateType::SpecialAttack;
}

static CooldownExecutionType RestOf(const Move& move) {
    if (move.Button != &Input::SpecialAttack) return CooldownExecutionType::None;
    if (move.Stick.Y != 0)
        return move.Stick.Y > 0 ? CooldownExecutionType::SpecialUp : CooldownExecutionType::SpecialDown;
    return move.Stick.X != 0 ? CooldownExecutionType::SpecialSide : CooldownExecutionType::SpecialNeutral;
}

bool IsResting(const Frame& frame, const Character& fighter, const Move& move) {
    return fighter.Fields.CharacterData()->IsCooling(frame, fighter, RestOf(move));
}

bool IsOutside(const Character& self, Fixed edge) {
    return !self.CollisionInfo.below && FixedMath::Abs(self.Transform2D.Position.X) > edge;
}

Input ComeBack(const Character& self, int tick) {
    const int inwards = self.Transform2D.Position.X > 0 ? -1 : 1;
    Input input{.Directional = {inwards, 0}};
    // A press while he still rises would waste a jump. Otherwise ticks 0 and 1 of eight press
    // jump, 4 and 5 press the upward special if he is below -1 and jump again if not, and the rest
    // let go.
    if (self.CharacterInfo.GeneralInfo.Velocity.Y > 0 || tick % 4 >= 2) return input;
    const bool isDeep = self.Transform2D.Position.Y < -1;
    const bool rises = isDeep && tick % 8 >= 4;  // once no jump is left
    if (rises) input.Directional.Y = 1;
    (rises ? input.SpecialAttack : input.Jump) = true;
    return input;
}

FixedVector2 EdgeOf(const Frame& frame) {
    const EdgeGrabInfoData& ledge = frame.RuntimeConfig().MapConfig->EdgeGrabData->Locations.at(0);
    // One ledge stands for both sides, so the ground is taken as symmetric about X 0: a ledge at
    // (-8, 0) gives about (7.65, 0.6).
    return {FixedMath::Abs(ledge.Location.X) - 0.35_fp, ledge.Location.Y + 0.6_fp};
}
