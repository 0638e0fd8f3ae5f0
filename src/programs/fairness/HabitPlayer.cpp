/*
 * Turns a habit into one input for each tick. Hanging, being outside, holding somebody and being
 * in primary come first and drop what was planned; otherwise the next planned input is taken, and
 * the other one is looked at again once the plan is empty. Then Judge names the situation, Answer
 * fits the habit's answer to side and edge, and Begin fills the plan from which Next takes. Play
 * has to be called once a tick, since plan, pause and ledge counter are all counted in calls.
 */
#include "HabitPlayer.h"

#include "Moves.h"
#include "Perch.h"

#include "sim/character/Holds.h"
#include "sim/kernel/FixedMath.h"
#include "sim/kernel/SimLayerMask.h"

#include <algorithm>
#include <utility>

using namespace vorlan::sim;

static int Inwards(const Character& self) { return self.Transform2D.Position.X > 0 ? -1 : 1; }
static Fixed FromMiddle(const Character& self) { return FixedMath::Abs(self.Transform2D.Position.X); }
// Within one unit of the middle he lets go of the stick, or he would step to and fro across it.
static Input ToMiddle(const Character& self) {
    return FromMiddle(self) > 1 ? Input{.Directional = {Inwards(self), 0}} : Input{};
}

Input HabitPlayer::Play(const View& view) {
    const SimStaticCollider* perch = FindPerch(view, habit.StaysOn);
    // Planned inputs go through StayOn too, at each tick and not just when an answer begins.
    return perch ? StayOn(*perch, view.Self, Choose(view, perch)) : Choose(view, nullptr);
}

Input HabitPlayer::Choose(const View& view, const SimStaticCollider* perch) {
    const Character& self = view.Self;
    const CharacterInfo& info = self.CharacterInfo;
    CountBlows(self);
    const bool isHanging = info.ActiveState == CharacterStateType::Hang;
    // Whoever is on his own platform doesn't count as outside, even where it reaches beyond the
    // edge.
    const bool isOutside = IsOutside(self, view.Edge) && !(perch && IsOn(*perch, self));
    // An answer begun earlier no longer fits here, and its rest would otherwise be played once he
    // is free again.
    if (isHanging || isOutside || IsGrabbing(self) || info.IsInPrimary()) plan.clear();
    // Jump is pressed in bursts: at counts 1 and 2, then at 16 to 18, 32 to 34 and so on. The
    // count isn't reset between ledges, so a later one may begin in the middle of a gap.
    if (isHanging) return {.Jump = ++ticksOnLedge % 16 < 3};
    if (isOutside) return ComeBack(self, view.Tick);
    if (IsGrabbing(self)) return {.Directional = {-Inwards(self), 0}};   // throws him out
    if (info.IsInPrimary()) return {.Directional = {Inwards(self), 1}};  // flies less far
    if (!plan.empty()) return Next();
    if (IsStriking(self)) return {};
    if (perch && !IsOn(*perch, self)) return ClimbTo(*perch, view);
    if (habit.StaysOn == Perch::Outermost)
        if (const int outwards = WayOutwards(*perch, self)) return {.Directional = {outwards, 0}};
    // Comes before the check for death, so he goes on answering even while the other one is dead.
    // The way he is given points to the middle, which makes that his side.
    if (habit.IsBlind) return Answer(view, Situation::Close, {Inwards(self), 0});
    if (view.Seen.CharacterInfo.GeneralInfo.IsDead) return ToMiddle(self);

    const FixedVector2 place = habit.Leads ? view.PlaceByNow() : view.Seen.Transform2D.Position;
    const FixedVector2 way = place - self.Transform2D.Position;
    const Situation situation = Judge(view, way);
    const bool canDrop = !perch && self.CollisionInfo.verticalLayer == SimLayer::Platform;
    // Drops through a platform to somebody more than 1.5 units below. The comparison rests on the
    // order of Situation: it leaves out Outside, OnLedge, Above and Blocks, so new entries must be
    // put in with care.
    if (canDrop && way.Y < -1.5_fp && situation >= Situation::Strikes) return {.Directional = {0, -1}};
    return Answer(view, situation, way);
}

// A blow counts once, at the tick in which it starts, however long it lasts. The pause is kept
// full during the blow and runs down afterwards: with a Pause of 14, the first tick after it has
// 13 left and the fourteenth has 0.
void HabitPlayer::CountBlows(const Character& self) {
    const bool struck =
        std::exchange(strikes, IsStriking(self) || self.CharacterInfo.ActiveState == CharacterStateType::Grab);
    if (strikes && !struck) ++blows;
    pauseLeft = strikes ? habit.Pause : std::max(pauseLeft - 1, 0);
}

