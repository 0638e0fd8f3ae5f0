#include "programs/art/Fighters.h"
#include <initializer_list>

namespace vorlan::art {
using Parts = std::vector<Part>;

int ParentOf(int b) {
    static const int p[BoneCount] = {-1, Hips, Chest, Chest, ArmL, ForearmL, Chest, ArmR, ForearmR, Hips, ThighL, ShinL,
        Hips, ThighR, ShinR, HandR, Chest, CapeTop, Chest, Chest, Head, Head, Head, Head};
    return p[b];
}
int MirrorOf(int b) {
    if ((b >= ArmL && b <= HandL) || (b >= ThighL && b <= FootL)) return b + 3;
    if ((b >= ArmR && b <= HandR) || (b >= ThighR && b <= FootR)) return b - 3;
    return b == WingL ? WingR : b == WingR ? WingL : b;
}
// Bind pose: upright, arms and legs hanging straight down, looking along +Z, the left hand at +X. About 1.8 high, four heads.
static std::vector<vec3> JointsOf(const Build& b) {
    std::vector<vec3> j(BoneCount);
    float hip = .70f * b.legs, chest = hip + .18f;
    j[Hips] = {0, hip, 0};
    j[Chest] = {0, chest, 0};
    j[Head] = {0, chest + .38f, .01f};
    j[ArmL] = {.245f * b.shoulders, chest + .27f, 0};
    j[ForearmL] = j[ArmL] + vec3(.02f, -.25f * b.arms, 0);
    j[HandL] = j[ForearmL] + vec3(0, -.25f * b.arms, 0);
    j[ThighL] = {.115f * b.bulk, hip - .03f, 0};
    j[ShinL] = {.13f * b.bulk, hip * .55f, 0};
    j[FootL] = {.14f * b.bulk, .12f, 0};
    for (int l : {ArmL, ForearmL, HandL, ThighL, ShinL, FootL}) j[MirrorOf(l)] = j[l] * vec3(-1, 1, 1);
    j[Prop] = j[HandR] + vec3(0, -.07f, .02f);
    j[CapeTop] = {0, chest + .30f, -.15f * b.bulk};
    j[CapeEnd] = {0, chest - .14f, -.24f * b.bulk};
    j[WingL] = {.07f, chest + .18f, -.15f};
    j[WingR] = {-.07f, chest + .18f, -.15f};
    for (int face : {EyesOpen, EyesShut, MouthShut, MouthOpen}) j[face] = j[Head];
    return j;
}

// Torso, arms, big fists, legs and big feet; colours say what is bare and what is dressed.
struct Dress {
    int torso = Skin, arm = Skin, hand = Skin, leg = Skin, foot = Leather;
};
static Parts Body(const Build& b, Dress d) {
    float k = b.bulk, s = b.shoulders, a = b.arms, hip = .70f * b.legs;
    return {
        Loft(Hips, d.torso, {},
            {{{0, -.12f, 0}, .06f, .05f}, {{0, -.09f, 0}, .15f * k, .12f * k}, {{0, 0, 0}, .175f * k, .14f * k},
                {{0, .12f, 0}, .165f * k, .135f * k}, {{0, .25f, .01f}, .215f * k * s, .165f * k},
                {{0, .37f, .01f}, .245f * k * s, .165f * k}, {{0, .46f, 0}, .20f * k * s, .13f * k},
                {{0, .52f, 0}, .09f, .085f}, {{0, .62f, 0}, .08f, .08f}})
            .Bending(Chest)
            .Segments(12, 6),
        Loft(ArmL, d.arm, {},
            {{{0, .085f, 0}, .02f, .02f}, {{0, .06f, 0}, .075f * k, .075f * k}, {{.01f, -.01f, 0}, .10f * k, .10f * k},
                {{.01f, -.12f * a, 0}, .088f * k, .088f * k}, {{.01f, -.22f * a, 0}, .068f * k, .068f * k},
                {{.02f, -.30f * a, 0}, .078f * k, .078f * k}, {{.02f, -.40f * a, 0}, .066f * k, .066f * k},
                {{.02f, -.50f * a, 0}, .055f * k, .055f * k}})
            .Bending(ForearmL)
            .Segments(8, 6)
            .Mirrored(),
        Ball(HandL, d.hand, {0, -.055f, .005f}, vec3(.082f, .098f, .098f) * k, {}, .8f).Segments(8, 5).Mirrored(),
        Ball(HandL, d.hand, {-.055f * k, -.03f, .07f * k}, vec3(.034f, .06f, .036f) * k, {-25, 0, 0})
            .Segments(6, 4)
            .Mirrored(),
        Loft(ThighL, d.leg, {},
            {{{-.02f, .07f, 0}, .05f, .05f}, {{-.01f, .03f, 0}, .118f * k, .125f * k},
                {{0, -.10f * b.legs, .005f}, .115f * k, .122f * k}, {{.01f, -.24f * b.legs, .01f}, .086f * k, .09f * k},
                {{.015f, -.34f * b.legs, -.012f}, .092f * k, .098f * k},
                {{.02f, -.45f * b.legs, -.012f}, .078f * k, .08f * k}, {{.025f, .12f - hip, 0}, .066f * k, .068f * k}})
            .Bending(ShinL)
            .Segments(8, 5)
            .Mirrored(),
        Ball(FootL, d.foot, {.008f, -.045f, .055f}, vec3(.092f, .078f, .165f) * k, {}, .78f).Segments(8, 5).Mirrored(),
    };
}
// Large eyes low in the face, brows that carry the mood, a small nose. tilt > 0 looks fierce.
struct Look {
    float eyeY = .215f, eyeX = .088f, eyeZ = .192f, size = 1, tilt = 14, brow = 1;
    int browColour = Hair;
    vec3 mouth{.01f, .095f, .200f};
    float mouthSize = 1;
};
static Parts Face(Look l) {
    float s = l.size, m = l.mouthSize;
    vec3 eye(l.eyeX, l.eyeY, l.eyeZ);
    return {
        Ball(EyesOpen, White, eye, vec3(.052f, .064f, .026f) * s, {0, 20, 0}).Segments(9, 6).Mirrored().Line(.5f),
        Ball(EyesOpen, Ink, eye + vec3(-.004f, -.006f, .018f * s), vec3(.033f, .046f, .018f) * s, {0, 18, 0})
            .Segments(7, 5)
            .Mirrored()
            .Line(0),
        Ball(EyesOpen, White, eye + vec3(-.018f, .016f, .036f * s), vec3(.011f, .014f, .006f) * s)
            .Segments(5, 3)
            .Line(0),
        Ball(EyesOpen, White, eye * vec3(-1, 1, 1) + vec3(-.010f, .016f, .036f * s), vec3(.011f, .014f, .006f) * s)
            .Segments(5, 3)
            .Line(0),
        Tube(EyesShut, Ink, eye + vec3(0, 0, .016f),
            {{{.052f, .046f, -.022f}, .013f, .013f}, {{-.034f, 0, .006f}, .016f, .016f},
                {{.052f, -.046f, -.022f}, .013f, .013f}})
            .Segments(5, 2)
            .Mirrored()
            .Line(0),
        Ball(Head, l.browColour, eye + vec3(.004f, .082f * s, .012f), vec3(.066f, .021f * l.brow, .026f) * s,
            {0, 22, l.tilt}, .8f)
            .Segments(7, 4)
            .Mirrored()
            .Line(.4f),
        Ball(MouthOpen, Ink, l.mouth, vec3(.062f, .050f, .026f) * m, {10, 0, 0}, .9f).Segments(9, 5).Line(0),
        Ball(MouthOpen, Blush, l.mouth + vec3(0, -.022f, .012f) * m, vec3(.036f, .020f, .018f) * m, {10, 0, 0})
            .Segments(7, 4)
            .Line(0),
        Ball(MouthOpen, White, l.mouth + vec3(0, .030f, .012f) * m, vec3(.044f, .011f, .016f) * m, {10, 0, 0}, .6f)
            .Segments(7, 4)
            .Line(0),
    };
}
static Part Ears(float y = .20f) {
    return Ball(Head, Skin, {.225f, y, -.01f}, {.035f, .055f, .04f}).Segments(6, 4).Mirrored();
}

static Parts Join(std::initializer_list<Parts> all) {
    Parts r;
    for (auto& p : all) r.insert(r.end(), p.begin(), p.end());
    return r;
}
static vec4 Rgb(uint32_t hex, float gloss = 0) {
    return {float(hex >> 16 & 255) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255, gloss};
}

// ---- Spartacus: crest, round shield, short sword ----
static Parts MakeSpartacus(const Build& b) {
    Parts skirt;
    for (int i = 0; i < 9; ++i) {  // leather strips hang all round the belt
        float a = (float(i) + .5f) / 9 * 360;
        skirt.push_back(Ball(Hips, i % 2 ? Cloth2 : Cloth,
            vec3(std::sin(glm::radians(a)) * .185f, -.155f, std::cos(glm::radians(a)) * .155f), {.070f, .125f, .024f},
            {-14, a, 0}, .6f)
                .Segments(6, 4));
    }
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
            Tube(Head, Accent, {},
                {{{0, .40f, .235f}, .028f, .03f}, {{0, .50f, .16f}, .034f, .035f}, {{0, .535f, 0}, .034f, .035f},
                    {{0, .48f, -.17f}, .034f, .035f}, {{0, .35f, -.27f}, .028f, .03f}})
                .Segments(6, 4),
            Tube(Head, Cloth, {},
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

// ---- Thor: wild mane and braided beard, fur mantle, cape, huge hammer ----
static Parts MakeThor(const Build& b) {
    Parts mane;
    const float tuft[9][5] = {{0, .50f, .03f, -38, .15f}, {.11f, .47f, .02f, -42, .14f}, {-.11f, .47f, .02f, -42, .14f},
        {.19f, .37f, -.05f, -62, .15f}, {-.19f, .37f, -.05f, -62, .15f}, {0, .44f, -.14f, -72, .18f},
        {.12f, .33f, -.17f, -95, .18f}, {-.12f, .33f, -.17f, -95, .18f}, {0, .22f, -.20f, -118, .19f}};
    for (auto& t : tuft)  // pointed locks blown backwards
        mane.push_back(Loft(Head, Hair, {t[0], t[1] - .06f, t[2]},
            {{{0, -.04f, 0}, .045f, .045f}, {{0, .03f, 0}, .086f, .075f}, {{0, .11f, -.01f}, .062f, .052f},
                {{0, .11f + t[4], -.05f}, .004f, .004f}},
            {t[3], 0, -t[0] * 110})
                .Segments(6, 3));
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

// ---- Anubis: long snout, tall ears, broad collar, staff ----
static Parts MakeAnubis(const Build& b) {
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

// ---- Cupid: small, curly, winged, with a bow ----
static Parts MakeCupid(const Build& b) {
    Parts soft;
    const float curl[13][4] = {{0, .46f, .13f, .095f}, {.12f, .44f, .10f, .088f}, {-.12f, .44f, .10f, .088f},
        {.20f, .34f, .05f, .080f}, {-.20f, .34f, .05f, .080f}, {.225f, .22f, -.04f, .078f},
        {-.225f, .22f, -.04f, .078f}, {.07f, .50f, -.04f, .105f}, {-.08f, .49f, -.05f, .105f},
        {.16f, .40f, -.12f, .105f}, {-.16f, .40f, -.12f, .105f}, {.10f, .22f, -.20f, .11f}, {-.10f, .22f, -.20f, .11f}};
    for (auto& c : curl) soft.push_back(Ball(Head, Hair, {c[0], c[1], c[2]}, vec3(c[3])).Segments(7, 5));
    const float feather[6][3] = {{64, .60f, 1.f}, {40, .66f, .97f}, {16, .62f, 1.f}, {-8, .53f, .96f}, {-32, .42f, 1.f},
        {-56, .30f, .95f}};  // angle, length, tint
    for (auto& f : feather) {
        float a = glm::radians(f[0]), l = f[1];
        vec3 way(std::cos(a), std::sin(a), 0);
        soft.push_back(Ball(WingL, White, vec3(.10f, .03f, -.04f) + way * (l * .62f) + vec3(0, 0, -.0014f * f[0]),
            {l * .5f, .102f, .036f}, {0, 0, f[0]}, .95f)
                .Segments(7, 5)
                .Tinted(f[2])
                .Mirrored());
        soft.push_back(Ball(WingL, Pale, vec3(.10f, .03f, -.04f) + way * (l * .98f) + vec3(0, 0, -.0014f * f[0]),
            {l * .19f, .072f, .040f}, {0, 0, f[0]})
                .Segments(6, 5)
                .Mirrored());
    }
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
            Ball(Hips, Accent, {-.14f, .0f, .12f}, {.055f, .055f, .035f}, {0, -40, 0}).Segments(7, 5),
            Ball(Hips, Cloth, {-.19f, -.13f, .11f}, {.045f, .13f, .026f}, {0, -40, -14}, .8f).Segments(6, 5),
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

// ---- Creatures: horned, toothy, without weapons; the large one is all fists ----
static Parts MakeCreature(const Build& b, bool isLarge) {
    const float fist = isLarge ? 1.75f : 1.25f;
    Parts teeth;
    for (int i = 0; i < 4; ++i) {
        teeth.push_back(Loft(Head, White, {-.075f + .05f * float(i), .085f, .20f},
            {{{0, -.01f, 0}, .020f, .016f}, {{0, i % 3 ? .035f : .06f, .01f}, .003f, .003f}})
                .Segments(5, 2)
                .Line(.4f));
    }
    return Join({Body(b, {Skin, Skin, Skin, Skin, Skin}), teeth,
        Face({.225f, .082f, .200f, isLarge ? .72f : 1.15f, 24, 1.7f, Hair, {0, .080f, .205f}, 1.15f}),
        {
            Ball(Head, Skin, {0, .215f, 0}, {.235f, .215f, .215f}, {}, .9f).Segments(12, 8),
            Ball(Head, Skin, {0, .085f, .05f}, {.20f, .085f, .17f}, {}, .8f).Segments(10, 6),  // underbite
            Loft(Head, Pale, {.15f, .37f, .02f},
                {{{0, -.04f, 0}, .065f, .06f}, {{.05f, .08f, 0}, .050f, .046f}, {{.07f, .20f, .03f}, .028f, .026f},
                    {{.05f, .29f, .07f}, .003f, .003f}})
                .Segments(7, 4)
                .Mirrored(),
            Ball(Chest, Hair, {0, .26f, -.06f}, {.26f * b.shoulders, .14f, .17f}).Segments(10, 6),
            Ball(Hips, Cloth, {0, -.06f, 0}, {.20f * b.bulk, .13f, .17f * b.bulk}, {}, .8f).Segments(10, 5),
            Ball(HandL, Skin, {0, -.07f, .01f}, vec3(.11f, .12f, .12f) * fist, {}, .75f).Segments(8, 6).Mirrored(),
            Ball(HandL, Pale, {0, -.10f * fist, .10f * fist}, vec3(.07f, .03f, .03f) * fist).Segments(6, 4).Mirrored(),
            Tube(Hips, Skin, {0, .02f, -.10f},
                {{{0, .04f, .02f}, .03f, .03f}, {{0, -.04f, -.14f}, .045f, .045f}, {{0, -.02f, -.30f}, .03f, .03f},
                    {{0, .08f, -.42f}, .05f, .05f}, {{0, .14f, -.46f}, .004f, .004f}})
                .Segments(6, 4),
        }});
}

const Fighter& GetFighter(int who) {
    static const auto all = [] {
        std::array<Fighter, FighterCount> f;
        f[Spartacus] = {"SPARTACUS", {1, 1, 1.04f, 1.04f, 1}, .76f, {},
            {{//  skin            blush            hair             cloth            cloth2           accent               metal                leather          white            ink              glow                pale
                {Rgb(0xe39c68), Rgb(0xc9744c), Rgb(0x3a2230), Rgb(0xdf2440), Rgb(0x9c1238), Rgb(0xffd65a, .7f),
                    Rgb(0xf2ab45, 1), Rgb(0x6a3428), Rgb(0xfffaf0), Rgb(0x24172b), Rgb(0xffe07a, 2), Rgb(0xe8f0f8, 1)},
                {Rgb(0xa9683f), Rgb(0x8c4c30), Rgb(0x2a1d2c), Rgb(0x1f8fe0), Rgb(0x1b57ae), Rgb(0xffffff, .7f),
                    Rgb(0x93a9c6, 1), Rgb(0x4a3a52), Rgb(0xfffaf0), Rgb(0x1d1830), Rgb(0x9ff0ff, 2),
                    Rgb(0xffe9b0, 1)}}},
            {}};
        f[Thor] = {"THOR", {.98f, 1.04f, 1.16f, 1.16f, 1.08f}, .62f, {},
            {{{Rgb(0xf4b890), Rgb(0xe08e6c), Rgb(0xf26a24), Rgb(0x2b66d9), Rgb(0x1c3a94), Rgb(0xffcf3f, .7f),
                  Rgb(0xa9bcd8, 1), Rgb(0x5b3b3a), Rgb(0xffffff), Rgb(0x1f1a33), Rgb(0xfff26a, 2), Rgb(0xf1e9dc)},
                {Rgb(0xe9b394), Rgb(0xcf8468), Rgb(0xf3e2b0), Rgb(0x2f9a6b), Rgb(0x7a1f45), Rgb(0xff9a3c, .7f),
                    Rgb(0x8793a8, 1), Rgb(0x3d3140), Rgb(0xffffff), Rgb(0x1b1a2c), Rgb(0x8ff4ff, 2), Rgb(0x5d5468)}}},
            {}};
        f[Anubis] = {"ANUBIS", {1.13f, 1.08f, 1.0f, .94f, 1.03f}, .80f, {},
            {{{Rgb(0x34375c), Rgb(0x4b4f7d), Rgb(0x20223c), Rgb(0xf8eed8), Rgb(0x2a56c4), Rgb(0x19c9b9, .5f),
                  Rgb(0xffc02e, 1), Rgb(0x6b4a2c), Rgb(0xffffff), Rgb(0x14142a), Rgb(0x6dfff0, 2), Rgb(0xfff3d0)},
                {Rgb(0xf0e4d2), Rgb(0xd9bda8), Rgb(0xc4a890), Rgb(0x6a3bb0), Rgb(0x3c2470), Rgb(0xf0416a, .5f),
                    Rgb(0xe7a25e, 1), Rgb(0x5a3a4a), Rgb(0xffffff), Rgb(0x2a1a3a), Rgb(0xff7fb0, 2), Rgb(0xfff3d0)}}},
            {}};
        f[Cupid] = {"CUPID", {.80f, .84f, .86f, .92f, .92f}, .58f, {},
            {{{Rgb(0xffcba6), Rgb(0xff9a8c), Rgb(0xffcf45), Rgb(0xff5a92), Rgb(0xd93a78), Rgb(0xff2f5e, .5f),
                  Rgb(0xffb930, 1), Rgb(0xa8643a), Rgb(0xfffbf4), Rgb(0x3a1d35), Rgb(0xffd0e0, 2), Rgb(0xffc3d6)},
                {Rgb(0x9c5c3e), Rgb(0xc4604f), Rgb(0x43306e), Rgb(0x19b9a6), Rgb(0x0f8d8a), Rgb(0xffc23a, .5f),
                    Rgb(0xd9e4f2, 1), Rgb(0x6a3f60), Rgb(0xf6f2ff), Rgb(0x24143a), Rgb(0xd0fff6, 2), Rgb(0x8fa4ff)}}},
            {}};
        f[SmallCreature] = {"SMALLCREATURE", {.62f, .9f, 1.0f, 1.05f, .72f}, .62f, {},
            {{{Rgb(0x7a4fc4), Rgb(0xb884f0), Rgb(0x3a2378), Rgb(0x2a1d4a), Rgb(0x2a1d4a), Rgb(0xff6a3d, .5f),
                  Rgb(0xb0a0d0, 1), Rgb(0x3a2378), Rgb(0xfff6e0), Rgb(0x1c1230), Rgb(0xffe05a, 2), Rgb(0xf2dfc0)},
                {Rgb(0x3fa06a), Rgb(0x8ae0a0), Rgb(0x1d5a44), Rgb(0x16362e), Rgb(0x16362e), Rgb(0xffb03d, .5f),
                    Rgb(0xa0c0b0, 1), Rgb(0x1d5a44), Rgb(0xfff6e0), Rgb(0x10251f), Rgb(0xffe05a, 2), Rgb(0xf2dfc0)}}},
            {}};
        f[LargeCreature] = {"LARGECREATURE", {.85f, 1.2f, 1.45f, 1.5f, 1.25f}, .62f, {},
            {{{Rgb(0xc2503a), Rgb(0xf08a5a), Rgb(0x5a1c2c), Rgb(0x3a1624), Rgb(0x3a1624), Rgb(0xffc03d, .5f),
                  Rgb(0xd0a0a0, 1), Rgb(0x5a1c2c), Rgb(0xfff6e0), Rgb(0x280f1a), Rgb(0xfff05a, 2), Rgb(0xf2dfc0)},
                {Rgb(0x4a74b8), Rgb(0x8ab4f0), Rgb(0x1f3468), Rgb(0x162444), Rgb(0x162444), Rgb(0x5af0ff, .5f),
                    Rgb(0xa0b0d0, 1), Rgb(0x1f3468), Rgb(0xfff6e0), Rgb(0x0f1a30), Rgb(0x9ff0ff, 2), Rgb(0xf2dfc0)}}},
            {}};
        const std::array<Parts, FighterCount> parts = {MakeSpartacus(f[Spartacus].build), MakeThor(f[Thor].build),
            MakeAnubis(f[Anubis].build), MakeCupid(f[Cupid].build), MakeCreature(f[SmallCreature].build, false),
            MakeCreature(f[LargeCreature].build, true)};
        for (size_t i = 0; i < FighterCount; ++i) {
            f[i].joints = JointsOf(f[i].build);
            f[i].parts = parts[i];
        }
        return f;
    }();
    return all[size_t(who)];
}

}  // namespace vorlan::art
