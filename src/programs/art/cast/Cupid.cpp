/*
 * Assembles Cupid from simple shapes fixed to bones and gives him his own way to stand and strike.
 * The maker fills in build and colours, makes the parts from that build, then adds a function that
 * rewrites poses and a table of blows. The function exchanges general poses for ones that suit a
 * bow; the table pairs a wind-up with a strike under the name of a move. The bow belongs to the
 * left hand but the arrow to the Prop bone, so poses can turn the arrow by itself.
 */
#include "programs/art/Fighters.h"

namespace vorlan::art {
using namespace poses;

// ---- Cupid: small, curly, winged, with a bow ----
static Parts CupidParts(const Build& b) {
    Parts soft;
    const float curl[13][4] = {{0, .46f, .13f, .095f}, {.12f, .44f, .10f, .088f}, {-.12f, .44f, .10f, .088f},
        {.20f, .34f, .05f, .080f}, {-.20f, .34f, .05f, .080f}, {.225f, .22f, -.04f, .078f},
        {-.225f, .22f, -.04f, .078f}, {.07f, .50f, -.04f, .105f}, {-.08f, .49f, -.05f, .105f},
        {.16f, .40f, -.12f, .105f}, {-.16f, .40f, -.12f, .105f}, {.10f, .22f, -.20f, .11f}, {-.10f, .22f, -.20f, .11f}};
    // A row is a centre on the head and one radius, which vec3 spreads to all three axes, so a
    // curl stays round.
    for (auto& c : curl) soft.push_back(Ball(Head, Hair, {c[0], c[1], c[2]}, vec3(c[3])).Segments(7, 5));
    // As a bird's: an arm that rises from the shoulder, long feathers that fan out from it, short ones over their quills.
    const vec3 shoulder(.06f, .02f, -.04f), arm(.33f, .30f, 0);
    // Rows run from the far end of the arm back towards the shoulder while the angle falls from 50
    // to -56 degrees, which opens the fan.
    const float feather[6][3] = {{1, 50, .54f}, {.95f, 27, .56f}, {.82f, 5, .54f}, {.64f, -16, .48f}, {.42f, -36, .41f},
        {.18f, -56, .33f}};  // place on the arm, angle, length
    for (auto& f : feather) {
        const float angle = glm::radians(f[1]);
        // Place 1 puts the root at the far end of the arm, .06 + .33 = .39 out and .02 + .30 = .32
        // up.
        const vec3 way(std::cos(angle), std::sin(angle), 0), root = shoulder + arm * f[0];
        // Gives the feathers slightly different depths, so that neighbours overlap without lying
        // in one plane: the one at 50 degrees moves back by .035, the one at -56 forward by .039.
        const vec3 behind(0, 0, -.0007f * f[1]);
        // The centre at .45 of the length and the half-length of .55 add up to 1, so the tip ends
        // at the length in the table and the other end reaches a tenth behind the root. For .54
        // that is .243 + .297. If one factor changes, the other must follow.
        soft.push_back(
            Ball(WingL, White, root + way * (f[2] * .45f) + behind, {f[2] * .55f, .105f, .034f}, {0, 0, f[1]}, .9f)
                .Segments(8, 5)
                .Mirrored());
        // The short feather lies .026 in front of the long one and ends at .16 + .34 = .50 of its
        // length, so the outer half of the white stays in view.
        soft.push_back(Ball(WingL, Pale, root + way * (f[2] * .16f) + behind + vec3(0, 0, .026f),
            {f[2] * .34f, .082f, .030f}, {0, 0, f[1]}, .9f)
                .Segments(6, 4)
                .Mirrored());
    }
    // Covers the roots along the arm. Its 42 degrees follow the arm's slope, atan(.30 / .33), and
    // must change with it; the half-length of .27 goes a little past half the arm, .223, at both
    // ends.
    soft.push_back(Ball(WingL, White, shoulder + arm * .5f + vec3(0, 0, .04f), {.27f, .075f, .05f}, {0, 0, 42})
            .Segments(8, 5)
            .Mirrored());
    // Nothing of the bow is mirrored, so only the left hand holds one. Its string ends at z .55, y
    // .11, on the straight line between the limb's rings at z .54, y .10 and z .60, y .16. Whoever
    // bends the limbs must move the string too.
    return Join({Body(b, {Skin, Skin, Skin, Skin, Leather}), soft,
        Face({.205f, .098f, .198f, 1.16f, 7, .9f, Leather, {0, .095f, .202f}, .9f}),
        {
            Ball(Head, Skin, {0, .225f, 0}, {.245f, .232f, .222f}).Segments(13, 9),
            Ears(.19f),
            Ball(Head, Skin, {.085f, .125f, .080f}, {.115f, .095f, .120f}).Segments(8, 5).Mirrored(),  // round cheeks
            Ball(Head, Blush, {.148f, .135f, .165f}, {.040f, .026f, .020f}, {0, 42, 0})
                .Segments(6, 4)
                .Mirrored()
                .Line(0),
            Ball(Head, Blush, {0, .155f, .222f}, {.022f, .020f, .022f}).Segments(6, 4).Line(.3f),
            Tube(MouthShut, Ink, {.004f, .098f, .206f},
                {{{-.072f, .026f, -.018f}, .004f, .004f}, {{-.040f, .004f, 0}, .010f, .010f},
                    {{0, -.004f, .006f}, .012f, .012f}, {{.040f, .006f, 0}, .010f, .010f},
                    {{.076f, .034f, -.020f}, .004f, .004f}})
                .Segments(5, 4)
                .Line(0),  // grin
            Ball(WingL, White, {.09f, .05f, -.02f}, {.15f, .12f, .055f}, {0, 0, 20}).Segments(7, 5).Mirrored(),
            // sash round the hips and over one shoulder
            Loft(Hips, Cloth, {},
                {{{0, -.20f, 0}, .17f, .15f}, {{0, -.17f, 0}, .215f, .190f}, {{0, -.04f, 0}, .200f, .170f},
                    {{0, .055f, 0}, .185f, .155f}, {{0, .07f, 0}, .16f, .13f}})
                .Segments(12, 4),
            Ball(Chest, Cloth, {0, .125f, .005f}, {.245f, .048f, .178f}, {0, 0, -42}, .9f).Segments(12, 5),
            Loft(Hips, Metal, {},
                {{{0, .005f, 0}, .185f, .155f}, {{0, .015f, 0}, .206f, .176f}, {{0, .055f, 0}, .206f, .176f},
                    {{0, .068f, 0}, .180f, .150f}})
                .Segments(12, 3),  // belt
            Loft(HandL, Accent, {},
                {{{0, -.01f, 0}, .062f, .062f}, {{0, 0, 0}, .076f, .076f}, {{0, .035f, 0}, .076f, .076f},
                    {{0, .045f, 0}, .062f, .062f}})
                .Segments(7, 3)
                .Mirrored(),
            // bow in the left hand: grip, two curved arms, string; big enough to be the sign of the fighter
            Tube(HandL, Leather, {0, -.06f, .06f}, {{{0, 0, -.09f}, .034f, .034f}, {{0, 0, .09f}, .034f, .034f}})
                .Segments(6, 2),
            Tube(HandL, Metal, {0, -.06f, .06f},
                {{{0, .16f, .60f}, .012f, .012f}, {{0, .10f, .54f}, .026f, .026f}, {{0, -.05f, .36f}, .034f, .036f},
                    {{0, -.07f, .20f}, .034f, .036f}, {{0, 0, .06f}, .034f, .034f}, {{0, 0, -.06f}, .034f, .034f},
                    {{0, -.07f, -.20f}, .034f, .036f}, {{0, -.05f, -.36f}, .034f, .036f},
                    {{0, .10f, -.54f}, .026f, .026f}, {{0, .16f, -.60f}, .012f, .012f}})
                .Segments(6, 8),
            Tube(HandL, White, {0, -.06f, .06f}, {{{0, .11f, .55f}, .007f, .007f}, {{0, .11f, -.55f}, .007f, .007f}})
                .Segments(5, 2)
                .Line(.5f),
            // arrow with a heart for a head
            Tube(Prop, Leather, {}, {{{0, 0, -.16f}, .014f, .014f}, {{0, 0, .50f}, .014f, .014f}}).Segments(5, 2),
            Plate(Prop, Accent, {0, 0, .48f},
                {{0, .20f}, {-.080f, .10f}, {-.090f, .035f}, {-.050f, -.005f}, {0, .03f}, {.050f, -.005f},
                    {.090f, .035f}, {.080f, .10f}},
                .045f, .4f, {90, 0, 0}),
            Plate(Prop, White, {0, 0, -.15f},
                {{0, 0}, {.06f, -.06f}, {.06f, .04f}, {0, .10f}, {-.06f, .04f}, {-.06f, -.06f}}, .014f, 0, {90, 0, 0}),
        }});
}

// Works on its own copy of the pose, so the caller's stays as it is. The first test that fits
// decides, and a pose that fits none comes back unchanged.
static Pose InTheWayOfCupid(Pose pose) {
    // Replaces the whole pose: nothing of the incoming one survives, its legs and shift included.
    if (IsLike(pose, Strike)) return BowDraw;
    // Differs from the strike only in the right forearm and the arrow, so the rest of the body
    // holds still while he lets fly.
    if (IsLike(pose, WindUp)) return BowDraw.With({{ForearmR, {70, 0, 0}}, {Prop, {30, 0, 0}}});
    if (IsGuard(pose)) {
        // Unlike the two cases above, a guard keeps its own body and legs and gives up only the
        // turns of the arms and the arrow.
        pose = pose.With({{ArmL, {62, 16, 0}}, {ForearmL, {26, 0, 0}}, {ArmR, {0, 40, 0}}, {ForearmR, {96, 0, 0}},
            {Prop, {104, 10, 0}}});
    }
    return pose;
}

// He weighs nothing, so he strikes with all of himself: a dart, a somersault, the splits.
static std::map<std::string, Blow> CupidsMoves() {
    using namespace poses;
    // Wind-up for Dart, and to be changed together with it: between the two the right arm swings
    // from -40 to 162, that is 202 degrees, and the wings' second angle goes from 70 to -10.
    const Pose Drawn =
        Standing(Pose{{-.16f, 0, 0}, -12, 0, -.06f}.With({{Chest, {24, 0, 0}}, {Head, {-10, 0, 0}}, {ArmL, {60, 20, 0}},
                     {ForearmL, {60, 0, 0}}, {ArmR, {-40, 20, 0}}, {ForearmR, {110, 0, 0}}, {Prop, {10, 0, 0}},
                     {WingL, {0, 70, 10}}, {WingR, {0, 70, 10}}}),
            .3f, .5f, .66f);
    // The head bends back by 54 against the 62 of the body and the 6 of the chest, which leaves
    // 14, so he looks where he flies and not at the ground.
    const Pose Dart = Pose{{.24f, .12f, 0}, 62, 0, .14f, false, Shout}.With({{Chest, {6, 0, 16}}, {Head, {-54, 0, -10}},
        {ArmL, {-20, 24, 0}}, {ForearmL, {10, 0, 0}}, {ArmR, {162, 0, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {62, 0, 0}},
        {ThighL, {-6, 4, 0}}, {ShinL, {8, 0, 0}}, {FootL, {-50, 0, 0}}, {ThighR, {-20, 4, 0}}, {ShinR, {20, 0, 0}},
        {FootR, {-50, 0, 0}}, {WingL, {0, -10, 60}}, {WingR, {0, -10, 60}}});
    // The body as a whole is tipped back by 150 degrees, nearly head down; the limbs turn relative
    // to it.
    const Pose Somersault = Pose{{.05f, 0, 0}, -150, 0, .06f, true, Shout, true}.With({{Chest, {-10, 0, 0}},
        {Head, {-20, 0, 0}}, {ArmL, {60, 60, 0}}, {ForearmL, {10, 0, 0}}, {ArmR, {50, 60, 0}}, {ForearmR, {10, 0, 0}},
        {Prop, {-60, 0, 0}}, {ThighL, {26, 6, 0}}, {ShinL, {4, 0, 0}}, {FootL, {-50, 0, 0}}, {ThighR, {-16, 6, 0}},
        {ShinR, {30, 0, 0}}, {FootR, {-50, 0, 0}}, {WingL, {0, 40, 20}}, {WingR, {0, 40, 20}}});
    // Thighs at 84 and -84 lie 168 degrees apart, almost one straight line. Arms and wings take
    // equal numbers left and right, which makes the pose even on both sides.
    const Pose Splits = Pose{{0, 0, 0}, 0, -20, -.04f, true, Shout, true}.With({{Chest, {-6, 0, 0}}, {Head, {-4, 0, 0}},
        {ArmL, {170, 50, 0}}, {ForearmL, {10, 0, 0}}, {ArmR, {170, 50, 0}}, {ForearmR, {10, 0, 0}}, {Prop, {90, 0, 0}},
        {ThighL, {84, 4, 0}}, {ShinL, {2, 0, 0}}, {FootL, {-40, 0, 0}}, {ThighR, {-84, 4, 0}}, {ShinR, {2, 0, 0}},
        {FootR, {-40, 0, 0}}, {WingL, {0, -30, 10}}, {WingR, {0, -30, 10}}});
    // The first pose of a pair winds up and the second strikes. A std::map keeps the first of two
    // equal keys, so a name written twice would silently lose its second entry.
    return {{"AirForward", {Roll, Whirl, 1}}, {"HeavyForward", {Drawn, Dart}}, {"HeavyUp", {Crouch, Somersault}},
        {"HeavyDown", {Leap, Splits}}, {"Jab2", {CrossBack, Cross}}, {"SpecialSide", {Crouch, Thrust}}};
}

Fighter MakeCupid() {
    Fighter f = {"cupid", {.80f, .84f, .86f, .92f, .92f}, .58f, {},
        {{{Rgb(0xffcba6), Rgb(0xff9a8c), Rgb(0xffcf45), Rgb(0xff5a92), Rgb(0xd93a78), Rgb(0xff2f5e, .5f),
              Rgb(0xffb930, 1), Rgb(0xa8643a), Rgb(0xfffbf4), Rgb(0x3a1d35), Rgb(0xffd0e0, 2), Rgb(0xffc3d6)},
            {Rgb(0x9c5c3e), Rgb(0xc4604f), Rgb(0x43306e), Rgb(0x19b9a6), Rgb(0x0f8d8a), Rgb(0xffc23a, .5f),
                Rgb(0xd9e4f2, 1), Rgb(0x6a3f60), Rgb(0xf6f2ff), Rgb(0x24143a), Rgb(0xd0fff6, 2), Rgb(0x8fa4ff)}}}};
    // Left empty above and made here, because Body shapes him from f.build.
    f.parts = CupidParts(f.build);
    // Stores the function itself, to be applied to poses later, whereas the table of moves below
    // is built once, right here.
    f.carry = InTheWayOfCupid;
    f.moves = CupidsMoves();
    return f;
}

}  // namespace vorlan::art