// Every second time the other one of two that he takes in turn, and nothing while he waits.
int HabitPlayer::ChooseMove(const View& view, int usual) const {
    // Turns go by blows that really started, not by presses: one that comes to nothing leaves the
    // same move next. The first blow is the usual one, the second is Other.
    const int move = habit.Other >= 0 && blows % 2 == 1 ? habit.Other : usual;
    const auto isResting = [&](const Move& needed) { return IsResting(view.Frame, view.Self, needed); };
    // With Rise he also needs the upward special to get into the air, so that one has to be ready
    // as well.
    const bool waits = habit.Waits && (isResting(AllMoves[size_t(move)]) ||
                                          (habit.GoesUp == Ascent::Rise && isResting(FindMove("SpecialUp"))));
    return waits || pauseLeft > 0 ? AnswerOf(habit.Meanwhile) : move;
}

// The order of the checks decides, as several may hold at once. Distances are sideways only and
// limits are exclusive: with Close 15 and Near 40, 1.4 units is Close, 1.5 is Near and 4.0 is Far.
// Blocks reaches half a unit further than Close, here up to 2.0.
Situation HabitPlayer::Judge(const View& view, FixedVector2 way) const {
    const CharacterInfo& him = view.Seen.CharacterInfo;
    const Fixed distance = FixedMath::Abs(way.X), close = Fixed(habit.Close) / 10, near = Fixed(habit.Near) / 10;
    if (him.ActiveState == CharacterStateType::Hang) return Situation::OnLedge;
    if (IsOutside(view.Seen, view.Edge)) return Situation::Outside;
    if (him.GeneralInfo.InvurnableFrames > 20) return Situation::Invulnerable;
    if (way.Y > 1.2_fp && distance < 1.6_fp) return Situation::Above;
    if (him.ActiveState == CharacterStateType::Block && distance < close + 0.5_fp) return Situation::Blocks;
    if (him.IsInPrimary() && distance < 3) return Situation::IsStruck;
    if (IsStriking(view.Seen) && distance < 3) return Situation::Strikes;
    return distance < close ? Situation::Close : distance < near ? Situation::Near : Situation::Far;
}

Input HabitPlayer::Answer(const View& view, Situation situation, FixedVector2 way) {
    const Character& self = view.Self;
    const int side = way.X >= 0 ? 1 : -1;
    const Input toHim{.Directional = {side, 0}};
    const bool looksAway = self.CollisionInfo.faceDir != side;
    int answer = habit.Answers[size_t(situation)];
    // Manners skip this, so pauses and turns hold back moves alone. A move may come back as the
    // manner for meanwhile, which is why isMove is worked out afterwards.
    if (size_t(answer) < AllMoves.size()) answer = ChooseMove(view, answer);
    const bool isMove = size_t(answer) < AllMoves.size();

    if (situation == Situation::Outside || situation == Situation::OnLedge) {
        if (answer == AnswerOf(Manner::Approach)) {
            // He would follow the other one over the edge, so he just turns to him where he is.
            answer = AnswerOf(Manner::Stand);
        } else if (isMove || answer == AnswerOf(Manner::Stand)) {
            // One step from where he comes up
            const Fixed left = (view.Edge - 1) * side - self.Transform2D.Position.X;
            // He waits one unit inside the edge on the other one's side. With an edge at 8 that is
            // 7, and anywhere from 6.4 to 7.6 is near enough, so he doesn't jitter around it.
            if (self.CollisionInfo.below && FixedMath::Abs(left) > 0.6_fp)
                return {.Directional = {left > 0 ? 1 : -1, 0}};
            if (looksAway) return toHim;
            const bool isFar = FixedMath::Abs(way.X) > 2.4_fp || FixedMath::Abs(way.Y) > 1.6_fp;
            // Somebody on the ledge is struck at whatever the distance, somebody in the air
            // outside only within 2.4 units sideways and 1.6 in height.
            if (!isMove || (situation == Situation::Outside && isFar)) return {};
        }
    } else if (isMove && looksAway) {
        const Move& move = AllMoves[size_t(answer)];
        // Moves on the ground without up or down go where he faces, so he turns first and the move
        // is chosen anew at the next tick.
        if (!move.FromAir && move.Stick.Y == 0) return toHim;
    }
    Begin(answer, view, side);
    return Next();
}

// Needs a plan that isn't empty. Each way through Begin therefore has to hold at least one tick.
Input HabitPlayer::Next() {
    const Input input = plan.front();
    plan.pop_front();
    return input;
}

