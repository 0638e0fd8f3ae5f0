/*
 * Builds the fighter "amaterasu" out of geometry, colours and poses. MakeAmaterasu hands one Build
 * both to the Fighter and to AmaterasuParts, which joins a common body with parts hung on named
 * joints. It then stores two things for motion: InTheWayOfAmaterasu, which takes a pose and
 * returns it adapted to her mirror and the sun behind her, and a table of blows keyed by move
 * name. Parts and poses meet at the joints, so a part put on another joint follows another entry
 * of the pose.
 */
#include "programs/art/Fighters.h"

#include <cmath>

namespace vorlan::art {

// ---- Amaterasu: the sun behind her head, long hair, wide sleeves, an eight-sided mirror ----
static Parts AmaterasuParts(const Build& b) {
    Parts body = Body(b, {Cloth, Cloth, Skin, Cloth2, White});
    // Body's parts are picked by their place in the returned list, 2 and 3 here and 4 in the erase
    // below, so a change to the order in which Body lists them must be carried over to both lines.
    for (int hand : {2, 3}) body[size_t(hand)].tint = 1.2f;  // out of the shade of the sleeves
    // Erasing shifts the parts behind it down by one place, so code that picks a part by an index
    // above 4 has to run before this; 2 and 3 keep their places.
    body.erase(body.begin() + 4);                            // wide trousers take the place of legs
    Parts sun;                                               // a golden ring open below, nine rays on it
    std::vector<Ring> ring;
    const vec3 middle(0, .33f, -.25f);
    // Fifteen points make 14 spans, the count also given to Segments below. Angles run from -42 to
    // 222 degrees with i = 7 at 90, the top, which leaves a gap of 96 degrees centred straight
    // below. The cast to float keeps the steps from being cut to whole degrees.
    for (int i = 0; i <= 14; ++i) {
        const float angle = glm::radians(-42 + 264 * float(i) / 14);
        ring.push_back({vec3(std::cos(angle), std::sin(angle), 0) * .37f, .026f, .026f});
    }
    sun.push_back(Tube(Head, Metal, middle, ring).Segments(6, 14));
    // Rays stand 30 degrees apart from -30 to 210. Even ones are long, with the tip at .40 + .27 =
    // .67, odd ones end at .57, so a long ray points straight up (i = 4) and both ends of the row
    // are long too. They start at .39, inside the ring's outer edge of .37 + .026 = .396, so no
    // gap shows.
    for (int i = 0; i < 9; ++i) {
        const float angle = -30 + 30 * float(i), length = i % 2 ? .17f : .27f;
        sun.push_back(Plate(Head, Metal, middle,
            {{.39f, -.050f}, {.44f + length * .25f, -.066f}, {.40f + length, 0}, {.44f + length * .25f, .066f},
                {.39f, .050f}},
            .030f, .4f, {0, 0, angle}));
    }
    // The hair uses the cape's joints: it hangs on CapeTop and bends with CapeEnd, where the
    // Cloth2 band sits round its narrow stretch, .092 wide against .075, so shift the two
    // together. Only the trousers scale their lengths by b.legs; the other parts listed here have
    // fixed sizes. In the mirror, the Glow plate shares the centre of the Metal one but is smaller
    // and thicker, .085 against .045, so it stands out of the rim on both faces.
    return Join({body, sun, Face({.200f, .092f, .200f, 1.14f, -12, .62f, Hair, {0, .085f, .190f}, .75f}),
        {
            Ball(Head, Skin, {0, .200f, 0}, {.228f, .224f, .214f}, {}, .94f).Segments(14, 10),
            Ball(Head, Blush, {.150f, .130f, .158f}, {.038f, .024f, .018f}, {0, 42, 0})
                .Segments(6, 4)
                .Mirrored()
                .Line(0),
            Ball(EyesOpen, Ink, {.146f, .246f, .186f}, {.040f, .014f, .020f}, {0, 40, 30})
                .Segments(6, 4)
                .Mirrored()
                .Line(0),  // lashes
            Tube(MouthShut, Blush, {0, .086f, .190f},
                {{{-.040f, .012f, -.010f}, .005f, .005f}, {{0, -.002f, .002f}, .015f, .012f},
                    {{.040f, .012f, -.010f}, .005f, .005f}})
                .Segments(5, 3)
                .Line(0),
            // hair: cap, straight fringe, locks beside the face; the rest flows like a cape and is tied near its end
            Ball(Head, Hair, {0, .270f, -.050f}, {.258f, .225f, .222f}).Segments(13, 8),
            Ball(Head, Hair, {0, .372f, .095f}, {.205f, .075f, .135f}, {24, 0, 0}, .85f).Segments(11, 5),
            Loft(Head, Hair, {.205f, .10f, .075f},
                {{{.01f, -.20f, .02f}, .040f, .045f}, {{.005f, -.17f, .02f}, .048f, .055f},
                    {{0, .06f, 0}, .050f, .070f}, {{-.02f, .22f, 0}, .05f, .06f}},
                {}, .8f)
                .Segments(7, 4)
                .Mirrored(),
            Loft(Head, Metal, {.210f, -.04f, .094f}, {{{0, -.02f, 0}, .056f, .062f}, {{0, .02f, 0}, .056f, .064f}}, {},
                .8f)
                .Segments(7, 2)
                .Mirrored(),
            Loft(CapeTop, Hair, {0, 0, 0},
                {{{0, -.92f, -.06f}, .004f, .004f}, {{0, -.80f, -.07f}, .115f, .050f},
                    {{0, -.68f, -.06f}, .075f, .050f}, {{0, -.62f, -.06f}, .075f, .050f},
                    {{0, -.42f, -.06f}, .165f, .075f}, {{0, -.14f, -.05f}, .195f, .095f},
                    {{0, .10f, -.02f}, .195f, .105f}, {{0, .26f, .02f}, .15f, .08f}})
                .Bending(CapeEnd)
                .Segments(10, 7),
            Loft(CapeEnd, Cloth2, {0, -.21f, .03f}, {{{0, -.035f, 0}, .092f, .066f}, {{0, .035f, 0}, .094f, .068f}})
                .Segments(8, 2),
            // golden sun on the brow
            Plate(Head, Metal, {0, .405f, .225f}, Star(8, .048f, .088f), .026f, .5f, {-34, 0, 0}),
            Ball(Head, Accent, {0, .410f, .238f}, {.032f, .032f, .020f}, {-34, 0, 0}).Segments(7, 4).Line(.5f),
            // collar, sash, jewel
            Tube(Chest, Cloth2, {.0f, 0, 0},
                {{{.10f, .36f, .06f}, .036f, .020f}, {{.06f, .28f, .150f}, .036f, .020f},
                    {{-.02f, .16f, .170f}, .036f, .020f}, {{-.06f, .05f, .145f}, .034f, .018f}})
                .Segments(6, 3),
            Tube(Chest, Cloth2, {.0f, 0, 0},
                {{{-.10f, .36f, .06f}, .036f, .020f}, {{-.06f, .28f, .145f}, .036f, .020f},
                    {{.0f, .18f, .160f}, .036f, .018f}})
                .Segments(6, 2),
            Loft(Hips, Metal, {},
                {{{0, .01f, 0}, .155f, .130f}, {{0, .02f, 0}, .176f, .148f}, {{0, .16f, 0}, .170f, .146f},
                    {{0, .17f, 0}, .15f, .125f}})
                .Segments(12, 3),
            Ball(Hips, Accent, {0, .09f, .152f}, {.046f, .046f, .024f}).Segments(8, 5),
            Ball(Hips, Cloth, {.040f, -.07f, .160f}, {.028f, .150f, .016f}, {-12, 0, 6}, .7f).Segments(6, 5).Mirrored(),
            // wide trousers
            Loft(Hips, Cloth2, {},
                {{{0, -.13f, 0}, .06f, .06f}, {{0, -.10f, 0}, .14f, .12f}, {{0, -.03f, 0}, .178f, .150f},
                    {{0, .04f, 0}, .155f, .130f}})
                .Segments(12, 3),
            Loft(ThighL, Cloth2, {},
                {{{.03f, -.50f * b.legs, .0f}, .165f, .185f}, {{.03f, -.48f * b.legs, 0}, .172f, .192f},
                    {{.02f, -.30f * b.legs, 0}, .145f, .16f}, {{.0f, -.12f * b.legs, 0}, .135f, .142f},
                    {{-.015f, .02f, 0}, .118f, .128f}, {{-.02f, .07f, 0}, .05f, .05f}})
                .Bending(ShinL)
                .Segments(10, 5)
                .Mirrored(),
            // sleeves hang from the forearms
            Loft(ForearmL, Cloth, {.0f, 0, 0},
                {{{0, -.235f, -.125f}, .062f, .200f}, {{0, -.12f, -.085f}, .078f, .155f},
                    {{0, .0f, -.02f}, .085f, .095f}, {{0, .06f, 0}, .06f, .06f}},
                {}, .8f)
                .Segments(9, 4)
                .Mirrored(),
            Loft(ForearmL, Cloth2, {.0f, 0, 0},
                {{{0, -.255f, -.130f}, .064f, .206f}, {{0, -.215f, -.120f}, .070f, .204f}}, {}, .8f)
                .Segments(9, 2)
                .Mirrored(),
            // mirror: flames round the rim, handle with a tassel
            Plate(Prop, Metal, {0, 0, .30f}, Star(8, .225f, .300f), .045f, .1f, {35, 90, 0}),
            Plate(Prop, Glow, {0, 0, .30f}, Star(8, .172f, .186f), .085f, .15f, {35, 90, 0}).Line(.5f),
            Tube(Prop, Cloth2, {}, {{{0, 0, -.13f}, .030f, .030f}, {{0, 0, .10f}, .034f, .034f}}).Segments(6, 2),
            Ball(Prop, Metal, {0, 0, -.14f}, {.044f, .044f, .038f}).Segments(6, 5),
        }});
}

// Works on its own copy of the pose and returns it. The tests run in sequence on the pose as
// changed so far, and the two limits at the end come last so that they also catch angles set above
// them.
static Pose InTheWayOfAmaterasu(Pose pose) {
    const bool isGuard = IsLike(pose, poses::Guard) || IsLike(pose, poses::GuardLow);
    // Guard, low guard and hold share one way of carrying the mirror; the left arm stays as the
    // pose had it.
    if (isGuard || IsLike(pose, poses::Hold))
        pose = pose.With({{ArmR, {-20, 36, 0}}, {ForearmR, {44, 0, 0}}, {Prop, {214, 10, 50}}});
    if (IsLike(pose, poses::Shield)) {  // looks over her mirror
        pose = pose.With({{Head, {-10, 0, 0}}, {ArmR, {34, -16, 0}}, {ForearmR, {6, 0, 0}}, {ArmL, {30, 40, 0}},
            {ForearmL, {60, 0, 0}}, {Prop, {60, 0, 20}}});
    }
    // Replaces the mirror's whole turn but leaves both arms alone, as the leap below does.
    if (IsLike(pose, poses::Fall)) pose.turn[Prop] = {190, 20, 50};
    if (IsLike(pose, poses::Cheer))
        pose = pose.With({{ArmL, {34, 66, 0}}, {ForearmL, {34, 0, 0}}, {Prop, {92, 0, 60}}});
    if (IsLike(pose, poses::Leap)) pose.turn[Prop] = {110, 30, 50};
    // This is a jump, not a clamp: a swing of 30 stays, 31 becomes -20. Rolling and airborne poses
    // are let through, since there the head may go down.
    if (pose.grounded && !pose.rolls && pose.turn[Head].swing > 30) pose.turn[Head].swing = -20;  // the sun stays up
    // A swing of -20 is still allowed, -21 becomes 10.
    if (pose.grounded && pose.turn[Prop].swing < -20) pose.turn[Prop].swing = 10;                 // not into the floor
    return pose;
}

// She dances, and whoever stands too near has asked for it.
static std::map<std::string, Blow> AmaterasusMoves() {
    using namespace poses;
    // The head's third number, 24, runs against the chest's -30, so her face does not turn away
    // with her shoulders; Arabesque does the same with -18 against 16.
    const Pose MirrorClose =
        Standing(Pose{{-.08f, 0, 0}, -4, -16, .03f}.With({{Chest, {-2, 0, -30}}, {Head, {0, 0, 24}}, {ArmL, {50, 0, 0}},
                     {ForearmL, {90, 0, 0}}, {ArmR, {40, 10, 0}}, {ForearmR, {110, 0, 0}}, {Prop, {100, 0, 50}}}),
            .3f, .3f, .94f);
    // The second With comes after Standing so that the raised right leg has the last word over the
    // stance; the left leg is left to Standing.
    const Pose Arabesque = Standing(Pose{{.20f, 0, 0}, 26, 4, .06f, true, Shout}.With({{Chest, {-8, 0, 16}},
                                        {Head, {-20, 0, -18}}, {ArmL, {60, 84, 0}}, {ForearmL, {4, 0, 0}},
                                        {ArmR, {110, -6, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {28, 10, 0}}}),
        .05f, .05f, .99f)
                               .With({{ThighR, {-62, 4, 0}}, {ShinR, {8, 0, 0}}, {FootR, {-50, 0, 0}}});
    const Pose Pirouette = Standing(
        Pose{{0, 0, 0}, 0, 0, -.10f, true, Shout}.With({{Chest, {12, 0, 0}}, {Head, {-14, 0, 0}}, {ArmL, {20, 74, 0}},
            {ForearmL, {0, 0, 0}}, {ArmR, {20, 70, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {-10, 60, 0}}}),
        .5f, .6f, .42f);
    // Each entry pairs a pose to start from with the pose of the blow, some with a third value.
    // AirForward and HeavyForward share their pair, so an edit to MirrorClose or Arabesque changes
    // both. Mirror ends in Shield, which has its own branch in InTheWayOfAmaterasu.
    return {{"AirForward", {MirrorClose, Arabesque}}, {"HeavyForward", {MirrorClose, Arabesque}},
        {"HeavyDown", {SweepBack, Pirouette, 1}}, {"Jab1", {CutBack, Cut}}, {"Jab2", {JabBack, Jab}},
        {"Jab3", {SweepBack, Whirl, 1}}, {"HeavyUp", {CheerLow, Cheer}}, {"SpecialSide", {Crouch, Whirl, 1}},
        {"Special", {CutBack, Reach}}, {"Mirror", {GuardLow, Shield}}};
}

Fighter MakeAmaterasu() {
    using namespace poses;
    // Named first because the initialiser below needs it twice, once for the fighter and once for
    // her parts.
    const Build build{1.06f, .98f, .88f, .88f, 1.0f};
    // Both palettes list twelve colours by position, in the order of the comment inside; swapping
    // two would still compile and only show as wrong colours on the model.
    Fighter f = {"amaterasu", build, .72f, AmaterasuParts(build),
        // skin, blush, hair, cloth, cloth2, accent, metal, leather, white, ink, glow, pale
        {{{Rgb(0xffdcc0), Rgb(0xf76c6c), Rgb(0x2a1c40), Rgb(0xfffaf0), Rgb(0xe8283c), Rgb(0x14b39a, .5f),
              Rgb(0xffb82e, 1), Rgb(0x6a3428), Rgb(0xffffff), Rgb(0x2a1530), Rgb(0xfff0a8, 2), Rgb(0xfff3d0)},
            {Rgb(0xf6c4a0), Rgb(0xf08a7c), Rgb(0xf6f0ff), Rgb(0x3a3fa8), Rgb(0xf7ecd8), Rgb(0xf24a7a, .5f),
                Rgb(0xffc24a, 1), Rgb(0x6a3428), Rgb(0xffffff), Rgb(0x2a1530), Rgb(0xd8f0ff, 2), Rgb(0xfff3d0)}}},
        {}};
    f.carry = InTheWayOfAmaterasu;
    f.moves = AmaterasusMoves();
    return f;
}

}  // namespace vorlan::art
