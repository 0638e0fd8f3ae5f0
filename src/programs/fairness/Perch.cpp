#include "Perch.h"

#include "sim/kernel/FixedMath.h"
#include "sim/kernel/SimLayerMask.h"

using namespace vorlan::sim;

const SimStaticCollider* FindPerch(const View& view, Perch wanted) {
    if (wanted == Perch::None) return nullptr;
    const SimStaticCollider* best = nullptr;
    auto distance = [&](const SimStaticCollider& it) {
        return FixedMath::Abs(it.Position.X - view.Self.Transform2D.Position.X);
    };
    auto isBetter = [&](const SimStaticCollider& it) {
        if (it.Position.Y == best->Position.Y) return distance(it) < distance(*best);
        return (it.Position.Y > best->Position.Y) == (wanted == Perch::Highest);
    };
    for (const SimStaticCollider& it : view.Frame.Map()->StaticColliders)
        if (it.Layer == SimLayer::Platform && FixedMath::Abs(it.Position.X) < view.Edge && (!best || isBetter(it)))
            best = &it;
    return best;
}

bool IsOn(const SimStaticCollider& perch, const Character& self) {
    const FixedVector2 way = self.Transform2D.Position - perch.Position;
    return way.Y > 0.5_fp && FixedMath::Abs(way.X) < perch.Extents.X + 0.3_fp;
}

Input ClimbTo(const SimStaticCollider& perch, const Character& self, int tick) {
    const Fixed way = perch.Position.X - self.Transform2D.Position.X;
    const bool isBelow = FixedMath::Abs(way) < perch.Extents.X - 0.3_fp;
    Input input{.Directional = {isBelow ? 0 : FixedMath::ToSign(way), 0}};
    if (isBelow || !self.CollisionInfo.below)
        input.Jump = self.CharacterInfo.GeneralInfo.Velocity.Y > 0 || tick % 4 < 2;
    return input;
}

Input StayOn(const SimStaticCollider& perch, const Character& self, Input input) {
    const bool walks = !input.NormalAttack && !input.HeavyAttack && !input.SpecialAttack && !input.Defend;
    if (!walks || !IsOn(perch, self)) return input;
    const Fixed place = self.Transform2D.Position.X - perch.Position.X;
    const int outwards = FixedMath::ToSign(place);
    const bool isAtEnd = FixedMath::Abs(place) > perch.Extents.X - 0.5_fp;
    if (isAtEnd && input.Directional.X == outwards && self.CollisionInfo.faceDir == outwards) input.Directional.X = 0;
    return input;
}
