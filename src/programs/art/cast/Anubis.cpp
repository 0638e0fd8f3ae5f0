/*
 * Builds the fighter "anubis", whose look and motion are shaped by a staff longer than he is tall.
 * MakeAnubis fills in name, build and palettes first, then derives the parts from the stored build
 * and attaches the pose adapter and the table of blows. The adapter, InTheWayOfAnubis, changes
 * general poses where the staff or the snout would not suit them, while the blows bring their own
 * poses for the strikes that need them. Both address the joints on which AnubisParts hangs its
 * pieces, with the staff on Prop.
 */
#include "programs/art/Fighters.h"

namespace vorlan::art {
using namespace poses;

// ---- Anubis: long snout, tall ears, broad collar, staff ----
static Parts AnubisParts(const Build& b) {
    // Face is not used here, so eyes and mouth are built by hand: glowing eyes on EyesOpen, thin
    // dark slits at nearly the same spot on EyesShut, and a lower jaw with a tongue on MouthOpen.
    // The build b reaches only Body; the other parts have fixed sizes measured from their joint.
    // The three gold bands on each lappet repeat its position, turn and last value and differ only
    // in height, so moving a lappet means editing four Lofts. They are slightly wider than the
    // cloth, about .066 against .064, to stay visible.
    return Join({Body(b, {Skin, Skin, Skin, Skin, Skin}),
        {
            Ball(Head, Skin, {0, .215f, -.01f}, {.185f, .190f, .195f}, {}, .95f).Segments(12, 8),
            Tube(Head, Skin, {0, .175f, .08f},
                {{{0, .01f, 0}, .155f, .140f}, {{0, -.005f, .10f}, .122f, .108f}, {{0, -.020f, .20f}, .080f, .072f},
                    {{0, -.030f, .30f}, .062f, .056f}, {{0, -.032f, .345f}, .045f, .042f},
                    {{0, -.032f, .365f}, .01f, .01f}})
                .Segments(10, 5),  // snout
            Ball(Head, Ink, {0, .168f, .430f}, {.044f, .034f, .036f}).Segments(6, 5).Line(.6f),
            Ball(Head, Metal, {.052f, .108f, .300f}, {.012f, .010f, .085f}, {6, -13, 0})
                .Segments(5, 4)
                .Mirrored()
                .Line(0),  // golden lip line
            Ball(Head, Metal, {.118f, .240f, .135f}, {.030f, .050f, .078f}, {14, 38, 16})
                .Segments(7, 5)
                .Mirrored()
                .Line(.4f),  // golden eye liner
            Ball(EyesOpen, Glow, {.128f, .240f, .148f}, {.026f, .036f, .052f}, {14, 38, 16})
                .Segments(7, 5)
                .Mirrored()
                .Line(0),
            Ball(EyesShut, Ink, {.128f, .236f, .148f}, {.030f, .011f, .056f}, {14, 38, 34})
                .Segments(7, 5)
                .Mirrored()
                .Line(0),
            Tube(MouthOpen, Skin, {0, .085f, .10f},
                {{{0, .02f, 0}, .080f, .050f}, {{0, -.030f, .12f}, .056f, .032f}, {{0, -.075f, .23f}, .034f, .020f}})
                .Segments(8, 3),  // lower jaw
            Tube(MouthOpen, Accent, {0, .105f, .11f},
                {{{0, .02f, 0}, .060f, .03f}, {{0, -.025f, .12f}, .042f, .022f}, {{0, -.062f, .20f}, .02f, .012f}})
                .Segments(7, 3)
                .Line(0),
            Loft(Head, Skin, {.105f, .335f, -.03f},
                {{{0, -.06f, 0}, .075f, .050f}, {{.012f, .06f, 0}, .090f, .050f}, {{.030f, .20f, -.005f}, .072f, .036f},
                    {{.045f, .36f, -.01f}, .034f, .02f}, {{.052f, .44f, -.012f}, .003f, .003f}},
                {-4, 12, -6})
                .Segments(7, 4)
                .Mirrored(),
            Loft(Head, Accent, {.108f, .335f, .004f},
                {{{0, 0, 0}, .045f, .022f}, {{.012f, .07f, 0}, .058f, .026f}, {{.030f, .20f, -.005f}, .042f, .020f},
                    {{.045f, .32f, -.01f}, .004f, .003f}},
                {-4, 12, -6})
                .Segments(6, 3)
                .Mirrored()
                .Line(0),
            // striped headcloth: cap, fall behind, two lappets
            Ball(Head, Cloth2, {0, .225f, -.060f}, {.232f, .195f, .185f}, {-12, 0, 0}).Segments(12, 7),
            Loft(Head, Metal, {0, .285f, -.025f},
                {{{0, -.022f, 0}, .20f, .19f}, {{0, -.014f, 0}, .222f, .212f}, {{0, .018f, 0}, .216f, .206f},
                    {{0, .024f, 0}, .19f, .18f}},
                {16, 0, 0})
                .Segments(13, 3),
            Ball(Head, Cloth2, {.205f, .10f, -.02f}, {.085f, .165f, .10f}, {0, 0, 12}, .8f).Segments(7, 5).Mirrored(),
            Loft(Head, Cloth2, {.165f, -.05f, .125f},
                {{{0, -.22f, .03f}, .058f, .028f}, {{0, .10f, 0}, .066f, .034f}, {{0, .16f, -.04f}, .05f, .03f}},
                {6, 0, 4}, .7f)
                .Segments(6, 3)
                .Mirrored(),
            Loft(Head, Metal, {.165f, -.05f, .125f},
                {{{0, -.245f, .034f}, .062f, .032f}, {{0, -.195f, .030f}, .063f, .034f}}, {6, 0, 4}, .7f)
                .Segments(6, 2)
                .Mirrored(),
            Loft(Head, Metal, {.165f, -.05f, .125f},
                {{{0, -.13f, .024f}, .064f, .036f}, {{0, -.09f, .020f}, .066f, .037f}}, {6, 0, 4}, .7f)
                .Segments(6, 2)
                .Mirrored(),
            Loft(Head, Metal, {.165f, -.05f, .125f},
                {{{0, -.02f, .012f}, .066f, .038f}, {{0, .02f, .010f}, .067f, .039f}}, {6, 0, 4}, .7f)
                .Segments(6, 2)
                .Mirrored(),
            // broad collar: three rings of colour
            Loft(Chest, Metal, {0, .24f, 0},
                {{{0, -.07f, .02f}, .285f, .215f}, {{0, -.05f, .02f}, .318f, .235f}, {{0, 0, .01f}, .270f, .195f}})
                .Segments(15, 3),
            Loft(Chest, Accent, {0, .27f, 0}, {{{0, -.045f, .015f}, .275f, .200f}, {{0, .015f, .01f}, .225f, .165f}})
                .Segments(15, 2),
            Loft(Chest, Metal, {0, .30f, 0}, {{{0, -.03f, .01f}, .228f, .170f}, {{0, .05f, .0f}, .13f, .12f}})
                .Segments(15, 2),
            Loft(ArmL, Metal, {.012f, 0, 0},
                {{{0, -.155f, 0}, .086f, .086f}, {{0, -.145f, 0}, .096f, .096f}, {{0, -.095f, 0}, .100f, .100f},
                    {{0, -.085f, 0}, .09f, .09f}})
                .Segments(8, 3)
                .Mirrored(),
            Loft(ForearmL, Metal, {},
                {{{0, -.25f, 0}, .060f, .060f}, {{0, -.24f, 0}, .074f, .074f}, {{0, -.15f, 0}, .084f, .084f},
                    {{0, -.14f, 0}, .07f, .07f}})
                .Segments(8, 3)
                .Mirrored(),
            Loft(ShinL, Metal, {.008f, 0, 0},
                {{{0, -.275f, 0}, .070f, .070f}, {{0, -.265f, 0}, .086f, .086f}, {{0, -.20f, 0}, .088f, .088f},
                    {{0, -.19f, 0}, .076f, .076f}})
                .Segments(8, 3)
                .Mirrored(),
            // kilt with a golden belt and an apron that swings with the hips
            Loft(Hips, Cloth, {},
                {{{0, -.30f, .0f}, .235f, .205f}, {{0, -.285f, 0}, .250f, .220f}, {{0, -.12f, 0}, .218f, .185f},
                    {{0, .03f, 0}, .178f, .148f}})
                .Segments(12, 3),
            Loft(ThighL, Cloth, {},
                {{{-.01f, .03f, 0}, .124f, .131f}, {{0, -.11f, .005f}, .121f, .128f},
                    {{.010f, -.25f, .010f}, .100f, .104f}, {{.010f, -.26f, .010f}, .08f, .08f}})
                .Segments(8, 3)
                .Mirrored(),  // long steps stretch it
            Loft(Hips, Metal, {},
                {{{0, -.02f, 0}, .186f, .155f}, {{0, -.01f, 0}, .200f, .168f}, {{0, .05f, 0}, .188f, .156f},
                    {{0, .06f, 0}, .17f, .14f}})
                .Segments(12, 3),
            Loft(Hips, Accent, {0, 0, .175f},
                {{{0, -.38f, .075f}, .02f, .016f}, {{0, -.33f, .068f}, .078f, .022f}, {{0, .0f, 0}, .060f, .022f}}, {},
                .7f)
                .Segments(6, 3),
            Ball(Hips, Metal, {0, .015f, .172f}, {.055f, .050f, .026f}).Segments(8, 5),
            // staff taller than its bearer, animal head and glowing stone on top, forked foot
            Tube(Prop, Metal, {}, {{{0, 0, -.72f}, .024f, .024f}, {{0, 0, .80f}, .026f, .026f}}).Segments(6, 2),
            Tube(Prop, Metal, {},
                {{{0, -.05f, .78f}, .022f, .022f}, {{0, 0, .86f}, .050f, .046f}, {{0, .10f, .92f}, .046f, .046f},
                    {{0, .21f, .90f}, .028f, .030f}, {{0, .28f, .84f}, .006f, .006f}})
                .Segments(6, 4),
            Loft(Prop, Metal, {.028f, -.01f, .93f}, {{{0, -.02f, 0}, .022f, .022f}, {{0, -.13f, .05f}, .004f, .004f}},
                {28, 0, 0})
                .Segments(5, 2)
                .Mirrored(),
            Ball(Prop, Glow, {0, .045f, .985f}, {.060f, .060f, .078f}, {}, 1.1f).Segments(6, 5).Line(.7f),
            Tube(Prop, Metal, {},
                {{{0, 0, -.68f}, .022f, .022f}, {{.055f, 0, -.76f}, .018f, .018f}, {{.055f, 0, -.86f}, .010f, .010f}})
                .Segments(5, 3)
                .Mirrored(),
            // tail
            Tube(Hips, Skin, {0, .02f, -.10f},
                {{{0, .04f, .02f}, .02f, .02f}, {{0, 0, -.06f}, .034f, .034f}, {{0, -.10f, -.17f}, .040f, .040f},
                    {{0, -.17f, -.32f}, .048f, .048f}, {{0, -.15f, -.46f}, .030f, .030f},
                    {{0, -.11f, -.55f}, .004f, .004f}})
                .Segments(6, 5),
        }});
}

// Takes the pose by value and returns the adapted copy. A pose that matches none of the tests
// comes back unchanged.
static Pose InTheWayOfAnubis(Pose pose) {
    // Replaces the head's whole turn, so a nod or tilt that the guard pose had is dropped.
    if (IsGuard(pose)) pose.turn[Head] = {2, 0, 22};  // his snout reads from the side only
    // Remembered before the next line rewrites the head and left arm, because the changed pose
    // might no longer count as like Cheer when the staff is dealt with below.
    const bool isCheer = IsLike(pose, Cheer);
    // The left arm alone is thrown up to cheer, at 172, since the right one has to hold the staff.
    if (isCheer) pose = pose.With({{Head, {8, 0, 62}}, {ArmL, {172, 26, 0}}, {ForearmL, {8, 0, 0}}});
    // Guard and cheer share this grip: upper arm out to the side, elbow bent by 58, and the staff
    // turned by 94 against the hand. PalmHigh below uses the same arm with 92 for the staff, so
    // the grip hardly changes between guarding and that blow.
    if (IsGuard(pose) || isCheer)  // the staff is too long to be raised
        pose = pose.With({{ArmR, {6, 46, 0}}, {ForearmR, {58, 0, 0}}, {Prop, {94, 4, 0}}});
    // Only the staff is turned; arms and body keep what Strike gives them. Verdict below holds it
    // much the same way, at 6 instead of 2.
    if (IsLike(pose, Strike)) pose.turn[Prop] = {2, 4, 0};
    return pose;
}

// Upright like a judge: it is the staff that falls, not he.
static std::map<std::string, Blow> AnubissMoves() {
    using namespace poses;
    // Start of three blows, AirForward, HeavyForward and HeavyDown, so a change here shows in all
    // of them. The head's 22 offsets the chest's -20, which keeps his snout from following the
    // shoulders round.
    const Pose StaffHigh = Standing(
        Pose{{-.06f, 0, 0}, -4, -4, .06f}.With({{Chest, {-4, 0, -20}}, {Head, {2, 0, 22}}, {ArmL, {-30, 20, 0}},
            {ForearmL, {70, 0, 0}}, {ArmR, {186, 14, 0}}, {ForearmR, {10, 0, 0}}, {Prop, {116, 0, 0}}}),
        .2f, .3f, .95f);
    // From StaffHigh to here the right arm comes down from 186 to 104 and the staff from 116 to 6,
    // while the second number of the pose moves by just 10, from -4 to 6. That contrast is what
    // keeps him upright, so put more force into arm and staff rather than into the body.
    const Pose Verdict = Standing(Pose{{.14f, 0, 0}, 6, 10, .06f, true, Shout}.With({{Chest, {8, 0, 34}},
                                      {Head, {-6, 0, -30}}, {ArmL, {-50, 24, 0}}, {ForearmL, {80, 0, 0}},
                                      {ArmR, {104, -4, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {6, 0, 0}}}),
        .5f, .45f, .82f);
    // The right arm and staff already sit close to the guard's grip, 40 against 6 in the first
    // number of the arm and 100 against 94 for the staff, so the left hand can strike without the
    // staff swinging about.
    const Pose PalmLow =
        Standing(Pose{{0, 0, 0}, 8, -6, -.06f}.With({{Chest, {24, 0, 10}}, {Head, {-10, 0, 10}}, {ArmL, {14, 6, 0}},
                     {ForearmL, {20, 0, 0}}, {ArmR, {40, 46, 0}}, {ForearmR, {58, 0, 0}}, {Prop, {100, 4, 0}}}),
            .35f, .35f, .74f);
    // The blow lies in the left arm, which rises from 14 to 106 while its elbow straightens from
    // 20 to 0. The chest turns from 10 to -26 behind it and the head turns the other way, to 24.
    const Pose PalmHigh = Standing(Pose{{0, 0, 0}, -2, -6, .06f, true, Shout}.With({{Chest, {-8, 0, -26}},
                                       {Head, {-6, 0, 24}}, {ArmL, {106, 4, 0}}, {ForearmL, {0, 0, 0}},
                                       {ArmR, {6, 46, 0}}, {ForearmR, {58, 0, 0}}, {Prop, {92, 4, 0}}}),
        .3f, .35f, .93f);
    // Follows StaffHigh: the staff goes only from 116 to 94 here, not down to 6 as in Verdict, so
    // it stays steep against the hand while the arm drops from 186 to 96. The left arm is spread
    // wide, at 84, to balance.
    const Pose Planted = Standing(Pose{{.04f, 0, 0}, 4, 0, -.10f, true, Shout}.With({{Chest, {20, 0, 0}},
                                      {Head, {-6, 0, 20}}, {ArmL, {-10, 84, 0}}, {ForearmL, {6, 0, 0}},
                                      {ArmR, {96, 10, 0}}, {ForearmR, {30, 0, 0}}, {Prop, {94, 0, 0}}}),
        .5f, .55f, .5f);
    // The first pose of each entry is the one to start from, the second the blow itself. Jab3 and
    // SpecialSide use the same pair, and their Strike is one of the poses that InTheWayOfAnubis
    // gives a different turn of the staff. None of these entries passes the third value that Blow
    // also accepts.
    return {{"AirForward", {StaffHigh, Verdict}}, {"HeavyForward", {StaffHigh, Verdict}},
        {"HeavyUp", {PalmLow, PalmHigh}}, {"HeavyDown", {StaffHigh, Planted}}, {"Jab1", {ThrustBack, Thrust}},
        {"Jab2", {UpperBack, Thrust}}, {"Jab3", {SweepBack, Strike}}, {"SpecialSide", {SweepBack, Strike}}};
}

// Returns a complete fighter by value; the adapter is only stored here, not run.
Fighter MakeAnubis() {
    // The parts are left empty because they need the build, which is written in place here. Each
    // of the two palettes gives twelve colours by position, so both must keep the same order or a
    // part would change its role from one palette to the other.
    Fighter f = {"anubis", {1.13f, 1.08f, 1.0f, .94f, 1.03f}, .80f, {},
        {{{Rgb(0x34375c), Rgb(0x4b4f7d), Rgb(0x20223c), Rgb(0xf8eed8), Rgb(0x2a56c4), Rgb(0x19c9b9, .5f),
              Rgb(0xffc02e, 1), Rgb(0x6b4a2c), Rgb(0xffffff), Rgb(0x14142a), Rgb(0x6dfff0, 2), Rgb(0xfff3d0)},
            {Rgb(0xf0e4d2), Rgb(0xd9bda8), Rgb(0xc4a890), Rgb(0x6a3bb0), Rgb(0x3c2470), Rgb(0xf0416a, .5f),
                Rgb(0xe7a25e, 1), Rgb(0x5a3a4a), Rgb(0xffffff), Rgb(0x2a1a3a), Rgb(0xff7fb0, 2), Rgb(0xfff3d0)}}}};
    // Reads the build just stored in f, so a change to its five numbers above reaches the body
    // without a second copy to keep in step.
    f.parts = AnubisParts(f.build);
    f.carry = InTheWayOfAnubis;
    f.moves = AnubissMoves();
    return f;
}

}  // namespace vorlan::art
