#include "programs/art/sound/Sounds.h"
#include "programs/art/sound/Synth.h"

#include <cmath>
#include <functional>
#include <numbers>
#include <string>

namespace vorlan::art::sound {

// From silence to silence, loudest in the middle.
static float Swell(float place) { return std::sin(place * std::numbers::pi_v<float>); }

static Tone Wind(float pitch, float seconds) {
    return Tone(seconds)
        .Noise(2)
        .LowPass([=](float place) { return pitch * (0.5f + 2.5f * Swell(std::sqrt(place))); })
        .HighPass(pitch * 0.5f)
        .Times([](float place) { return Swell(std::sqrt(place)); });
}

// Air pushed ahead, and what whistles in it.
static void Gust(Mix& mix) {
    mix.Add(Wind(700, 0.7f), 0);
    mix.Add(Wind(1500, 0.45f), 0.08f, 0.5f, 0.4f);
    mix.Add(Tone(0.6f).Sine(Slide(620, 1150)).Times([](float place) { return Swell(place * place); }), 0.05f, 0.1f);
}

// Twice round the head, from ear to ear.
static void Whirl(Mix& mix) {
    for (int i = 0; i < 5; ++i)
        mix.Add(Wind(520 + 110 * float(i), 0.34f), 0.13f * float(i), 0.8f, i % 2 ? 0.7f : -0.7f);
}

// It breathes in, and closes.
static void Gulp(Mix& mix) {
    auto grows = [](float place) { return 0.25f + 0.75f * place * place * place; };
    mix.Add(Tone(0.26f).Noise(2).LowPass(Slide(500, 4200)).HighPass(300).Times(grows), 0);
    mix.Add(Thump(130, 0.2f), 0.25f, 0.9f);
    mix.Add(Tone(0.14f).Sine(Slide(520, 130)).Shape(0.005f, 1.5f), 0.27f, 0.6f);
}

// A harp that runs up a scale without a home: nobody knows where it ends.
static void Wish(Mix& mix) {
    for (int i = 0; i < 9; ++i)
        mix.Add(Tone(0.6f).Pluck(466 * std::exp2(float(i) / 6), 0.7f), 0.045f * float(i), 0.5f, float(i) / 8 - 0.5f);
    mix.Add(Bell(1865, 0.7f), 0.42f, 0.3f);
    mix.Echo(0.5f, 0.5f);
}

// Light on bronze, which begins to hum.
static void Mirror(Mix& mix) {
    mix.Add(Bell(2093, 0.4f), 0, 0.35f);
    for (float pitch : {523.0f, 527.0f, 1244.0f})
        mix.Add(Tone(0.9f).Sine(Steady(pitch)).Times([](float place) { return Swell(std::sqrt(place)); }), 0, 0.3f);
    mix.Echo(0.4f, 0.4f);
}

// Grains by the thousand, and the ground they come from.
static void Sand(Mix& mix) {
    auto grains = [](float place) { return (Chance() > 0.4f ? 1.0f : 0.2f) * Swell(std::sqrt(place)); };
    mix.Add(Tone(0.6f).Noise(2).LowPass(Slide(8000, 2200)).HighPass(1600).Times(grains), 0);
    mix.Add(Thump(75, 0.3f), 0, 0.5f);
}

// Out of a puff comes one more of him, and is pleased.
static void Split(Mix& mix) {
    mix.Add(Wind(1300, 0.2f), 0);
    mix.Add(Thump(210, 0.12f), 0, 0.5f);
    for (float at : {0.09f, 0.2f}) mix.Add(Tone(0.1f).Sine(Slide(560, 1350)).Shape(0.01f, 1.5f), at, 0.4f);
}

// A throat as long as a river.
static void Awaken(Mix& mix) {
    auto mouth = [](float place) { return 260 + 1700 * Swell(std::sqrt(place)); };
    auto trembles = [](float place) { return Swell(std::sqrt(place)) * (0.75f + 0.25f * std::sin(place * 190)); };
    mix.Add(Tone(1.5f).Saw(55).Saw(58.5f).Saw(83).Noise(0.8f).LowPass(mouth).Drive(4).Times(trembles), 0);
    mix.Add(Thump(48, 0.9f), 0, 0.7f);
    mix.Echo(0.7f, 0.8f);
}

// Everything is quiet and bright, and then it is noon.
static void Noon(Mix& mix) {
    for (float pitch : {220.0f, 277.2f, 329.6f, 440.0f})
        mix.Add(Tone(1.3f).Saw(pitch).Saw(pitch * 1.006f).LowPass(Slide(500, 7000)).Shape(0.12f, 1.3f), 0, 0.3f);
    mix.Add(Tone(1.2f).Noise(2).LowPass(Slide(5000, 300)).Shape(0.01f, 1.8f).Drive(3), 0.05f, 0.7f);
    mix.Add(Thump(52, 0.9f), 0.05f, 0.9f);
    mix.Echo(0.6f, 0.8f);
}

// Two notes, as an owl says them.
static void Owl(Mix& mix) {
    for (auto [at, from, to] : {std::array{0.0f, 380.0f, 440.0f}, {0.22f, 430.0f, 330.0f}})
        mix.Add(Tone(0.24f).Sine(Slide(from, to)).Sine(Slide(from * 2, to * 2), 0.15f).Noise(0.05f).Times(Swell), at);
    mix.Echo(0.3f, 0.4f);
}

void MakeTricks(const std::filesystem::path& folder) {
    struct Trick {
        const char* name;
        float seconds, loudness;
        void (*recipe)(Mix&);
    };
    constexpr Trick Tricks[] = {{"gust", 0.8f, -19, Gust}, {"whirl", 0.95f, -19, Whirl}, {"gulp", 0.5f, -18, Gulp},
        {"wish", 1.3f, -20, Wish}, {"mirror", 1.1f, -21, Mirror}, {"sand", 0.7f, -21, Sand},
        {"split", 0.4f, -20, Split}, {"awaken", 2, -16, Awaken}, {"noon", 1.8f, -16, Noon}, {"owl", 0.7f, -20, Owl}};
    for (const Trick& trick : Tricks) {
        Mix mix(folder / trick.name, trick.seconds);
        trick.recipe(mix);
        mix.SaveAt(trick.loudness);
    }
    MakeHowl(folder);
}

}  // namespace vorlan::art::sound
