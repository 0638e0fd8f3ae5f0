/*
 * Puts a wolf-like fighter together from simple shapes, two sets of colours and pairs of poses.
 * FenrirsParts hangs the shapes on named joints: fur, claws and chain links come from small loops,
 * the rest from one long list. InTheWayOfFenrir takes a pose and gives back one bent his way.
 * MakeFenrir calls FenrirsParts at once but merely stores InTheWayOfFenrir in f.carry, so the
 * poses in f.moves stand there without its changes.
 */
#include "programs/art/Fighters.h"

namespace vorlan::art {

// ---- Fenrir: jaws, claws, a ruff of fur; the ribbon that held him flies from his neck, a torn chain from his wrist ----
static Parts FenrirsParts(const Build& b) {
    Parts body = Body(b, {Skin, Skin, Hair, Skin, Hair}), fur;
    // Picked by position, so this leans on the order in which Body returns its parts. Another
    // order there would enlarge something else without a compile error.
    body[2].size *= 1.45f;  // paws
    // Side tufts are written out in pairs with x and roll both negated, as .16 with -34 and -.16
    // with 34. The three rows with x 0 also have roll 0 and stay on the middle line. Changing one
    // row of a pair makes the ruff lopsided.
    const float tuft[9][6] = {{0, .38f, -.13f, -48, 0, .30f}, {.16f, .37f, -.09f, -40, -34, .26f},
        {-.16f, .37f, -.09f, -40, 34, .26f}, {.29f, .28f, -.08f, -44, -70, .22f}, {-.29f, .28f, -.08f, -44, 70, .22f},
        {.11f, .22f, -.18f, -84, -24, .29f}, {-.11f, .22f, -.18f, -84, 24, .29f}, {0, .12f, -.18f, -98, 0, .30f},
        {0, -.04f, -.15f, -114, 0, .26f}};  // place, pitch, roll, length
    // Length counts from the tuft's place to its tip, while the root ring lies .06 the other way:
    // the first tuft, length .30, measures .36 along its own axis. The last ring shrinks to .004
    // so that the fur ends in a point.
    for (auto& t : tuft)
        fur.push_back(Loft(Chest, Hair, {t[0], t[1], t[2]},
            {{{0, -.06f, 0}, .07f, .06f}, {{0, .02f, 0}, .125f, .095f}, {{0, t[5], .04f}, .004f, .004f}},
            {t[3], 0, t[4]})
                .Segments(6, 3));
    // Fingers -1, 0 and 1 put the hand's claws at x -.064, 0 and .064. Their tips add .016 per
    // finger and end at -.080, 0 and .080, so the claws spread instead of running parallel.
    for (int finger = -1; finger <= 1; ++finger) {
        const float x = float(finger);
        fur.push_back(Tube(HandL, White, {.064f * x, -.135f, .045f},
            {{{0, .04f, 0}, .034f, .034f}, {{.01f * x, -.03f, .012f}, .030f, .030f},
                {{.016f * x, -.125f, -.020f}, .003f, .003f}})
                .Segments(5, 3)
                .Mirrored());
        // The extra .01 moves the toes to -.05, .01 and .07, a little off the foot's own middle.
        fur.push_back(Tube(FootL, White, {.060f * x + .01f, -.055f, .215f},
            {{{0, .015f, -.03f}, .032f, .032f}, {{0, -.042f, .075f}, .003f, .003f}})
                .Segments(5, 2)
                .Mirrored());
    }
    // The centres run along the Prop's z from .06 to .508 in steps of .112. Odd links swap the x
    // and y sizes, which turns them a quarter against their neighbours.
    for (int link = 0; link < 5; ++link)  // standing and lying by turns
        fur.push_back(Ball(Prop, Metal, {0, 0, .06f + .112f * float(link)},
            link % 2 ? vec3(.066f, .026f, .072f) : vec3(.026f, .066f, .072f), {}, .75f)
                .Segments(7, 4));
    // Some parts in this list belong together. The lower jaw is there twice, at height .070 on
    // MouthShut and at -.030, tilted by 28, on MouthOpen. Skin tail and pale tip share one place,
    // so their rings can be compared: the tip begins at y .24, before the skin ends at .28, and
    // leaves no gap.
    return Join({body, fur, Face({.290f, .102f, .176f, 1.26f, 9, 1.0f, Hair, {0, .060f, .235f}, 1.6f}),
        {
            Ball(Head, Skin, {0, .245f, -.015f}, {.235f, .212f, .215f}, {}, .92f).Segments(12, 8),
            Tube(Head, Skin, {0, .185f, .08f},
                {{{0, .02f, 0}, .170f, .125f}, {{0, .01f, .12f}, .122f, .092f}, {{0, .01f, .22f}, .078f, .062f},
                    {{0, .01f, .28f}, .04f, .03f}})
                .Segments(10, 4),  // muzzle
            Ball(Head, Pale, {.066f, .135f, .235f}, {.098f, .072f, .125f}, {0, 16, 0})
                .Segments(10, 6)
                .Mirrored(),  // lips
            Ball(Head, Ink, {0, .215f, .362f}, {.064f, .050f, .046f}).Segments(8, 5).Line(.6f),
            Loft(Head, White, {.088f, .085f, .310f}, {{{0, .02f, 0}, .028f, .026f}, {{0, -.062f, 0}, .003f, .003f}})
                .Segments(5, 2)
                .Mirrored()
                .Line(.5f),  // fangs
            Tube(MouthShut, Ink, {.110f, .088f, .240f},
                {{{-.02f, -.012f, .07f}, .006f, .006f}, {{.030f, .0f, -.02f}, .013f, .013f},
                    {{.062f, .050f, -.085f}, .004f, .004f}})
                .Segments(5, 2)
                .Mirrored()
                .Line(0),  // grin
            Ball(MouthShut, Pale, {0, .070f, .190f}, {.112f, .050f, .140f}).Segments(9, 5),
            Ball(MouthOpen, Pale, {0, -.030f, .170f}, {.122f, .046f, .150f}, {28, 0, 0}).Segments(9, 5),
            Loft(Head, Skin, {.140f, .375f, -.04f},
                {{{0, -.05f, 0}, .100f, .060f}, {{.015f, .06f, 0}, .090f, .048f}, {{.06f, .24f, 0}, .004f, .004f}},
                {-8, 14, -14})
                .Segments(7, 3)
                .Mirrored(),
            Loft(Head, Blush, {.143f, .375f, -.008f},
                {{{0, -.02f, 0}, .060f, .03f}, {{.015f, .06f, 0}, .055f, .025f}, {{.052f, .18f, -.01f}, .004f, .004f}},
                {-8, 14, -14})
                .Segments(6, 3)
                .Mirrored()
                .Line(0),
            Loft(Head, Skin, {.180f, .185f, 0},
                {{{0, -.04f, 0}, .080f, .08f}, {{0, .05f, 0}, .075f, .07f}, {{.03f, .22f, -.02f}, .004f, .004f}},
                {-12, 0, -106})
                .Segments(6, 3)
                .Mirrored(),  // cheek fur
            Loft(Head, Skin, {.150f, .090f, .01f},
                {{{0, -.04f, 0}, .070f, .07f}, {{0, .05f, 0}, .066f, .06f}, {{.03f, .18f, -.03f}, .004f, .004f}},
                {-12, 0, -132})
                .Segments(6, 3)
                .Mirrored(),
            // pale front, hairy forearms, bushy tail with a pale tip
            Loft(Hips, Pale, {0, 0, .078f},
                {{{0, -.10f, 0}, .05f, .06f}, {{0, -.04f, 0}, .115f, .100f}, {{0, .12f, 0}, .112f, .098f},
                    {{0, .25f, .01f}, .150f, .128f}, {{0, .36f, .01f}, .165f, .128f}, {{0, .44f, 0}, .12f, .08f}},
                {}, .75f)
                .Bending(Chest)
                .Segments(10, 5),
            Loft(ForearmL, Hair, {},
                {{{0, .07f, -.03f}, .02f, .02f}, {{0, .0f, -.02f}, .098f, .112f}, {{0, -.12f, 0}, .122f, .126f},
                    {{0, -.25f, 0}, .105f, .105f}})
                .Segments(8, 4)
                .Mirrored(),
            Tube(Hips, Skin, {0, .02f, -.10f},
                {{{0, 0, .03f}, .03f, .03f}, {{0, .02f, -.10f}, .075f, .075f}, {{0, .03f, -.28f}, .135f, .135f},
                    {{0, .13f, -.45f}, .160f, .160f}, {{0, .28f, -.53f}, .130f, .130f}})
                .Segments(8, 5),
            Tube(Hips, Pale, {0, .02f, -.10f},
                {{{0, .24f, -.51f}, .140f, .140f}, {{0, .34f, -.54f}, .112f, .112f}, {{0, .54f, -.52f}, .004f, .004f}})
                .Segments(8, 3),
            // ribbon: round the neck, two ends in the wind
            Loft(Chest, Cloth, {0, .375f, 0},
                {{{0, -.06f, .01f}, .15f, .15f}, {{0, -.04f, .01f}, .200f, .190f}, {{0, .025f, 0}, .185f, .175f},
                    {{0, .04f, 0}, .13f, .12f}},
                {10, 0, 0})
                .Segments(12, 3),
            Loft(CapeTop, Cloth, {.10f, .03f, -.03f},
                {{{.13f, -.86f, -.10f}, .010f, .010f}, {{.11f, -.70f, .04f}, .018f, .105f},
                    {{.08f, -.50f, -.05f}, .018f, .095f}, {{.05f, -.30f, .03f}, .018f, .080f},
                    {{.02f, -.12f, -.03f}, .018f, .060f}, {{0, 0, 0}, .03f, .04f}},
                {}, .7f)
                .Bending(CapeEnd)
                .Segments(6, 5)
                .Mirrored(),
            // iron on the right wrist holds what is left of the chain
            Loft(ForearmR, Metal, {},
                {{{0, -.24f, 0}, .09f, .09f}, {{0, -.23f, 0}, .132f, .132f}, {{0, -.15f, 0}, .138f, .138f},
                    {{0, -.14f, 0}, .10f, .10f}})
                .Segments(9, 3),
        }});
}

// Bent forward, head high, arms wide; the chain hangs until he strikes with it.
static Pose InTheWayOfFenrir(Pose pose) {
    using namespace poses;
    // Both answers are taken before anything is changed. The lines below rewrite the pose, and
    // after that it might no longer pass as Guard or Cheer.
    const bool isGuard = IsLike(pose, Guard) || IsLike(pose, GuardLow), isCheer = IsLike(pose, Cheer);
    if (isGuard) {
        // Added to the pose's own bend, so Guard and GuardLow keep their difference in the chest.
        pose.turn[Chest].swing += 18;
        pose = pose.With({{Head, {-30, 0, 6}}, {ArmL, {58, 36, 0}}, {ForearmL, {52, 0, 0}}, {ArmR, {-4, 50, 0}},
            {ForearmR, {58, 0, 0}}});
    }
    if (isCheer) pose = pose.With({{Head, {10, -6, -6}}, {ArmR, {170, 34, 0}}});  // else his muzzle hides his eyes
    // The four poses in which he stands still let the chain hang. The stored answers come first,
    // so Shield and Hold are compared just for poses that the lines above left alone.
    if (isGuard || isCheer || IsLike(pose, Shield) || IsLike(pose, Hold)) pose.turn[Prop] = {-76, 6, 0};
    // Yaw is the whole test, compared exactly: a pose that shares Stride's yaw is bent too, and a
    // blend that is off by a fraction is not.
    if (pose.yaw == Stride.yaw) {  // runs with his nose first
        pose.turn[Chest].swing += 22;
        pose.turn[Head].swing -= 14;
    }
    // Chest and head add up, and their sum may not pass 26: with the chest at 22 the head gets at
    // most 4. This has to follow the lines that bend the chest. Rolling poses go without the
    // limit.
    if (!pose.rolls) pose.turn[Head].swing = glm::min(pose.turn[Head].swing, 26 - pose.turn[Chest].swing);
    // Lifts the ribbon's ends by 44 but stops at 78: a swing of 20 becomes 64, one of 40 becomes
    // 78 rather than 84.
    pose.turn[CapeTop].swing = glm::min(pose.turn[CapeTop].swing + 44, 78.f);
    return pose;
}

Fighter MakeFenrir() {
    using namespace poses;
    // Works on a copy of Strike, so lean and shift are raised from whatever Strike holds and
    // follow when it is tuned. The arms, chest, head and chain are given outright. Chest 30 and
    // head -60 leave the face tipped up by 30, jaws to the front.
    const Pose Bite =
        [] {  // teeth first, the arms thrown back
            Pose pose = Strike;
            pose.lean += 22;
            pose.shift.x += .18f;
            return pose;
        }()
            .With({{Chest, {30, 0, 0}}, {Head, {-60, 0, 6}}, {ArmL, {-56, 34, 0}}, {ForearmL, {30, 0, 0}},
                {ArmR, {-60, 34, 0}}, {ForearmR, {30, 0, 0}}, {Prop, {200, 20, 0}}});
    // Chest and head lean back by 26 and 56, together 82, which points the muzzle almost straight
    // up. The chain gets the same hanging turn as in InTheWayOfFenrir; change both together.
    const Pose Howl = Cheer.With({{Chest, {-26, 0, 0}}, {Head, {-56, 0, 10}}, {ArmL, {-20, 56, 0}},
        {ForearmL, {20, 0, 0}}, {ArmR, {-20, 56, 0}}, {ForearmR, {20, 0, 0}}, {Prop, {-76, 6, 0}}});
    // Starts four moves and is the base of ChainRound, so a change here reaches all of them. The
    // head's -56 nearly cancels the body's 46 and the chest's 20, and he goes on looking ahead.
    const Pose OnFours =
        Standing(Pose{{0, 0, 0}, 46, 0, -.06f}.With({{Chest, {20, 0, 0}}, {Head, {-56, 0, 0}}, {ArmL, {80, 14, 0}},
                     {ForearmL, {6, 0, 0}}, {ArmR, {80, 14, 0}}, {ForearmR, {6, 0, 0}}, {Prop, {226, 10, 0}}}),
            .05f, .4f, .62f);
    const Pose ClawsHigh = Standing(Pose{{.06f, 0, 0}, -8, 0, .16f, true, Shout}.With({{Chest, {-14, 0, 0}},
                                        {Head, {-36, 0, 0}}, {ArmL, {166, 18, 0}}, {ForearmL, {10, 0, 0}},
                                        {ArmR, {172, 10, 0}}, {ForearmR, {6, 0, 0}}, {Prop, {80, 0, 0}}}),
        .2f, .3f, .97f);
    // Keeps the body of OnFours and moves just the right arm and the chain. This Prop turn has a
    // fourth number, 1.5, which the others here leave at its default.
    const Pose ChainRound = OnFours.With({{ArmR, {60, 80, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {40, 50, 0, 1.5f}}});
    const Pose Drag = Stride.With({{ArmL, {104, 4, 0}}, {ForearmL, {20, 0, 0}}});
    // The same build goes to the fighter and to FenrirsParts. Two different ones would give a body
    // that doesn't match its own record.
    const Build build{.92f, 1.12f, 1.18f, 1.08f, 1.06f};
    // Both palettes follow the column heads below. Position alone decides which material gets a
    // colour, so two swapped entries still compile.
    Fighter f = {"fenrir", build, .62f, FenrirsParts(build),
        {{//  skin            blush            hair             cloth            cloth2           accent               metal                leather          white            ink              glow                pale
            {Rgb(0x6c8fcc), Rgb(0xe8607c), Rgb(0x2f3c70), Rgb(0xf0304c), Rgb(0xa81c40), Rgb(0xffc93c, .5f),
                Rgb(0xffb638, 1), Rgb(0x4a3a52), Rgb(0xfffaf0), Rgb(0x1a1730), Rgb(0xffe07a, 2), Rgb(0xf6f2ff)},
            {Rgb(0xd3dcf2), Rgb(0xff8a9c), Rgb(0x5a4a9c), Rgb(0x12c2a8), Rgb(0x0e8088), Rgb(0xff8a3c, .5f),
                Rgb(0x9fb4d8, 1), Rgb(0x3a2a42), Rgb(0xfffaf0), Rgb(0x1c1630), Rgb(0x8ff4ff, 2), Rgb(0xffffff)}}},
        {}};
    f.carry = InTheWayOfFenrir;
    // A move names the pose he draws back to, then the one he strikes with. SpecialUp and HeavyUp
    // share both poses and differ in the third number alone. Four moves end in Bite. The names are
    // plain strings, so a misspelled one compiles and is simply not found.
    f.moves = {{"Jab1", {CutBack, Cut}}, {"Jab2", {JabBack, Jab}}, {"Jab3", {Crouch, Bite}},
        {"AirForward", {StompBack, Bite}}, {"SpecialUp", {OnFours, ClawsHigh, 1}}, {"HeavyForward", {OnFours, Bite}},
        {"HeavyUp", {OnFours, ClawsHigh}}, {"HeavyDown", {OnFours, ChainRound, 1}}, {"SpecialSide", {Stride, Bite}},
        {"Special", {SweepBack, Thrust}}, {"Ambush", {Land, Leap}}, {"ThrowForward", {Drag, Throw}},
        {"Howl", {Crouch, Howl}}};
    return f;
}

}  // namespace vorlan::art
