/*
 * Builds a legless fighter on a skeleton that still has two legs. ImoogisParts drops the leg
 * shapes and hangs trunk and coils on the left leg's joints and the tail on the right foot.
 * InTheWayOfImoogi must therefore bend both legs alike, or these pieces would drift apart.
 * ImoogisMoves supplies the poses of his own attacks, and MakeImoogi joins it all and keeps the
 * pose change in f.carry. The offsets in the parts and the leg turns in the poses depend on each
 * other.
 */
#include "programs/art/Fighters.h"

#include <algorithm>
#include <cmath>

namespace vorlan::art {

// ---- Imoogi: a snake on its coils with tied-on twigs for antlers; swings a pearl on a rope of water ----
static Parts ImoogisParts(const Build& b) {
    Parts body = Body(b, {Skin, Skin, Skin, Skin, Skin});
    // Cuts off whatever Body lists after its first four parts, so the order there matters. The leg
    // joints themselves remain and can still carry shapes.
    body.resize(4);  // no legs: one carries the trunk and the coil, the other the tail
    body[2].size *= 1.3f;
    Parts more;
    std::vector<Ring> water;
    // The rope is a flattened corkscrew of nine rings. The angle runs to 11 radians, about one and
    // three quarter turns, and z from -.06 to .60. The swing in y halves on the way, so the rope
    // calms down toward the pearl. Dividing by 8, one less than the count, makes t end at exactly
    // 1; change both together.
    for (int i = 0; i < 9; ++i) {
        const float t = float(i) / 8;
        // Ring 0 is pinched to .004 to close the rope's near end. From there the thickness grows
        // from about .033 to .052.
        water.push_back({{.035f * std::cos(t * 11), .075f * std::sin(t * 11) * (1 - t * .5f), -.06f + .66f * t},
            i ? .030f + .022f * t : .004f, i ? .030f + .022f * t : .004f});
    }
    // Four fins at heights .35, .205, .06 and -.085. The top one sits .04 further forward than the
    // rest.
    for (int i = 0; i < 4; ++i)  // comb down the back
        more.push_back(Loft(Chest, Hair, {0, .35f - .145f * float(i), i ? -.13f : -.09f},
            {{{0, -.04f, 0}, .030f, .08f}, {{0, .03f, 0}, .028f, .07f}, {{0, .17f, -.02f}, .004f, .004f}}, {-58, 0, 0})
                .Segments(5, 3));
    for (int i = 0; i < 3; ++i) {  // water holds the pearl
        // .524 and 2.094 are 30 and 120 degrees in radians, so the three tongues stand at 30, 150
        // and 270, evenly round the pearl. Another count needs another step.
        const float a = .524f + 2.094f * float(i), x = std::cos(a), y = std::sin(a);
        // Tongues and pearl share the middle at z .76. The tongues start .16 before it, at .60,
        // just where the rope ends, and their tips pass the pearl's radius of .135 at .145.
        // Lengthen the rope and this .76 and the pearl's have to move as well.
        more.push_back(Tube(Prop, Glow, {0, 0, .76f},
            {{{.03f * x, .03f * y, -.16f}, .04f, .04f}, {{.13f * x, .13f * y, -.07f}, .038f, .038f},
                {{.145f * x, .145f * y, .10f}, .003f, .003f}})
                .Segments(5, 3));
    }
    // The lower a lock sits, the further it is rolled: -84 stands out sideways, -134 points well
    // down.
    const float mane[3][4] = {{.33f, -84, .24f, .060f}, {.20f, -108, .25f, .066f}, {.08f, -134, .21f, .058f}};
    for (auto& m : mane)  // height, roll, length, width
        more.push_back(Loft(Head, Hair, {.165f, m[0], -.09f},
            {{{0, -.03f, 0}, m[3], m[3]}, {{0, .06f, 0}, m[3], m[3]}, {{.02f, m[2], -.05f}, .004f, .004f}},
            {-16, 0, m[1]})
                .Segments(6, 3)
                .Mirrored());
    // ThighL sits this far to one side, and the trunk takes it back with -x. The coils and the
    // tail do the same with .14 times bulk, subtracted on FootL and added on FootR. Since both
    // offsets grow with bulk, a broader build keeps the snake in one piece.
    const float x = .115f * b.bulk;  // the legs stand beside the middle
    // In the two pale belly strips rings come in close pairs, such as y .08 and .085, where the
    // depth drops from .105 to .090 at once. These small steps make the ridges of the belly, and
    // evenly spaced rings would smooth them away. The leaf is left unmirrored, so just one antler
    // has it.
    return Join({body, more, Face({.265f, .124f, .168f, 1.25f, 15, 1.5f, Skin, {0, .070f, .290f}, 1.2f}),
        {
            Ball(Head, Skin, {0, .225f, -.01f}, {.235f, .190f, .210f}, {}, .92f).Segments(13, 8),
            Ball(Head, Skin, {.122f, .295f, .080f}, {.105f, .100f, .100f}).Segments(8, 5).Mirrored(),     // eye sockets
            Ball(Head, Skin, {0, .160f, .190f}, {.168f, .080f, .165f}, {6, 0, 0}, .85f).Segments(11, 6),  // snout
            Ball(Head, Skin, {.062f, .205f, .310f}, {.052f, .042f, .050f}).Segments(7, 4).Mirrored(),
            Ball(Head, Ink, {.070f, .212f, .352f}, {.018f, .014f, .012f}).Segments(5, 3).Mirrored().Line(0),
            Ball(Head, Pale, {0, .095f, .140f}, {.165f, .058f, .180f}, {}, .85f).Segments(11, 5),
            Loft(Head, White, {.105f, .110f, .275f}, {{{0, .02f, 0}, .022f, .020f}, {{0, -.060f, .01f}, .003f, .003f}})
                .Segments(5, 2)
                .Mirrored()
                .Line(.5f),
            Tube(Head, Accent, {.135f, .165f, .275f},
                {{{-.02f, 0, 0}, .024f, .024f}, {{.08f, .02f, .04f}, .023f, .023f}, {{.17f, -.04f, .04f}, .021f, .021f},
                    {{.22f, -.17f, 0}, .017f, .017f}, {{.31f, -.31f, -.08f}, .003f, .003f}})
                .Segments(5, 7)
                .Mirrored(),  // whiskers
            // twigs for antlers, one still with a leaf, held by a red band with a bow behind
            Loft(Head, Cloth, {0, .365f, -.050f}, {{{0, -.022f, 0}, .220f, .208f}, {{0, .024f, 0}, .200f, .190f}},
                {-10, 0, 0})
                .Segments(13, 3),
            Loft(Head, Cloth, {.02f, .345f, -.245f},
                {{{0, -.02f, 0}, .03f, .02f}, {{0, .05f, -.01f}, .052f, .022f}, {{0, .17f, -.02f}, .070f, .022f},
                    {{0, .18f, -.02f}, .01f, .01f}},
                {-20, 0, -112}, .7f)
                .Segments(6, 3)
                .Mirrored(),
            Tube(Head, Leather, {.120f, .380f, -.05f},
                {{{0, -.05f, 0}, .036f, .036f}, {{.03f, .10f, -.01f}, .036f, .036f},
                    {{.10f, .20f, -.05f}, .030f, .030f}, {{.11f, .34f, -.08f}, .022f, .022f},
                    {{.08f, .39f, -.08f}, .006f, .006f}})
                .Segments(6, 4)
                .Mirrored(),
            Tube(Head, Leather, {.150f, .480f, -.06f},
                {{{0, 0, 0}, .026f, .026f}, {{-.05f, .11f, .06f}, .021f, .021f}, {{-.06f, .18f, .08f}, .005f, .005f}})
                .Segments(5, 3)
                .Mirrored(),
            Tube(Head, Leather, {.210f, .580f, -.10f},
                {{{0, 0, 0}, .024f, .024f}, {{.10f, .05f, 0}, .020f, .020f}, {{.15f, .12f, 0}, .005f, .005f}})
                .Segments(5, 3)
                .Mirrored(),
            Ball(Head, Cloth2, {.390f, .770f, -.10f}, {.050f, .105f, .018f}, {0, 0, -32}).Segments(7, 4),
            // belly, and a sash with a tassel where the trunk begins
            Loft(Hips, Pale, {0, 0, .060f},
                {{{0, -.06f, 0}, .105f, .105f}, {{0, .08f, 0}, .105f, .105f}, {{0, .085f, 0}, .105f, .090f},
                    {{0, .20f, .01f}, .115f, .130f}, {{0, .205f, .01f}, .115f, .115f}, {{0, .32f, .01f}, .120f, .138f},
                    {{0, .325f, .01f}, .120f, .122f}, {{0, .43f, 0}, .105f, .105f}},
                {}, .6f)
                .Bending(Chest)
                .Segments(10, 8),
            Loft(Hips, Cloth, {}, {{{0, -.085f, .02f}, .234f, .230f}, {{0, .025f, .01f}, .212f, .208f}})
                .Segments(12, 3),
            Ball(Hips, Accent, {.150f, -.03f, .205f}, {.060f, .060f, .030f}, {0, 40, 0}).Segments(8, 4),
            Loft(Hips, Cloth, {.160f, -.07f, .215f},
                {{{0, -.22f, .05f}, .050f, .030f}, {{0, -.09f, .02f}, .034f, .024f}, {{0, 0, 0}, .014f, .014f}},
                {0, 42, 0})
                .Segments(6, 3),
            // trunk, coil, tail
            Loft(ThighL, Skin, {-x, 0, 0},
                {{{0, .04f, 0}, .10f, .09f}, {{0, 0, 0}, .160f, .140f}, {{0, -.14f, 0}, .182f, .168f},
                    {{0, -.28f, 0}, .192f, .185f}, {{0, -.42f, 0}, .215f, .21f}, {{0, -.54f, -.02f}, .18f, .18f}})
                .Bending(ShinL)
                .Segments(12, 6),
            Loft(ThighL, Pale, {-x, 0, .062f},
                {{{0, -.02f, 0}, .100f, .080f}, {{0, -.13f, 0}, .112f, .134f}, {{0, -.135f, 0}, .112f, .120f},
                    {{0, -.26f, 0}, .120f, .156f}, {{0, -.265f, 0}, .120f, .138f}, {{0, -.40f, 0}, .13f, .165f}},
                {}, .6f)
                .Bending(ShinL)
                .Segments(10, 6),
            Loft(FootL, Skin, {-.14f * b.bulk + .02f, .150f, .01f},
                {{{0, -.090f, 0}, .18f, .18f}, {{0, -.060f, 0}, .275f, .275f}, {{0, 0, 0}, .310f, .310f},
                    {{0, .060f, 0}, .275f, .275f}, {{0, .090f, 0}, .18f, .18f}},
                {5, 0, 6})
                .Segments(14, 5),
            Loft(FootL, Skin, {-.14f * b.bulk, -.020f, -.01f},
                {{{0, -.100f, 0}, .31f, .31f}, {{0, -.065f, 0}, .405f, .405f}, {{0, 0, 0}, .440f, .440f},
                    {{0, .065f, 0}, .405f, .405f}, {{0, .100f, 0}, .28f, .28f}},
                {0, 0, -2})
                .Segments(15, 5),
            Tube(FootR, Skin, {.14f * b.bulk, -.015f, -.20f},
                {{{.26f, 0, .02f}, .06f, .06f}, {{.12f, 0, -.17f}, .100f, .100f}, {{.02f, .01f, -.32f}, .094f, .094f},
                    {{0, .06f, -.46f}, .080f, .080f}, {{0, .19f, -.56f}, .062f, .062f},
                    {{0, .34f, -.56f}, .044f, .044f}, {{0, .42f, -.52f}, .03f, .03f}})
                .Segments(8, 7),
            Loft(FootR, Hair, {.14f * b.bulk, .36f, -.73f},
                {{{0, -.02f, 0}, .03f, .04f}, {{0, .10f, 0}, .032f, .13f}, {{0, .32f, .09f}, .004f, .004f}}, {14, 0, 0})
                .Segments(6, 3),
            Loft(HandL, Metal, {}, {{{0, 0, 0}, .096f, .096f}, {{0, .06f, 0}, .090f, .090f}}).Segments(8, 3).Mirrored(),
            Tube(Prop, Glow, {}, water).Segments(7, 10),
            Ball(Prop, White, {0, 0, .76f}, vec3(.135f)).Segments(12, 7),
        }});
}

// No legs to walk on: both bend alike, the coil lies flat, and the trunk gathers and stretches instead of striding.
static Pose InTheWayOfImoogi(Pose pose) {
    using namespace poses;
    // A lean of 30 or more either way counts as tumbling. Of the poses in ImoogisMoves, TailOver
    // with -112 is far past it, while DrawnBack with -24 stays below.
    const bool isGuard = IsLike(pose, Guard) || IsLike(pose, GuardLow), isTumbling = std::abs(pose.lean) >= 30;
    if (isGuard) pose = pose.With({{ArmR, {2, 56, 0}}, {ForearmR, {66, 0, 0}}, {Prop, {122, 20, 0}}});
    // The comma keeps both assignments under the one condition.
    if (IsLike(pose, Cheer)) pose.turn[Head].swing = 4, pose.turn[Prop].swing = 20;
    // References, so the lines below change pose itself. They are taken after the guard branch,
    // which replaces the pose as a whole.
    Turn &head = pose.turn[Head], &arm = pose.turn[ArmR], &pearl = pose.turn[Prop];
    // Head and chest together stay at 22 or less: a chest at 34 holds the head at -12 or lower.
    if (!pose.rolls) head.swing = glm::min(head.swing, 22 - pose.turn[Chest].swing);  // antlers up
    if (arm.swing > 140) arm.spread += 16;                                            // clear of them
    // Not a plain limit: -31 jumps to -22, while -25 stays as it is.
    if (pose.grounded && pearl.swing < -30) pearl.swing = -22;                        // above the ground

    // Read here because the loop below overwrites the thighs. The old leg turns survive only in
    // stride, bend and the tail's twist.
    const float stride = pose.turn[ThighL].swing - pose.turn[ThighR].swing;
    // Legs at rest give 34. Bent knees add to it and a wide step takes away, so walking turns into
    // gathering and stretching. Thighs at 30 and -20 with shins at 20 and 40 give 34 + 18 - 7 =
    // 45.
    const float bend = 34 + .3f * (pose.turn[ShinL].swing + pose.turn[ShinR].swing) - .14f * std::abs(stride);
    // Takes the body's lean out of the legs, so the coil stays level while the trunk bends. In a
    // tumble or roll it is 0, and the coil goes round with the body.
    const float flat = isTumbling || pose.rolls ? 0 : pose.lean + pose.turn[Hips].swing;
    // leg + 1 and leg + 2 count on shin and foot following their thigh in the list of joints. Half
    // the bend at the thigh and half at the foot make up for the full bend at the shin: with 45,
    // that is 22.5, 45 and 22.5, which keeps the foot flat.
    for (int leg : {ThighL, ThighR}) {
        pose.turn[size_t(leg)] = {bend * .5f + flat, 0, 0};
        pose.turn[size_t(leg + 1)] = {bend, 0, 0};
        pose.turn[size_t(leg + 2)] = {bend * .5f, 0, 0};
    }
    // After the loop, which has just set this twist to 0. A stride of 50 turns the tail by 12.5,
    // and it swings back when the other leg leads. The coils are on FootL and don't turn with it.
    pose.turn[FootR].twist = stride * .25f;
    return pose;
}

// A snake strikes with its whole length.
static std::map<std::string, Blow> ImoogisMoves() {
    using namespace poses;
    // From here to Outstretched he travels from -.22 to .40, a lunge of .62, with the pearl coming
    // over from 150 to 28. The pair serves AirForward and HeavyForward.
    const Pose DrawnBack =
        Pose{{-.22f, 0, 0}, -24, 0, -.06f}.With({{Chest, {-20, 0, -20}}, {Head, {20, 0, 10}}, {ArmL, {40, 20, 0}},
            {ForearmL, {80, 0, 0}}, {ArmR, {-40, 20, 0}}, {ForearmR, {90, 0, 0}}, {Prop, {150, 0, 0}}});
    const Pose Outstretched = Pose{{.40f, 0, 0}, 21, 0, .20f, true, Shout}.With(
        {{Chest, {44, 0, 16}}, {Head, {-50, 0, -12}}, {ArmL, {-30, 30, 0}}, {ForearmL, {20, 0, 0}},
            {ArmR, {156, -4, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {28, 0, 0, 1.4f}}});
    // The gathered start of four moves: AirUp, SpecialUp, HeavyUp and HeavyDown. Those that follow
    // it stretch out, whirl or turn over, so its low, bent shape has to suit them all.
    const Pose Coiled =
        Pose{{0, 0, 0}, 10, -6, -.18f}.With({{Chest, {40, 0, 0}}, {Head, {-30, 0, 0}}, {ArmL, {30, 30, 0}},
            {ForearmL, {80, 0, 0}}, {ArmR, {10, 30, 0}}, {ForearmR, {70, 0, 0}}, {Prop, {160, 10, 0}}});
    const Pose FullLength = Pose{{.04f, 0, 0}, -2, -4, .30f, true, Shout}.With(
        {{Chest, {-8, 0, 0}}, {Head, {-4, 0, 0}}, {ArmL, {-20, 24, 0}}, {ForearmL, {10, 0, 0}}, {ArmR, {170, 0, 0}},
            {ForearmR, {0, 0, 0}}, {Prop, {88, 0, 0, 1.3f}}});
    // The pearl's -14 is above the -30 at which InTheWayOfImoogi would lift it from the ground.
    const Pose TailRound =
        Pose{{0, 0, 0}, 4, 0, -.14f, true, Shout}.With({{Chest, {34, 0, 0}}, {Head, {-24, 0, 0}}, {ArmL, {10, 70, 0}},
            {ForearmL, {10, 0, 0}}, {ArmR, {30, 56, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {-14, 30, 0, 1.4f}}});
    // Equal shins of 60 add .3 * 120 = 36 to the resting 34, so with level thighs InTheWayOfImoogi
    // curls the trunk by 70. Only the sum of the two shins counts there, not how it is shared.
    const Pose TailOver = Pose{{0, 0, 0}, -112, 0, .22f, false, Shout}.With(
        {{Chest, {-14, 0, 0}}, {Head, {26, 0, 0}}, {ArmL, {-20, 70, 0}}, {ForearmL, {10, 0, 0}}, {ArmR, {10, 76, 0}},
            {ForearmR, {10, 0, 0}}, {Prop, {196, 20, 0}}, {ShinL, {60, 0, 0}}, {ShinR, {60, 0, 0}}});
    // SpecialUp and HeavyUp use the same two poses; the third number alone tells them apart.
    return {{"AirForward", {DrawnBack, Outstretched}}, {"AirUp", {Coiled, TailOver}},
        {"SpecialUp", {Coiled, FullLength, 1}}, {"HeavyForward", {DrawnBack, Outstretched}},
        {"HeavyUp", {Coiled, FullLength}}, {"HeavyDown", {Coiled, TailRound, 1}}, {"Jab1", {CutBack, Cut}},
        {"Jab2", {JabBack, Jab}}, {"Jab3", {ThrustBack, Thrust}}, {"SpecialSide", {Crouch, Sweep}},
        {"Special", {UpperBack, Reach}}, {"Coil", {Crouch, Hold}}, {"Awaken", {Crouch, Cheer}}};
}

Fighter MakeImoogi() {
    using namespace poses;
    // Its bulk also sets the offsets that bring trunk, coils and tail to the middle, so
    // ImoogisParts must get this same build.
    const Build build{1.02f, 1.04f, .90f, 1.0f, 1.06f};
    // The fifth colour, cloth2, paints the leaf and is the same green in both palettes.
    Fighter f = {"imoogi", build, .80f, ImoogisParts(build),
        {{{Rgb(0x16a87c), Rgb(0xff8a7a), Rgb(0xff6a2c), Rgb(0xe8304c), Rgb(0xb4ec4a), Rgb(0xffc93c, .5f),
              Rgb(0xffbe3a, 1), Rgb(0x8a5432), Rgb(0xfffaf0), Rgb(0x14242e), Rgb(0x4fd0ff, 2), Rgb(0xffe9a8)},
            {Rgb(0x5548d8), Rgb(0xff8ab0), Rgb(0xff4f9a), Rgb(0xffc23a), Rgb(0xb4ec4a), Rgb(0xffffff, .5f),
                Rgb(0xd9e4f2, 1), Rgb(0x7a4860), Rgb(0xfffaf0), Rgb(0x1a1438), Rgb(0x7affd0, 2), Rgb(0xffd4e8)}}},
        {}};
    // Needed more than a matter of style: without it the general poses would move the two legs
    // apart, and trunk, coils and tail with them.
    f.carry = InTheWayOfImoogi;
    f.moves = ImoogisMoves();
    return f;
}

}  // namespace vorlan::art
