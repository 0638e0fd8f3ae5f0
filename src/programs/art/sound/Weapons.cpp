/*
 * Synthesises a swing and a hit for each weapon and footsteps on four grounds, each saved under a
 * numbered name. A table row holds a weapon's pitches, times and material, and MakeWeapon layers
 * filtered noise, a thump and struck partials from it into two mixes. MakeSteps does the same from
 * fixed numbers. MakeWeapons runs both three times with a growing pitch factor, so every sound
 * comes in three variants.
 */
#include "programs/art/sound/Instruments.h"
#include "programs/art/sound/Sounds.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>

namespace vorlan::art::sound {
namespace {

// Ratios of the partials to the first one. The table's spans only point into these arrays, so they
// must live as long as the table does.
constexpr float Blade[] = {1, 2.41f, 3.9f, 5.63f, 7.2f}, Iron[] = {1, 1.51f, 2.42f, 3.33f, 4.6f},
                Wood[] = {1, 2.57f, 4.95f, 8.1f};
constexpr float Skin[] = {1, 1.59f, 2.14f, 2.65f, 3.16f}, Glass[] = {1, 1.83f, 2.71f, 4.37f, 6.1f},
                Bronze[] = {1, 1.005f, 2.01f, 2.98f, 4.02f, 5.4f};
constexpr float Cord[] = {1, 2, 3, 4, 5, 6};

struct Weapon {
    std::string_view name;
    // The swing: air, then how often it cuts through it.
    float air, seconds;
    int cuts;
    // At 0 no hum is struck at all, and the swing gets no extra room for it to ring out.
    float hum;  // how much of the material sings in the air
    // The hit, over that of its strength: what it is made of.
    std::span<const float> material;
    // The note counts in semitones, since MakeWeapon adds 12 * log2(change) to it; ring is in
    // seconds.
    float note, ring, bright;
    float edge, weight;  // pitch of the crack and of the thump in Hz
};
constexpr Weapon Weapons[] = {
    {"sword", 3400, 0.2f, 1, 0.12f, Blade, 28, 0.4f, 0.75f, 5200, 190},
    {"hammer", 700, 0.42f, 1, 0, Iron, 3, 0.55f, 0.6f, 1500, 62},
    {"staff", 1500, 0.3f, 2, 0, Wood, 14, 0.14f, 0.6f, 2600, 150},
    {"bow", 4600, 0.16f, 1, 0.6f, Cord, -2, 0.3f, 0.7f, 3600, 240},
    {"fists", 1100, 0.15f, 1, 0, Skin, -14, 0.08f, 0.4f, 1200, 115},
    {"claws", 5200, 0.22f, 3, 0, Wood, 33, 0.05f, 0.8f, 4300, 170},
    {"spear", 2500, 0.24f, 1, 0.06f, Blade, 21, 0.2f, 0.5f, 4000, 210},
    {"drumsticks", 1900, 0.2f, 2, 0.1f, Skin, -9, 0.5f, 0.7f, 2200, 88},
    {"sack", 480, 0.5f, 1, 0, {}, 0, 0.3f, 0, 600, 75},
    {"obsidian", 1300, 0.36f, 1, 0.04f, Glass, 31, 0.3f, 0.9f, 6500, 78},
    {"mirror", 2900, 0.34f, 1, 0.3f, Bronze, 24, 0.9f, 0.7f, 3000, 260},
};

}  // namespace

static Tone Air(float pitch, float seconds) {
    // The low pass opens from 0.35 to 1.35 times the pitch at the middle and closes again: for the
    // sword's 3400 that is 1190 to 4590 Hz. The high pass runs twice to cut more steeply.
    Tone air = Tone(seconds)
                   .Noise()
                   .LowPass([=](float place) { return pitch * (0.35f + std::sin(place * 3.1416f)); })
                   .HighPass(pitch * 0.5f)
                   .HighPass(pitch * 0.5f);
    // The root moves the loudest point forward to a quarter of the time, where sqrt(0.25) is 0.5.
    // Near the end the sine can dip just below zero, so the exponent has to stay a whole number or
    // pow gives NaN.
    return air.Times([](float place) { return std::pow(std::sin(std::sqrt(place) * 3.1416f), 2.0f); });
}
static Tone Edge(float pitch, float seconds) {
    return Tone(seconds).Noise(4).LowPass(Steady(pitch * 1.5f)).HighPass(pitch * 0.6f).Drive(3).Shape(0.0004f, 2.5f);
}
static Tone Weight(float pitch, float seconds) {
    // The pitch drops quickly from 2.3 times the given one to about 0.7 times: the hammer's 62 Hz
    // starts near 143 and ends near 43.
    return Tone(seconds)
        .Sine([=](float place) { return pitch * (0.7f + 1.6f * std::exp(-place * 7)); })
        .Shape(0.001f, 2.4f)
        .Drive(2);
}

static void MakeWeapon(
    const Weapon& weapon, float change, const std::string& number, const std::filesystem::path& folder) {
    const Body body{.level = 1, .seconds = weapon.ring, .bright = weapon.bright, .partials = weapon.material};
    // Turns the factor into semitones, so that the material shifts along with the noise: 1.07 adds
    // about 1.17.
    const float note = weapon.note + 12 * std::log2(change);
    const std::string name(weapon.name);

    // A humming weapon needs room for its whole ring: the sword gets 0.2 + 0.4 seconds, the hammer
    // only 0.42 + 0.1.
    Mix swing(folder / (name + "_swing_" + number), weapon.seconds + std::max(weapon.hum > 0 ? weapon.ring : 0, 0.1f));
    for (int i = 0; i < weapon.cuts; ++i) {
        const float seconds = weapon.seconds / float(weapon.cuts);
        // Cuts share the time, overlap by a twentieth and climb in pitch. The staff's two last
        // 0.1575 seconds each, start at 0 and 0.15, and use 1500 and 1725 Hz.
        swing.Add(Air(weapon.air * change * (1 + 0.15f * float(i)), seconds * 1.05f), seconds * float(i));
    }
    if (weapon.hum > 0)
        swing.Add(
            Strike(body, note).Shape(0.03f, 1), weapon.name == "bow" ? 0 : weapon.seconds * 0.25f, weapon.hum * 0.5f);
    swing.SaveAt(-21);

    Mix hit(folder / (name + "_hit_" + number), std::max(weapon.ring, 0.2f) + 0.05f);
    for (int i = 0; i < weapon.cuts; ++i) hit.Add(Edge(weapon.edge * change, 0.07f), 0.022f * float(i), i ? 0.6f : 1);
    hit.Add(Weight(weapon.weight * change, 0.2f), 0, 0.35f);
    // A weapon without material has no partials to strike. It must have a hum of 0 too, as the
    // swing above strikes the body without asking.
    if (weapon.material.empty()) hit.Add(Air(weapon.air * 2, 0.3f), 0, 1.5f);  // it bursts open
    else hit.Add(Strike(body, note), 0, 0.7f);
    hit.SaveAt(-19);
}

static void MakeSteps(float change, const std::string& number, const std::filesystem::path& folder) {
    constexpr float Loudness = -27;
    Mix stone(folder / ("step_stone_" + number), 0.12f);
    stone.Add(Edge(1500 * change, 0.035f), 0, 0.8f);
    stone.Add(Weight(105 * change, 0.08f), 0, 0.4f);
    stone.SaveAt(Loudness);

    Mix wood(folder / ("step_wood_" + number), 0.2f);
    wood.Add(Edge(700 * change, 0.03f), 0, 0.35f);
    wood.Add(
        Strike({.level = 0.6f, .seconds = 0.16f, .bright = 0.45f, .partials = Wood}, -7 + 12 * std::log2(change)), 0);
    wood.SaveAt(Loudness);

    Mix snow(folder / ("step_snow_" + number), 0.22f);
    // The power crowds the starts towards the front: grain 13 of 26 already begins at about 0.05
    // of the 0.15 seconds. As 7 and 13 share no factor, i * 7 % 13 visits all 13 pitch steps
    // before it repeats.
    for (int i = 0; i < 26; ++i)  // grains that break under the foot, most of them at once
        snow.Add(Edge(1900 * change + 90 * float(i * 7 % 13), 0.012f), 0.15f * std::pow(float(i) / 26, 1.6f),
            0.5f * (1 - float(i) / 30), Chance() * 0.3f);
    snow.Add(Tone(0.12f).Noise().LowPass(Steady(500)).Shape(0.004f, 2), 0, 0.8f);
    snow.SaveAt(Loudness);

    Mix water(folder / ("step_water_" + number), 0.35f);
    water.Add(
        Tone(0.22f).Noise().LowPass([](float place) { return 5000 - 3800 * place; }).HighPass(500).Shape(0.003f, 2.5f),
        0, 0.8f);
    for (int i = 0; i < 5; ++i) {  // drops
        // Mixes the order of the pitches, so that the drops don't climb like a scale: 520, 1030,
        // 690, 1200, 860 before the change. Each then glides up to twice its pitch.
        const float pitch = (520 + 170 * float(i * 3 % 5)) * change;
        water.Add(Tone(0.06f).Sine([=](float place) { return pitch * (1 + place); }).Shape(0.004f, 2),
            0.03f + 0.045f * float(i), 0.4f, Chance() * 0.5f);
    }
    water.SaveAt(Loudness);
}

void MakeWeapons(const std::filesystem::path& folder) {
    for (int i = 0; i < 3; ++i) {
        const float change = 1 + 0.07f * float(i);
        const std::string number = std::to_string(i + 1);
        for (const Weapon& weapon : Weapons) MakeWeapon(weapon, change, number, folder);
        MakeSteps(change, number, folder);
    }
}

}  // namespace vorlan::art::sound
