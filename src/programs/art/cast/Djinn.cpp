/*
 * Builds a fighter whose legs are replaced by one tail of smoke with a lamp at its end, and bends
 * poses meant for two legs to fit it. The maker first moves the joints of both legs onto one
 * middle line, then makes the parts from those joints and stores the same joints in the fighter,
 * so shape and skeleton agree. When a pose is carried, both legs get equal turns and stay
 * together, though smoke and lamp hang from the hips and the left leg alone. Many of his own blows
 * work by size, with hands that swell between wind-up and strike.
 */
#include "programs/art/Fighters.h"

#include <cmath>

namespace vorlan::art {

// ---- Djinn: huge turban and fists on a tail of smoke, and at its end the lamp he lives in ----
static Parts DjinnParts(const Build& b, const std::vector<vec3>& joints) {
    Parts body = Body(b, {Skin, Skin, Skin, Skin, Skin});
    // Relies on Body listing torso and arms first. What follows them is dropped, since smoke takes
    // the place of the legs.
    body.resize(2);  // torso and arms
    Parts face = Face({.192f, .094f, .204f, 1.16f, 20, 1.4f, Hair, {0, .052f, .222f}, 1.1f});
    // Relies on the order in which Face lists its parts: index 5 has to be the brow. It now shows
    // on one side only, and the tilted Hair ball at x -.098 in the list below stands in for the
    // other.
    face[5].both = false;  // the other brow doubts
    // The tail winds down to the lamp in three lofts, which meet where all of both belongs to one bone.
    const float top = joints[Hips].y + .02f, end = joints[FootL].y - .02f;
    // With the joints set in MakeDjinn, .16, .38 and .60 below the hips, the seams fall .27 and
    // .49 below them. The tail starts .02 above the hips and ends .62 below, .64 in all.
    const float upper = (joints[ThighL].y + joints[ShinL].y) / 2, lower = (joints[ShinL].y + joints[FootL].y) / 2;
    // Makes one stretch of the tail. Radius and sway depend on height alone and not on the bone,
    // so two lofts that share a seam have the same ring there and the smoke shows no step.
    auto tail = [&](int bone, int colour, float low, float high) {
        std::vector<Ring> rings;
        for (int i = 0; i <= 4; ++i) {
            // part grows from 0 at top to 1 at end, so top must stay above end. The upper seam
            // lies at .29 / .64 = .45, the lower one at .51 / .64 = .80.
            const float y = low + (high - low) * float(i) / 4, part = (top - y) / (top - end);
            // Tapers from .036 + .155 = .191 at the hips to .036 at the lamp. low must not go
            // below end: 1 - part would turn negative, and std::pow with the exponent 1.1 then
            // gives NaN.
            const float radius = .036f + .155f * std::pow(1 - part, 1.1f);
            // 6.2 radians is just under a full turn, so the smoke sways once forward and once
            // back, wider further down: about .042 forward at part .25 and .127 back at .75.
            rings.push_back({{0, y, .17f * part * std::sin(part * 6.2f)}, radius, radius * .96f});
        }
        // The rings hold heights of the whole body, so the bone's joint is subtracted to bring
        // them into the bone's own space. Bending names the next bone down: thigh and shin find it
        // with + 1, but the hips need ThighL by name.
        return Loft(bone, colour, -joints[size_t(bone)], rings)
            .Bending(bone == Hips ? ThighL : bone + 1)
            .Segments(10, 4);
    };
    // Some shapes here depend on each other. The turban's two folds tilt 13 degrees opposite ways
    // and differ slightly in height and width, so their surfaces do not coincide. The waistcoat
    // looks open because the chest's skin stands out in front of it: at y .19 it reaches .11 +
    // .126 = .236, the cloth only .01 + .212 = .222. The lamp hangs from FootL and is not
    // mirrored, or there would be two in one place.
    return Join({body, face,
        {
            Ball(Head, Hair, {-.098f, .312f, .222f}, {.076f, .034f, .034f}, {0, -22, 16}, .8f).Segments(7, 4).Line(.4f),
            Ball(Head, Skin, {0, .215f, 0}, {.228f, .215f, .214f}, {}, .92f).Segments(13, 9),
            Ball(Head, Skin, {0, .080f, .045f}, {.180f, .100f, .160f}, {}, .85f).Segments(10, 6),
            Ball(Head, Blush, {0, .150f, .225f}, {.044f, .042f, .048f}).Segments(7, 5).Line(.4f),
            Loft(Head, Skin, {.20f, .20f, -.01f},
                {{{-.02f, -.05f, 0}, .03f, .04f}, {{.03f, 0, 0}, .034f, .058f}, {{.09f, .11f, -.03f}, .004f, .006f}})
                .Segments(6, 3)
                .Mirrored(),
            Ball(Head, Metal, {.240f, .120f, .0f}, {.022f, .046f, .040f}).Segments(7, 5).Mirrored(),
            // moustache in two curls, pointed beard
            Tube(Head, Hair, {.02f, .112f, .232f},
                {{{-.02f, .004f, 0}, .024f, .024f}, {{.07f, -.018f, -.004f}, .044f, .038f},
                    {{.17f, -.005f, -.045f}, .040f, .036f}, {{.25f, .050f, -.07f}, .030f, .028f},
                    {{.27f, .125f, -.07f}, .020f, .018f}, {{.215f, .140f, -.06f}, .006f, .006f}})
                .Segments(6, 5)
                .Mirrored(),
            Loft(Head, Hair, {0, .03f, .165f},
                {{{0, -.20f, .09f}, .004f, .004f}, {{0, -.13f, .05f}, .040f, .036f}, {{0, -.04f, .015f}, .078f, .056f},
                    {{0, .02f, 0}, .05f, .04f}})
                .Segments(8, 4),
            // turban: crossing folds, a crown like whipped cream, jewel and feather
            Loft(Head, Cloth, {0, .40f, -.03f},
                {{{0, -.06f, 0}, .22f, .21f}, {{0, -.045f, 0}, .292f, .276f}, {{0, .02f, 0}, .335f, .312f},
                    {{0, .075f, 0}, .292f, .276f}, {{0, .09f, 0}, .22f, .21f}},
                {8, 0, 13})
                .Segments(14, 4),
            Loft(Head, Cloth, {0, .415f, -.03f},
                {{{0, -.06f, 0}, .22f, .21f}, {{0, -.045f, 0}, .292f, .276f}, {{0, .02f, 0}, .332f, .309f},
                    {{0, .075f, 0}, .292f, .276f}, {{0, .09f, 0}, .22f, .21f}},
                {8, 0, -13})
                .Segments(14, 4)
                .Tinted(.88f),
            Loft(Head, Cloth, {0, .48f, -.04f},
                {{{0, -.02f, 0}, .27f, .26f}, {{0, .06f, 0}, .265f, .25f}, {{0, .13f, -.01f}, .20f, .19f},
                    {{0, .18f, -.02f}, .10f, .10f}, {{0, .25f, -.05f}, .055f, .055f}, {{0, .35f, -.11f}, .004f, .004f}})
                .Segments(12, 6),
            Ball(Crest, Metal, {0, .430f, .275f}, {.072f, .080f, .034f}).Segments(9, 5),
            Ball(Crest, Accent, {0, .430f, .298f}, {.044f, .052f, .030f}).Segments(7, 5).Line(.5f),
            Loft(Crest, Accent, {0, .485f, .262f},
                {{{0, -.02f, 0}, .016f, .014f}, {{0, .12f, .02f}, .060f, .022f}, {{0, .24f, 0}, .062f, .022f},
                    {{0, .34f, -.07f}, .004f, .004f}})
                .Segments(7, 4),
            // open waistcoat, sash
            Loft(Chest, Cloth2, {},
                {{{0, -.055f, 0}, .195f, .155f}, {{0, -.045f, 0}, .212f, .172f}, {{0, .07f, .01f}, .300f, .212f},
                    {{0, .19f, .01f}, .340f, .212f}, {{0, .285f, 0}, .280f, .170f}, {{0, .35f, 0}, .14f, .12f}})
                .Segments(14, 5),
            Loft(Chest, Skin, {},
                {{{0, -.06f, .08f}, .070f, .108f}, {{0, .07f, .11f}, .092f, .130f}, {{0, .19f, .11f}, .092f, .126f},
                    {{0, .29f, .07f}, .090f, .116f}, {{0, .36f, .03f}, .07f, .08f}},
                {}, .45f)
                .Segments(10, 4)
                .Line(0),
            Tube(Chest, Metal, {},
                {{{.085f, .335f, .105f}, .020f, .020f}, {{.098f, .28f, .168f}, .022f, .022f},
                    {{.100f, .19f, .222f}, .024f, .022f}, {{.100f, .07f, .226f}, .024f, .022f},
                    {{.078f, -.06f, .172f}, .022f, .022f}})
                .Segments(5, 4)
                .Mirrored()
                .Line(.5f),
            Loft(Hips, Accent, {},
                {{{0, .0f, 0}, .19f, .16f}, {{0, .015f, 0}, .222f, .185f}, {{0, .10f, 0}, .212f, .176f},
                    {{0, .115f, 0}, .18f, .15f}})
                .Segments(12, 3),
            Ball(Hips, Metal, {0, .055f, .182f}, {.070f, .054f, .026f}, {}, .7f).Segments(8, 5),
            // fists twice as large as anybody's, in golden cuffs
            Ball(HandL, Skin, {0, -.075f, .01f}, {.122f, .132f, .132f}, {}, .78f).Segments(9, 6).Mirrored(),
            Ball(HandL, Skin, {-.085f, -.045f, .095f}, {.044f, .075f, .046f}, {-25, 0, 0}).Segments(6, 4).Mirrored(),
            Ball(HandL, Skin, {.035f, -.165f, -.075f}, {.066f, .062f, .046f}).Segments(7, 5).Mirrored(),
            Ball(HandL, Skin, {.035f, -.178f, .012f}, {.068f, .064f, .048f}).Segments(7, 5).Mirrored(),
            Ball(HandL, Skin, {.030f, -.165f, .098f}, {.066f, .062f, .046f}).Segments(7, 5).Mirrored(),
            Loft(ForearmL, Metal, {},
                {{{0, -.27f, 0}, .08f, .08f}, {{0, -.26f, 0}, .112f, .112f}, {{0, -.13f, 0}, .104f, .104f},
                    {{0, -.12f, 0}, .08f, .08f}})
                .Segments(10, 3)
                .Mirrored(),
            Ball(Hips, Accent, {.07f, -.09f, .180f}, {.055f, .130f, .022f}, {-10, 14, 10}, .8f).Segments(7, 5),
            // smoke, ever lighter, with a curl that leaves it and steam at the mouth of the lamp
            tail(Hips, Skin, upper, top),
            tail(ThighL, Blush, lower, upper),
            tail(ShinL, Pale, end, lower),
            Tube(ThighL, Blush, {0, -.08f, 0},
                {{{0, .06f, .06f}, .050f, .050f}, {{0, -.02f, -.05f}, .082f, .082f}, {{0, -.05f, -.17f}, .072f, .072f},
                    {{0, .0f, -.29f}, .056f, .056f}, {{0, .10f, -.35f}, .042f, .042f}, {{0, .19f, -.30f}, .028f, .028f},
                    {{0, .19f, -.22f}, .006f, .006f}})
                .Segments(7, 6),
            Ball(FootL, Pale, {.045f, .0f, .04f}, {.062f, .050f, .062f}).Segments(7, 5),
            Ball(FootL, Pale, {-.050f, .01f, .0f}, {.066f, .054f, .066f}).Segments(7, 5),
            Ball(FootL, Pale, {.02f, .02f, -.065f}, {.058f, .048f, .058f}).Segments(7, 5),
            // lamp: belly, lid, foot, spout, handle
            Ball(FootL, Metal, {0, -.125f, .02f}, {.130f, .084f, .185f}).Segments(12, 7),
            Loft(FootL, Metal, {0, -.04f, 0}, {{{0, -.04f, 0}, .095f, .10f}, {{0, .02f, 0}, .056f, .056f}})
                .Segments(8, 2),
            Loft(FootL, Metal, {0, -.22f, .02f}, {{{0, -.005f, 0}, .095f, .115f}, {{0, .05f, 0}, .050f, .060f}})
                .Segments(9, 2),
            Tube(FootL, Metal, {0, -.125f, .16f},
                {{{0, -.01f, -.02f}, .060f, .060f}, {{0, .005f, .08f}, .046f, .046f}, {{0, .06f, .16f}, .032f, .032f},
                    {{0, .12f, .20f}, .030f, .030f}, {{0, .135f, .25f}, .042f, .034f}})
                .Segments(7, 4),
            Tube(FootL, Metal, {0, -.12f, -.15f},
                {{{0, .03f, .04f}, .020f, .020f}, {{0, .085f, -.03f}, .022f, .022f}, {{0, .075f, -.11f}, .023f, .023f},
                    {{0, .01f, -.145f}, .024f, .024f}, {{0, -.055f, -.10f}, .023f, .023f},
                    {{0, -.05f, .02f}, .020f, .020f}})
                .Segments(6, 5),
        }});
}

// Reads the swings of the two legs first, then overwrites them with one common set, and deals with
// arms and height after that. Head and chest keep the turns they came with.
static Pose InTheWayOfDjinn(Pose pose) {
    // Averages a left leg bone with its right twin, three places further on. Opposite swings
    // cancel, so thighs at 30 and -30 give 0 and a stride does not shake the tail; 20 and 40 give
    // 30.
    auto mean = [&](int left) { return (pose.turn[size_t(left)].swing + pose.turn[size_t(left) + 3].swing) / 2; };
    // Half of the common swing reaches the tail, and the -8 lets it trail: a mean of 30 becomes 15
    // - 8 = 7.
    float away = mean(ThighL) * .5f - 8, fold = mean(ShinL) * .5f;
    // Recognised by the yaw alone and compared exactly: a yaw of 23.9 keeps the values from the
    // line above.
    if (pose.yaw == 24) away = -52, fold = 22;  // running
    // Follows the running test, so a kick wins if both fit. The lift is added to the height the
    // pose already has.
    if (IsLike(pose, poses::Kick)) {            // swings the lamp
        away = 64, fold = -20;
        pose.shift.y += .4f;
    }
    // The angle by which the foot would undo the tilt of thigh, shin and body and hold the lamp
    // level. Running without a lean gives 22 + 52 = 74; the foot takes .7 of that, 51.8, so the
    // lamp still follows the swing a little.
    const float level = fold - away + pose.lean;
    // 0 is the left leg and 3 the right. Equal turns keep the two chains on top of each other, as
    // their joints are.
    for (int side : {0, 3}) {
        pose = pose.With(
            {{ThighL + side, {away, 0, 0}}, {ShinL + side, {fold, 0, 0}}, {FootL + side, {level * .7f, 0, 0}}});
    }
    if (IsLike(pose, poses::Cheer)) {  // arms crossed
        // The arms differ only in their swing, 16 and 28, which lays one forearm above the other
        // and not through it.
        pose =
            pose.With({{ArmL, {16, 16, -62}}, {ForearmL, {94, 0, 0}}, {ArmR, {28, 16, -62}}, {ForearmR, {94, 0, 0}}});
    }
    // Added on top of any lift from the kick. The comparison is strict: a squash of -.04 still
    // gives .16, while -.05 gives .11 and keeps him lower as he ducks.
    if (pose.grounded) pose.shift.y += pose.squash < -.04f ? .11f : .16f;  // bobs
    return pose;
}

// Smoke has no size of its own: his fists are as large as his temper.
static std::map<std::string, Blow> DjinnsMoves() {
    using namespace poses;
    // A lambda called on the spot changes a copy of Land, so the result can be const and Land
    // itself stays as it was.
    const Pose InTheLamp = [] {
        Pose pose = Land;
        pose.size = .25f;
        return pose;
    }();
    // Wind-up of three moves in the table, so a change here shows in all of them. The fourth
    // number of a turn is a size: the right hand starts small, at .8.
    const Pose FistDrawn =
        Pose{{-.12f, 0, 0}, -12, -6}.With({{Chest, {-6, 0, -44}}, {Head, {4, 0, 34}}, {ArmL, {84, 0, 0}},
            {ForearmL, {10, 0, 0}}, {ArmR, {-70, 30, 0}}, {ForearmR, {100, 0, 0}}, {HandR, {0, 0, 0, .8f}}});
    // The right hand goes from .8 to 2.4, three times its size in the wind-up. The chest turns
    // through 88 degrees, from -44 to 44, and the head's -44 cancels that, so the face stays
    // forward.
    const Pose FistHuge = Pose{{.10f, 0, 0}, 0, 6, .04f, true, Shout}.With(
        {{Chest, {8, 0, 44}}, {Head, {-8, 0, -44}}, {ArmL, {-60, 30, 0}}, {ForearmL, {60, 0, 0}},
            {ArmR, {84, -4, 0, 1.3f}}, {ForearmR, {0, 0, 0}}, {HandR, {0, 0, 0, 2.4f}}});
    // From here to Clap the arms swing from -20 to 176 and their spread closes from 70 to 6, which
    // brings the palms together overhead.
    const Pose PalmsApart = Pose{{0, 0, 0}, 6, -10, -.06f}.With({{Chest, {20, 0, 0}}, {Head, {-10, 0, 0}},
        {ArmL, {-20, 70, 0}}, {ForearmL, {20, 0, 0}}, {ArmR, {-20, 70, 0}}, {ForearmR, {20, 0, 0}}});
    const Pose Clap = Pose{{0, 0, 0}, -4, -10, .10f, true, Shout}.With(
        {{Chest, {-8, 0, 0}}, {Head, {-14, 0, 0}}, {ArmL, {176, 6, 0, 1.15f}}, {ForearmL, {6, 0, 0}},
            {HandL, {0, 0, 0, 2}}, {ArmR, {176, 6, 0, 1.15f}}, {ForearmR, {6, 0, 0}}, {HandR, {0, 0, 0, 2}}});
    // Used twice: as the wind-up of HeavyDown and as the pose in which he comes out of the lamp.
    const Pose PalmsHigh = Pose{{0, 0, 0}, -6, -10, .06f}.With({{Chest, {-8, 0, 0}}, {ArmL, {176, 50, 0}},
        {ForearmL, {10, 0, 0}}, {ArmR, {176, 50, 0}}, {ForearmR, {10, 0, 0}}});
    // The arms swing down from 176 to 20 while both hands grow to 2.1, so the blow lands with
    // open, oversized palms on either side.
    const Pose PalmsDown = Pose{{0, 0, 0}, 4, -40, -.14f, true, Shout}.With(
        {{Chest, {26, 0, 0}}, {Head, {-20, 0, 20}}, {ArmL, {20, 54, 0, 1.2f}}, {ForearmL, {0, 0, 0}},
            {HandL, {0, 0, 0, 2.1f}}, {ArmR, {20, 54, 0, 1.2f}}, {ForearmR, {0, 0, 0}}, {HandR, {0, 0, 0, 2.1f}}});
    // Starts from FistDrawn, so the right arm swings up from -70 to 176, through 246 degrees, and
    // only that hand grows.
    const Pose FistHigh = Pose{{0, 0, 0}, 4, -14, .10f, true, Shout}.With(
        {{Chest, {-10, 0, -10}}, {Head, {-14, 0, 6}}, {ArmL, {-20, 40, 0}}, {ForearmL, {30, 0, 0}},
            {ArmR, {176, 8, 0, 1.2f}}, {ForearmR, {4, 0, 0}}, {HandR, {0, 0, 0, 2.1f}}});
    // AirForward and HeavyForward share both poses, so neither can be changed alone without a pose
    // of its own. Lamp starts from the quarter-size pose, which makes him grow as he appears.
    return {{"AirForward", {FistDrawn, FistHuge}}, {"SpecialUp", {FistDrawn, FistHigh}},
        {"HeavyForward", {FistDrawn, FistHuge}}, {"HeavyUp", {PalmsApart, Clap}}, {"HeavyDown", {PalmsHigh, PalmsDown}},
        {"Jab2", {CrossBack, Cross}}, {"Special", {CheerLow, Reach}}, {"SpecialSide", {Roll, Strike}},
        {"Lamp", {InTheLamp, PalmsHigh}}};
}

Fighter MakeDjinn() {
    using namespace poses;
    // Held in a variable because joints, parts and fighter must all come from the same build.
    const Build build{1.1f, 1.04f, 1.12f, 1.16f, .95f};
    std::vector<vec3> joints = JointsOf(build);
    // both legs lie in one: thigh, shin and foot are the tail
    const float hip = joints[Hips].y;
    // Puts both legs on the middle line, with shin and foot at + 1 and + 2 from the thigh. This
    // has to happen before DjinnParts runs, as it measures the tail by these joints.
    for (int leg : {ThighL, ThighR}) {
        joints[size_t(leg)] = {0, hip - .16f, 0};
        joints[size_t(leg) + 1] = {0, hip - .38f, 0};
        joints[size_t(leg) + 2] = {0, hip - .60f, 0};
    }
    // The parts can be made inside the initialiser because build and joints are ready by now. The
    // changed joints go in as the last field; with the ordinary ones the tail would turn about the
    // wrong points.
    Fighter f = {"djinn", build, .70f, DjinnParts(build, joints),
        // skin, blush, hair, cloth, cloth2, accent, metal, leather, white, ink, glow, pale
        {{{Rgb(0xf05fb0), Rgb(0xff94cc), Rgb(0xfff2fa), Rgb(0xfff1d6), Rgb(0x0f9fa8), Rgb(0x18d0b4, .5f),
              Rgb(0xffbf30, 1), Rgb(0x5a3468), Rgb(0xffffff), Rgb(0x1d1236), Rgb(0xaefff2, 2), Rgb(0xffc8e6)},
            {Rgb(0xf2643c), Rgb(0xff8f45), Rgb(0xffd866), Rgb(0x2d3a8c), Rgb(0x8c1f4c), Rgb(0xffd23f, .5f),
                Rgb(0xb8cdf0, 1), Rgb(0x5a3468), Rgb(0xffffff), Rgb(0x2a1030), Rgb(0xfff0a0, 2), Rgb(0xffc46a)}}},
        joints};
    f.carry = InTheWayOfDjinn;
    f.moves = DjinnsMoves();
    return f;
}

}  // namespace vorlan::art
