/*
 * Assembles a fighter with a fan of feathers and rays behind his head and a bladed club in his
 * hand. The parts are solids fixed to bones, partly generated in loops and partly written out.
 * Because the sun is fixed to the head, the pose callback corrects the head's turn as well as the
 * club and the right arm. The move table pairs poses by name, and several moves come in stages
 * that start from a shared pose. MakeTonatiuh makes the build first, since both the parts and the
 * fighter take it, and then attaches callback and moves.
 */
#include "programs/art/Fighters.h"

#include <cmath>

namespace vorlan::art {

// ---- Tonatiuh: the noon sun behind his head, turquoise and gold, a club edged with obsidian ----
static Parts TonatiuhsParts(const Build& b) {
    Parts body = Body(b, {Cloth2, Skin, Skin, Skin, Leather}), sun;
    // This relies on the order in which Body returns its parts. If that order changes, another
    // part grows instead and nothing reports it.
    body[2].size *= 1.25f;         // fists
    for (int i = 0; i < 9; ++i) {  // feathers above the sun, its short rays between them
        // Nine steps of 22 degrees run from -88 through 0 at i = 4 to 88, a half circle that is
        // even on both sides. Changing the count means changing the offset too: it is half of the
        // total spread, 8 * 22 / 2.
        const float angle = 22 * float(i) - 88;
        // Outlines are measured from the centre of the sun, so turning the plate about that point
        // is enough to fan it out. At its widest, .128 to each side at a distance of .62, a
        // feather covers about 11.7 degrees either way, slightly more than half a step, so
        // neighbours just overlap.
        sun.push_back(Plate(Head, Cloth, {0, .235f, -.13f},
            {{-.070f, .34f}, {.070f, .34f}, {.128f, .62f}, {0, .71f}, {-.128f, .62f}}, .035f, .5f, {0, 0, angle}));
        // Shares the feather's angle but sits .018 further forward, so this small triangle lies
        // over the broad part of the feather, from .56 to .66 out.
        sun.push_back(Plate(
            Head, Cloth2, {0, .235f, -.112f}, {{-.066f, .56f}, {.066f, .56f}, {0, .66f}}, .035f, .5f, {0, 0, angle})
                .Line(.5f));
    }
    // The half step of 15 makes the uneven range even: i = -4 gives -105 and i = 3 gives 105, with
    // no ray at the very top. They sit further forward than the feathers, and their roots at .38
    // hide behind the metal disc, whose radius is .42.
    for (int i = -4; i < 4; ++i)
        sun.push_back(Plate(Head, Accent, {0, .235f, -.085f}, {{-.080f, .38f}, {.080f, .38f}, {0, .49f}}, .045f, .35f,
            {0, 0, 30 * float(i) + 15}));
    // Turned by 90 degrees, the outline's x runs along the club. Each blade is .12 long and the
    // step is .13, which leaves a gap of .01. The roots at .08 sink into the wood, which reaches
    // .105, so no slit shows along the edge. The blades go into the same list as the sun although
    // they hang on Prop; the bone decides where a part belongs, not the list.
    for (int i = 0; i < 4; ++i)  // obsidian blades along both edges of the club
        for (float side : {1.f, -1.f})
            sun.push_back(Plate(Prop, Ink, {0, 0, .36f + .13f * float(i)},
                {{-.060f, side * .08f}, {.060f, side * .08f}, {-.035f, side * .20f}}, .040f, .25f, {0, 90, 0}));
    // The two discs of the sun are lofts tilted by 90 degrees, so their flat sides face forwards.
    // The smaller one, of radius .31, lies in front of the metal one and leaves its rim visible.
    return Join({body, sun, Face({.205f, .094f, .200f, 1.08f, 18, 1.6f, Ink, {0, .078f, .205f}, 1.15f}),
        {
            Ball(Head, Skin, {0, .215f, 0}, {.232f, .225f, .215f}, {}, .9f).Segments(13, 9),
            Ball(Head, Skin, {0, .090f, .045f}, {.175f, .090f, .155f}, {}, .8f).Segments(10, 6),
            Ball(Head, Skin, {0, .0f, .01f}, {.125f, .090f, .115f}, {}, .7f).Segments(8, 4),  // neck
            Ball(Head, Blush, {0, .155f, .222f}, {.040f, .042f, .040f}).Segments(6, 5).Line(.4f),
            Ball(Head, Cloth2, {.160f, .135f, .148f}, {.052f, .016f, .020f}, {0, 46, 0})
                .Segments(6, 4)
                .Mirrored()
                .Line(0),
            Ball(Head, Cloth2, {.155f, .098f, .140f}, {.046f, .014f, .020f}, {0, 46, 0})
                .Segments(6, 4)
                .Mirrored()
                .Line(0),
            Tube(MouthShut, Ink, {0, .082f, .208f},
                {{{-.080f, .024f, -.022f}, .004f, .004f}, {{-.045f, .002f, 0}, .011f, .011f},
                    {{.045f, .002f, 0}, .011f, .011f}, {{.080f, .024f, -.022f}, .004f, .004f}})
                .Segments(5, 4)
                .Line(0),
            Ball(Head, Ink, {0, .275f, -.045f}, {.246f, .205f, .210f}, {-14, 0, 0}).Segments(12, 7),  // hair
            Loft(
                Head, Accent, {0, .235f, -.062f}, {{{0, -.02f, 0}, .31f, .31f}, {{0, .02f, 0}, .31f, .31f}}, {90, 0, 0})
                .Segments(20, 2),
            Loft(Head, Metal, {0, .235f, -.085f},
                {{{0, -.03f, 0}, .39f, .39f}, {{0, 0, 0}, .42f, .42f}, {{0, .03f, 0}, .39f, .39f}}, {90, 0, 0})
                .Segments(20, 3),
            // headband with a turquoise, ear discs
            Loft(Head, Metal, {0, .345f, -.008f},
                {{{0, -.030f, 0}, .222f, .216f}, {{0, -.022f, 0}, .242f, .236f}, {{0, .028f, 0}, .234f, .228f},
                    {{0, .036f, 0}, .212f, .206f}},
                {7, 0, 0})
                .Segments(15, 3),
            Ball(Head, Cloth, {0, .365f, .232f}, {.056f, .064f, .026f}).Segments(8, 5),
            Ball(Head, Cloth, {.245f, .175f, .02f}, {.035f, .075f, .075f}).Segments(9, 5).Mirrored(),
            Ball(Head, Metal, {.270f, .175f, .02f}, {.025f, .036f, .036f}).Segments(6, 4).Mirrored().Line(.5f),
            // broad collar, belt, loincloth
            Loft(Chest, Metal, {0, .25f, 0},
                {{{0, -.10f, .02f}, .34f, .235f}, {{0, -.085f, .02f}, .395f, .270f}, {{0, -.05f, .02f}, .375f, .256f}})
                .Segments(15, 3),
            Loft(Chest, Cloth, {0, .27f, 0},
                {{{0, -.075f, .02f}, .385f, .262f}, {{0, .03f, .0f}, .300f, .215f}, {{0, .10f, .0f}, .16f, .15f}})
                .Segments(15, 2),
            Ball(Chest, Metal, {0, .180f, .260f}, {.095f, .095f, .030f}, {12, 0, 0}).Segments(10, 5),
            Ball(Chest, Accent, {0, .185f, .284f}, {.052f, .052f, .022f}, {12, 0, 0}).Segments(8, 4).Line(.5f),
            Loft(Hips, White, {},
                {{{0, -.17f, 0}, .14f, .12f}, {{0, -.13f, 0}, .235f, .195f}, {{0, .0f, 0}, .245f, .200f},
                    {{0, .05f, 0}, .22f, .18f}})
                .Segments(12, 4),
            Loft(Hips, Cloth, {},
                {{{0, .0f, 0}, .235f, .195f}, {{0, .01f, 0}, .258f, .214f}, {{0, .09f, 0}, .250f, .208f},
                    {{0, .10f, 0}, .22f, .18f}})
                .Segments(12, 3),
            Loft(Hips, White, {0, 0, .200f},
                {{{0, -.34f, .06f}, .115f, .024f}, {{0, -.28f, .055f}, .115f, .026f}, {{0, .02f, 0}, .090f, .026f}}, {},
                .6f)
                .Segments(6, 3),
            Loft(Hips, Cloth, {0, 0, .202f}, {{{0, -.35f, .062f}, .120f, .028f}, {{0, -.27f, .055f}, .120f, .030f}}, {},
                .6f)
                .Segments(6, 2),
            Ball(Hips, Metal, {0, .050f, .222f}, {.078f, .066f, .028f}).Segments(8, 5),
            Loft(ForearmL, Metal, {}, {{{0, -.04f, 0}, .136f, .136f}, {{0, -.21f, 0}, .118f, .118f}})
                .Segments(9, 3)
                .Mirrored(),
            Loft(ShinL, Metal, {.008f, 0, 0}, {{{0, -.18f, 0}, .126f, .126f}, {{0, -.08f, 0}, .132f, .132f}})
                .Segments(9, 3)
                .Mirrored(),
            Ball(FootL, Cloth, {.008f, -.045f, .100f}, {.134f, .114f, .052f}, {}, .75f)
                .Segments(8, 4)
                .Mirrored(),  // sandals
            // club: a paddle of wood
            Tube(Prop, Leather, {}, {{{0, 0, -.19f}, .036f, .036f}, {{0, 0, .26f}, .042f, .042f}}).Segments(6, 2),
            Ball(Prop, Metal, {0, 0, -.20f}, {.056f, .056f, .044f}, {}, .7f).Segments(6, 5),
            Box(Prop, Pale, {0, 0, .55f}, {.046f, .105f, .30f}, .03f),
            Ball(Prop, Cloth, {.046f, 0, .55f}, {.014f, .060f, .060f}).Segments(8, 4).Mirrored().Line(.5f),
        }});
}

// The club is too heavy to hold up: it hangs behind him until he swings it. The sun faces whoever watches.
static Pose InTheWayOfTonatiuh(Pose pose) {
    using namespace poses;
    // Legs, chest and head keep the angles of the guard they came with; only the club arm and the
    // club are replaced.
    if (IsLike(pose, Guard) || IsLike(pose, GuardLow))
        pose = pose.With({{ArmR, {-30, 44, 0}}, {ForearmR, {26, 0, 0}}, {Prop, {206, 26, 0}}});
    if (IsLike(pose, Shield)) pose = pose.With({{ArmL, {62, 14, 0}}, {ArmR, {40, 40, 0}}, {Prop, {96, 40, 0}}});
    if (IsLike(pose, Cheer)) pose.turn[Prop].swing = 30;
    // The corrections from here on read the angles left by the replacements above, so they have to
    // come last.
    Turn &head = pose.turn[Head], &arm = pose.turn[ArmR], &club = pose.turn[Prop];
    // Body, chest and head twists add up to the direction the face, and with it the sun, ends up
    // in.
    const float turned = pose.yaw + pose.turn[Chest].twist + head.twist;
    // Turns beyond -14 are taken back by up to 40 degrees. A sum of 16 loses 30 and ends at -14; a
    // sum of 50 loses only 40 and ends at 10; a sum of -28 is left alone.
    head.twist -= glm::clamp(turned + 14, 0.f, 40.f);
    // Chest and head together may lean forward by 16 at most. With the chest at 46 the head is
    // held to -30 or less, which is just what Dusk asks for. Rolling poses are exempt.
    if (!pose.rolls) head.swing = glm::min(head.swing, 16 - pose.turn[Chest].swing);
    // Sunrise raises this arm to 176, so its spread goes from 10 to 34. The left arm gets no such
    // help, and Sunrise spreads it by 46 itself. The amount is added, so a second pass would add
    // it again.
    if (arm.swing > 140) arm.spread += 24;                    // clear of the rays
    // Swings from -30 up stay as they are, and so do those of airborne poses.
    if (pose.grounded && club.swing < -30) club.swing = -20;  // above the ground
    return pose;
}

// He strikes with his hips, rises like the sun, and stamps when the ground is in his way.
static std::map<std::string, Blow> TonatiuhsMoves() {
    using namespace poses;
    // Takes the pose by value, so the shared pose it is given keeps its size. The size is set
    // rather than multiplied, so swelling twice changes nothing more.
    const auto Swollen = [](Pose pose) {  // by the heat that he holds back
        pose.size = 1.14f;
        return pose;
    };
    // The hips turn by -14 and the chest by -44, and Through takes them to 14 and 46. That quarter
    // turn of the chest carries the blow, while the right arm swings from -56 to 104.
    const Pose Behind = Standing(Pose{{-.12f, 0, 0}, -4, -14, -.06f}.With({{Hips, {0, 0, -14}}, {Chest, {8, 0, -44}},
                                     {Head, {-4, 0, 30}}, {ArmL, {74, -20, 0}}, {ForearmL, {40, 0, 0}},
                                     {ArmR, {-56, 30, 0}}, {ForearmR, {6, 0, 0}}, {Prop, {200, 20, 0}}}),
        .55f, .55f, .66f);
    const Pose Through =
        Standing(Pose{{.26f, 0, 0}, 4, 20, .03f, true, Shout}.With(
                     {{Hips, {0, 0, 14}}, {Chest, {14, 0, 46}}, {Head, {-8, 0, -50}}, {ArmL, {-50, 60, 0}},
                         {ForearmL, {10, 0, 0}}, {ArmR, {104, -4, 0}}, {ForearmR, {2, 0, 0}}, {Prop, {4, 0, 0}}}),
            .62f, .72f, .6f);
    const Pose Dusk =
        Standing(Pose{{0, 0, 0}, 16, -10, -.14f}.With({{Chest, {46, 0, 0}}, {Head, {-30, 0, 0}}, {ArmL, {50, 10, 0}},
                     {ForearmL, {40, 0, 0}}, {ArmR, {30, 20, 0}}, {ForearmR, {30, 0, 0}}, {Prop, {180, 20, 0}}}),
            .35f, .35f, .5f);
    // The end of three moves: SpecialUp, HeavyUp and Noon. A change here shows in all of them.
    const Pose Sunrise = Standing(Pose{{0, 0, 0}, -10, -14, .10f, true, Shout}.With({{Chest, {-14, 0, 0}},
                                      {Head, {-8, 0, 0}}, {ArmL, {178, 46, 0}}, {ForearmL, {6, 0, 0}},
                                      {ArmR, {176, 10, 0}}, {ForearmR, {6, 0, 0}}, {Prop, {84, 0, 0}}}),
        .25f, .25f, .96f);
    // The left leg is set on what Standing returns, not on the pose passed to it, so these turns
    // have the last word over the leg.
    const Pose LegHigh =
        Standing(Pose{{-.06f, 0, 0}, -14, -6, .04f}.With({{Chest, {10, 0, 0}}, {ArmL, {30, 80, 0}},
                     {ForearmL, {10, 0, 0}}, {ArmR, {20, 76, 0}}, {ForearmR, {10, 0, 0}}, {Prop, {150, 40, 0}}}),
            .1f, .05f, .98f)
            .With({{ThighL, {104, 16, 0}}, {ShinL, {76, 0, 0}}, {FootL, {-20, 0, 0}}});
    const Pose Stamp = Standing(Pose{{.06f, 0, 0}, 8, 0, -.15f, true, Shout}.With({{Chest, {28, 0, 0}},
                                    {Head, {-24, 0, 0}}, {ArmL, {-20, 76, 0}}, {ForearmL, {20, 0, 0}},
                                    {ArmR, {-20, 70, 0}}, {ForearmR, {20, 0, 0}}, {Prop, {170, 50, 0}}}),
        .45f, .45f, .52f);
    const Pose Shining = Standing(Pose{{.20f, 0, 0}, -4, -8, .10f, true, Shout}.With({{Chest, {-16, 0, 0}},
                                      {Head, {10, 0, 6}}, {ArmL, {-44, 60, 0}}, {ForearmL, {10, 0, 0}},
                                      {ArmR, {-50, 60, 0}}, {ForearmR, {10, 0, 0}}, {Prop, {190, 50, 0}}}),
        .66f, .6f, .70f);
    // Only the right arm and the club differ from CheerLow. All three Noon stages start here, so
    // they join without a jump.
    const Pose Smoulder = CheerLow.With({{ArmR, {20, 50, 0}}, {ForearmR, {40, 0, 0}}, {Prop, {200, 30, 0}}});
    // Ray, Charge and Noon each have three stages. The one that kindles holds a single pose, the
    // one that burns swells that pose to 1.14, and the last goes from the unswollen pose into the
    // release. Keep the first pose equal across the three, or the figure will jump between them.
    return {{"AirForward", {Behind, Through}}, {"SpecialUp", {Dusk, Sunrise, 1}}, {"HeavyForward", {Behind, Through}},
        {"HeavyUp", {Dusk, Sunrise}}, {"HeavyDown", {LegHigh, Stamp}}, {"Jab2", {CrossBack, Cross}},
        {"Jab3", {WindUp, Strike}}, {"RayKindles", {Charge, Charge}}, {"RayBurns", {Charge, Swollen(Charge)}},
        {"Ray", {Charge, Shining}}, {"ChargeKindles", {Crouch, Crouch}}, {"ChargeBurns", {Crouch, Swollen(Crouch)}},
        {"Charge", {Crouch, Thrust}}, {"NoonKindles", {Smoulder, Smoulder}},
        {"NoonBurns", {Smoulder, Swollen(Smoulder)}}, {"Noon", {Smoulder, Sunrise}}};
}

Fighter MakeTonatiuh() {
    using namespace poses;
    // Named because it is used twice below; passing different builds to the parts and to the
    // fighter would let them drift apart.
    const Build build{.86f, 1.10f, 1.22f, 1.32f, 1.10f};
    Fighter f = {"tonatiuh", build, .88f, TonatiuhsParts(build),
        {{{Rgb(0xb8693c), Rgb(0x9c5030), Rgb(0x2a1a2a), Rgb(0x10bcb4), Rgb(0xe0382c), Rgb(0xff6a1e, .5f),
              Rgb(0xffc52e, 1), Rgb(0x6a3020), Rgb(0xfff6e4), Rgb(0x22162c), Rgb(0xffe05a, 2), Rgb(0xd08a48)},
            {Rgb(0x9a5a3c), Rgb(0x7c442e), Rgb(0x1a1430), Rgb(0xff7a2c), Rgb(0x2440a8), Rgb(0xffd23c, .5f),
                Rgb(0xd4e2ff, 1), Rgb(0x4a3458), Rgb(0xfff6f0), Rgb(0x1c1434), Rgb(0xb0c8ff, 2), Rgb(0xb08a6a)}}},
        {}};
    f.carry = InTheWayOfTonatiuh;
    f.moves = TonatiuhsMoves();
    return f;
}

}  // namespace vorlan::art
