/*
 * Builds one fighter from three things: solids fixed to bones, a function that adjusts his poses,
 * and a table that pairs poses into named moves. MakeThor ties them together. It fills in build
 * and colours, makes the parts from that same build, then stores InTheWayOfThor as a callback and
 * the moves as data. Poses turn bones and the parts follow, so pieces on Prop or CapeTop go
 * wherever a pose or the callback turns those bones. Poses are copied before they are changed, so
 * the common ones in the poses namespace stay as they are.
 */
#include "programs/art/Fighters.h"

namespace vorlan::art {
using namespace poses;

// ---- Thor: wild mane and braided beard, fur mantle, cape, huge hammer ----
static Parts ThorParts(const Build& b) {
    Parts mane;
    // Each row holds x, y, z, the tilt in degrees and the length of the tip. The tilt grows from
    // -38 over the brow to -118 low at the back, so locks lie flatter the further down they sit.
    // Apart from the three middle rows, rows come in pairs of opposite x, which keeps the mane
    // symmetric without Mirrored. Change both rows of a pair together.
    const float tuft[9][5] = {{0, .50f, .03f, -38, .15f}, {.11f, .47f, .02f, -42, .14f}, {-.11f, .47f, .02f, -42, .14f},
        {.19f, .37f, -.05f, -62, .15f}, {-.19f, .37f, -.05f, -62, .15f}, {0, .44f, -.14f, -72, .18f},
        {.12f, .33f, -.17f, -95, .18f}, {-.12f, .33f, -.17f, -95, .18f}, {0, .22f, -.20f, -118, .19f}};
    // The sideways lean is derived from x: the lock at .19 gets -20.9 degrees and its partner at
    // -.19 gets +20.9, so both fan outwards, while x = 0 stays straight. The last ring sits at .11
    // + t[4], so a length of .15 puts the tip .26 above the base, and its radius of .004 closes
    // the lock to a point.
    for (auto& t : tuft)  // pointed locks blown backwards
        mane.push_back(Loft(Head, Hair, {t[0], t[1] - .06f, t[2]},
            {{{0, -.04f, 0}, .045f, .045f}, {{0, .03f, 0}, .086f, .075f}, {{0, .11f, -.01f}, .062f, .052f},
                {{0, .11f + t[4], -.05f}, .004f, .004f}},
            {t[3], 0, -t[0] * 110})
                .Segments(6, 3));
    // Box and Ball sizes reach that far to each side of the centre. The hammer block ends at .155
    // and its bands at .168, so the bands stand out by .013; the glowing mark reaches .148 + .014
    // = .162 and shows by .007. Keep such margins when resizing, or the detail sinks into the
    // metal. Paired pieces are written for one side and Mirrored supplies the other.
    return Join({Body(b, {Cloth, Skin, Leather, Leather, Metal}), mane,
        Face({.225f, .090f, .196f, .95f, 20, 1.9f, Hair, {0, .070f, .232f}, 1.05f}),
        {
            Ball(Head, Skin, {0, .225f, 0}, {.225f, .225f, .212f}, {}, .92f).Segments(13, 9),
            Ears(.21f),
            Ball(Head, Blush, {0, .178f, .222f}, {.042f, .040f, .042f}).Segments(6, 5).Line(.4f),
            Ball(Head, Hair, {0, .315f, -.045f}, {.240f, .190f, .215f}, {-14, 0, 0}).Segments(12, 7),
            Loft(Head, Metal, {0, .330f, -.008f},
                {{{0, -.020f, 0}, .226f, .222f}, {{0, -.014f, 0}, .238f, .236f}, {{0, .020f, 0}, .232f, .230f},
                    {{0, .026f, 0}, .216f, .214f}},
                {7, 0, 0})
                .Segments(15, 3),  // circlet
            Plate(Head, Glow, {0, .345f, .236f},
                {{-.012f, .058f}, {-.034f, -.004f}, {-.004f, -.002f}, {-.012f, -.060f}, {.036f, .016f}, {.006f, .014f},
                    {.024f, .058f}},
                .02f)
                .Line(.5f),
            // beard: one big wedge, moustache, two braids with rings
            Loft(Head, Hair, {0, .135f, .07f},
                {{{0, -.31f, .10f}, .012f, .012f}, {{0, -.22f, .085f}, .085f, .065f}, {{0, -.09f, .055f}, .170f, .118f},
                    {{0, 0, .02f}, .208f, .145f}, {{0, .06f, -.01f}, .200f, .12f}, {{0, .10f, -.03f}, .17f, .08f}},
                {}, .9f)
                .Segments(10, 5),
            Ball(Head, Hair, {.062f, .128f, .208f}, {.082f, .034f, .040f}, {0, 22, -22}).Segments(7, 5).Mirrored(),
            Loft(Head, Hair, {.105f, -.02f, .155f},
                {{{0, -.24f, .02f}, .006f, .006f}, {{0, -.17f, .02f}, .042f, .042f}, {{0, -.09f, .01f}, .034f, .034f},
                    {{0, 0, 0}, .052f, .05f}},
                {0, 0, 6})
                .Segments(6, 3)
                .Mirrored(),
            Ball(Head, Accent, {.118f, -.125f, .168f}, {.044f, .022f, .044f}, {}, .7f).Segments(6, 4).Mirrored(),
            // fur mantle over huge shoulders, belt of strength
            Loft(Chest, Pale, {0, .275f, -.01f},
                {{{0, -.065f, 0}, .29f, .20f}, {{0, -.045f, 0}, .365f, .235f}, {{0, .03f, 0}, .345f, .225f},
                    {{0, .085f, 0}, .23f, .17f}, {{0, .11f, 0}, .12f, .11f}},
                {}, .95f)
                .Segments(13, 4),
            Ball(Chest, Pale, {.265f, .245f, .08f}, {.115f, .080f, .100f}, {20, 0, -16}).Segments(7, 5).Mirrored(),
            Ball(Chest, Pale, {.290f, .250f, -.08f}, {.115f, .080f, .100f}, {-20, 0, -16}).Segments(7, 5).Mirrored(),
            Ball(Chest, Accent, {0, .185f, .225f}, {.055f, .055f, .026f}).Segments(8, 5),
            Loft(Hips, Leather, {},
                {{{0, -.07f, 0}, .205f, .170f}, {{0, -.055f, 0}, .220f, .182f}, {{0, .055f, 0}, .215f, .180f},
                    {{0, .07f, 0}, .200f, .168f}})
                .Segments(12, 3),
            Ball(Hips, Accent, {0, 0, .185f}, {.085f, .068f, .026f}, {}, .55f).Segments(8, 5),
            Loft(Hips, Cloth, {},
                {{{0, -.27f, .005f}, .235f, .200f}, {{0, -.25f, .005f}, .240f, .205f}, {{0, -.05f, 0}, .200f, .165f}})
                .Segments(12, 3),  // tunic hem
            Loft(Hips, Accent, {},
                {{{0, -.285f, .005f}, .236f, .201f}, {{0, -.28f, .005f}, .246f, .211f},
                    {{0, -.25f, .005f}, .244f, .209f}, {{0, -.245f, .005f}, .23f, .195f}})
                .Segments(12, 3),
            Loft(ForearmL, Metal, {},
                {{{0, -.02f, 0}, .086f, .086f}, {{0, -.04f, 0}, .108f, .108f}, {{0, -.20f, 0}, .090f, .090f},
                    {{0, -.22f, 0}, .075f, .075f}})
                .Segments(8, 3)
                .Mirrored(),  // iron gloves
            Loft(ShinL, Metal, {},
                {{{0, .0f, 0}, .10f, .105f}, {{0, -.02f, 0}, .122f, .125f}, {{0, -.06f, 0}, .118f, .122f},
                    {{0, -.08f, 0}, .10f, .10f}})
                .Segments(8, 3)
                .Mirrored(),
            // cape, bending halfway
            Loft(CapeTop, Cloth2, {0, 0, -.02f},
                {{{0, -.98f, -.14f}, .44f, .035f}, {{0, -.95f, -.14f}, .46f, .05f}, {{0, -.68f, -.12f}, .42f, .05f},
                    {{0, -.42f, -.09f}, .37f, .05f}, {{0, -.18f, -.05f}, .32f, .05f}, {{0, 0, 0}, .26f, .05f},
                    {{0, .05f, .03f}, .2f, .04f}},
                {}, .8f)
                .Bending(CapeEnd)
                .Curled(.9f)
                .Segments(14, 5),
            // hammer: short handle, a block far too big for anyone else
            Tube(Prop, Leather, {}, {{{0, 0, -.15f}, .030f, .030f}, {{0, 0, .30f}, .034f, .034f}}).Segments(6, 2),
            Ball(Prop, Accent, {0, 0, -.17f}, {.05f, .05f, .04f}, {}, .7f).Segments(6, 5),
            Box(Prop, Metal, {0, 0, .40f}, {.155f, .265f, .155f}, .045f),
            Box(Prop, Accent, {0, .175f, .40f}, {.168f, .034f, .168f}, .03f),
            Box(Prop, Accent, {0, -.175f, .40f}, {.168f, .034f, .168f}, .03f),
            Ball(Prop, Glow, {.148f, 0, .40f}, {.014f, .085f, .050f}, {45, 0, 0}, .5f)
                .Segments(6, 5)
                .Mirrored()
                .Line(.5f),
        }});
}

// Works on its own copy of the pose and returns it. The guard is settled first, then the cape gets
// at most one treatment.
static Pose InTheWayOfThor(Pose pose) {
    using namespace poses;
    // Only the three listed turns are replaced; the rest of the body keeps what the guard pose
    // gave it. Arm, forearm and hammer angles make up one grip, so tune them together.
    if (IsGuard(pose)) pose = pose.With({{ArmR, {-30, 62, 0}}, {ForearmR, {84, 0, 0}}, {Prop, {104, 52, 0}}});
    // Cloth follows: it trails on the way up, billows on the way down and in blows, and wraps him when he rolls.
    Turn &top = pose.turn[CapeTop], &end = pose.turn[CapeEnd];
    // The first match wins, so a named pose never reaches the last test. Roll replaces the whole
    // turn of the upper cape, size included; the other branches touch swing alone. The last branch
    // serves poses whose lower cape swings beyond 20: turns of 28 and 26 become 54 and -36.4,
    // which lifts the upper half and folds the lower half back. The result is negative, so a
    // second pass would not fold it again.
    if (IsLike(pose, Leap)) top.swing = 40, end.swing = -34;
    else if (IsLike(pose, Rise)) top.swing = 34, end.swing = 22;
    else if (IsLike(pose, Fall)) top.swing = 74, end.swing = -58;
    else if (IsLike(pose, LungeUp)) top.swing = 40, end.swing = -24;
    else if (IsLike(pose, Roll)) top = {-40, 0, 0, .7f}, end.swing = -70;
    else if (end.swing > 20) top.swing += end.swing, end.swing *= -1.4f;
    return pose;
}

// One blow is enough: both hands, his whole back, and the hammer from behind his head.
static std::map<std::string, Blow> ThorsMoves() {
    using namespace poses;
    // From here to Ahead the right arm comes down from 176 to 130, the elbow opens from 50 to 4
    // and the hammer turns from 156 to 8. Most of the swing is therefore in the hammer, and the
    // chest adds 62 degrees.
    const Pose Behind = Standing(Pose{{-.10f, 0, 0}, -10, -4, .05f}.With({{Chest, {-18, 0, -10}}, {Head, {10, 0, -6}},
                                     {ArmL, {172, -14, 0}}, {ForearmL, {50, 0, 0}}, {ArmR, {176, -8, 0}},
                                     {ForearmR, {50, 0, 0}}, {Prop, {156, 0, 0}}, {CapeTop, {10, 0, 0}}}),
        .35f, .45f, .86f);
    // The head turns back against the chest, 44 - 34 = 10, so he keeps looking ahead while bent
    // over. Low and IntoTheGround keep the same sum of 10; when you bend the chest further, take
    // as much off the head.
    const Pose Ahead =
        Standing(Pose{{.22f, 0, 0}, 16, 0, -.04f, true, Shout}.With({{Chest, {44, 0, 0}}, {Head, {-34, 0, -8}},
                     {ArmL, {128, -14, 0}}, {ForearmL, {4, 0, 0}}, {ArmR, {130, -8, 0}}, {ForearmR, {4, 0, 0}},
                     {Prop, {8, 0, 0}}, {CapeTop, {28, 0, 0}}, {CapeEnd, {26, 0, 0}}}),
            .7f, .65f, .62f);
    const Pose Low = Standing(Pose{{-.06f, 0, 0}, 14, -10, -.12f}.With({{Chest, {40, 0, -24}}, {Head, {-30, 0, 0}},
                                  {ArmL, {30, -10, 0}}, {ForearmL, {10, 0, 0}}, {ArmR, {6, 20, 0}},
                                  {ForearmR, {10, 0, 0}}, {Prop, {204, 10, 0}}, {CapeTop, {20, 0, 0}}}),
        .5f, .5f, .55f);
    // Seen from Low, the chest goes from 40 to -16 and the right arm from 6 to 160: he unfolds
    // upwards with the blow.
    const Pose High = Standing(Pose{{.04f, 0, 0}, -12, 4, .14f, true, Shout}.With({{Chest, {-16, 0, -20}},
                                   {Head, {-6, 0, 10}}, {ArmL, {158, -14, 0}}, {ForearmL, {6, 0, 0}},
                                   {ArmR, {160, -8, 0}}, {ForearmR, {6, 0, 0}}, {Prop, {78, 0, 0}}}),
        .3f, .35f, .93f);
    const Pose IntoTheGround =
        Standing(Pose{{.05f, 0, 0}, 12, 0, -.10f, true, Shout}.With({{Chest, {50, 0, 0}}, {Head, {-40, 0, -8}},
                     {ArmL, {100, -16, 0}}, {ForearmL, {4, 0, 0}}, {ArmR, {100, -8, 0}}, {ForearmR, {4, 0, 0}},
                     {Prop, {-40, 0, 0}}, {CapeTop, {30, 0, 0}}, {CapeEnd, {28, 0, 0}}}),
            .55f, .6f, .5f);
    Pose Thrown = Strike;  // the hammer is on its way, and comes back to his hand
    // Size shrinks what hangs on Prop, so the hammer all but vanishes from his hand. Everything
    // else equals Strike, which makes Special and Jab3 the same motion apart from the hammer.
    Thrown.turn[Prop].size = .08f;
    // Each entry gives the pose a blow starts from and the one it ends in. Behind and Ahead serve
    // two moves, and so do Low and High, so retuning one of them alters both. The keys are plain
    // strings: a misspelt one still compiles.
    return {{"Special", {WindUp, Thrown}}, {"AirForward", {Behind, Ahead}}, {"SpecialUp", {Low, High, 1}},
        {"HeavyForward", {Behind, Ahead}}, {"HeavyUp", {Low, High}}, {"HeavyDown", {Charge, IntoTheGround}},
        {"Jab3", {WindUp, Strike}}, {"SpecialDown", {Charge, Cheer}}};
}

Fighter MakeThor() {
    // Both palettes list their colours in the order skin, blush, hair, cloth, cloth2, accent,
    // metal, leather, white, ink, glow, pale. Parts refer to them by those names, so swapping two
    // values recolours every part that uses them; the fur mantle, for one, takes the last entry.
    Fighter f = {"thor", {.98f, 1.04f, 1.16f, 1.16f, 1.08f}, .62f, {},
        {{{Rgb(0xf4b890), Rgb(0xe08e6c), Rgb(0xf26a24), Rgb(0x2b66d9), Rgb(0x1c3a94), Rgb(0xffcf3f, .7f),
              Rgb(0xa9bcd8, 1), Rgb(0x5b3b3a), Rgb(0xffffff), Rgb(0x1f1a33), Rgb(0xfff26a, 2), Rgb(0xf1e9dc)},
            {Rgb(0xe9b394), Rgb(0xcf8468), Rgb(0xf3e2b0), Rgb(0x2f9a6b), Rgb(0x7a1f45), Rgb(0xff9a3c, .7f),
                Rgb(0x8793a8, 1), Rgb(0x3d3140), Rgb(0xffffff), Rgb(0x1b1a2c), Rgb(0x8ff4ff, 2), Rgb(0x5d5468)}}}};
    // The parts were left empty above because they need the build; reading it back from f keeps
    // the two in step.
    f.parts = ThorParts(f.build);
    f.carry = InTheWayOfThor;
    f.moves = ThorsMoves();
    return f;
}

}  // namespace vorlan::art
