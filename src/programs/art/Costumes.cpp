/*
 * Builds extra outfits from a few shared shapes and keeps them in a table by fighter. The helpers
 * hang their parts on bones, at offsets from the joint, and take colours as indices, so the same
 * cape or horns can serve several outfits. CostumesOf fills the table on its first call and from
 * then on only looks things up. The shapes know nothing of a fighter's build, so sizes that have
 * to fit a head are passed in with the table's entries.
 */
#include "programs/art/Fighters.h"

#include <cmath>

// Other looks: colours of their own, and something that shows in the outline.
namespace vorlan::art {

// The rings go from the hem at -.86 up to the neck. JointsOf puts CapeEnd .44 below CapeTop, so
// the cape bends between the rings at -.58 and -.34; moving that joint moves the fold.
static Part Cape(int colour) {
    return Loft(CapeTop, colour, {0, 0, -.02f},
        {{{0, -.86f, -.14f}, .36f, .035f}, {{0, -.82f, -.14f}, .38f, .05f}, {{0, -.58f, -.12f}, .35f, .05f},
            {{0, -.34f, -.09f}, .31f, .05f}, {{0, -.14f, -.05f}, .27f, .05f}, {{0, .02f, 0}, .21f, .05f}},
        {}, .8f)
        .Bending(CapeEnd)
        .Curled(.9f)
        .Segments(12, 5);
}

// The pole leans outwards from x .17 at its foot to .24 at its tip, and the inner edge of the
// cloth lies at about .21 to .24. Shift one and the other must follow, or the cloth hangs loose
// beside it.
static Parts Banners(int cloth, int pole) {  // one over each shoulder
    return {Tube(Chest, pole, {.17f, .10f, -.21f}, {{{0, 0, 0}, .020f, .020f}, {{.07f, .92f, -.05f}, .018f, .018f}})
                .Segments(5, 2)
                .Mirrored(),
        Plate(Chest, cloth, {.30f, .80f, -.25f}, {{-.09f, -.26f}, {.13f, -.20f}, {.15f, .22f}, {-.06f, .20f}}, .024f, 0,
            {0, 0, -4})
            .Mirrored()};
}

// They sit on the upper arm and not on the chest, so they move when it is raised. Both spikes
// start inside the plate, which hides their roots, one rising steeply and the other pointing
// outwards.
static Parts Pauldrons(int plate, int spike) {
    return {Ball(ArmL, plate, {.035f, .035f, 0}, {.145f, .115f, .145f}, {0, 0, -24}).Segments(9, 6).Mirrored(),
        Loft(ArmL, spike, {.06f, .10f, 0}, {{{0, 0, 0}, .052f, .052f}, {{.09f, .18f, 0}, .004f, .004f}})
            .Segments(6, 2)
            .Mirrored(),
        Loft(ArmL, spike, {.13f, .03f, 0}, {{{0, 0, 0}, .045f, .045f}, {{.15f, .07f, 0}, .004f, .004f}})
            .Segments(6, 2)
            .Mirrored()};
}

static Parts Crown(float height, float radius, int metal) {  // over the neck
    Parts parts = {Loft(Head, metal, {0, height, -.01f},
        {{{0, -.035f, 0}, radius * .92f, radius * .88f}, {{0, -.03f, 0}, radius, radius * .96f},
            {{0, .045f, 0}, radius * 1.04f, radius}, {{0, .05f, 0}, radius * .96f, radius * .92f}})
            .Segments(14, 3)};
    // The points stand about 51 degrees apart, the first one in front. Each is turned by the angle
    // at which it is placed, so it faces outwards; its foot at .04 lies below the band's upper
    // edge at .05 and leaves no gap.
    for (int i = 0; i < 7; ++i) {
        const float turn = float(i) / 7 * 360, way = glm::radians(turn);
        parts.push_back(Plate(Head, metal, {radius * std::sin(way), height + .04f, radius * std::cos(way) - .01f},
            {{-.07f, 0}, {.07f, 0}, {0, .17f}}, .026f, 0, {-8, turn, 0}));
    }
    return parts;
}

// Apart is the distance from the middle to one horn, since the other is its mirror image: .21 puts
// them .42 from each other. The first ring lies .04 further in, to root the horn in the head.
static Parts Horns(float height, float apart, int colour) {
    return {Tube(Head, colour, {apart, height, .02f},
        {{{-.04f, -.02f, 0}, .060f, .060f}, {{.08f, .05f, .01f}, .055f, .055f}, {{.17f, .17f, .03f}, .040f, .040f},
            {{.16f, .31f, .05f}, .005f, .005f}})
            .Segments(7, 4)
            .Mirrored()};
}

static Parts Wings(int near, int far) {
    Parts parts;
    // The feathers fan out at 58, 28, -2 and -32 degrees and shorten from .62 to .41. A ball
    // reaches .56 of the length to either side of a centre that lies .55 out, so its inner end
    // stays at the wing's joint at any length.
    for (int i = 0; i < 4; ++i) {
        const float angle = glm::radians(58.0f - 30.0f * float(i)), length = .62f - .07f * float(i);
        parts.push_back(Ball(WingL, i % 2 ? far : near,
            vec3(std::cos(angle), std::sin(angle), -.08f) * (length * .55f) + vec3(0, 0, -.03f),
            {length * .56f, .085f, .030f}, {0, 0, glm::degrees(angle)})
                .Segments(7, 5)
                .Mirrored());
    }
    return parts;
}

static Parts Spines(int colour) {  // down the back
    Parts parts;
    // From .33 down to -.06, each .13 below the last and with .03 less reach to the back: .24,
    // .21, .18, .15.
    for (int i = 0; i < 4; ++i)
        parts.push_back(Loft(Chest, colour, {0, .33f - .13f * float(i), -.17f},
            {{{0, -.05f, .02f}, .070f, .050f}, {{0, .05f, -.24f + .03f * float(i)}, .004f, .004f}})
                .Segments(6, 2));
    return parts;
}

static Parts Halo(float height, int colour) {  // rays behind the head
    Parts parts;
    // Nine rays from -96 to 96 degrees leave the space below the head open. Odd ones are short,
    // and that holds for negative i too, as -1 also counts as true. The plate turns by -turn
    // because a positive angle about z would lean it towards -x, while the sine places it towards
    // +x.
    for (int i = -4; i <= 4; ++i) {
        const float turn = float(i) * 24;
        const float way = glm::radians(turn);
        parts.push_back(Plate(Head, colour, {.34f * std::sin(way), height + .34f * std::cos(way), -.17f},
            {{-.045f, 0}, {.045f, 0}, {0, i % 2 ? .17f : .27f}}, .022f, 0, {0, 0, -turn}));
    }
    return parts;
}

static Parts Collar(int colour) {  // thick fur, round the neck
    Parts parts;
    // Neighbours stand 40 degrees apart, at most about .15 from each other, and are nearly .20
    // wide, so they overlap into a closed ring. With fewer of them or a wider ring, check that
    // again.
    for (int i = 0; i < 9; ++i) {
        const float way = float(i) / 9 * 6.2832f;
        parts.push_back(Ball(Chest, colour, {.215f * std::sin(way), .335f, .175f * std::cos(way) - .01f},
            {.098f, .080f, .098f}, {0, glm::degrees(way), 0})
                .Segments(7, 5));
    }
    return parts;
}

// The key is the fighter's name, the same that MakeClips uses to find his file. Cape makes a
// single part and so stands in braces, while the other helpers already return a list.
const std::vector<Costume>& CostumesOf(const Fighter& fighter) {
    static const std::map<std::string, std::vector<Costume>> costumes = {
        {"spartacus",
            {{"centurion", {0, 0, 0x7a2fb8, 0x4a1c7c, 0xffc93f, 0xffd05a}, {Cape(Cloth)}},
                {"myrmidon", {0x8c5a3c, 0, 0x24304e, 0x182038, 0xff5a3c, 0x5f7088}, Pauldrons(Metal, Accent)}}},
        {"thor", {{"frost", {0xcfe4f8, 0xf4fbff, 0x3c8fd8, 0xeaf6ff, 0x8fe4ff, 0xb4d8f4}, Crown(.46f, .24f, Accent)},
                     {"smith", {0, 0x3a2a2c, 0x8a4a2c, 0x4a2c24, 0xff8a2c, 0x6c6a78}, Horns(.40f, .21f, Pale)}}},
        {"anubis", {{"pharaoh", {0x4a3a6c, 0x2c2248, 0xfff4d8, 0xd8a02c, 0xe8403c, 0xffd050}, Halo(.26f, Metal)},
                       {"sandstorm", {0xd0a068, 0xa87844, 0x7a4a34, 0xe8d0a0, 0x3cc0b0, 0xb87838}, Collar(Cloth2)}}},
        {"cupid", {{"imp", {0xe86a5a, 0x3a1c30, 0x3c2440, 0x281830, 0xffa02c, 0xb8a0c8}, Horns(.40f, .18f, Ink)},
                      {"prince", {0, 0x8a5a34, 0x3c6ad8, 0x24489c, 0xffd23c, 0xffd050}, Crown(.47f, .19f, Metal)}}},
        {"wukongjunior", {{"general", {0, 0x6a3a24, 0xd83a34, 0x8c1c28, 0xffd23c, 0xffc03c}, Banners(Cloth, Metal)},
                             {"snowy", {0xf0c8b0, 0xf4f4fc, 0x4a8ce0, 0x2c5ab0, 0xff7a9c, 0xd0e0f4}, Collar(Hair)}}},
        {"djinn",
            {{"night", {0x5a4ab8, 0xe0dcff, 0x241c48, 0x18a0c0, 0x5ae0ff, 0xc8d0e8}, Horns(.24f, .24f, Metal)},
                {"ember", {0xe85a2c, 0xffd86a, 0x5a1c24, 0x8c2c24, 0xffd23c, 0xd89040}, Pauldrons(Metal, Accent)}}},
        {"amaterasu",
            {{"eclipse", {0xd8c0d0, 0x14101f, 0x2c2440, 0x7a2ca8, 0xff5a8c, 0xc8c0e0}, Horns(.40f, .20f, Metal)},
                {"empress", {0, 0x5a2c1c, 0xf0407c, 0xffd86a, 0x3cc08c, 0xffd050}, Banners(Cloth2, Metal)}}},
        {"fenrir", {{"winter", {0xe8f0fc, 0xa8c0e0, 0x3c8fd8, 0x2c5ab0, 0x8fe4ff, 0xb4d8f4}, Collar(Pale)},
                       {"ironback", {0x5a4a54, 0x2c2430, 0xd8402c, 0x8c1c24, 0xff8a2c, 0x8a90a0}, Spines(Metal)}}},
        {"imoogi",
            {{"river", {0x2c9cd0, 0xd0f4ff, 0x2c4aa8, 0xd0f0ff, 0xffffff, 0xc8e0f4}, Spines(Hair)},
                {"magma", {0x4a3040, 0xff7a1c, 0xffb02c, 0xffc84a, 0xff4a1c, 0xd87830}, Pauldrons(Hair, Accent)}}},
        {"tonatiuh", {{"eclipse", {0x5a4a78, 0, 0x2c2450, 0xd8d0ff, 0xff4a6c, 0xb8b0d8}, {Cape(Cloth2)}},
                         {"jaguar", {0xc88a3c, 0, 0xf0b03c, 0x5a2c1c, 0x3cc08c, 0xd8b050}, Pauldrons(Pale, White)}}},
        {"athena", {{"victory", {0, 0xd8a050, 0xfffaf0, 0xffc02c, 0xffffff, 0xffd868}, Pauldrons(Metal, White)},
                       {"gorgon", {0x8cb87c, 0x2c5a3c, 0x2c3c48, 0x5a8c4a, 0xd8f05a, 0x9cb0a0}, Spines(Hair)}}},
        {"raijin",
            {{"festival", {0, 0x2c2440, 0xffffff, 0xe83a5a, 0x3ca0f0, 0xffc84a}, Collar(Cloth2)},
                {"storm", {0x4a5a9c, 0xd8f0ff, 0xffd23c, 0xb88a1c, 0x5ae0ff, 0xc0c8d8}, Pauldrons(Metal, Pale)}}},
        {"fujin",
            {{"typhoon", {0x5a7ab0, 0xf4fbff, 0x24304e, 0x182038, 0x5ae0ff, 0xb0bcd0}, Wings(White, Pale)},
                {"kite", {0xf0b088, 0xe84a34, 0xf4f0e0, 0xd83a34, 0x3ca0f0, 0xffc84a}, Banners(Accent, Leather)}}},
    };
    // A static list, because the method returns a reference: who has no entry gets this empty one,
    // which outlives the call.
    static const std::vector<Costume> none;
    const auto found = costumes.find(fighter.name);
    return found == costumes.end() ? none : found->second;
}

}  // namespace vorlan::art
