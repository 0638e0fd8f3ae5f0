/*
 * Builds a fighter whose right arm is tied to a heavy sack, so that nearly every pose here is a
 * matter of where the sack is. Sack makes it along the z axis of Prop, and FujinsParts joins it to
 * body, hair, clothes and cloud shoes. InTheWayOfFujin refits general poses to the load, while
 * FujinsMoves writes its own poses with the sack already placed. MakeFujin brings them together
 * and stores the pose change in f.carry without running it.
 */
#include "programs/art/Fighters.h"

#include <algorithm>
#include <cmath>

namespace vorlan::art {

// ---- Fujin: a sack full of wind, swept hair, a scarf that never hangs still, clouds for shoes ----
static Parts Sack() {
    // A spiral laid on a ball of radius .31, so that it hugs the round side of the sack instead of
    // standing off it like a flat disc.
    std::vector<Ring> swirl;
    for (int i = 0; i <= 9; ++i) {
        // The angle grows by .95 radians a step, to 8.55 or about one and a third turns, while r
        // grows from .035 to .206.
        const float a = float(i) * .95f, r = .035f + .019f * float(i);
        // .0961 is .31 squared, so x is the depth of the ball's surface at distance r from the
        // spiral's middle: about .002 at the first ring, .078 at the last. Keep r below .31, or
        // the root turns negative and gives NaN. With these steps i may go up to 14, where r is
        // .301; 15 would give .320.
        swirl.push_back({{.31f - std::sqrt(.0961f - r * r), std::sin(a) * r, std::cos(a) * r}, .024f, .024f});
    }
    // The sack is listed along y and turned by 90 to lie along z, like the cord and the spirals.
    // That turn takes the widest ring from {0, .60, -.05} to {0, .05, .60}. The spirals sit beside
    // it at y .05 and z .58, and their x of -.318 is just within its half width of .330. Move or
    // resize that ring and they must follow.
    return {
        Loft(Prop, Pale, {},
            {{{0, -.155f, 0}, .064f, .064f}, {{0, -.14f, 0}, .072f, .072f}, {{0, -.08f, 0}, .046f, .046f},
                {{0, .0f, 0}, .040f, .040f}, {{0, .09f, 0}, .052f, .052f}, {{0, .20f, -.01f}, .160f, .155f},
                {{0, .38f, -.03f}, .285f, .275f}, {{0, .60f, -.05f}, .330f, .315f}, {{0, .80f, -.06f}, .270f, .260f},
                {{0, .94f, -.06f}, .14f, .14f}, {{0, .98f, -.06f}, .01f, .01f}},
            {90, 0, 0})
            .Segments(13, 8),
        Tube(Prop, Accent, {}, {{{0, 0, .055f}, .064f, .064f}, {{0, 0, .10f}, .068f, .068f}}).Segments(8, 2),
        Tube(Prop, Accent, {-.318f, .05f, .58f}, swirl).Segments(5, 2).Mirrored().Line(0),
    };
}

// Locks and shoe puffs gather in soft because they are made one by one or in a loop; Join then
// puts them with the body, the sack and the fixed list.
static Parts FujinsParts(const Build& b) {
    Parts soft;
    soft.push_back(Tube(Head, Hair, {},  // one great wave, blown back and aside
        {{{.05f, .34f, .11f}, .120f, .060f}, {{.06f, .46f, .10f}, .150f, .095f}, {{.01f, .565f, 0}, .145f, .110f},
            {{-.09f, .59f, -.13f}, .120f, .095f}, {{-.20f, .55f, -.25f}, .085f, .072f},
            {{-.29f, .58f, -.34f}, .050f, .045f}, {{-.33f, .70f, -.37f}, .005f, .005f}})
            .Segments(9, 6));
    // This lock and the next are shaped separately, not mirrored: one runs from x .15 to .08, the
    // other from -.14 out to -.39. Both sweep to the same side as the wave, and a mirrored pair
    // would lose the wind.
    soft.push_back(Tube(Head, Hair, {},
        {{{.15f, .32f, .09f}, .070f, .050f}, {{.18f, .42f, .03f}, .095f, .080f}, {{.17f, .46f, -.12f}, .090f, .078f},
            {{.12f, .44f, -.28f}, .065f, .060f}, {{.08f, .54f, -.42f}, .005f, .005f}})
            .Segments(7, 5));
    soft.push_back(Tube(Head, Hair, {},
        {{{-.14f, .33f, .10f}, .060f, .045f}, {{-.19f, .39f, .02f}, .085f, .070f}, {{-.25f, .36f, -.12f}, .070f, .062f},
            {{-.32f, .33f, -.23f}, .040f, .036f}, {{-.39f, .39f, -.29f}, .004f, .004f}})
            .Segments(7, 5));
    // The low locks behind the ears are the one pair of hair tubes that is the same on both sides.
    soft.push_back(Tube(Head, Hair, {.15f, .16f, -.10f},
        {{{-.02f, .02f, .06f}, .060f, .06f}, {{.01f, .04f, -.02f}, .090f, .080f}, {{.01f, .02f, -.16f}, .070f, .060f},
            {{.02f, .08f, -.30f}, .005f, .005f}})
            .Segments(7, 3)
            .Mirrored());
    // Place, then one radius used for all three axes. Four balls a foot, uneven in place and size,
    // so that the shoe looks like a cloud and not like a row of beads.
    const float puff[4][4] = {{.075f, -.055f, .10f, .085f}, {-.070f, -.055f, .02f, .085f},
        {.065f, -.050f, -.06f, .080f}, {-.01f, -.045f, .175f, .075f}};
    for (auto& p : puff) soft.push_back(Ball(FootL, Pale, {p[0], p[1], p[2]}, vec3(p[3])).Segments(7, 5).Mirrored());
    // Rings in the cloth parts run from the lower edge upward. The trouser legs hang from ThighL
    // and also name ShinL in Bending, because they reach down to -.40 and have to follow the knee.
    // Smile and fang hang on MouthShut, so they go with that mouth and not with the head.
    return Join({Body(b, {Skin, Skin, Skin, Skin, Pale}), soft, Sack(),
        Face({.215f, .098f, .192f, 1.14f, 4, 1.1f, Hair, {0, .085f, .205f}, 1}),
        {
            Ball(Head, Skin, {0, .218f, 0}, {.230f, .225f, .212f}, {}, .95f).Segments(13, 9),
            Ball(Head, Skin, {.100f, .115f, .090f}, {.110f, .090f, .112f}).Segments(8, 6).Mirrored(),  // full of air
            Ball(Head, Blush, {.160f, .130f, .155f}, {.040f, .028f, .022f}, {0, 44, 0})
                .Segments(6, 4)
                .Mirrored()
                .Line(0),
            Ball(Head, Skin, {0, .160f, .215f}, {.024f, .022f, .028f}).Segments(6, 4).Line(.3f),
            Tube(MouthShut, Ink, {.006f, .092f, .208f},
                {{{-.060f, .022f, -.016f}, .004f, .004f}, {{-.030f, .002f, 0}, .010f, .010f},
                    {{.020f, .0f, .003f}, .011f, .011f}, {{.066f, .034f, -.018f}, .004f, .004f}})
                .Segments(5, 3)
                .Line(0),
            Loft(MouthShut, White, {.034f, .086f, .212f},
                {{{0, .016f, 0}, .013f, .010f}, {{0, -.022f, .004f}, .002f, .002f}})
                .Segments(5, 2)
                .Line(0),  // one fang
            Loft(Head, Skin, {.225f, .20f, -.01f},
                {{{-.03f, -.05f, 0}, .030f, .030f}, {{.02f, 0, -.01f}, .040f, .034f},
                    {{.055f, .10f, -.05f}, .003f, .003f}})
                .Segments(6, 3)
                .Mirrored(),  // pointed ears
            Ball(Head, Hair, {0, .290f, -.055f}, {.240f, .185f, .205f}, {-14, 0, 0}).Segments(12, 7),
            // baggy trousers, sash
            Loft(Hips, Cloth, {},
                {{{0, -.18f, 0}, .13f, .12f}, {{0, -.12f, 0}, .200f, .180f}, {{0, .0f, 0}, .196f, .172f},
                    {{0, .05f, 0}, .175f, .150f}})
                .Segments(12, 4),
            Loft(ThighL, Cloth, {},
                {{{.02f, -.40f, 0}, .070f, .072f}, {{.02f, -.37f, .0f}, .120f, .130f},
                    {{.015f, -.25f, .01f}, .150f, .160f}, {{0, -.08f, 0}, .134f, .144f},
                    {{-.01f, .05f, 0}, .114f, .124f}})
                .Bending(ShinL)
                .Segments(9, 5)
                .Mirrored(),
            Loft(Hips, Accent, {},
                {{{0, -.01f, 0}, .186f, .160f}, {{0, .0f, 0}, .212f, .186f}, {{0, .115f, 0}, .190f, .166f},
                    {{0, .125f, 0}, .165f, .138f}})
                .Segments(12, 3),
            Ball(Hips, Accent, {.06f, .04f, .185f}, {.052f, .050f, .036f}).Segments(7, 4),
            Loft(Hips, Accent, {.07f, .03f, .195f}, {{{.05f, -.24f, .02f}, .044f, .014f}, {{0, 0, 0}, .026f, .016f}})
                .Segments(6, 2),
            Loft(ForearmL, Accent, {},
                {{{0, -.23f, 0}, .052f, .052f}, {{0, -.22f, 0}, .070f, .070f}, {{0, -.16f, 0}, .074f, .074f},
                    {{0, -.15f, 0}, .06f, .06f}})
                .Segments(8, 3)
                .Mirrored(),
            // scarf: round the neck, two long ends in the wind
            Loft(Chest, Accent, {0, .345f, 0},
                {{{0, -.055f, .01f}, .12f, .11f}, {{0, -.04f, .01f}, .172f, .155f}, {{0, .02f, .005f}, .165f, .148f},
                    {{0, .045f, 0}, .12f, .11f}})
                .Segments(11, 4),
            Loft(CapeTop, Accent, {.085f, 0, 0},
                {{{.10f, -.78f, -.16f}, .006f, .006f}, {{.09f, -.66f, -.14f}, .090f, .026f},
                    {{.07f, -.42f, -.12f}, .080f, .028f}, {{.03f, -.18f, -.08f}, .064f, .030f},
                    {{0, .05f, .04f}, .04f, .03f}})
                .Bending(CapeEnd)
                .Segments(7, 4)
                .Mirrored(),
        }});
}

static Pose InTheWayOfFujin(Pose pose) {
    using namespace poses;
    // Holds pose by reference and so compares its present state. The chain below stops at the
    // first match, which means that each comparison still sees the pose as it came in.
    auto isOneOf = [&](std::initializer_list<Pose> some) {
        return std::any_of(some.begin(), some.end(), [&](const Pose& other) { return IsLike(pose, other); });
    };
    // Arm and sack are set together in every branch, since either one alone would put the sack in
    // the wrong place. The airborne branch also names a blend, a quarter of the way between Fall
    // and Rise, because a blend need not resemble either end closely enough to match. A pose that
    // fits no branch keeps its own arms.
    if (isOneOf({Guard, GuardLow, Hold, CheerLow}))  // over the shoulder
        pose = pose.With({{ArmR, {14, 56, 0}}, {ForearmR, {122, 0, 0}}, {Prop, {150, 14, 0}}});
    else if (isOneOf({Cheer}))  // one fist is up, the sack stays where it is
        pose = pose.With({{ArmR, {14, 56, 0}}, {ForearmR, {122, 0, 0}}, {Prop, {150, 14, 0}}, {ArmL, {172, 26, 0}},
            {ForearmL, {8, 0, 0}}});
    else if (isOneOf({Rise, Fall, Mix(Fall, Rise, .25f)}))  // hangs from it
        pose = pose.With({{ArmR, {168, 18, 0}}, {ForearmR, {10, 0, 0}}, {Prop, {100, 0, 0}}});
    else if (isOneOf({Shield}))
        pose = pose.With({{ArmR, {44, 12, 0}}, {ForearmR, {44, 0, 0}}, {Prop, {12, -12, 0}}, {Head, {-14, 0, 0}}});
    // Comes last, so it holds for the branches too. On the ground a swing of -40 becomes -14 and
    // one of 12 stays. In the air there is no limit, and the sack may hang straight down.
    if (pose.grounded) pose.turn[Prop].swing = std::max(pose.turn[Prop].swing, -14.f);  // drags on the floor
    return pose;
}

// The sack weighs more than he does: it pulls him along, lifts him, and he sits down on it.
static std::map<std::string, Blow> FujinsMoves() {
    using namespace poses;
    // The sack starts far behind at 190 and ends in front at -12 in Pulled, about 200 degrees
    // round, while the chest twists from -30 to 20. The two poses are used as a pair, in
    // AirForward and HeavyForward.
    const Pose SackBehind = Standing(
        Pose{{.10f, 0, 0}, 20, -10, -.06f}.With({{Chest, {14, 0, -30}}, {Head, {-20, 0, 20}}, {ArmL, {-40, -10, 0}},
            {ForearmL, {10, 0, 0}}, {ArmR, {-60, 16, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {190, 0, 0}}}),
        .55f, .55f, .62f);
    const Pose Pulled = Standing(Pose{{.02f, 0, 0}, -26, 10, .06f, true, Shout}.With({{Chest, {6, 0, 20}},
                                     {Head, {16, 0, -24}}, {ArmL, {58, -20, 0}}, {ForearmL, {0, 0, 0}},
                                     {ArmR, {62, -8, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {-12, 0, 0}}}),
        .8f, -.25f, .55f);
    // The sack's -10 and Pulled's -12 both stay within the -14 that InTheWayOfFujin allows on the
    // ground.
    const Pose SackLow =
        Standing(Pose{{0, 0, 0}, 12, -6, -.10f}.With({{Chest, {44, 0, 0}}, {Head, {-36, 0, 0}}, {ArmL, {40, -10, 0}},
                     {ForearmL, {10, 0, 0}}, {ArmR, {40, 4, 0}}, {ForearmR, {10, 0, 0}}, {Prop, {-10, 0, 0}}}),
            .4f, .4f, .52f);
    // Lifted and Seated leave the ground, so they go without Standing and spell out thighs, shins
    // and feet themselves. The poses inside Standing list no leg turns.
    const Pose Lifted = Pose{{0, .26f, 0}, -8, -6, .12f, false, Shout}.With(
        {{Chest, {-8, 0, 0}}, {Head, {-10, 0, 0}}, {ArmL, {172, -10, 0}}, {ForearmL, {0, 0, 0}}, {ArmR, {174, -4, 0}},
            {ForearmR, {0, 0, 0}}, {Prop, {84, 0, 0}}, {ThighL, {24, 10, 0}}, {ShinL, {50, 0, 0}}, {FootL, {-40, 0, 0}},
            {ThighR, {-10, 10, 0}}, {ShinR, {60, 0, 0}}, {FootR, {-40, 0, 0}}});
    // Raised by .27, thighs almost level at 88 and 80, the sack straight below at -88: these
    // belong together, or he no longer sits on it.
    const Pose Seated = Pose{{.05f, .27f, 0}, -4, -20, -.06f, false, Shout}.With(
        {{Chest, {20, 0, 0}}, {Head, {-14, 0, 10}}, {ArmL, {24, -4, 0}}, {ForearmL, {10, 0, 0}}, {ArmR, {24, 4, 0}},
            {ForearmR, {10, 0, 0}}, {Prop, {-88, 0, 0}}, {ThighL, {88, 34, 0}}, {ShinL, {60, 0, 0}}, {FootL, {0, 0, 0}},
            {ThighR, {80, 38, 0}}, {ShinR, {60, 0, 0}}, {FootR, {0, 0, 0}}});
    // Lifted ends SpecialUp and HeavyUp and begins AirDown and HeavyDown, so changing it touches
    // four moves.
    return {{"AirForward", {SackBehind, Pulled}}, {"AirDown", {Lifted, Seated}}, {"SpecialUp", {SackLow, Lifted, 2}},
        {"HeavyForward", {SackBehind, Pulled}}, {"HeavyUp", {SackLow, Lifted}}, {"HeavyDown", {Lifted, Seated}},
        {"Jab2", {CrossBack, Cross}}, {"Jab3", {SweepBack, Strike}}, {"Swallow", {CutBack, Thrust}},
        {"BlowOut", {Hold, Thrust}}, {"Gust", {WindUp, Thrust}}, {"Whirl", {SweepBack, Whirl, 2}}};
}

Fighter MakeFujin() {
    using namespace poses;
    // Used twice below, for the fighter's record and for the size of his parts, and has to be the
    // same in both.
    const Build build{1.08f, 1.04f, .92f, .90f, .95f};
    // Twelve colours a palette, in the order written over Fenrir's. Hair and accent, third and
    // sixth, are equal in the first palette, so the scarf matches the hair there; in the second
    // they differ.
    Fighter f = {"fujin", build, .72f, FujinsParts(build),
        {{{Rgb(0x86dcc0), Rgb(0xf08a78), Rgb(0xffd43c), Rgb(0x1f5f86), Rgb(0x184868), Rgb(0xffd43c), Rgb(0xf2b045, 1),
              Rgb(0x7a4a3a), Rgb(0xffffff), Rgb(0x1c2038), Rgb(0xbff8ff, 2), Rgb(0xfff6e6)},
            {Rgb(0x8f9cf0), Rgb(0xf08ab0), Rgb(0xf6f2ff), Rgb(0x43307e), Rgb(0x2a1c58), Rgb(0xf0416a), Rgb(0xa9bcd8, 1),
                Rgb(0x4a3a52), Rgb(0xffffff), Rgb(0x1d1838), Rgb(0xbff8ff, 2), Rgb(0xfff0f4)}}},
        {}};
    f.carry = InTheWayOfFujin;
    f.moves = FujinsMoves();
    return f;
}

}  // namespace vorlan::art
