/*
 * Builds the game's sound effects out of noise, sines, saws, bells and thumps. The first few
 * functions make the tones that many effects share, and the saving one opens a mix of a given
 * length, lets a recipe fill it and writes it under a name. The rest are recipes, grouped by what
 * happens in the game. Blows and steps come in numbered versions with shifted pitches, so that
 * repeating them doesn't tire the ear, and loops use tones a second longer than their mix.
 */
#include "programs/art/sound/Sounds.h"

#include "programs/art/sound/Synth.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace vorlan::art::sound {

static Tone Crack(float cutoff, float seconds) {
    // The low pass closes to a fifth of where it began, so the noise starts bright and ends dull.
    return Tone(seconds).Noise().LowPass(Slide(cutoff, cutoff * 0.2f)).HighPass(180).Shape(0.001f, 4);
}
// The edge of a blow. Small speakers play nothing else of it.
static Tone Snap(float pitch, float seconds) {
    // Noise is kept only from 0.7 to 1.5 times the pitch, so that it has a colour but no note. The
    // drive then makes this narrow band loud.
    return Tone(seconds).Noise(4).LowPass(Steady(pitch * 1.5f)).HighPass(pitch * 0.7f).Drive(3).Shape(0.0005f, 2);
}
// Many people at once: a few hundred short breaths of different pitch.
static Tone Crowd(float seconds, float excitement) {
    Tone crowd(seconds);
    for (int i = 0; i < 26; ++i) {
        // The remainders of 13 and 5 never repeat as a pair within 26 voices, so no two share a
        // pitch. They lie between 170 and 439 Hz before excitement, which at 1 raises them by 12
        // percent.
        float pitch = 170 + 11.0f * float(i % 13) + 37.0f * float(i % 5);
        Tone voice = Tone(seconds);
        voice.Saw(pitch * (1 + excitement * 0.12f)).Noise(0.8f).LowPass(Steady(700 + 40.0f * float(i))).HighPass(240);
        const float sway = float(i) * 1.7f;
        // Each voice swells at a speed and from a point of its own, between 0.2 and 1. In step
        // they would sound like one pulsing voice.
        voice.Times([=](float place) { return 0.6f + 0.4f * std::sin(place * (9 + sway * 0.3f) + sway); });
        // The division keeps the sum about as loud as one voice. All voices have the crowd's
        // length, so one index serves both.
        for (size_t k = 0; k < crowd.samples.size(); ++k) crowd.samples[k] += voice.samples[k] / 26;
    }
    return crowd;
}

// Goes on without a seam when its last second runs into the first one of its mix.
static Tone Endless(Tone tone, float second) {
    // The parameter is one second as a share of the tone, so 1/9 for nine seconds. Where the end
    // overlaps the beginning, the two squares add up to 1, which keeps noise equally loud
    // throughout the seam.
    return tone.Times([=](float place) { return std::sqrt(std::min({1.0f, place / second, (1 - place) / second})); });
}

static void Save(const std::filesystem::path& folder, const std::string& name, float seconds, float loudest,
    const std::function<void(Mix&)>& recipe) {
    Mix mix(folder / name, seconds);
    // The recipe runs before this returns, so it may capture its caller's variables by reference.
    recipe(mix);
    mix.Save(loudest);
}

static void MakeBlows(const std::filesystem::path& folder) {
    for (int i = 0; i < 3; ++i) {
        // Three versions at 1, 1.08 and 1.16 times the pitch, numbered from one.
        const float change = 1 + 0.08f * float(i);
        const std::string number = std::to_string(i + 1);
        Save(folder, "swing_" + number, 0.24f, 0.45f, [=](Mix& mix) { mix.Add(Whoosh(2300 * change, 0.2f), 0); });
        Save(folder, "swing_heavy_" + number, 0.42f, 0.6f, [=](Mix& mix) {
            mix.Add(Whoosh(1100 * change, 0.38f), 0);
            mix.Add(Whoosh(500 * change, 0.4f), 0, 0.7f);
        });
        Save(folder, "hit_light_" + number, 0.22f, 0.65f, [=](Mix& mix) {
            // Two layers of noise give the edge and two thumps the weight. Stronger blows use the
            // same plan with lower pitches and longer tones, and the heavy one adds a tail of
            // noise and an echo.
            mix.Add(Snap(2400 * change, 0.12f), 0);
            mix.Add(Snap(4300 * change, 0.05f), 0, 0.9f);
            mix.Add(Thump(330 * change, 0.1f), 0, 0.4f);
            mix.Add(Thump(150 * change, 0.14f), 0, 0.5f);
        });
        Save(folder, "hit_medium_" + number, 0.34f, 0.75f, [=](Mix& mix) {
            mix.Add(Snap(1900 * change, 0.2f), 0, 1.2f);
            mix.Add(Snap(4000 * change, 0.07f), 0, 1.1f);
            mix.Add(Thump(270 * change, 0.16f), 0, 0.5f);
            mix.Add(Thump(110 * change, 0.24f), 0, 0.7f);
            mix.Add(Crack(1500 * change, 0.25f), 0.01f, 0.5f);
        });
        Save(folder, "hit_heavy_" + number, 0.8f, 0.85f, [=](Mix& mix) {
            mix.Add(Snap(1500 * change, 0.34f), 0, 1.4f);
            mix.Add(Snap(3600 * change, 0.11f), 0, 1.5f);
            mix.Add(Thump(80 * change, 0.5f), 0.005f, 1);
            mix.Add(Tone(0.6f).Noise(2).LowPass(Slide(3400, 200)).Shape(0.004f, 2.5f).Drive(3), 0.01f, 0.8f);
            mix.Echo(0.5f, 0.35f);
        });
    }
}