void HabitPlayer::Begin(int answer, const View& view, int side) {
    const size_t move = size_t(answer);
    if (move < AllMoves.size()) BeginMove(move, view, side);
    else Begin(Manner(move - AllMoves.size()), view, side);
}

void HabitPlayer::GoUp(int side) {
    if (habit.GoesUp == Ascent::Rise) Hold(3, {.Directional = {0, 1}, .SpecialAttack = true});
    else Hold(10, {.Directional = {side, 0}, .Jump = true});
    // With a jump and Falls of 15 the button comes after 10 + 15 = 25 ticks. With 0 nothing is
    // added here.
    Hold(size_t(habit.Falls), {.Directional = {side, 0}});
}

void HabitPlayer::BeginMove(size_t number, const View& view, int side) {
    const Move& move = AllMoves[number];
    const bool stands = view.Self.CollisionInfo.below;
    if (stands && habit.GoesUp != Ascent::None) {
        GoUp(side);
    } else if (move.FromAir && stands) {
        Hold(3, {.Directional = {side, 0}, .Jump = true});
        Hold(4, {.Directional = {side, 0}});
    } else if (!move.FromAir && !stands && move.Button != &Input::SpecialAttack) {
        // A move for the ground can't start in the air, so he steers for one tick and is asked
        // again until he has landed.
        return Hold(1, {.Directional = {side, 0}});
    } else if (move.Button == &Input::NormalAttack && !move.FromAir && move.Stick.Y != 0) {
        // A stick that was only flicked would make a heavy blow of it.
        Hold(11, {.Directional = {0, move.Stick.Y}});
    }
    // The sticks in AllMoves are written for facing right, and side mirrors them.
    Input press{.Directional = {move.Stick.X * side, move.Stick.Y}};
    if (move.Button == &Input::Grab) press.Directional = {0, 0};
    press.*move.Button = true;
    Hold(3, press);
    // Press and release take 9 ticks in which nothing new is judged, or 20 if the stick was held
    // for 11 before.
    Hold(6, {});
}

void HabitPlayer::Begin(Manner manner, const View& view, int side) {
    const Character& self = view.Self;
    const Input toHim{.Directional = {side, 0}}, away{.Directional = {-side, 0}}, shield{.Defend = true};
    // If he stands on the far side of the middle from his back, stepping back leads inwards and
    // there is room whatever the distance.
    auto hasRoomBehind = [&](int least) { return FromMiddle(self) < view.Edge - least || Inwards(self) == -side; };
    switch (manner) {
        case Manner::Approach:
            // Answers of one tick are judged afresh at the next, while the longer ones below are
            // played out unless Choose clears them.
            return Hold(1, toHim);
        case Manner::Stand:
            return Hold(1, self.CollisionInfo.faceDir != side ? toHim : Input{});
        case Manner::StepBack:
            return Hold(1, hasRoomBehind(1) ? away : Input{});
        case Manner::Shield:
            return Hold(10, shield);
        case Manner::ShieldAndGrab:
            Hold(10, shield);
            Hold(3, {.Grab = true});
            return Hold(1, {});
        case Manner::ShieldAndSmashUp:
            Hold(10, shield);
            Hold(3, {.Directional = {0, 1}, .HeavyAttack = true});
            return Hold(1, {});
        case Manner::JumpOver:
            Hold(10, {.Directional = {side, 0}, .Jump = true});
            return Hold(14, toHim);
        case Manner::JumpAway: {
            // Without three units of room he jumps straight up, as going back would take him over
            // the edge.
            const FixedVector2 back{hasRoomBehind(3) ? -side : 0, 0};
            Hold(10, {.Directional = back, .Jump = true});
            return Hold(14, {.Directional = back});
        }
        case Manner::RollForward:
        case Manner::RollBack:
            Hold(1, shield);
            Hold(3, {.Directional = {manner == Manner::RollForward ? side : -side, 0}, .Defend = true});
            return Hold(12, {});
        case Manner::ToMiddle:
            return Hold(1, ToMiddle(self));
        case Manner::Dance:
            Hold(9, away);
            return Hold(4, toHim);
    }
}

static PlayerEmpowerments PowersOf(TalentTreeGroupType talent) {
    return {.Attack = talent == TalentTreeGroupType::Attack,
        .Defence = talent == TalentTreeGroupType::Defence,
        .Agility = talent == TalentTreeGroupType::Agility};
}

Score Play(Duels duels, const Habit& habit) {
    duels.Talents = PowersOf(habit.Talent);
    // Each call of the outer function makes a new player, so no plan or count of blows passes from
    // one duel to another.
    return Play(
        duels, [&] { return [player = HabitPlayer(habit)](const View& view) mutable { return player.Play(view); }; });
}
