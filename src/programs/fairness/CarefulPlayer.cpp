/*
 * Picks one tick's input by the first rule that fits: return to the arena, wait while the other is
 * outside, shield, drop from a platform, and at last attack.
 */
#include "CarefulPlayer.h"

#include "Moves.h"

#include "sim/character/Holds.h"
#include "sim/kernel/FixedMath.h"
#include "sim/kernel/SimLayerMask.h"

using namespace vorlan::sim;

static bool StrikesOrGrabs(const Character& fighter) { return IsStriking(fighter) || IsGrabbing(fighter); }

Input PlayCarefully(const View& view) {
    constexpr Fixed Reach = 1.4_fp;
    static const Move &smash = FindMove("HeavyUp"), &grab = FindMove("ThrowForward");
    const Character& self = view.Self;
    if (IsOutside(self, view.Edge)) return ComeBack(self, view.Tick);
    Character him = view.Seen;
    // Only the place is carried forward; whether he strikes is still judged from the late view.
    him.Transform2D.Position = view.PlaceByNow();
    if (IsOutside(him, view.Edge)) return {};

    const FixedVector2 way = him.Transform2D.Position - self.Transform2D.Position;
    const bool isNear = FixedMath::Abs(way.X) < Reach + 1;
    if (isNear && StrikesOrGrabs(him) && !StrikesOrGrabs(self)) return {.Defend = true};
    if (self.CollisionInfo.verticalLayer == SimLayer::Platform && way.Y < -1.5_fp) return {.Directional = {0, -1}};
    // Changes every 20 ticks: 0 to 19 smash, 20 to 39 grab.
    const Move& move = view.Tick / 20 % 2 == 0 ? smash : grab;
    if (isNear && way.Y > move.Height) return {};
    return Chase(self, him, move, Reach, view.Tick);
}