static void MakeMoves(const std::filesystem::path& folder) {
    for (int i = 0; i < 4; ++i) {
        const float change = 1 + 0.08f * float(i);
        const std::string number = std::to_string(i + 1);
        Save(folder, "jump_" + number, 0.26f, 0.4f, [=](Mix& mix) {
            mix.Add(Whoosh(1500 * change, 0.22f), 0, 0.7f);
            // The tone rises with the jump. The second jump in the air, below, starts and ends
            // higher, so that the two can be told apart.
            mix.Add(Tone(0.16f).Sine(Slide(220 * change, 520 * change)).Shape(0.01f, 2), 0, 0.35f);
        });
        Save(folder, "land_" + number, 0.2f, 0.45f, [=](Mix& mix) {
            mix.Add(Thump(90 * change, 0.16f), 0, 0.5f);
            mix.Add(Snap(900 * change, 0.14f), 0, 0.8f);
        });
    }
    Save(folder, "air_jump", 0.3f, 0.45f, [](Mix& mix) {
        mix.Add(Whoosh(2200, 0.26f), 0, 0.7f);
        mix.Add(Tone(0.2f).Sine(Slide(360, 900)).Shape(0.01f, 2), 0, 0.35f);
    });
    Save(folder, "shield_up", 0.3f, 0.4f, [](Mix& mix) {
        // The second sine stays about a fifth above the first one all the way up.
        mix.Add(Tone(0.28f).Sine(Slide(300, 700)).Sine(Slide(452, 1050), 0.5f).Shape(0.03f, 1.5f), 0);
    });
    Save(folder, "shield_hit", 0.45f, 0.65f, [](Mix& mix) {
        mix.Add(Bell(620, 0.4f), 0, 0.6f);
        mix.Add(Bell(2480, 0.25f), 0, 0.5f);
        mix.Add(Crack(6200, 0.08f), 0, 1.2f);
    });
    Save(folder, "shield_break", 1.0f, 0.85f, [](Mix& mix) {
        // Multiplying by 7 within 11 scatters the pitches: 1500, 3110, 2190, 3800 and so on. In
        // order they would make a scale and not splinters. The last one starts at 0.39 seconds and
        // still ends within the mix.
        for (int i = 0; i < 14; ++i)
            mix.Add(Bell(1500 + 230.0f * float(i * 7 % 11), 0.4f), 0.03f * float(i), 0.35f, i % 2 ? 0.5f : -0.5f);
        mix.Add(Crack(8000, 0.4f), 0, 1.2f);
        mix.Add(Thump(90, 0.3f), 0, 0.8f);
    });
    Save(folder, "shield_waits", 2, 0.16f, [](Mix& mix) {  // glass that is rubbed
        // The pitch also serves as the starting point of the swell, so that the three tones don't
        // grow and fade together.
        for (float pitch : {880.0f, 1320.0f, 2637.0f})
            mix.Add(Endless(Tone(3).Sine(Steady(pitch)).Times([=](float place) {
                return 0.6f + 0.4f * std::sin(place * 40 + pitch);
            }),
                        1 / 3.0f),
                0, 0.4f);
    });
    Save(folder, "roll", 0.34f, 0.4f, [](Mix& mix) {  // cloth, and a shoulder on the floor
        mix.Add(Tone(0.3f).Noise(2).LowPass(Slide(2600, 900)).HighPass(500).Shape(0.05f, 1.4f), 0);
        mix.Add(Thump(140, 0.12f), 0.09f, 0.5f);
    });
    Save(folder, "smoke", 0.5f, 0.45f, [](Mix& mix) {  // a lamp that exhales
        // The filter opens here, where the roll's closes: air that streams out and not cloth that
        // comes to rest.
        mix.Add(Tone(0.46f).Noise(2).LowPass(Slide(900, 5200)).HighPass(400).Shape(0.09f, 1.6f), 0);
        mix.Add(Tone(0.3f).Sine(Slide(240, 120)).Shape(0.02f, 2), 0, 0.4f);
    });
    Save(folder, "grab", 0.2f, 0.5f, [](Mix& mix) {
        mix.Add(Snap(1700, 0.06f), 0);
        mix.Add(Thump(190, 0.12f), 0.03f, 0.5f);
    });
}

