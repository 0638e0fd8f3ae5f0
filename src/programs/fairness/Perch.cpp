/*
 * Picks a platform and steers a fighter up to it and about on it. FindPerch chooses, IsOn tells
 * whether he has arrived, ClimbTo gives the input until then, and WayOutwards and StayOn deal with
 * its ends. Extents.X counts as half the width, and what FindPerch returns belongs to the map.
 */
#include "Perch.h"

#include "sim/kernel/FixedMath.h"
#include "sim/kernel/SimLayerMask.h"

#include <utility>

using namespace vorlan::sim;

const SimStaticCollider* FindPerch(const View& view, Perch wanted) {
    if (wanted == Perch::None) return nullptr;
    // Smaller is better, so height and distance from the middle are negated where the largest is
    // wanted. The second value only settles a tie: with two equally high platforms at X -4 and 4,
    // somebody at 1 gets the right one, 3 away instead of 5.
    const auto rank = [&](const SimStaticCollider& it) {
        const Fixed fromMiddle = FixedMath::Abs(it.Position.X), height = it.Position.Y;
        const Fixed first = wanted == Perch::Outermost ? -fromMiddle : wanted == Perch::Highest ? -height : height;
        return std::pair(first, FixedMath::Abs(it.Position.X - view.Self.Transform2D.Position.X));
    };
    const SimStaticCollider* best = nullptr;
    for (const SimStaticCollider& it : view.Frame.Map()->StaticColliders) {
        const bool isBeyond = FixedMath::Abs(it.Position.X) >= view.Edge;
        if (it.Layer != SimLayer::Platform || (isBeyond && wanted != Perch::Outermost)) continue;
        if (!best || rank(it) < rank(*best)) best = &it;
    }
    return best;
}

bool IsOn(const SimStaticCollider& perch, const Character& self) {
    const FixedVector2 way = self.Transform2D.Position - perch.Position;
    return way.Y > 0.5_fp && FixedMath::Abs(way.X) < perch.Extents.X + 0.3_fp;
}

Input ClimbTo(const SimStaticCollider& perch, const View& view) {
    const Character& self = view.Self;
    const Fixed way = perch.Position.X - self.Transform2D.Position.X;
    const bool isBelow = FixedMath::Abs(way) < perch.Extents.X - 0.3_fp;
    const bool isBeforeGap = FixedMath::Abs(self.Transform2D.Position.X) > view.Edge - 0.8_fp;
    Input input{.Directional = {isBelow ? 0 : FixedMath::ToSign(way), 0}};
    // Held while he rises, then down for two ticks of four, as a second jump needs a new press.
    if (isBelow || isBeforeGap || !self.CollisionInfo.below)
        input.Jump = self.CharacterInfo.GeneralInfo.Velocity.Y > 0 || view.Tick % 4 < 2;
    return input;
}

int WayOutwards(const SimStaticCollider& perch, const Character& self) {
    const int outwards = FixedMath::ToSign(perch.Position.X);
    // Aims 0.3 inside the end: for a platform at -6 with extent 2 that is -7.7, so from -5 the
    // answer is -1, and from -7.4 it is 0.
    const Fixed left = perch.Position.X + (perch.Extents.X - 0.3_fp) * outwards - self.Transform2D.Position.X;
    return FixedMath::Abs(left) > 0.5_fp ? FixedMath::ToSign(left) : 0;
}

Input StayOn(const SimStaticCollider& perch, const Character& self, Input input) {
    const bool walks = !input.NormalAttack && !input.HeavyAttack && !input.SpecialAttack && !input.Defend;
    if (!walks || !IsOn(perch, self)) return input;
    const Fixed place = self.Transform2D.Position.X - perch.Position.X;
    const int outwards = FixedMath::ToSign(place);
    const bool isAtEnd = FixedMath::Abs(place) > perch.Extents.X - 0.5_fp;
    // Somebody who still faces inwards keeps his stick, so that he can turn round at the end.
    if (isAtEnd && input.Directional.X == outwards && self.CollisionInfo.faceDir == outwards) input.Directional.X = 0;
    return input;
}
