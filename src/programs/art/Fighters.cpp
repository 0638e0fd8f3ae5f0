/*
 * Holds the skeleton that the fighters share, the body and face parts built on it, and the list of
 * all fighters. JointsOf places the bones for a build, and Body shapes its parts from the same
 * proportions, so a change to one usually needs the same change in the other. AllFighters makes
 * everyone once, on the first call, and fills in joints for those that bring none; GetFighter
 * searches that list.
 */
#include "programs/art/Fighters.h"

#include <algorithm>
#include <initializer_list>
#include <stdexcept>

namespace vorlan::art {

// The table follows the order of the bones, with -1 for the root. A new bone needs its parent at
// the same place: an entry left out at the end would silently become 0, the first bone.
int ParentOf(int b) {
    static const int p[BoneCount] = {-1, Hips, Chest, Chest, ArmL, ForearmL, Chest, ArmR, ForearmR, Hips, ThighL, ShinL,
        Hips, ThighR, ShinR, HandR, Chest, CapeTop, Chest, Chest, Head, Head, Head, Head, Head};
    return p[b];
}
// Relies on the three bones of a left limb standing directly before those of the right, hence the
// 3. Bones in the middle are their own mirror image, and so is Prop, although it hangs from the
// right hand.
int MirrorOf(int b) {
    if ((b >= ArmL && b <= HandL) || (b >= ThighL && b <= FootL)) return b + 3;
    if ((b >= ArmR && b <= HandR) || (b >= ThighR && b <= FootR)) return b - 3;
    return b == WingL ? WingR : b == WingR ? WingL : b;
}
// Bind pose: upright, arms and legs hanging straight down, looking along +Z, the left hand at +X. About 1.8 high, four heads.
std::vector<vec3> JointsOf(const Build& b) {
    std::vector<vec3> j(BoneCount);
    // With legs of 1 the hip is at .70, the chest at .88 and the head at 1.26. Longer legs lift
    // all of that, but the foot stays at .12, so he still stands on the ground.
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
    // The right side is copied from the left, so this has to come after the left limbs and before
    // Prop, which is placed from the right hand.
    for (int l : {ArmL, ForearmL, HandL, ThighL, ShinL, FootL}) j[MirrorOf(l)] = j[l] * vec3(-1, 1, 1);
    j[Prop] = j[HandR] + vec3(0, -.07f, .02f);
    j[CapeTop] = {0, chest + .30f, -.15f * b.bulk};
    j[CapeEnd] = {0, chest - .14f, -.24f * b.bulk};
    j[WingL] = {.07f, chest + .18f, -.15f};
    j[WingR] = {-.07f, chest + .18f, -.15f};
    // These share the head's joint, so that the parts in Face can use one set of coordinates
    // whichever bone they hang on.
    for (int onHead : {Crest, EyesOpen, EyesShut, MouthShut, MouthOpen}) j[onHead] = j[Head];
    return j;
}

// Torso, arms, big fists, legs and big feet; colours say what is bare and what is dressed.
Parts Body(const Build& b, Dress d) {
    // Offsets count from the bone's joint. The last ring of the leg, .12 - hip, lies .09 above the
    // ground for any leg length, since the thigh starts at hip - .03; it thus ends inside the
    // foot. The arm's last ring, at -.50 * a, ends at the hand's joint in the same way.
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
Parts Face(Look l) {
    // Size scales the eyes and brows but not where the eyes are, and the mouth has a scale of its
    // own. The pupil lies .018 before the white and the glints .036, so that each shows on top of
    // the last. The glints are placed one by one, because mirroring would put them on opposite
    // sides of the two pupils.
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
Part Ears(float y) { return Ball(Head, Skin, {.225f, y, -.01f}, {.035f, .055f, .04f}).Segments(6, 4).Mirrored(); }

// Keeps the order of the lists and copies their parts, since an initializer list gives only const
// access.
Parts Join(std::initializer_list<Parts> all) {
    Parts r;
    for (auto& p : all) r.insert(r.end(), p.begin(), p.end());
    return r;
}
// 0xff8000 becomes 1, .502, 0. The fourth component carries the gloss, and the topmost byte of hex
// is ignored.
vec4 Rgb(uint32_t hex, float gloss) {
    return {float(hex >> 16 & 255) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255, gloss};
}

const std::vector<Fighter>& AllFighters() {
    static const std::vector<Fighter> all = [] {
        std::vector<Fighter> made = {MakeSpartacus(), MakeThor(), MakeAnubis(), MakeCupid(), MakeSmallCreature(),
            MakeLargeCreature(), MakeWukongJunior(), MakeDjinn(), MakeAmaterasu(), MakeFenrir(), MakeImoogi(),
            MakeTonatiuh(), MakeAthena(), MakeRaijin(), MakeFujin(), MakeImoogiDragon(), MakeOwl()};
        // Who comes with joints of his own keeps them; the others get theirs from their build, so
        // callers find them filled in.
        for (Fighter& fighter : made)
            if (fighter.joints.empty()) fighter.joints = JointsOf(fighter.build);
        return made;
    }();
    return all;
}

// The name has to match exactly, and an unknown one throws. The reference stays good until the
// program ends, as the list is static and const.
const Fighter& GetFighter(std::string_view name) {
    const auto found = std::ranges::find(AllFighters(), name, &Fighter::name);
    if (found == AllFighters().end()) throw std::invalid_argument("there is no " + std::string(name));
    return *found;
}

}  // namespace vorlan::art