static void MakeEvents(const std::filesystem::path& folder) {
    Save(folder, "knock_out", 1.9f, 0.85f, [](Mix& mix) {
        mix.Add(Snap(1400, 0.5f), 0, 1.5f);
        mix.Add(Thump(62, 1.0f), 0, 0.9f);
        mix.Add(Tone(1.5f).Noise(2).LowPass(Slide(9000, 500)).HighPass(120).Shape(0.003f, 2).Drive(3), 0, 0.9f);
        mix.Add(Tone(1.1f).Sine(Slide(1400, 180)).Sine(Slide(2100, 270), 0.4f).Shape(0.01f, 1.2f), 0.03f, 0.5f);
        // Each bell is a fourth above the last, from 1175 to about 3730 Hz.
        for (int i = 0; i < 5; ++i)
            mix.Add(Bell(1175 * std::pow(1.335f, float(i)), 0.7f), 0.1f + 0.05f * float(i), 0.16f);
        mix.Echo(0.9f, 0.9f);
    });
    Save(folder, "thunder", 1.2f, 0.85f, [](Mix& mix) {
        // The squares within 7 give 0, 1, 4, 2 and 2, so the cracks fall unevenly, and two of them
        // together.
        for (int i = 0; i < 5; ++i) mix.Add(Crack(9000, 0.09f), 0.045f * float(i * i % 7), 0.9f);
        mix.Add(Tone(1.1f).Noise().LowPass(Slide(900, 90)).Shape(0.01f, 1.8f).Drive(4), 0.04f, 0.9f);
    });
    Save(folder, "explosion", 1.6f, 0.75f, [](Mix& mix) {
        mix.Add(Snap(1100, 0.4f), 0, 1.3f);
        mix.Add(Tone(1.5f).Noise(2).LowPass(Slide(6000, 250)).HighPass(70).Shape(0.004f, 1.7f).Drive(4), 0);
        mix.Add(Thump(55, 0.9f), 0, 0.8f);
        mix.Echo(0.6f, 0.7f);
    });
    Save(folder, "shot", 0.3f, 0.6f, [](Mix& mix) {
        mix.Add(Tone(0.24f).Saw(330).Sine(Slide(1900, 240)).LowPass(Slide(6000, 700)).Shape(0.001f, 2.6f), 0);
        mix.Add(Snap(2600, 0.05f), 0, 0.8f);
    });
    Save(folder, "flight", 0.7f, 0.3f, [](Mix& mix) {  // something thin cuts the air
        // About 35 flutters a second, while the whole fades out evenly.
        auto flutters = [](float place) { return (0.7f + 0.3f * std::sin(place * 150)) * (1 - place); };
        mix.Add(Tone(0.68f).Noise(2).LowPass(Slide(5200, 2600)).HighPass(2100).Times(flutters), 0);
    });
    Save(folder, "fire", 3, 0.3f, [](Mix& mix) {
        mix.Add(Endless(Tone(4).Noise(2).LowPass(Steady(700)).HighPass(120), 1 / 4.0f), 0, 0.7f);
        // The crackles come at a steady pace, but pitch, level and side run through cycles of
        // different length, which hides it. The last one ends at 2.955 seconds, just before the
        // loop does.
        for (int i = 0; i < 46; ++i)
            mix.Add(Snap(2600 + 90.0f * float(i * 17 % 23), 0.03f), 0.065f * float(i),
                0.3f + 0.4f * float(i * 7 % 5) / 5, float(i % 5) / 4 - 0.5f);
    });
    Save(folder, "charged", 0.8f, 0.5f, [](Mix& mix) {  // he is ready, and wants everybody to know
        // Steps of a major third, so the fourth bell is an octave above the first.
        for (int i = 0; i < 4; ++i) mix.Add(Bell(1175 * std::pow(1.26f, float(i)), 0.5f), 0.05f * float(i), 0.5f);
        mix.Add(Tone(0.5f).Noise(2).LowPass(Slide(2500, 7000)).HighPass(2000).Shape(0.2f, 1.5f), 0, 0.3f);
        mix.Echo(0.4f, 0.4f);
    });
    Save(folder, "pick_up", 0.3f, 0.45f, [](Mix& mix) {
        mix.Add(Bell(880, 0.2f), 0, 0.6f);
        mix.Add(Bell(1320, 0.22f), 0.07f, 0.6f);
    });
    Save(folder, "chest", 2.4f, 0.7f, [](Mix& mix) {  // it shakes, springs open, and shines
        constexpr float Opens = 0.8f;
        // The gaps shrink from 0.17 to 0.07 seconds while the knocks get higher and louder, until
        // the lid opens at 0.8.
        for (float at : {0.0f, 0.17f, 0.33f, 0.46f, 0.57f, 0.66f, 0.73f})
            mix.Add(Thump(150 + 130 * at, 0.12f), at, 0.25f + 0.4f * at, at < 0.4f ? -0.3f : 0.3f);
        mix.Add(Thump(85, 0.35f), Opens, 1);
        const float notes[] = {587, 880, 988, 1175, 1760};
        for (int i = 0; i < 5; ++i) mix.Add(Bell(notes[i], 1.1f), Opens + 0.07f * float(i), 0.4f);
        mix.Echo(0.5f, 0.5f);
    });
    Save(folder, "heal", 1.0f, 0.5f, [](Mix& mix) {
        const float notes[] = {523, 659, 784, 1047};
        for (int i = 0; i < 4; ++i) mix.Add(Bell(notes[i], 0.6f), 0.09f * float(i), 0.5f);
        mix.Echo(0.6f, 0.6f);
    });
    Save(folder, "count", 0.35f, 0.6f, [](Mix& mix) {
        mix.Add(Bell(440, 0.3f), 0);
        mix.Add(Thump(110, 0.15f), 0, 0.7f);
    });
    Save(folder, "go", 1.1f, 0.85f, [](Mix& mix) {
        // A major chord that begins on the note of the count. The second saw is half a percent
        // higher, which makes the lowest pair beat about twice a second.
        for (float pitch : {440.0f, 554.4f, 659.3f, 880.0f})
            mix.Add(Tone(0.9f).Saw(pitch).Saw(pitch * 1.005f).LowPass(Slide(5000, 700)).Shape(0.01f, 1.6f), 0, 0.4f);
        mix.Add(Thump(70, 0.4f), 0, 1.2f);
        mix.Echo(0.6f, 0.6f);
    });
    Save(folder, "click", 0.08f, 0.35f,
        [](Mix& mix) { mix.Add(Tone(0.06f).Sine(Slide(900, 600)).Shape(0.001f, 3), 0); });
    Save(folder, "back", 0.1f, 0.35f, [](Mix& mix) { mix.Add(Tone(0.09f).Sine(Slide(600, 380)).Shape(0.001f, 3), 0); });
}

