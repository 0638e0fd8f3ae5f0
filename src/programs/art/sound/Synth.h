#pragma once

#include <cmath>
#include <filesystem>
#include <functional>
#include <numbers>
#include <vector>

// Sounds made of waves and noise.
namespace vorlan::art::sound {

constexpr float Frequency = 48000;  // samples a second, as the game plays them: others would lose a few on loading
constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

float Chance();  // -1 to 1; each sound has its own row, the same every time

// One voice. Times are in seconds.
class Tone {
public:
    explicit Tone(float seconds) : samples(size_t(seconds * Frequency)) {}

    // Each fills or changes all of it and gives itself back. Functions take a place from 0 to 1.
    Tone& Sine(std::function<float(float)> pitch, float level = 1);
    Tone& Saw(float pitch, float level = 1);
    Tone& Noise(float level = 1);
    Tone& Pluck(float pitch, float brightness, float level = 1);  // a string
    Tone& LowPass(std::function<float(float)> cutoff);
    Tone& HighPass(float cutoff);
    Tone& Shape(float attack, float curve);  // rises for `attack` seconds, then falls: the higher the curve, the faster
    Tone& Drive(float amount);               // warm distortion
    Tone& Times(std::function<float(float)> level);

    std::vector<float> samples;
};

inline auto Steady(float value) {
    return [=](float) { return value; };
}
inline auto Slide(float from, float to) {
    return [=](float place) { return from * std::pow(to / from, place); };
}

// What many sounds are made of.
Tone Thump(float pitch, float seconds);
Tone Whoosh(float pitch, float seconds);
Tone Bell(float pitch, float seconds);

// What is written to a file. Its tones are made after it, with the row of chances that its name begins.
class Mix {
public:
    Mix(std::filesystem::path name, double seconds);  // without .ogg

    void Add(const Tone& tone, float at, float level = 1, float pan = 0);  // beyond the end it wraps round, for loops
    void Add(const Mix& other);
    void Echo(float level, float seconds);  // a room; wraps round too
    void Save(float loudest);
    void SaveAt(float loudness);  // as loud as that to the ear, in LUFS (EBU R128)

private:
    float Loudness() const;
    void Write() const;

    std::filesystem::path name;
    std::vector<float> left, right;
};

}  // namespace vorlan::art::sound
