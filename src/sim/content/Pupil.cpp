/*
 * Plays the tutorial by turning the lesson of the moment into the input for one tick. Answer
 * chooses by the kind of lesson and passes on to walking, rising, striking or practising, and a
 * strike in turn walks until the partner is within reach. No plan is kept between ticks: the
 * rhythm of the presses comes from the frame's number. The fighter is looked up once, at
 * construction, and pointed to inside the frame, so a pupil made before there is one never answers
 * with a press.
 */
#include "sim/content/Pupil.h"

#include "sim/character/EdgeGrabs.h"
#include "sim/tuning/CharacterStateData.h"

namespace vorlan::sim {

Pupil::Pupil(const Frame& frame) : frame(frame) {
    // If several characters belong to players, the last one listed is taken.
    for (const Character& character : frame.GetAllCharacters())
        if (!character.Fields.Player.IsNone()) self = &character;
}

// To the side and up, with a second jump where the first one ends.
Input Pupil::GoTo(FixedVector2 place) const {
    Input input{};
    const FixedVector2 way = place - self->Transform2D.Position;
    // Within half a unit he stops steering, or he would sway to and fro across the place.
    if (FixedMath::Abs(way.X) > Fixed(1) / 2) input.Directional.X = FixedMath::Sign(way.X);
    const CharacterStateData* state = self->CharacterState.CurrentState();
    // The state tells of a jump, the speed of other ways up. While either holds, the button is
    // kept down or the second jump is held back.
    const bool isRising =
        state && (state->StateType == CharacterStateType::Jump || self->CharacterInfo.GeneralInfo.Velocity.Y > 2);
    const bool isOnGround = self->CollisionInfo.below;  // held from there, or it becomes a hop
    // On the ground the button is down for 12 ticks of 40, such as frames 80 to 91. In the air it
    // is tapped, as a second jump needs a new press.
    if (way.Y > 1 && FixedMath::Abs(way.X) < 3)
        input.Jump = isRising || (isOnGround ? frame.Number % 40 < 12 : Taps(8));
    if (way.Y < -1 && isOnGround) input.Directional.Y = -1;  // through the platform that he stands on
    // Falling beside the arena he taps for a jump wherever the place lies, even below him.
    if (!isRising && !isOnGround && IsOverTheEdge(frame, self->Transform2D.Position)) input.Jump = Taps(8);
    return input;
}

// From below, as high as the special attack carries him.
Input Pupil::RiseTo(FixedVector2 place) const {
    // He gets under the place first, since the way up isn't steered sideways.
    if (FixedMath::Abs(place.X - self->Transform2D.Position.X) > Fixed(1) / 2) return GoTo(place);
    Input input{};
    input.Directional.Y = 1;
    input.SpecialAttack = Taps(20);
    return input;
}

Input Pupil::Strike(SimButton Input::* button, Fixed reach) const {
    const Character* partner = frame.GetCharacter(Lessons().Bots[0]);
    if (!partner) return {};
    const FixedVector2 way = partner->Transform2D.Position - self->Transform2D.Position;
    Input input = GoTo(partner->Transform2D.Position);
    // Too far off, the walk towards the partner is the whole answer. The reach counts sideways
    // only; in height the limit is 1 for all attacks.
    if (FixedMath::Abs(way.X) > reach || FixedMath::Abs(way.Y) > 1) return input;
    // With the partner at -0.5 and a faceDir of 1 the product is below 0, so he turns first and
    // strikes on a later tick. Straight above or below counts as facing.
    const bool isFacing = way.X * self->CollisionInfo.faceDir >= 0;
    // Only the direction is replaced; a jump that GoTo asked for stays.
    input.Directional = {isFacing ? Fixed(0) : FixedMath::Sign(way.X), 0};
    input.*button = isFacing && Taps(20);
    return input;
}

Input Pupil::Practise(TutorialActionTypes action) const {
    if (action == TutorialActionTypes::NormalAttack) return Strike(&Input::NormalAttack, 1);
    if (action == TutorialActionTypes::HeavyAttack) return Strike(&Input::HeavyAttack, 1);
    if (action == TutorialActionTypes::SpecialAttack) return Strike(&Input::SpecialAttack, 3);
    const Character* partner = frame.GetCharacter(Lessons().Bots[0]);
    Input input{};
    // Any action other than the three attacks is answered by defending, which he does only while
    // he stands.
    if (self->CollisionInfo.below) input.Defend = true;
    else if (partner) input = GoTo(partner->Transform2D.Position);  // back onto the arena, where he can be struck
    return input;
}

Input Pupil::Answer() const {
    // The methods below use self without a test, so this has to come first.
    if (!self) return {};
    const CharacterStateData* state = self->CharacterState.CurrentState();
    if (state && state->StateType == CharacterStateType::Hang) {  // nobody strikes whoever hangs at an edge
        Input input{};
        input.Jump = Taps(8);
        return input;
    }
    const TutorialStepInfo& lesson = Lessons().CurrentStepInfo;
    if (lesson.StepType == TutorialStepTypes::ExecuteAction) return Practise(lesson.ExecuteActionType);
    if (lesson.StepType == TutorialStepTypes::KnockoutBot) return Strike(&Input::HeavyAttack, 1);
    const TutorialWaypoint* waypoint = frame.GetTutorialWaypoint(lesson.CurrentWaypoint);
    if (!waypoint) return {};
    const FixedVector2 sign = waypoint->Transform2D.Position;
    // Where the lesson allows the special attack, the sign is taken as one to rise to; otherwise
    // walking and jumping must do.
    return Lessons().NewAllowedInput.SpecialAttack ? RiseTo(sign) : GoTo(sign);
}

}  // namespace vorlan::sim