static void MakePlaces(const std::filesystem::path& folder) {
    Save(folder, "crowd", 8, 0.35f, [](Mix& mix) { mix.Add(Endless(Crowd(9, 0), 1 / 9.0f), 0); });
    Save(folder, "ambience_fang", 16, 0.3f, [](Mix& mix) {  // wind, chains that creak, ice that cracks far away
        for (float pan : {-0.6f, 0.6f}) {
            // The cutoff wanders between 160 and 680 Hz and so never goes below the high pass: at
            // its lowest hardly anything is left of the wind. The side shifts the gusts, so that
            // left and right don't blow alike.
            auto gust = [=](float place) { return 420 + 260 * std::sin(place * 19 + pan) * std::sin(place * 7); };
            mix.Add(Endless(Tone(17).Noise(2).LowPass(gust).HighPass(160), 1 / 17.0f), 0, 1, pan);
        }
        for (float at : {3.1f, 3.35f, 9.4f, 14.2f}) mix.Add(Bell(640 + 40 * at, 0.5f), at, 0.035f, 0.4f);
        for (float at : {5.2f, 5.26f, 11.7f}) mix.Add(Snap(2600, 0.12f), at, 0.1f, -0.5f);
        mix.Echo(0.6f, 1.2f);
    });
    Save(folder, "ambience_lake", 16, 0.25f, [](Mix& mix) {  // water, cranes, a temple bell across the lake
        // A squared sine gives six waves in 17 seconds, between half and full loudness, so the
        // water never falls silent.
        auto wave = [](float place) { return 0.5f + 0.5f * std::pow(std::sin(place * 3.1416f * 6), 2.0f); };
        mix.Add(Endless(Tone(17).Noise().LowPass(Steady(1100)).HighPass(350).Times(wave), 1 / 17.0f), 0);
        // Two saws 10 Hz apart beat ten times a second, which makes the rattle in a crane's call.
        for (float at : {4.3f, 4.7f, 5.0f, 12.6f, 13.0f})
            mix.Add(Tone(0.3f).Saw(720).Saw(730).LowPass(Slide(2600, 1500)).Shape(0.05f, 1.5f), at, 0.09f, 0.6f);
        mix.Add(Bell(176, 5), 8, 0.35f, -0.4f);
        mix.Echo(0.8f, 1.5f);
    });
    Save(folder, "crowd_cheer", 3, 0.6f, [](Mix& mix) {
        // The root moves the peak of the curve to the first quarter: the cheer bursts out and
        // takes its time to fade.
        mix.Add(
            Crowd(2.9f, 1).Times([](float place) { return std::pow(std::sin(std::sqrt(place) * 3.1416f), 0.8f); }), 0);
        // Claps. As 37 and 90 share no divisor, each of the 90 moments is used once, from 0.2 to
        // 2.6 seconds. The jumbled order keeps the claps from wandering from left to right.
        for (int i = 0; i < 90; ++i)
            mix.Add(Crack(3000, 0.03f), 0.2f + 0.027f * float(i * 37 % 90), 0.12f, float(i % 7) / 3 - 1);
    });
    // Negative excitement lowers the voices by about a tenth, and half a sine lets them swell and
    // sink once.
    Save(folder, "crowd_gasp", 1.4f, 0.5f,
        [](Mix& mix) { mix.Add(Crowd(1.3f, -0.8f).Times([](float place) { return std::sin(place * 3.1416f); }), 0); });
}

