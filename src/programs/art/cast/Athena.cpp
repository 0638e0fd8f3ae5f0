/*
 * Builds the fighter "athena", with an owl and a crest that move along with her helmet. MakeAthena
 * moves the joints CapeTop, WingL and CapeEnd to her head, and the parts use them for the owl, the
 * crest's tail and the owl's wings. InTheWayOfAthena completes this at the level of poses by
 * copying the head's turn to those joints and opening the wings by the face she makes. The joint
 * positions, the part offsets and the adapter therefore depend on one another and have to be
 * changed together.
 */
#include "programs/art/Fighters.h"

#include <algorithm>

namespace vorlan::art {

// ---- Athena: an owl on her helmet, the crest's long tail, a spear ----
static Parts OwlOnHelmet() {  // stands on CapeTop, its wings are CapeEnd
    // Heights are measured from the head's joint, where MakeAthena puts CapeTop: the body is
    // centred at .665 and reaches from .50 to .83. The wings are measured from CapeEnd, which sits
    // at .72 on the same scale, so their own height is 0 and they turn about the owl's shoulders.
    // Their offset of .152 to the side just clears the body's half width of .148.
    return {
        Ball(CapeTop, Leather, {0, .665f, -.02f}, {.148f, .165f, .135f}, {}, .95f).Segments(11, 8),
        Ball(CapeTop, Pale, {0, .610f, .035f}, {.105f, .105f, .095f}).Segments(9, 6),  // breast
        Ball(CapeTop, Pale, {.062f, .705f, .080f}, {.082f, .084f, .045f}, {0, 22, 0})
            .Segments(10, 5)
            .Mirrored()
            .Line(.5f),
        Ball(CapeTop, Glow, {.066f, .705f, .108f}, {.056f, .058f, .030f}, {0, 22, 0}).Segments(9, 5).Mirrored().Line(0),
        Ball(CapeTop, Ink, {.064f, .705f, .130f}, {.031f, .034f, .016f}, {0, 16, 0}).Segments(8, 5).Mirrored().Line(0),
        Loft(CapeTop, Accent, {0, .665f, .125f}, {{{0, .03f, 0}, .022f, .018f}, {{0, -.035f, .022f}, .003f, .003f}})
            .Segments(6, 2)
            .Line(.4f),
        Loft(CapeTop, Leather, {.085f, .775f, .03f},
            {{{0, -.04f, 0}, .050f, .036f}, {{.03f, .05f, .01f}, .026f, .022f}, {{.055f, .11f, .01f}, .003f, .003f}})
            .Segments(6, 3)
            .Mirrored(),
        Ball(CapeTop, Accent, {.060f, .515f, .045f}, {.045f, .024f, .050f}).Segments(6, 4).Mirrored().Line(.6f),
        Plate(CapeEnd, Leather, {.152f, 0, .01f},
            {{-.075f, .05f}, {.060f, .05f}, {.125f, -.07f}, {.090f, -.09f}, {.130f, -.18f}, {.085f, -.20f},
                {.105f, -.31f}, {.0f, -.25f}, {-.075f, -.11f}},
            .036f, .5f, {12, 90, 0})
            .Mirrored(),
    };
}

static Parts AthenasParts(const Build& b) {
    // The crest starts on Head and bends with WingL, so its tail can lag behind the helmet it is
    // fixed to. As with the owl, its points are measured from the head. The spear runs along
    // Prop's third axis: the leaf is drawn upright and turned by 90 to point that way, which puts
    // its tip at .74 + .42 = 1.16, while the butt ends at -.87. The build b goes only to Body; the
    // other sizes are fixed.
    return Join({Body(b, {Cloth, Skin, Skin, Skin, Metal}), OwlOnHelmet(),
        Face({.205f, .096f, .196f, 1.18f, 5, .7f, Hair, {.004f, .090f, .202f}, .85f}),
        {
            Ball(Head, Skin, {0, .218f, 0}, {.230f, .225f, .212f}, {}, .97f).Segments(13, 9),
            Ball(Head, Skin, {0, .105f, .060f}, {.130f, .085f, .138f}).Segments(9, 6),
            Ball(Head, Skin, {.085f, .130f, .080f}, {.112f, .090f, .116f}).Segments(8, 5).Mirrored(),
            Ball(Head, Blush, {.146f, .135f, .160f}, {.040f, .024f, .020f}, {0, 42, 0})
                .Segments(6, 4)
                .Mirrored()
                .Line(0),
            Ball(Head, Skin, {0, .158f, .214f}, {.018f, .018f, .022f}).Segments(6, 4).Line(.3f),
            Tube(MouthShut, Ink, {.004f, .094f, .204f},
                {{{-.050f, .014f, -.012f}, .004f, .004f}, {{-.022f, 0, 0}, .009f, .009f},
                    {{.024f, .002f, 0}, .009f, .009f}, {{.056f, .024f, -.014f}, .004f, .004f}})
                .Segments(5, 3)
                .Line(0),
            // lashes, hair parted over the brow, locks before the ears
            Ball(EyesOpen, Ink, {.104f, .268f, .200f}, {.066f, .015f, .026f}, {0, 26, -4})
                .Segments(7, 4)
                .Mirrored()
                .Line(0),
            Loft(EyesOpen, Ink, {.150f, .258f, .170f},
                {{{0, 0, 0}, .016f, .014f}, {{.050f, .030f, -.02f}, .002f, .002f}})
                .Segments(5, 2)
                .Mirrored()
                .Line(0),
            Ball(Head, Hair, {0, .245f, -.055f}, {.252f, .220f, .205f}).Segments(12, 8),
            Ball(Head, Hair, {.105f, .318f, .140f}, {.125f, .040f, .085f}, {0, 32, -20}).Segments(8, 5).Mirrored(),
            Ball(Head, Hair, {.228f, .205f, .045f}, {.052f, .080f, .070f}).Segments(7, 5).Mirrored(),
            Ball(Head, Hair, {.236f, .090f, .050f}, {.052f, .068f, .062f}).Segments(7, 5).Mirrored(),
            Ball(Head, Hair, {.226f, -.015f, .060f}, {.042f, .058f, .050f}).Segments(6, 5).Mirrored(),
            // helmet with a golden peak
            Ball(Head, Metal, {0, .355f, -.045f}, {.268f, .185f, .262f}, {-12, 0, 0}, .95f).Segments(15, 8),
            Plate(Head, Accent, {0, .375f, .240f},
                {{-.160f, -.035f}, {0, -.015f}, {.160f, -.035f}, {.135f, .040f}, {.060f, .080f}, {0, .180f},
                    {-.060f, .080f}, {-.135f, .040f}},
                .05f, .6f, {-20, 0, 0}),
            Ball(Head, Cloth2, {0, .420f, .282f}, {.036f, .050f, .024f}, {-20, 0, 0}).Segments(7, 4).Line(.5f),
            Loft(Head, Accent, {0, .300f, -.035f}, {{{0, -.014f, 0}, .280f, .274f}, {{0, .016f, 0}, .278f, .272f}},
                {-12, 0, 0})
                .Segments(15, 3),
            Tube(Head, Cloth2, {},
                {{{0, .47f, -.12f}, .030f, .03f}, {{0, .56f, -.24f}, .056f, .070f}, {{0, .52f, -.39f}, .070f, .092f},
                    {{0, .35f, -.49f}, .076f, .100f}, {{0, .12f, -.50f}, .076f, .096f},
                    {{0, -.10f, -.46f}, .068f, .084f}, {{0, -.28f, -.46f}, .046f, .056f},
                    {{0, -.43f, -.56f}, .005f, .006f}})
                .Bending(WingL)
                .Segments(8, 6),
            // aegis with a golden edge, belt, dress over the thighs
            Loft(Chest, Accent, {0, .245f, 0}, {{{0, -.085f, .012f}, .262f, .192f}, {{0, -.050f, .010f}, .262f, .190f}})
                .Segments(13, 2),
            Loft(Chest, Cloth2, {0, .245f, 0},
                {{{0, -.050f, .012f}, .250f, .180f}, {{0, -.045f, .010f}, .272f, .200f}, {{0, .04f, 0}, .252f, .180f},
                    {{0, .12f, 0}, .12f, .11f}})
                .Segments(13, 3),
            Ball(Chest, Metal, {0, .210f, .185f}, {.066f, .066f, .030f}, {-12, 0, 0}).Segments(9, 4),
            Loft(Hips, Accent, {}, {{{0, .045f, 0}, .170f, .142f}, {{0, .105f, 0}, .166f, .138f}}).Segments(12, 3),
            Loft(Hips, Cloth, {},
                {{{0, -.235f, 0}, .262f, .240f}, {{0, -.225f, 0}, .285f, .262f}, {{0, -.08f, 0}, .232f, .206f},
                    {{0, .06f, 0}, .160f, .134f}})
                .Segments(13, 3),
            Loft(ThighL, Cloth, {},
                {{{.02f, -.310f, 0}, .146f, .156f}, {{0, -.16f, 0}, .136f, .146f}, {{-.01f, .02f, 0}, .120f, .130f}})
                .Segments(9, 2)
                .Mirrored(),
            Loft(ThighL, Cloth2, {.02f, -.335f, 0},
                {{{0, .03f, 0}, .100f, .105f}, {{0, -.025f, 0}, .162f, .172f}, {{0, .032f, 0}, .158f, .168f}})
                .Segments(9, 3)
                .Mirrored(),
            Loft(ForearmL, Metal, {}, {{{0, -.20f, 0}, .070f, .070f}, {{0, -.09f, 0}, .078f, .078f}})
                .Segments(8, 3)
                .Mirrored(),
            Loft(ShinL, Metal, {.004f, 0, .006f}, {{{0, -.02f, .01f}, .086f, .092f}, {{0, -.21f, 0}, .074f, .078f}})
                .Segments(8, 2)
                .Mirrored(),
            // spear with a broad leaf
            Tube(Prop, Leather, {}, {{{0, 0, -.78f}, .022f, .022f}, {{0, 0, .72f}, .024f, .024f}}).Segments(6, 2),
            Ball(Prop, Accent, {0, 0, -.80f}, {.034f, .034f, .070f}).Segments(6, 4),
            Ball(Prop, Accent, {0, 0, .72f}, {.048f, .048f, .060f}).Segments(7, 4),
            Plate(Prop, Metal, {0, 0, .74f},
                {{-.022f, 0}, {.022f, 0}, {.095f, .12f}, {.070f, .24f}, {0, .42f}, {-.070f, .24f}, {-.095f, .12f}},
                .026f, .9f, {90, 0, 0}),
        }});
}

// The order matters: whole poses are swapped first, then the spear is limited, and the joints that
// follow the head are set last, when her head has its final turn.
static Pose InTheWayOfAthena(Pose pose) {
    // Saved at the start because CapeTop is overwritten below and because the swaps for WindUp and
    // Strike throw away the incoming pose, cape included.
    const Turn cape = pose.turn[CapeTop];
    if (IsLike(pose, poses::Guard) || IsLike(pose, poses::GuardLow))
        pose = pose.With({{ArmR, {-26, 40, 0}}, {ForearmR, {56, 0, 0}}, {Prop, {-18, 8, 0}}, {Head, {-8, 0, 0}}});
    // Her right arm goes down and out to hold the spear upright, and the left one does the
    // cheering.
    if (IsLike(pose, poses::Cheer))  // the spear is too long to be raised
        pose = pose.With({{ArmR, {6, 46, 0}}, {ForearmR, {58, 0, 0}}, {Prop, {90, 4, 0}}, {ArmL, {172, 26, 0}},
            {ForearmL, {8, 0, 0}}});
    if (IsLike(pose, poses::Leap)) pose.turn[ArmR] = {150, 50, 0};  // clear of the owl
    // Takes over ThrustBack whole, not just the arms, so that a swing made for a shorter weapon
    // becomes a thrust with the spear. Turns special to the incoming pose are lost, apart from the
    // cape's.
    if (IsLike(pose, poses::WindUp)) pose = poses::ThrustBack;
    // Thrust is matched as well as Strike, so that it too gets the spear's turn of 20.
    if (IsLike(pose, poses::Strike) || IsLike(pose, poses::Thrust)) pose = poses::Thrust.With({{Prop, {20, 0, 0}}});
    // A clamp for poses on the ground: -35 becomes -20, while -10 or 84 stay as they are. In the
    // air the spear may point lower.
    if (pose.grounded) pose.turn[Prop].swing = std::max(pose.turn[Prop].swing, -20.f);  // not into the floor
    // Owl and crest take the same turn as the head; since their joints also sit at the head's
    // position, they move as if fixed to the helmet.
    pose.turn[CapeTop] = pose.turn[WingL] = pose.turn[Head];
    // The crest alone adds half of the cape's swing: with the head at 10 and the cape at 40 it
    // hangs at 10 + 20 = 30. The owl stays firmly on the helmet.
    pose.turn[WingL].swing += cape.swing * .5f;
    // The test is for Calm, so any other face opens the wings too, not just Shout. There is no
    // step in between, only 0 or 118.
    pose.turn[CapeEnd] = {pose.face == Calm ? 0.f : 118.f, 0, 0};  // the owl spreads its wings when she shouts
    return pose;
}

// Every blow is a lesson: the longest lunge, the spear from one knee, the shaft along the ground.
static std::map<std::string, Blow> AthenasMoves() {
    using namespace poses;
    // Chest and head turn against each other, -40 and 34, so she keeps looking ahead while the
    // spear arm is drawn back to -54.
    const Pose Drawn = Standing(
        Pose{{-.14f, 0, 0}, -8, -6, -.06f}.With({{Chest, {2, 0, -40}}, {Head, {-4, 0, 34}}, {ArmL, {80, -10, 0}},
            {ForearmL, {24, 0, 0}}, {ArmR, {-54, 24, 0}}, {ForearmR, {88, 0, 0}}, {Prop, {-6, 0, 0}}}),
        .45f, .5f, .68f);
    // Everything reverses from Drawn: the first number goes from -.14 to .32, the chest from -40
    // to 34 and the spear arm from -54 to 122 with the elbow straightened from 88 to 0. The head's
    // -40 again offsets the chest.
    const Pose Lunge = Standing(Pose{{.32f, 0, 0}, 18, 4, .06f, true, Shout}.With({{Chest, {16, 0, 34}},
                                    {Head, {-28, 0, -40}}, {ArmL, {-70, 30, 0}}, {ForearmL, {10, 0, 0}},
                                    {ArmR, {122, -2, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {20, 0, 0}}}),
        .82f, .8f, .5f);
    // The head's -34 outweighs the chest's 22, so she looks up to where the spear will go.
    const Pose Kneeling =
        Standing(Pose{{0, 0, 0}, 6, 0, -.08f}.With({{Chest, {22, 0, 0}}, {Head, {-34, 0, 0}}, {ArmL, {60, 0, 0}},
                     {ForearmL, {70, 0, 0}}, {ArmR, {30, 20, 0}}, {ForearmR, {90, 0, 0}}, {Prop, {88, 0, 0}}}),
            .45f, .5f, .42f);
    // The spear keeps nearly its turn against the hand, 88 before and 84 now; the thrust comes
    // from the arm rising from 30 to 168 and the elbow opening from 90 to 4.
    const Pose SpearHigh = Standing(Pose{{.04f, 0, 0}, -6, 0, .12f, true, Shout}.With({{Chest, {-10, 0, 0}},
                                        {Head, {-24, 0, 0}}, {ArmL, {146, -10, 0}}, {ForearmL, {20, 0, 0}},
                                        {ArmR, {168, 4, 0}}, {ForearmR, {4, 0, 0}}, {Prop, {84, 0, 0}}}),
        .25f, .3f, .96f);
    // Both arms have the same turns, so the hands are level while the shaft lies across at zero.
    const Pose Across =
        Standing(Pose{{0, 0, 0}, -4, 0, .04f}.With({{Chest, {-6, 0, 0}}, {Head, {-8, 0, 0}}, {ArmL, {150, 10, 0}},
                     {ForearmL, {30, 0, 0}}, {ArmR, {150, 10, 0}}, {ForearmR, {30, 0, 0}}, {Prop, {0, 0, 0}}}),
            .3f, .35f, .92f);
    // The chest bends down to 48 and the head lifts by 40 against it, so her eyes stay ahead. The
    // spear's 6 is well above the limit of -20.
    const Pose AlongTheGround = Standing(
        Pose{{0, 0, 0}, 6, 0, -.12f, true, Shout}.With({{Chest, {48, 0, 0}}, {Head, {-40, 0, 0}}, {ArmL, {76, -6, 0}},
            {ForearmL, {6, 0, 0}}, {ArmR, {66, 6, 0}}, {ForearmR, {6, 0, 0}}, {Prop, {6, 0, 0}}}),
        .55f, .6f, .4f);
    // Made for the air: it passes false where the shouting poses above pass true, and it skips
    // Standing, so both legs must be given here joint by joint.
    const Pose Overhead = Pose{{0, 0, 0}, -6, 0, .06f, false, Shout}.With(
        {{Chest, {-8, 0, 0}}, {Head, {-22, 0, 0}}, {ArmL, {24, 70, 0}}, {ForearmL, {20, 0, 0}}, {ArmR, {172, 4, 0}},
            {ForearmR, {2, 0, 0}}, {Prop, {6, 0, 0}}, {ThighL, {86, 8, 0}}, {ShinL, {104, 0, 0}}, {FootL, {-20, 0, 0}},
            {ThighR, {-6, 8, 0}}, {ShinR, {34, 0, 0}}, {FootR, {-44, 0, 0}}});
    // SpecialUp and HeavyUp share their poses and differ only in the third value; AirForward and
    // HeavyForward are the same blow. Jab3 ends in Strike, which InTheWayOfAthena turns into
    // Thrust.
    return {{"AirForward", {Drawn, Lunge}}, {"AirUp", {Rise, Overhead, 1}}, {"SpecialUp", {Kneeling, SpearHigh, 1}},
        {"HeavyForward", {Drawn, Lunge}}, {"HeavyUp", {Kneeling, SpearHigh}}, {"HeavyDown", {Across, AlongTheGround}},
        {"Jab1", {ThrustBack, Thrust}}, {"Jab2", {CutBack, Thrust}}, {"Jab3", {ThrustBack, Strike}},
        {"Special", {Crouch, Charge}}, {"SendOwl", {JabBack, Reach}}, {"CallOwl", {CheerLow, Cheer}}};
}

Fighter MakeAthena() {
    using namespace poses;
    Fighter f = {"athena", {1.0f, .96f, .88f, .92f, .98f}, .84f, {},
        {{{Rgb(0xf6bd94), Rgb(0xe88a76), Rgb(0x6e3a2c), Rgb(0xfff4e0), Rgb(0x7a46d6), Rgb(0xffc93f, .7f),
              Rgb(0xf0b24a, 1), Rgb(0x9a6a4a), Rgb(0xffffff), Rgb(0x241a38), Rgb(0xffdf3f, 2), Rgb(0xfff0d8)},
            {Rgb(0x9a5f42), Rgb(0xb85848), Rgb(0x2c2036), Rgb(0x18a08c), Rgb(0xff7a4a), Rgb(0xffffff, .7f),
                Rgb(0xa9bcd8, 1), Rgb(0xb9c6e4), Rgb(0xffffff), Rgb(0x1c1a30), Rgb(0xffd84a, 2), Rgb(0xffffff)}}},
        {}};
    // Has to come before the next lines, as it writes the whole set of joints and would undo their
    // changes if it ran later.
    f.joints = JointsOf(f.build);
    f.joints[CapeTop] = f.joints[WingL] = f.joints[Head];  // owl and crest turn with her head
    // Taken from the head's joint instead of a fixed height, so the owl's shoulders stay in place
    // when the build changes.
    f.joints[CapeEnd] = f.joints[Head] + vec3(0, .72f, -.03f);
    f.parts = AthenasParts(f.build);
    f.carry = InTheWayOfAthena;
    f.moves = AthenasMoves();
    return f;
}

}  // namespace vorlan::art
