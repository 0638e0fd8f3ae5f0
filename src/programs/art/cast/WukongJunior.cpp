/*
 * Models a small fighter with a tail, two long feathers and a staff, and gives him his poses and
 * moves. Feathers and skirt stripes are computed from curves, the rest is written out, and a last
 * pass enlarges the head and its features. The callback reshapes the common poses to suit him,
 * keeps his scarf lifted and the staff off the floor. The move table then pairs poses by name,
 * including a staff that lengthens over several stages. MakeWukongJunior joins these, using one
 * build for both the parts and the fighter.
 */
#include "programs/art/Fighters.h"

#include <cmath>

namespace vorlan::art {

// ---- WukongJunior: monkey boy with pheasant feathers, curly tail and a staff taller than himself ----
static Parts WukongJuniorParts(const Build& b) {
    // Eleven rings describe one feather, which is later cut into two colours: rings 0 to 7 are red
    // cloth and 7 to 10 metal. Ring 7 belongs to both pieces, so no gap opens between them. If the
    // number of rings changes, the cut moves with it, as it is counted from the end.
    std::vector<Ring> feather;  // up from the circlet, over and down behind the back
    for (int i = 0; i <= 10; ++i) {
        // The angle runs from .25 to 2.75 radians, a little under half a turn. The width starts at
        // .024, swells to about .051 near 58 percent of the length and would come back to .024;
        // the last ring is forced to .004 instead, so that the feather ends in a point.
        const float part = float(i) / 10, angle = .25f + part * 2.5f,
                    width = i == 10 ? .004f : .024f + .070f * part * (1 - part * part);
        // The constants .09 and .97 cancel sine and cosine at the starting angle, so the first
        // ring lies almost exactly at the origin and the feather grows from where it is attached.
        // Halfway, it is about .27 higher; at the end it has come down to .05 and lies .76 behind,
        // spread outwards by .13.
        feather.push_back(
            {{.13f * part, .36f * std::sin(angle) - .09f, .40f * (std::cos(angle) - .97f)}, width, .020f});
    }
    Parts tiger;  // stripes on the skirt
    // Degrees around the hips, with 0 at the front. Each angle has its negative, so the stripes
    // are symmetric.
    for (float angle : {-145, -65, -22, 22, 65, 145}) {
        const float side = glm::radians(angle);
        // The stripes sit on an ellipse of .213 by .188. At this height the skirt measures about
        // .218 by .190, so the plates are half sunk into it and show as flat marks. Their lean of
        // -14 follows its flare, which widens by .044 over a height of .17 at the sides. Reshape
        // the skirt and these numbers must follow.
        tiger.push_back(Plate(Hips, Leather, {.213f * std::sin(side), -.135f, .188f * std::cos(side)},
            {{-.030f, -.060f}, {.030f, -.060f}, {.004f, .070f}}, .022f, 0, {-14, angle, 0})
                .Line(0));
    }
    // Kept in a variable because the loop below still changes the parts. Each golden end of the
    // staff overlaps the red shaft by .14, for instance from .56 to .70, which hides the joint;
    // together they span -.75 to .83. The pale inner ears reach a little further forward than the
    // furry ones behind them, or the fur would cover them.
    Parts parts = Join({tiger, Body(b, {Cloth, Hair, Skin, Cloth2, Leather}),
        Face({.215f, .088f, .212f, 1.14f, 12, 1.1f, Hair, {0, .088f, .232f}, 1.05f}),
        {
            // fur head; the bare face is a heart: two rounds for the eyes, one for the muzzle
            Ball(Head, Hair, {0, .245f, -.030f}, {.262f, .245f, .232f}).Segments(12, 8),
            Ball(Head, Skin, {.078f, .225f, .085f}, {.128f, .130f, .138f}).Segments(10, 7).Mirrored().Line(.4f),
            Ball(Head, Skin, {0, .108f, .085f}, {.158f, .090f, .150f}).Segments(9, 6).Line(.6f),
            Ball(Head, Blush, {0, .150f, .236f}, {.032f, .022f, .022f}).Segments(6, 4).Line(.3f),
            Ball(Head, Blush, {.165f, .135f, .168f}, {.036f, .024f, .018f}, {0, 45, 0})
                .Segments(6, 4)
                .Mirrored()
                .Line(0),
            Tube(MouthShut, Ink, {.006f, .092f, .236f},
                {{{-.075f, .030f, -.024f}, .004f, .004f}, {{-.040f, .004f, 0}, .011f, .011f},
                    {{0, -.004f, .004f}, .012f, .012f}, {{.040f, .006f, 0}, .011f, .011f},
                    {{.085f, .044f, -.026f}, .005f, .005f}})
                .Segments(5, 4)
                .Line(0),  // cheeky grin
            // big round ears, whiskers, cowlick
            Ball(Head, Hair, {.285f, .235f, -.035f}, {.092f, .108f, .048f}, {0, -18, 0}).Segments(8, 5).Mirrored(),
            Ball(Head, Skin, {.290f, .228f, -.008f}, {.062f, .076f, .036f}, {0, -18, 0})
                .Segments(8, 5)
                .Mirrored()
                .Line(0),
            Loft(Head, Hair, {.185f, .125f, .03f},
                {{{.15f, -.10f, .0f}, .004f, .004f}, {{.07f, -.05f, 0}, .046f, .050f}, {{-.02f, .05f, 0}, .07f, .10f}})
                .Segments(6, 3)
                .Mirrored(),
            Loft(Head, Hair, {0, .45f, .06f},
                {{{0, -.03f, 0}, .085f, .07f}, {{.02f, .06f, .03f}, .062f, .05f}, {{.06f, .14f, .02f}, .004f, .004f}},
                {0, 0, 0})
                .Segments(6, 3),
            // golden circlet, its ends curling up over the brow; two long feathers
            Loft(Head, Metal, {0, .352f, -.026f},
                {{{0, -.026f, 0}, .250f, .224f}, {{0, -.018f, 0}, .266f, .242f}, {{0, .022f, 0}, .260f, .236f},
                    {{0, .030f, 0}, .238f, .214f}},
                {8, 0, 0})
                .Segments(15, 3),
            Tube(Head, Metal, {.026f, .352f, .214f},
                {{{-.026f, -.030f, .008f}, .028f, .028f}, {{.014f, .004f, .010f}, .026f, .026f},
                    {{.040f, .052f, 0}, .022f, .022f}, {{.020f, .084f, -.004f}, .016f, .016f}})
                .Segments(6, 3)
                .Mirrored(),
            Tube(Head, Cloth2, {.075f, .42f, -.02f}, {feather.begin(), feather.end() - 3}).Segments(6, 7).Mirrored(),
            Tube(Head, Metal, {.075f, .42f, -.02f}, {feather.end() - 4, feather.end()}).Segments(6, 3).Mirrored(),
            // scarf: a thick roll, two ends in the wind
            Loft(Chest, Cloth2, {0, .365f, .01f},
                {{{0, -.075f, .01f}, .14f, .12f}, {{0, -.055f, .012f}, .205f, .175f}, {{0, .015f, .005f}, .195f, .165f},
                    {{0, .04f, 0}, .13f, .11f}})
                .Segments(12, 4),
            Loft(CapeTop, Cloth2, {.05f, .0f, .0f},
                {{{.05f, -.56f, -.03f}, .070f, .018f}, {{.03f, -.36f, -.02f}, .068f, .022f},
                    {{0, -.14f, -.01f}, .052f, .026f}, {{-.02f, .03f, .02f}, .040f, .030f}},
                {}, .8f)
                .Bending(CapeEnd)
                .Segments(7, 4)
                .Mirrored(),
            Loft(ArmL, Cloth, {.012f, 0, 0},
                {{{.01f, -.135f, 0}, .105f, .105f}, {{.01f, -.12f, 0}, .128f, .125f}, {{0, -.02f, 0}, .120f, .118f},
                    {{-.02f, .075f, 0}, .06f, .07f}})
                .Segments(9, 3)
                .Mirrored(),  // short sleeves
            Loft(ArmL, Cloth2, {.022f, 0, 0}, {{{0, -.150f, 0}, .120f, .118f}, {{0, -.112f, 0}, .132f, .129f}})
                .Segments(9, 2)
                .Mirrored(),
            Tube(Chest, Cloth2, {},
                {{{.09f, .32f, .12f}, .030f, .016f}, {{.02f, .20f, .165f}, .030f, .016f},
                    {{-.08f, .06f, .145f}, .030f, .016f}, {{-.125f, -.05f, .105f}, .030f, .016f},
                    {{-.135f, -.16f, .085f}, .030f, .016f}})
                .Segments(5, 4)
                .Line(.5f),  // hem of the jacket
            // tiger skin, sash with a knot, cuffs and boot rims
            Loft(Hips, Pale, {},
                {{{0, -.205f, 0}, .215f, .190f}, {{0, -.19f, 0}, .232f, .206f}, {{0, -.02f, 0}, .188f, .155f}})
                .Segments(12, 3),
            Loft(Hips, Accent, {},
                {{{0, -.035f, 0}, .180f, .150f}, {{0, -.025f, 0}, .200f, .168f}, {{0, .050f, 0}, .192f, .160f},
                    {{0, .060f, 0}, .170f, .140f}})
                .Segments(12, 3),
            Ball(Hips, Accent, {.06f, .005f, .165f}, {.052f, .050f, .036f}).Segments(7, 5),
            Ball(Hips, Accent, {.085f, -.10f, .185f}, {.036f, .095f, .020f}, {-8, 0, 12}, .8f).Segments(6, 5),
            Loft(ForearmL, Metal, {},
                {{{0, -.245f, 0}, .056f, .056f}, {{0, -.235f, 0}, .076f, .076f}, {{0, -.165f, 0}, .084f, .084f},
                    {{0, -.155f, 0}, .066f, .066f}})
                .Segments(8, 3)
                .Mirrored(),
            Loft(ShinL, Metal, {.01f, 0, 0},
                {{{0, -.205f, 0}, .070f, .070f}, {{0, -.195f, 0}, .088f, .088f}, {{0, -.150f, 0}, .090f, .090f},
                    {{0, -.140f, 0}, .076f, .076f}})
                .Segments(8, 3)
                .Mirrored(),
            // tail
            Tube(Hips, Hair, {0, .0f, -.11f},
                {{{0, .03f, .03f}, .034f, .034f}, {{0, -.05f, -.12f}, .044f, .044f}, {{0, -.07f, -.30f}, .046f, .046f},
                    {{0, .01f, -.48f}, .046f, .046f}, {{0, .17f, -.57f}, .046f, .046f},
                    {{0, .34f, -.52f}, .046f, .046f}, {{0, .40f, -.38f}, .044f, .044f},
                    {{0, .32f, -.28f}, .040f, .040f}, {{0, .23f, -.33f}, .024f, .024f}})
                .Segments(6, 7),
            // the staff that grows: red, with golden ends
            Tube(Prop, Accent, {}, {{{0, 0, -.62f}, .034f, .034f}, {{0, 0, .70f}, .034f, .034f}}).Segments(7, 2),
            Tube(Prop, Metal, {},
                {{{0, 0, .56f}, .040f, .040f}, {{0, 0, .58f}, .052f, .052f}, {{0, 0, .80f}, .058f, .058f},
                    {{0, 0, .83f}, .044f, .044f}})
                .Segments(7, 3),
            Tube(Prop, Metal, {},
                {{{0, 0, -.75f}, .044f, .044f}, {{0, 0, -.72f}, .058f, .058f}, {{0, 0, -.50f}, .052f, .052f},
                    {{0, 0, -.48f}, .040f, .040f}})
                .Segments(7, 3),
        }});
    for (Part& part : parts) {  // a child's head is large
        // Placed above the filter so that the hands are reached whether or not the next line skips
        // them. Asking for the skin colour leaves alone anything else that might be fixed to that
        // bone.
        if (part.bone == HandL && part.colour == Skin) part.tint = 1.3f;
        // Lets through the head and every bone numbered from EyesOpen on, which is how the
        // features of the face grow along with it. This depends on the order of the bones: a body
        // bone added after EyesOpen would be enlarged too.
        if (part.bone != Head && part.bone < EyesOpen) continue;
        // Position and size grow by the same factor, which keeps the features in place on the
        // larger head. An ear at .285 moves out to .3135 while its half width goes from .092 to
        // .1012. Scaling the size alone would let the head swallow them.
        part.at *= 1.1f;
        part.size *= 1.1f;
    }
    return parts;
}

static Pose InTheWayOfWukongJunior(Pose pose) {
    // Asked before anything is changed, so the answer rests on the pose as it came in. The tests
    // further down see a pose whose scarf has already been turned.
    const bool isGuard = IsLike(pose, poses::Guard) || IsLike(pose, poses::GuardLow);
    // Added to whatever the pose asks for, so movement of the scarf in a pose survives. It also
    // means that the function should run once per pose: a second pass would make it 44.
    pose.turn[CapeTop].swing += 22;  // always in the wind
    // Both legs are set here as well, the left thigh at 62 and the right at 2, so this stance
    // replaces that of the common guard almost entirely. The scarf is not in the list and keeps
    // its lift.
    if (isGuard) {                   // low like a monkey, the staff over his shoulder
        pose = pose.With({{Chest, {16, 0, -14}}, {Head, {-14, 0, -10}}, {ArmL, {66, 34, 0}}, {ForearmL, {64, 0, 0}},
            {ArmR, {-26, 60, 0}}, {ForearmR, {92, 0, 0}}, {Prop, {138, 18, 0}}, {ThighL, {62, 20, 0}},
            {ShinL, {74, 0, 0}}, {FootL, {14, 0, 10}}, {ThighR, {2, 30, 0}}, {ShinR, {62, 0, 0}},
            {FootR, {52, 0, 20}}});
    }
    // Both arms come forward, at 84 and 70, with the staff at 112; the legs stay as the common
    // pose has them.
    if (IsLike(pose, poses::Shield))
        pose = pose.With({{ArmR, {84, 6, 0}}, {ForearmR, {26, 0, 0}}, {ArmL, {70, 10, 0}}, {ForearmL, {40, 0, 0}},
            {Prop, {112, 0, 0}}});
    if (IsLike(pose, poses::Leap))
        pose = pose.With({{ArmR, {-56, 40, 0}}, {ForearmR, {20, 0, 0}}, {Prop, {158, 10, 0}}});
    if (IsLike(pose, poses::Cheer)) {  // on one leg, the staff planted beside him
        pose = pose.With({{ArmL, {70, 76, 0}}, {ForearmL, {56, 0, 0}}, {ArmR, {4, 76, 0}}, {ForearmR, {56, 0, 0}},
            {Prop, {92, 0, 0}}, {ThighL, {96, 14, 0}}, {ShinL, {112, 0, 0}}, {FootL, {-10, 0, 0}}});
    }
    // Assigns the whole turn, not just its swing, so the twist and size of the staff are reset
    // too.
    if (IsLike(pose, poses::Throw)) pose.turn[Prop] = {172, 20, 0};
    // Comes last so that it judges the angle left by the cases above. On the ground a swing of -30
    // becomes 10, while -20 is still accepted; in the air the staff may point down freely.
    if (pose.grounded && pose.turn[Prop].swing < -20) pose.turn[Prop].swing = 10;  // not into the floor
    return pose;
}

// A monkey uses all four hands.
static std::map<std::string, Blow> WukongJuniorsMoves() {
    using namespace poses;
    // Made without Standing because he is in the air: the body is lifted by .42, and the legs are
    // written out, drawn up with both shins at 124.
    const Pose HighAbove = Pose{{-.05f, .42f, 0}, -14, 0, 0, false}.With({{Chest, {-10, 0, -10}}, {Head, {6, 0, 0}},
        {ArmL, {196, -6, 0}}, {ForearmL, {30, 0, 0}}, {ArmR, {200, 10, 0}}, {ForearmR, {30, 0, 0}}, {Prop, {160, 0, 0}},
        {ThighL, {112, 14, 0}}, {ShinL, {124, 0, 0}}, {ThighR, {90, 14, 0}}, {ShinR, {124, 0, 0}}});
    // The head's -36 cancels the chest's 34, so he watches his target while bending into the blow.
    // LongStaffDown is derived from this pose and changes along with it.
    const Pose FromAbove = Standing(Pose{{.22f, 0, 0}, 16, 0, -.04f, true, Shout}.With({{Chest, {34, 0, 10}},
                                        {Head, {-36, 0, -10}}, {ArmL, {122, -14, 0}}, {ForearmL, {8, 0, 0}},
                                        {ArmR, {132, -4, 0}}, {ForearmR, {2, 0, 0}}, {Prop, {12, 0, 0}}}),
        .75f, .7f, .56f);
    // A pitch of 172 puts him almost upside down, and arms at 176 then reach past his head towards
    // the floor. The hands carry him here, so Standing is not used, and thighs, shins and feet all
    // have their own turns. The legs are split, at 16 and -24.
    const Pose Handstand = Pose{{.10f, 0, 0}, 172, 0, .08f, true, Shout, true}.With(
        {{Chest, {-6, 0, 0}}, {Head, {-30, 0, 0}}, {ArmL, {176, 20, 0}}, {ForearmL, {0, 0, 0}}, {ArmR, {176, 14, 0}},
            {ForearmR, {0, 0, 0}}, {Prop, {178, 0, 0}}, {ThighL, {16, 6, 0}}, {ShinL, {4, 0, 0}}, {FootL, {-50, 0, 0}},
            {ThighR, {-24, 6, 0}}, {ShinR, {40, 0, 0}}, {FootR, {-50, 0, 0}}});
    // The fourth number is the size of the turn: it scales the staff to 2.4 times while the body
    // stays in Charge.
    const Pose LongStaff = Charge.With({{Prop, {96, 0, 0, 2.4f}}});
    // Slightly shorter than LongStaff, 2.2 against 2.4, so the staff draws in a little as it comes
    // down.
    const Pose LongStaffDown = FromAbove.With({{Prop, {14, 0, 0, 2.2f}}});
    // StaffReady, StaffGrows and StaffFalls form a chain in which each begins with the pose the
    // one before ended in; keep it so, or the staff will jump in length. Whirl closes three other
    // moves, which differ in the pose they start from.
    return {{"HeavyForward", {HighAbove, FromAbove}}, {"HeavyUp", {Crouch, Handstand}},
        {"HeavyDown", {SweepBack, Sweep, 1}}, {"Jab1", {ThrustBack, Thrust}}, {"Jab2", {UpperBack, Strike}},
        {"Jab3", {SweepBack, Whirl, 1}}, {"AirForward", {WindUp, Whirl, 1}}, {"SpecialSide", {Roll, Whirl, 2}},
        {"SpecialUp", {Crouch, LungeUp}}, {"StaffReady", {Charge, Charge}}, {"StaffGrows", {Charge, LongStaff}},
        {"StaffFalls", {LongStaff, LongStaffDown}}, {"Hair", {CheerLow, Reach}}};
}

Fighter MakeWukongJunior() {
    using namespace poses;
    const Build build{.84f, 1.0f, .90f, .96f, .95f};
    // In both palettes accent repeats the colour of cloth2, so the sash and the shaft of the staff
    // match the scarf: red in the first, violet in the second. Change the two together to keep
    // that. Hair also colours the fur on head, tail and body.
    Fighter f = {"wukongjunior", build, .66f, WukongJuniorParts(build),
        // skin, blush, hair, cloth, cloth2, accent, metal, leather, white, ink, glow, pale
        {{{Rgb(0xffcf9e), Rgb(0xf08a6c), Rgb(0x9c4f26), Rgb(0xffcf2e), Rgb(0xe5322d), Rgb(0xe5322d, .5f),
              Rgb(0xffa726, 1), Rgb(0x4a2a38), Rgb(0xffffff), Rgb(0x2a1522), Rgb(0xffe98a, 2), Rgb(0xff8c1f)},
            {Rgb(0xffc4b0), Rgb(0xe87a86), Rgb(0xf1e8e0), Rgb(0x18a58c), Rgb(0x6a35b8), Rgb(0x6a35b8, .5f),
                Rgb(0xffc44a, 1), Rgb(0x3a2a52), Rgb(0xffffff), Rgb(0x241a38), Rgb(0xa8fff0, 2), Rgb(0xe9e2f4)}}},
        {}};
    f.carry = InTheWayOfWukongJunior;
    f.moves = WukongJuniorsMoves();
    return f;
}

}  // namespace vorlan::art
