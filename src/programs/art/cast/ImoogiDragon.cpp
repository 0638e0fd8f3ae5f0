/*
 * Turns the finished Imoogi into a flying dragon with its own skeleton, mesh, poses and move.
 * MakeImoogiDragon copies Imoogi, lays the joints out anew in an upright bind pose and only then
 * has the parts built, because they are placed by subtracting joint positions. Of the old mesh
 * only the enlarged head survives; body, limbs and pearl are modelled along one shared curve. The
 * pose function is handed over as carry and turns poses made for two legs into a coiling flight,
 * reading the legs before it overwrites them.
 */
#include "programs/art/Fighters.h"

#include <algorithm>
#include <cmath>

namespace vorlan::art {

// ---- ImoogiDragon: what Imoogi becomes for a while. His twigs are golden antlers now, and the water lets go of the pearl.
// Bind pose upright: neck and head above the hips, the left leg is the tail, the right one both hind legs. ----
static Parts ImoogiDragonsParts(const std::vector<vec3>& joints, const Parts& imoogi) {
    Parts parts;
    for (Part p : imoogi) {  // the head he had, grown
        const bool isBand = p.bone == Head && p.colour == Cloth, isJaw = p.colour == Pale || p.bone == MouthOpen;
        // Leans on the order of the bone numbers: Head is named outright, and whatever is numbered
        // below EyesOpen falls away with the old body. The old jaws go too, because new ones are
        // joined on at the end.
        if ((p.bone != Head && p.bone < EyesOpen) || isBand || isJaw) continue;
        // Decided before the recolouring below, which would hide the Leather pieces from this
        // test. Antlers grow about their own root, moved from (0, .38, -.05) to (0, .55, -.08): a
        // piece .10 above the old root lands .19 above the new one, at y = .74.
        const bool isAntler = p.colour == Leather || p.colour == Cloth2;
        if (p.colour == Leather) p.colour = Metal;
        p.at = isAntler ? vec3(0, .55f, -.08f) + (p.at - vec3(0, .38f, -.05f)) * 1.9f : p.at * 1.5f;
        p.size *= isAntler ? 1.9f : p.colour == Hair ? 2.3f : 1.5f;
        parts.push_back(p);
    }
    // How far the spine bows forward or back at height y. Body, flames and tail tuft all ask this,
    // so they stay on one curve.
    auto middle = [](float y) { return .10f * std::sin(2.9f * y + .6f); };
    auto radius = [](float y) {
        // The span of 3.97 runs from the tail tip at y = -1.45 to the neck at 2.52. The sine peaks
        // near y = 1.04 with a radius of .30, leaving .035 at the tip and about .19 at the neck.
        return .035f + .265f * std::sin(2.5f * glm::clamp((y + 1.45f) / 3.97f, 0.f, 1.f));  // thick at the hips
    };
    // Body and belly in lofts that meet where all of both belongs to one bone.
    const float cuts[] = {2.52f, 2.12f, 1.52f, .45f, -.15f, -1.45f};
    // Each pair is the bone that owns a piece and the one it bends towards. Piece i lies between
    // cuts[i + 1] and cuts[i], so a new cut needs a new pair and a higher loop limit.
    const int bones[][2] = {{Chest, Head}, {Hips, Chest}, {Hips, ThighL}, {ThighL, ShinL}, {ShinL, FootL}};
    for (int i = 0; i < 5; ++i) {
        std::vector<Ring> back, belly;
        // The two longest pieces, 1.07 and 1.30 high, get more rings to keep the curve smooth.
        const int steps = i == 2 || i == 4 ? 8 : 5;
        for (int k = 0; k <= steps; ++k) {
            const float y = cuts[i + 1] + (cuts[i] - cuts[i + 1]) * float(k) / float(steps), r = radius(y);
            back.push_back({{0, y, middle(y)}, r, r});
            // Narrower than the back but set forward: it reaches .36 + .78 = 1.14 radii ahead and
            // so shows only in front.
            belly.push_back({{0, y, middle(y) + r * .36f}, r * .84f, r * .78f});
        }
        const vec3 from = -joints[size_t(bones[i][0])];
        parts.push_back(Loft(bones[i][0], Skin, from, back).Bending(bones[i][1]).Segments(12, 6));
        parts.push_back(Loft(bones[i][0], Pale, from, belly).Bending(bones[i][1]).Segments(8, 6).Line(0));
    }
    for (int i = 0; i < 11; ++i) {  // flames down the back
        const float y = 2.22f - .33f * float(i), r = radius(y), length = .44f - .022f * float(i);
        // These limits are joint heights from MakeImoogiDragon and must move with them. Flame 5
        // stands at y = .57 and so swings with ThighL.
        const int bone = y > 1.85f ? Chest : y > .75f ? Hips : y > .15f ? ThighL : y > -.45f ? ShinL : FootL;
        parts.push_back(Plate(bone, Hair, vec3(0, y, middle(y) - r * .75f) - joints[size_t(bone)],
            {{0, -.17f}, {length * .55f, -.16f}, {length, -.30f}, {length * .50f, .06f}, {0, .17f}}, .07f, .5f,
            {0, 90, 0}));
    }
    for (float roll : {-34.f, 0.f, 34.f})  // tail
        parts.push_back(Loft(FootL, Hair, vec3(0, -1.36f, middle(-1.36f)) - joints[FootL],
            {{{0, .06f, 0}, .04f, .04f}, {{0, -.16f, 0}, .055f, .13f},
                {{0, roll == 0 ? -.72f : -.50f, .08f}, .003f, .003f}},
            {roll, 0, 0})
                .Segments(6, 3));
    // Both legs hang on ThighR and swing together, because ThighL already bends the tail.
    for (float side : {1.f, -1.f}) {  // hind legs
        parts.push_back(Tube(ThighR, Skin, {.20f * side, 0, 0},
            {{{0, .10f, -.02f}, .10f, .10f}, {{.04f * side, -.02f, .06f}, .12f, .12f},
                {{.06f * side, -.18f, .16f}, .075f, .075f}, {{.06f * side, -.28f, .32f}, .07f, .07f}})
                .Segments(8, 4));
        parts.push_back(Ball(ThighR, Skin, {.26f * side, -.29f, .36f}, {.095f, .095f, .085f}).Segments(8, 5));
        for (int toe = -1; toe <= 1; ++toe)
            parts.push_back(Tube(ThighR, White, {.26f * side + .06f * float(toe), -.28f, .40f},
                {{{0, .05f, 0}, .034f, .034f}, {{0, .01f, .15f}, .003f, .003f}})
                    .Segments(5, 2));
    }
    for (int finger = -1; finger <= 1; ++finger)
        parts.push_back(Tube(HandL, White, {.065f * float(finger), -.13f, .04f},
            {{{0, .02f, 0}, .038f, .038f}, {{0, -.15f, -.02f}, .003f, .003f}})
                .Segments(5, 2)
                .Mirrored());
    for (int i = 0; i < 3; ++i) {  // light about the pearl
        // 30, 150 and 270 degrees in radians, so the three flames are spaced evenly.
        const float a = .524f + 2.094f * float(i), x = std::cos(a), y = std::sin(a);
        parts.push_back(Tube(Prop, Glow, {0, 0, .14f},
            {{{.05f * x, .05f * y, -.22f}, .05f, .05f}, {{.17f * x, .17f * y, -.08f}, .05f, .05f},
                {{.20f * x, .20f * y, .18f}, .003f, .003f}})
                .Segments(5, 3));
    }
    // The arm has a ring at (.02, -.26), just where MakeImoogiDragon puts the forearm joint, so
    // the elbow bends there. The cloth band works out the body's bow by hand for the hip height of
    // 1.25; if the hips move, that number must follow.
    return Join({parts,
        {
            // jaws: shut they smile, open they bite
            Ball(MouthShut, Pale, {0, .140f, .215f}, {.250f, .085f, .275f}, {}, .85f).Segments(11, 5),
            Tube(MouthShut, Ink, {.225f, .185f, .30f},
                {{{.014f, .075f, -.17f}, .004f, .004f}, {{.028f, .012f, -.10f}, .013f, .013f},
                    {{.018f, -.004f, 0}, .010f, .010f}})
                .Segments(5, 2)
                .Mirrored()
                .Line(0),
            Ball(Head, Blush, {.262f, .255f, .245f}, {.030f, .034f, .050f}, {0, 10, 0})
                .Segments(7, 4)
                .Mirrored()
                .Line(0),
            Ball(MouthOpen, Ink, {0, .130f, .215f}, {.215f, .110f, .235f}, {20, 0, 0}, .85f).Segments(10, 5).Line(0),
            Ball(MouthOpen, Blush, {0, .030f, .260f}, {.120f, .050f, .200f}, {34, 0, 0}).Segments(8, 5).Line(0),
            Ball(MouthOpen, Pale, {0, -.040f, .205f}, {.235f, .075f, .280f}, {34, 0, 0}, .85f).Segments(11, 5),
            Loft(MouthOpen, White, {.130f, -.08f, .40f},
                {{{0, -.03f, 0}, .034f, .030f}, {{0, .10f, .01f}, .003f, .003f}})
                .Segments(5, 2)
                .Mirrored(),
            Loft(ArmL, Skin, {},
                {{{-.04f, .10f, 0}, .06f, .06f}, {{0, .03f, 0}, .125f, .125f}, {{.01f, -.12f, 0}, .105f, .105f},
                    {{.02f, -.26f, 0}, .080f, .080f}, {{.02f, -.36f, 0}, .088f, .088f},
                    {{.02f, -.52f, 0}, .066f, .066f}})
                .Bending(ForearmL)
                .Segments(8, 6)
                .Mirrored(),
            Ball(HandL, Skin, {0, -.06f, .005f}, {.110f, .110f, .115f}, {}, .85f).Segments(8, 5).Mirrored(),
            Loft(HandL, Metal, {}, {{{0, 0, 0}, .098f, .098f}, {{0, .06f, 0}, .094f, .094f}}).Segments(8, 3).Mirrored(),
            Loft(Hips, Cloth, {0, 0, .09f * std::sin(2.9f * 1.25f + .6f)},
                {{{0, -.075f, 0}, .24f, .24f}, {{0, -.065f, 0}, .325f, .325f}, {{0, .065f, 0}, .325f, .325f},
                    {{0, .075f, 0}, .24f, .24f}})
                .Segments(13, 3),
            Ball(Prop, White, {0, 0, .14f}, vec3(.185f)).Segments(12, 7),
        }});
}

// He flies whatever he does: a wave runs down his body in time with the legs he no longer has.
static Pose InTheWayOfImoogiDragon(Pose pose) {
    using namespace poses;
    // Compares the pose as it came in, so it has to be asked before the turns below are replaced.
    auto isOneOf = [&](std::initializer_list<Pose> some) {
        return std::any_of(some.begin(), some.end(), [&](const Pose& one) { return IsLike(pose, one); });
    };
    const bool gathers = isOneOf({JabBack, CutBack, ThrustBack, WindUp, UpperBack, StompBack, SweepBack});
    const float aim = isOneOf({Upper, Cheer}) ? -46.f : isOneOf({Stomp, Sweep}) ? 34.f : 0.f;
    const bool bites = pose.face == Shout, isCurled = pose.rolls || pose.face == Pain;
    auto& t = pose.turn;
    // Makes one phase angle out of the stride: thighs 60 apart with equal shins give a quarter
    // turn. It must be read before the tail takes over ThighL and ShinL.
    const float step = std::atan2(t[ThighL].swing - t[ThighR].swing, t[ShinL].swing - t[ShinR].swing);
    // Each place lags 1.9 radians behind the one before, which sends the wave towards the tail.
    // Curled up, the angles are simply 44, 88 and 132.
    auto wave = [&](int place) { return isCurled ? 44 * float(place) : 32 * std::sin(step - 1.9f * float(place)) - 4; };
    const float neck = isCurled ? 40 : gathers ? -86 : bites ? aim - 12 : -46;
    pose.lean = 78 + pose.lean * (isCurled ? 1.f : .4f);
    t[Hips] = {isCurled ? 0 : wave(0) * .3f, 0, 0};
    t[Chest] = {neck, 0, 0};
    // Takes back lean, hips and neck so that the head keeps its own aim; these three must be set
    // first. With a lean of 82, hips at 0 and neck at -46 the head gets -36, and the sum is level.
    t[Head] = {isCurled ? -30 : aim * .5f - pose.lean - t[Hips].swing - neck, 0, -10};
    t[ThighL] = {wave(1), 0, 0};
    // The shin counts backwards, as a knee bends, hence the reversed difference. Curled up, thigh,
    // shin and foot get 44, -44 and 44, each bending the coil 44 further.
    t[ShinL] = {wave(1) - wave(2), 0, 0};
    t[FootL] = {wave(3) - wave(2), 0, 0};
    t[ThighR] = {wave(1) * .5f - 20, 0, 0};
    t[ArmL] = {bites ? 120.f : 62, 24, 0};
    t[ForearmL] = {bites ? 20.f : 64, 0, 0};
    t[ArmR] = {70, 20, 0};
    t[ForearmR] = {60, 0, 0};
    t[Prop] = {20, 10, 0};
    // Still needs the old grounded flag, which the next line clears: a curl begun on the ground is
    // lifted by 1.1 to make room for the long body.
    pose.shift = {bites ? .30f : gathers ? -.15f : 0, isCurled && pose.grounded ? 1.1f : .1f, 0};
    pose.grounded = pose.rolls = false;
    return pose;
}

Fighter MakeImoogiDragon() {
    using namespace poses;
    Fighter f = MakeImoogi();
    f.name = "imoogidragon";
    f.joints = JointsOf(f.build = {});
    std::vector<vec3>& j = f.joints;
    const vec3 arm = vec3(.215f, 1.86f, .10f);
    for (auto [bone, place] :
        {std::pair{Hips, vec3(0, 1.25f, 0)}, {Chest, vec3(0, 1.85f, 0)}, {Head, vec3(0, 2.40f, 0)},
            {ThighL, vec3(0, .75f, 0)}, {ShinL, vec3(0, .15f, 0)}, {FootL, vec3(0, -.45f, 0)},
            {ThighR, vec3(0, 1.0f, .06f)}, {ShinR, vec3(0, .8f, .06f)}, {FootR, vec3(0, .6f, .06f)}, {ArmL, arm},
            {ForearmL, arm + vec3(.02f, -.26f, 0)}, {HandL, arm + vec3(.02f, -.50f, 0)}})
        j[size_t(bone)] = place;
    // The right arm is copied from the finished left one, and the pearl below hangs from HandR, so
    // this order matters.
    for (int bone : {ArmL, ForearmL, HandL}) j[size_t(MirrorOf(bone))] = j[size_t(bone)] * vec3(-1, 1, 1);
    j[Prop] = j[HandR] + vec3(0, -.14f, .06f);
    for (int face : {EyesOpen, EyesShut, MouthShut, MouthOpen}) j[size_t(face)] = j[Head];
    // Passes in Imoogi's parts and replaces them with the result, so the joints must be final by
    // now.
    f.parts = ImoogiDragonsParts(j, f.parts);
    f.carry = InTheWayOfImoogiDragon;
    f.moves = {{"Bite", {JabBack, Jab}}};
    return f;
}

}  // namespace vorlan::art
