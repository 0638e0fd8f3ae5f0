/*
 * Builds a gladiator with a crested helmet, a round shield on the left hand and a short sword on
 * Prop. MakeSpartacus gives the build to SpartacusParts, which dresses the common body with a
 * skirt of strips, armour and weapons, and then adds a pose function and three moves. The pose
 * function changes only a few poses: it turns the head in guard, holds the shield up during a
 * strike, and reshapes the Shield pose altogether. Two of the moves pass through that pose, so a
 * change to it shows in both.
 */
#include "programs/art/Fighters.h"

namespace vorlan::art {
using namespace poses;

// ---- Spartacus: crest, round shield, short sword ----
static Parts SpartacusParts(const Build& b) {
    Parts skirt;
    // Nine is odd, so the two colours cannot alternate all the way round: strips 8 and 0 are
    // neighbours and both Cloth. They meet in front, below the belt's buckle.
    for (int i = 0; i < 9; ++i) {  // leather strips hang all round the belt
        // The half step puts the strips at 20, 60 and so on up to 340 degrees, which leaves the
        // seam between two strips, and not a strip, at the very front.
        float a = (float(i) + .5f) / 9 * 360;
        // The strips stand on an ellipse, wider than deep like the belt above them: strip 0 lands
        // near x = .063, z = .146. Turning each one by its own angle makes its flat side face
        // outwards, and the -14 tilts its lower end.
        skirt.push_back(Ball(Hips, i % 2 ? Cloth2 : Cloth,
            vec3(std::sin(glm::radians(a)) * .185f, -.155f, std::cos(glm::radians(a)) * .155f), {.070f, .125f, .024f},
            {-14, a, 0}, .6f)
                .Segments(6, 4));
    }
    // The six shield pieces share one origin and one turn, so they must be moved together. Their y
    // runs through the shield, smaller meaning further forward: back at .045, face to -.095, cross
    // to -.098, boss to -.165. The cross is only .003 in front of the face, so a thicker face
    // would hide it. The sword lies along z: its blade is drawn in the plane and turned by 90
    // degrees, from .12 to a tip at .68, with grip and pommel behind the guard.
    return Join({Body(b, {Cloth, Skin, Skin, Skin, Leather}), skirt,
        Face({.196f, .090f, .197f, 1.08f, 15, 1.3f, Ink, {.008f, .088f, .184f}, .9f}),
        {
            Ball(Head, Skin, {0, .215f, 0}, {.222f, .225f, .212f}, {}, .92f).Segments(13, 9),
            Ball(Head, Skin, {0, .105f, .045f}, {.150f, .095f, .150f}, {}, .8f).Segments(10, 6),   // strong jaw
            Ball(Head, Blush, {0, .165f, .215f}, {.030f, .036f, .034f}).Segments(6, 4).Line(.4f),  // nose
            Ball(MouthShut, Ink, {.012f, .088f, .186f}, {.052f, .010f, .014f}, {0, 0, 8})
                .Segments(6, 3)
                .Line(0),  // confident half smile
            // helmet: a shell a little behind and above the skull leaves the face free
            Ball(Head, Metal, {0, .305f, -.034f}, {.262f, .215f, .245f}, {-9, 0, 0}, .95f).Segments(15, 9),
            Loft(Head, Metal, {0, .345f, -.005f},
                {{{0, -.022f, 0}, .27f, .27f}, {{0, 0, .02f}, .315f, .325f}, {{0, .022f, 0}, .27f, .27f}}, {9, 0, 0})
                .Segments(15, 3),  // brim
            Ball(Head, Metal, {.212f, .145f, .065f}, {.034f, .125f, .085f}, {0, 12, -8}, .6f)
                .Segments(6, 5)
                .Mirrored(),                                                                            // cheek guards
            Ball(Head, Metal, {0, .12f, -.20f}, {.20f, .035f, .12f}, {28, 0, 0}, .7f).Segments(10, 4),  // neck guard
            Tube(Crest, Accent, {},
                {{{0, .40f, .235f}, .028f, .03f}, {{0, .50f, .16f}, .034f, .035f}, {{0, .535f, 0}, .034f, .035f},
                    {{0, .48f, -.17f}, .034f, .035f}, {{0, .35f, -.27f}, .028f, .03f}})
                .Segments(6, 4),
            Tube(Crest, Cloth, {},
                {{{0, .42f, .33f}, .01f, .012f}, {{0, .50f, .285f}, .048f, .060f}, {{0, .605f, .17f}, .058f, .088f},
                    {{0, .65f, 0}, .060f, .105f}, {{0, .60f, -.19f}, .058f, .115f}, {{0, .46f, -.335f}, .052f, .115f},
                    {{0, .27f, -.415f}, .042f, .090f}, {{0, .12f, -.43f}, .012f, .02f}})
                .Segments(8, 6),  // crest
            // shoulder strap with a disc, belt, armoured sword arm, greaves
            Loft(Chest, Leather, {0, .355f, .005f},
                {{{0, -.03f, .01f}, .16f, .14f}, {{0, -.015f, .01f}, .165f, .15f}, {{0, .02f, 0}, .13f, .12f}})
                .Segments(12, 3),
            Tube(Chest, Leather, {},
                {{{-.17f, .30f, .085f}, .034f, .016f}, {{-.09f, .24f, .158f}, .036f, .018f},
                    {{.03f, .13f, .176f}, .036f, .018f}, {{.12f, .02f, .140f}, .036f, .018f},
                    {{.16f, -.08f, .085f}, .034f, .016f}})
                .Segments(6, 4)
                .Line(.5f),
            Ball(Chest, Accent, {-.03f, .18f, .188f}, {.052f, .052f, .024f}, {8, -6, 0}).Segments(9, 4).Line(.6f),
            Loft(Hips, Leather, {},
                {{{0, -.055f, 0}, .185f, .150f}, {{0, -.045f, 0}, .197f, .160f}, {{0, .045f, 0}, .192f, .158f},
                    {{0, .055f, 0}, .180f, .148f}})
                .Segments(12, 3),
            Ball(Hips, Accent, {0, 0, .160f}, {.062f, .055f, .022f}, {}, .6f).Segments(8, 4),
            Ball(ArmR, Metal, {-.02f, .02f, 0}, {.135f, .105f, .130f}, {0, 0, 18}).Segments(10, 5),
            Ball(ArmR, Metal, {-.022f, -.065f, 0}, {.118f, .062f, .115f}, {0, 0, 10}).Segments(8, 4),
            Loft(ForearmL, Leather, {},
                {{{0, -.06f, 0}, .078f, .078f}, {{0, -.08f, 0}, .088f, .088f}, {{0, -.19f, 0}, .076f, .076f},
                    {{0, -.205f, 0}, .066f, .066f}})
                .Segments(8, 3)
                .Mirrored(),
            Loft(ShinL, Metal, {0, 0, .006f},
                {{{0, .05f, .02f}, .05f, .05f}, {{0, .03f, .015f}, .096f, .104f}, {{0, -.10f, 0}, .102f, .104f},
                    {{0, -.21f, .0f}, .083f, .086f}})
                .Segments(8, 3)
                .Mirrored(),
            // short broad sword
            Plate(Prop, Pale, {0, 0, .12f},
                {{-.058f, 0}, {.058f, 0}, {.050f, .18f}, {.068f, .36f}, {0, .56f}, {-.068f, .36f}, {-.050f, .18f}},
                .022f, .9f, {90, 0, 0}),
            Ball(Prop, Accent, {0, 0, .105f}, {.105f, .036f, .032f}, {}, .6f).Segments(6, 5),
            Tube(Prop, Leather, {}, {{{0, 0, -.10f}, .026f, .026f}, {{0, 0, .10f}, .026f, .026f}}).Segments(6, 2),
            Ball(Prop, Accent, {0, 0, -.115f}, {.042f, .042f, .042f}).Segments(6, 5),
            // round shield in front of the left fist: wooden back, golden rim, coloured face, cross and boss
            Loft(HandL, Leather, {-.05f, -.15f, .03f}, {{{0, .03f, 0}, .305f, .305f}, {{0, .045f, 0}, .27f, .27f}},
                {38, 0, -30})
                .Segments(16, 2),
            Loft(HandL, Accent, {-.05f, -.15f, .03f},
                {{{0, -.035f, 0}, .30f, .30f}, {{0, -.03f, 0}, .335f, .335f}, {{0, .02f, 0}, .345f, .345f},
                    {{0, .035f, 0}, .31f, .31f}},
                {38, 0, -30})
                .Segments(18, 4),
            Loft(HandL, Cloth, {-.05f, -.15f, .03f},
                {{{0, -.095f, 0}, .04f, .04f}, {{0, -.085f, 0}, .15f, .15f}, {{0, -.055f, 0}, .255f, .255f},
                    {{0, -.03f, 0}, .285f, .285f}},
                {38, 0, -30})
                .Segments(18, 4),
            Loft(HandL, Accent, {-.05f, -.15f, .03f}, {{{0, -.098f, 0}, .035f, .225f}, {{0, -.05f, 0}, .045f, .262f}},
                {38, 0, -30}, .5f)
                .Segments(8, 2)
                .Line(0),
            Loft(HandL, Accent, {-.05f, -.15f, .03f}, {{{0, -.098f, 0}, .225f, .035f}, {{0, -.05f, 0}, .262f, .045f}},
                {38, 0, -30}, .5f)
                .Segments(8, 2)
                .Line(0),
            Loft(HandL, Metal, {-.05f, -.15f, .03f},
                {{{0, -.165f, 0}, .0f, .0f}, {{0, -.150f, 0}, .055f, .055f}, {{0, -.085f, 0}, .095f, .095f}},
                {38, 0, -30})
                .Segments(10, 3),
        }});
}

// Works on its own copy of the pose and returns it, so the shared poses stay as they are. A pose
// that matches none of the tests comes back unchanged.
static Pose InTheWayOfSpartacus(Pose pose) {
    // Only the head is replaced; arms and legs keep their guard.
    if (IsGuard(pose)) pose.turn[Head] = {-8, 0, 10};  // a turned head shows the crest
    // Touches the left arm alone, so the sword arm still carries out the blow. With hands back a
    // changed pose, which has to be assigned or the change is lost.
    if (IsLike(pose, Strike)) pose = pose.With({{ArmL, {-16, 66, 0}}, {ForearmL, {96, 0, 0}}});  // keeps his shield up
    if (IsLike(pose, Shield)) {                                                                  // looks over it
        // The chest bends 20 forward behind the shield while the head takes back 12 of it. The
        // sword arm is drawn back to -50 with the elbow at 100, which leaves it cocked for the
        // thrust that follows in ShieldStrike.
        pose = pose.With({{Chest, {20, 0, -6}}, {Head, {-12, 0, 0}}, {ArmL, {56, 10, 0}}, {ForearmL, {70, 0, -20}},
            {ArmR, {-50, 50, 0}}, {ForearmR, {100, 0, 0}}, {Prop, {126, 10, 0}}});
    }
    return pose;
}

Fighter MakeSpartacus() {
    // Build, palettes and the other plain values are given here at once; both rows of colours
    // follow the order in the heading, because parts pick a colour by its slot. The crest, shield
    // face and half of the strips use Cloth, so that one entry sets the main colour of each row,
    // red in the first and blue in the second.
    Fighter f = {"spartacus", {1, 1, 1.04f, 1.04f, 1}, .76f, {},
        {{//  skin            blush            hair             cloth            cloth2           accent               metal                leather          white            ink              glow                pale
            {Rgb(0xe39c68), Rgb(0xc9744c), Rgb(0x3a2230), Rgb(0xdf2440), Rgb(0x9c1238), Rgb(0xffd65a, .7f),
                Rgb(0xf2ab45, 1), Rgb(0x6a3428), Rgb(0xfffaf0), Rgb(0x24172b), Rgb(0xffe07a, 2), Rgb(0xe8f0f8, 1)},
            {Rgb(0xa9683f), Rgb(0x8c4c30), Rgb(0x2a1d2c), Rgb(0x1f8fe0), Rgb(0x1b57ae), Rgb(0xffffff, .7f),
                Rgb(0x93a9c6, 1), Rgb(0x4a3a52), Rgb(0xfffaf0), Rgb(0x1d1830), Rgb(0x9ff0ff, 2), Rgb(0xffe9b0, 1)}}}};
    // Reads the build stored just above, so the body always fits the proportions given there.
    f.parts = SpartacusParts(f.build);
    f.carry = InTheWayOfSpartacus;
    // SpecialSide ends in Shield and ShieldStrike starts from it, so the second can follow the
    // first without a jump.
    f.moves = {{"Jab2", {CutBack, Cut}}, {"SpecialSide", {GuardLow, Shield}}, {"ShieldStrike", {Shield, Thrust}}};
    return f;
}

}  // namespace vorlan::art
