/*
 * Builds a thunder drummer with a mallet in each fist and an open wheel of five drums behind him.
 * MakeRaijin lowers the head, sets the wheel's joint from the chest, and collects the mesh, the
 * pose function and a table of moves. The right mallet hangs on Prop and can be turned by itself,
 * while the left one is fixed to the hand and follows the arm, which is why the pose function
 * treats the two sides differently. RaijinsMoves adds five poses in which both arms strike
 * together.
 */
#include "programs/art/Fighters.h"

#include <algorithm>
#include <cmath>

namespace vorlan::art {

// ---- Raijin: a wheel of drums behind him, a mallet in each fist, hair like flames ----
static Parts Drums() {  // they turn about CapeTop
    Parts r;
    // One closed outline of nine corners. Each point is an angle in degrees and a distance: start
    // 120 with (30, .104) gives 150 degrees, or about (-.090, .052). The angles only ever grow, so
    // the outline does not cross itself.
    std::vector<vec2> commas;  // three, chasing each other
    for (float start : {0.f, 120.f, 240.f})
        for (vec2 point : {vec2(0, .026f), {30, .104f}, {85, .090f}}) {
            const float a = glm::radians(start + point.x);
            commas.push_back({std::cos(a) * point.y, std::sin(a) * point.y});
        }
    std::vector<Ring> rim;
    for (int i = 0; i <= 6; ++i) {
        // Measured from straight up, from -112 to 112 degrees. The lower 136 degrees stay open.
        const float a = glm::radians(-112.f + 37.333f * float(i));
        rim.push_back({{std::sin(a) * .62f, std::cos(a) * .62f, 0}, .028f, .028f});
    }
    r.push_back(Tube(CapeTop, Metal, {}, rim).Segments(5, 4));
    for (int i = -2; i <= 2; ++i) {
        // Steps of 56 degrees on the same radius of .62 as the rim, so the outer two drums cap its
        // ends.
        const float a = glm::radians(56.f * float(i));
        const vec3 at(std::sin(a) * .62f, std::cos(a) * .62f, 0);
        // Turned by 90 degrees so that the drum's axis points at the viewer and not up.
        r.push_back(Loft(CapeTop, Cloth, at,
            {{{0, -.095f, 0}, .150f, .150f}, {{0, 0, 0}, .182f, .182f}, {{0, .095f, 0}, .150f, .150f}}, {90, 0, 0})
                .Segments(11, 3));
        // Longer than the shell by .015 at each end, otherwise the skin would vanish inside it.
        // The commas lie another .002 in front.
        r.push_back(Loft(CapeTop, Pale, at, {{{0, -.110f, 0}, .138f, .138f}, {{0, .110f, 0}, .138f, .138f}}, {90, 0, 0})
                .Segments(11, 2)
                .Line(.5f));
        r.push_back(Plate(CapeTop, Cloth2, at + vec3(0, 0, .112f), commas, .012f).Line(0));
    }
    return r;
}

// Modelled along z with the grip around the origin, so the caller's place and turn put it into a
// fist. The handle ends at .36, inside the head that starts at .32, and leaves no gap.
static Parts Mallet(int bone, vec3 at, vec3 turn) {
    return {
        Tube(bone, Leather, at, {{{0, 0, -.14f}, .028f, .028f}, {{0, 0, .36f}, .036f, .036f}}, turn).Segments(6, 2),
        Tube(bone, Cloth, at,
            {{{0, 0, .32f}, .080f, .080f}, {{0, 0, .42f}, .118f, .118f}, {{0, 0, .51f}, .088f, .088f},
                {{0, 0, .545f}, .03f, .03f}},
            turn)
            .Segments(9, 4),
        Tube(bone, Metal, at, {{{0, 0, .27f}, .060f, .060f}, {{0, 0, .32f}, .064f, .064f}}, turn).Segments(6, 2),
    };
}

static Parts RaijinsParts(const Build& b) {
    Parts hair, stripes;
    // Each row is x, y, z, a tilt in degrees and a length.
    const float lock[6][5] = {{0, .45f, .02f, -10, .27f}, {.11f, .43f, 0, -12, .22f}, {-.11f, .43f, 0, -12, .22f},
        {.20f, .35f, -.04f, -20, .19f}, {-.20f, .35f, -.04f, -20, .19f}, {0, .36f, -.16f, -46, .22f}};
    // The sideways tilt comes from x: the lock at .20 leans by -38 degrees and its mirror image by
    // 38, so the flames fan outwards while the middle one stays upright.
    for (auto& l : lock)  // flames, standing up
        hair.push_back(Loft(Head, Hair, {l[0], l[1], l[2]},
            {{{0, -.06f, 0}, .090f, .084f}, {{0, l[4] * .35f, -.02f}, .084f, .076f},
                {{l[0] * .3f, l[4], .01f}, .004f, .004f}},
            {l[3], 0, -l[0] * 190})
                .Segments(6, 3));
    for (float a : {35.f}) {  // tiger skin
        // The direction in which the stripe sits on the thigh, stretched to nearly the radii of
        // the tiger skin there. At 35 degrees the stripe lands near (.119, -.125, .162), partly
        // sunk in the surface; if the thigh's loft gets wider, these radii must grow too.
        const vec3 out(std::sin(glm::radians(a)), 0, std::cos(glm::radians(a)));
        stripes.push_back(Ball(
            ThighL, Ink, vec3(.014f, -.125f, .005f) + out * vec3(.183f, 0, .192f), {.020f, .066f, .014f}, {-6, a, 22})
                .Segments(5, 4)
                .Mirrored()
                .Line(0));
    }
    Parts body = Body(b, {Skin, Skin, Skin, Skin, Skin});
    // Depends on the order in which Body lists its parts, and on the fifth having at least two
    // rings to give up.
    body[4].rings.erase(body[4].rings.begin(), body[4].rings.begin() + 2);  // under the tiger skin
    return Join({body, Drums(), hair, stripes, Mallet(Prop, {}, {}), Mallet(HandL, {0, -.06f, .02f}, {48, 0, 0}),
        Face({.225f, .094f, .202f, 1.02f, 22, 2.0f, Hair, {0, .092f, .222f}, 1.25f}),
        {
            Ball(Head, Skin, {0, .225f, 0}, {.240f, .222f, .220f}, {}, .9f).Segments(13, 9),
            Ball(Head, Skin, {0, .095f, .055f}, {.185f, .090f, .160f}, {}, .85f).Segments(10, 6),
            Ball(Head, Blush, {0, .172f, .228f}, {.048f, .040f, .044f}).Segments(7, 5).Line(.5f),
            Ball(MouthShut, Ink, {0, .090f, .214f}, {.080f, .024f, .014f}, {4, 0, 0}, .8f).Segments(8, 4).Line(0),
            Ball(MouthShut, White, {0, .094f, .220f}, {.066f, .012f, .014f}, {4, 0, 0}, .6f).Segments(8, 4).Line(0),
            Loft(Head, White, {.072f, .075f, .212f},
                {{{0, -.015f, 0}, .020f, .016f}, {{.006f, .055f, .012f}, .003f, .003f}})
                .Segments(5, 2)
                .Mirrored()
                .Line(.4f),  // tusks
            Loft(Head, Metal, {.120f, .385f, .165f},
                {{{0, -.02f, -.01f}, .052f, .048f}, {{.02f, .06f, .02f}, .038f, .034f},
                    {{.01f, .16f, .02f}, .003f, .003f}},
                {16, 0, -18})
                .Segments(7, 3)
                .Mirrored(),  // horns
            Loft(Head, Cloth, {0, .330f, -.005f}, {{{0, -.016f, 0}, .252f, .244f}, {{0, .022f, 0}, .246f, .238f}},
                {7, 0, 0})
                .Segments(14, 3),  // headband, knotted at the side
            Ball(Head, Cloth, {-.235f, .325f, .07f}, {.052f, .050f, .052f}).Segments(7, 4),
            Loft(Head, Cloth, {-.250f, .325f, .06f},
                {{{0, -.01f, 0}, .030f, .022f}, {{-.10f, .05f, -.05f}, .055f, .026f},
                    {{-.17f, .08f, -.09f}, .03f, .012f}})
                .Segments(6, 3),
            Ball(Head, Metal, {0, -.035f, .175f}, {.062f, .058f, .055f}).Segments(7, 5),  // beads
            Ball(Head, Metal, {.105f, -.020f, .145f}, {.056f, .052f, .052f}).Segments(7, 5).Mirrored(),
            Ball(Head, Hair, {0, .315f, -.050f}, {.245f, .190f, .215f}, {-14, 0, 0}).Segments(12, 7),
            Ball(Chest, Skin, {0, .01f, .055f}, {.285f, .270f, .245f}).Segments(12, 8),  // a belly like a drum
            Ball(Chest, Blush, {0, -.04f, .296f}, {.022f, .024f, .010f}).Segments(6, 3).Line(0),
            // tiger skin, rope, golden rings
            Loft(Hips, Accent, {},
                {{{0, -.17f, 0}, .13f, .13f}, {{0, -.12f, .005f}, .262f, .238f}, {{0, .03f, 0}, .240f, .215f}})
                .Segments(12, 3),
            Loft(ThighL, Accent, {},
                {{{.02f, -.14f, 0}, .12f, .12f}, {{.02f, -.21f, .005f}, .184f, .194f},
                    {{.005f, -.04f, 0}, .172f, .182f}, {{-.02f, .06f, 0}, .12f, .13f}})
                .Segments(9, 3)
                .Mirrored(),
            Loft(Hips, Cloth, {}, {{{0, -.015f, .01f}, .268f, .250f}, {{0, .03f, .01f}, .264f, .246f}}).Segments(12, 3),
            Ball(Hips, Cloth, {0, .0f, .255f}, {.070f, .060f, .045f}).Segments(8, 5),
            Ball(Hips, Cloth, {.055f, -.11f, .270f}, {.038f, .105f, .026f}, {-8, 0, 14}, .8f).Segments(6, 4),
            Loft(ForearmL, Metal, {}, {{{0, -.22f, 0}, .092f, .092f}, {{0, -.13f, 0}, .100f, .100f}})
                .Segments(8, 2)
                .Mirrored(),
            Loft(ShinL, Metal, {.008f, 0, 0}, {{{0, -.18f, 0}, .120f, .122f}, {{0, -.09f, 0}, .124f, .126f}})
                .Segments(8, 2)
                .Mirrored(),
        }});
}

static Pose InTheWayOfRaijin(Pose pose) {
    // Guard lifts the right mallet and GuardLow brings it down, so changing between the two is one
    // beat on the drum. The left elbow is set only in the low pose.
    if (IsLike(pose, poses::Guard)) {  // beats time while he waits
        pose = pose.With({{ArmR, {-16, 58, 70}}, {ForearmR, {96, 0, 0}}, {Prop, {100, 8, 0}}, {ArmL, {36, 26, 0}}});
    } else if (IsLike(pose, poses::GuardLow)) {
        pose = pose.With({{ArmR, {-16, 50, 70}}, {ForearmR, {72, 0, 0}}, {Prop, {58, 16, 0}}, {ArmL, {62, 26, 0}},
            {ForearmL, {92, 0, 0}}});
    }
    const bool isLow = IsLike(pose, poses::Land) || IsLike(pose, poses::Crouch) || IsLike(pose, poses::SweepBack);
    // The left mallet has no bone of its own, so the whole arm is swung aside to clear the floor.
    if (isLow) pose.turn[ArmL] = {62, 66, 0};  // no stick goes into the ground
    // The right mallet can simply be held back: a swing of -70 becomes -30, while -10 stays as it
    // is.
    if (pose.grounded) pose.turn[Prop].swing = std::max(pose.turn[Prop].swing, -30.f);
    // Read after the changes above, so that it is the chest's final twist. The wheel takes it back
    // and adds -16: a twist of 30 gives angles of 20 and -46, one of -40 gives -40 and 24. Only
    // the positive side is capped.
    const float twist = pose.turn[Chest].twist;
    // The drums roll on with every blow, and face the viewer.
    pose.turn[CapeTop] = {-4, std::min(twist, 20.f), -twist - 16};
    return pose;
}

// Both sticks at once, and the drum is whoever stands there.
static std::map<std::string, Blow> RaijinsMoves() {
    using namespace poses;
    // Both arms get the same angles here and in the four poses below, so the mallets move as a
    // pair. The chest goes back by 14, ready to come forward by 30 in BothAhead.
    const Pose SticksBack =
        Standing(Pose{{-.08f, 0, 0}, -14, 0, .06f}.With({{Chest, {-14, 0, 0}}, {Head, {4, 0, 0}}, {ArmL, {200, 20, 0}},
                     {ForearmL, {40, 0, 0}}, {ArmR, {200, 20, 0}}, {ForearmR, {40, 0, 0}}, {Prop, {150, 0, 0}}}),
            .4f, .4f, .82f);
    // The head takes back the chest's 30 degrees and keeps looking at whoever is hit.
    const Pose BothAhead = Standing(
        Pose{{.20f, 0, 0}, 12, 0, -.04f, true, Shout}.With({{Chest, {30, 0, 0}}, {Head, {-30, 0, 0}},
            {ArmL, {128, 4, 0}}, {ForearmL, {0, 0, 0}}, {ArmR, {128, 4, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {8, 0, 0}}}),
        .6f, .6f, .62f);
    // Starts low with the arms spread by 40; Crossed then throws them up and inwards to -12, so
    // the sticks meet overhead.
    const Pose SticksLow =
        Standing(Pose{{0, 0, 0}, 8, -10, -.10f}.With({{Chest, {34, 0, 0}}, {Head, {-30, 0, 0}}, {ArmL, {-10, 40, 0}},
                     {ForearmL, {20, 0, 0}}, {ArmR, {-10, 40, 0}}, {ForearmR, {20, 0, 0}}, {Prop, {200, 20, 0}}}),
            .35f, .35f, .56f);
    const Pose Crossed = Standing(Pose{{0, 0, 0}, -6, -10, .08f, true, Shout}.With({{Chest, {-10, 0, 0}},
                                      {Head, {-10, 0, 0}}, {ArmL, {172, -12, 0}}, {ForearmL, {4, 0, 0}},
                                      {ArmR, {172, -12, 0}}, {ForearmR, {4, 0, 0}}, {Prop, {84, -20, 0}}}),
        .4f, .4f, .84f);
    // The deepest bend of the five. The mallet's -10 lies above the limit of -30 in
    // InTheWayOfRaijin and passes unchanged.
    const Pose OnTheGround = Standing(Pose{{0, 0, 0}, 8, -10, -.12f, true, Shout}.With({{Chest, {56, 0, 0}},
                                          {Head, {-46, 0, 0}}, {ArmL, {114, 20, 0}}, {ForearmL, {0, 0, 0}},
                                          {ArmR, {114, 20, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {-10, 20, 0}}}),
        .42f, .42f, .46f);
    // Each entry goes from a pose that gathers to one that strikes. The Ring moves use the two
    // guards that InTheWayOfRaijin reshapes into drum strokes; Ring2 starts in the pose where
    // Ring1 ends, and Ring3 where Ring2 ends, so played in a row they join without a jump.
    return {{"AirForward", {SticksBack, BothAhead}}, {"SpecialUp", {SticksLow, Crossed, 1}},
        {"HeavyForward", {SticksBack, BothAhead}}, {"HeavyUp", {SticksLow, Crossed}},
        {"HeavyDown", {SticksBack, OnTheGround}}, {"Jab1", {CutBack, Cut}}, {"Jab2", {JabBack, Jab}},
        {"Jab3", {CutBack, Strike}}, {"Jab4", {Charge, Strike}}, {"Ring1", {Guard, GuardLow}},
        {"Ring2", {GuardLow, Guard}}, {"Ring3", {Guard, GuardLow}}, {"Special", {Charge, Strike}},
        {"SpecialSide", {SweepBack, Sweep}}, {"DrumRoll", {Charge, Cheer}}};
}

Fighter MakeRaijin() {
    using namespace poses;
    Fighter f = {"raijin", {.86f, 1.0f, 1.06f, 1.20f, 1.05f}, .72f, {},
        {{{Rgb(0xd0503e), Rgb(0xa83038), Rgb(0xfff0c8), Rgb(0x2c3f9c), Rgb(0x1c2a70), Rgb(0xffc33a, .3f),
              Rgb(0xf2ab35, 1), Rgb(0x8a4a30), Rgb(0xffffff), Rgb(0x221630), Rgb(0xfff27a, 2), Rgb(0xfff4dc)},
            {Rgb(0xd4def8), Rgb(0x93a2d4), Rgb(0x5a3fd0), Rgb(0xc0304a), Rgb(0x80203a), Rgb(0x35d0e0, .3f),
                Rgb(0xa9bcd8, 1), Rgb(0x4a3a52), Rgb(0xffffff), Rgb(0x1d1838), Rgb(0x9ff0ff, 2), Rgb(0xfff4dc)}}},
        {}};
    f.joints = JointsOf(f.build);
    // The face bones must sink together with the head, or eyes and mouth would stay behind .07 too
    // high.
    for (int bone : {Head, EyesOpen, EyesShut, MouthShut, MouthOpen}) f.joints[bone].y -= .07f;  // hardly any neck
    // The hub of the wheel, above and behind the chest. With a radius of .62 the top drum sits
    // 1.08 above the chest joint, and the lowest two about .23 above it.
    f.joints[CapeTop] = f.joints[Chest] + vec3(0, .46f, -.36f);
    // Works from the build alone, so the joints moved above shift the finished parts without
    // changing their shape.
    f.parts = RaijinsParts(f.build);
    f.carry = InTheWayOfRaijin;
    f.moves = RaijinsMoves();
    return f;
}

}  // namespace vorlan::art