void MakeSounds(const std::filesystem::path& folder) {
    MakeBlows(folder);
    MakeMoves(folder);
    MakeEvents(folder);
    MakePlaces(folder);
}

// The rarer the longer it shines.
void MakeRarities(const std::filesystem::path& folder) {
    const auto shine = [&](const char* name, float seconds, std::vector<float> notes) {
        Save(folder, std::string("rarity_") + name, seconds, 0.6f, [&](Mix& mix) {
            // The number of notes sets everything else: one note rings 0.62 seconds with an echo
            // of 0.1, four ring 0.98 seconds with 0.4. The notes must fit the seconds given beside
            // them.
            for (size_t i = 0; i < notes.size(); ++i)
                mix.Add(
                    Bell(notes[i], 0.5f + 0.12f * float(notes.size())), 0.06f * float(i), 0.45f, i % 2 ? 0.3f : -0.3f);
            mix.Echo(0.1f * float(notes.size()), 0.4f);
        });
    };
    shine("common", 0.7f, {880});
    shine("rare", 1.1f, {880, 1175});
    shine("epic", 1.6f, {659, 988, 1319, 1568});
    Save(folder, "rarity_legendary", 3, 0.85f, [](Mix& mix) {  // the theme's leap, and everybody cheers
        mix.Add(Thump(55, 0.9f), 0, 1);
        // The first two are a fifth apart, as are the theme's first two notes.
        const float notes[] = {294, 440, 587, 880, 1175, 1760, 2349};
        for (int i = 0; i < 7; ++i) mix.Add(Bell(notes[i], 1.8f), 0.05f * float(i), 0.4f, i % 2 ? 0.4f : -0.4f);
        mix.Add(Crowd(2.2f, 1).Shape(0.3f, 1), 0.1f, 0.5f);
        mix.Echo(0.6f, 0.7f);
    });
    Save(folder, "hush", 1.5f, 0.5f, [](Mix& mix) {  // a heart, and something that rises
        // Beats in pairs. The pairs start 0.62 and then 0.54 seconds apart, so the heart gets
        // faster.
        for (float at : {0.0f, 0.16f, 0.62f, 0.78f, 1.16f, 1.28f}) mix.Add(Thump(62, 0.2f), at, 0.8f);
        // Rises by two octaves. The squared place keeps it faint at first and loudest at the very
        // end.
        mix.Add(Tone(1.45f).Sine(Slide(110, 440)).Times([](float place) { return place * place; }), 0, 0.3f);
    });
}

}  // namespace vorlan::art::sound
