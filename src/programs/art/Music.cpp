/*
 * Composes two pieces of music from short tables of numbers and saves them as sound files. The
 * functions at the top each make one note or beat of an instrument as a Tone; Play walks through
 * the bars of a Piece, adds chords, bass, broken chords and drums to one Mix, then lays the melody
 * over it. Chords and melody are steps of the piece's own Scale, so the same accompaniment fits
 * any scale.
 */
#include "programs/art/Sounds.h"
#include "programs/art/Synth.h"

#include <cmath>
#include <initializer_list>
#include <string_view>
#include <vector>

namespace vorlan::art {
namespace {

// Half tones from middle C.
float Pitch(float note) { return 261.63f * std::pow(2.0f, note / 12); }

// Notes of a scale by their step; beyond its end it goes on an octave higher.
class Scale {
public:
    // At least one step is needed, as Note divides by their count.
    Scale(float root, std::initializer_list<float> steps) : root(root), steps(steps) {}
    float Note(int step) const {
        // Rounds down for negative steps too, where plain division would round towards 0. With
        // seven steps, -1 gives octave -1 and index 6, the last note of the octave below; 9 gives
        // octave 1 and index 2.
        const int count = int(steps.size()), octave = step >= 0 ? step / count : -((count - 1 - step) / count);
        return root + steps[size_t(step - octave * count)] + 12.0f * float(octave);
    }

private:
    float root;
    std::vector<float> steps;
};

Tone Drum(float pitch, float seconds) {
    Tone drum(seconds);
    // The pitch starts at four times its value and falls quickly: a tenth of the way through it is
    // only 1.15 times as high. That drop makes the thump.
    drum.Sine([=](float place) { return pitch * (1 + 3 * std::exp(-place * 30)); }).Noise(0.3f);
    return drum.LowPass([=](float) { return pitch * 14; }).Shape(0.002f, 4).Drive(1.8f);
}
Tone Rattle(float seconds) { return Tone(seconds).Noise().HighPass(5200).Shape(0.001f, 5); }
Tone String(float note, float seconds, float brightness) {
    return Tone(seconds).Pluck(Pitch(note), brightness).Shape(0.001f, 0.8f);
}
Tone Horn(float note, float seconds) {
    const float pitch = Pitch(note);
    Tone horn(seconds);
    // The second saw is slightly off pitch, so the two beat against each other and sound fuller;
    // the third lies an octave lower.
    horn.Saw(pitch).Saw(pitch * 1.004f, 0.8f).Saw(pitch / 2, 0.4f);
    return horn.LowPass([=](float place) { return pitch * (1.5f + 3 * std::exp(-place * 3)); }).Shape(0.05f, 0.6f);
}
Tone Flute(float note, float seconds) {
    const float pitch = Pitch(note);
    Tone flute(seconds);
    // Multiplying by seconds keeps the vibrato at about five waves a second, however long the note
    // is.
    flute.Sine([=](float place) { return pitch * (1 + 0.006f * std::sin(place * seconds * 32)); });
    flute.Sine([=](float) { return pitch * 2; }, 0.22f);
    Tone breath = Tone(seconds).Noise(0.5f).LowPass([=](float) { return pitch * 2.5f; }).HighPass(pitch);
    // Both tones are made with the same length, so the index fits both. The breath is added before
    // Shape, so it swells and fades with the note.
    for (size_t i = 0; i < flute.samples.size(); ++i) flute.samples[i] += breath.samples[i] * 0.35f;
    return flute.Shape(0.07f, 0.6f);
}
Tone Choir(float note, float seconds) {
    const float pitch = Pitch(note);
    Tone choir(seconds);
    for (float voice : {0.995f, 1.0f, 1.006f}) choir.Saw(pitch * voice, 0.5f);
    return choir.LowPass([](float) { return 900; }).Times([](float place) { return std::sin(place * 3.1416f); });
}

struct Piece {
    Scale scale;
    float tempo;                      // beats a minute, four to a bar
    std::vector<int> chords;          // a step of the scale for each bar
    std::vector<int> melody;          // a step each half beat; 99 holds, -99 rests
    // Play reads 16 characters of each, one for every sixteenth; a shorter string would be read
    // beyond its end.
    std::string_view drums, accents;  // sixteenths of a bar
    bool isEastern;
};

void Play(const Piece& piece, const std::filesystem::path& file) {
    const float beat = 60 / piece.tempo, bar = beat * 4;
    const int bars = int(piece.chords.size());
    // The chords alone set the length, so a melody needs eight steps for each of them to fill the
    // piece.
    Mix mix(bar * float(bars));
    for (int b = 0; b < bars; ++b) {
        const float start = bar * float(b);
        const int chord = piece.chords[size_t(b)];
        for (int third : {0, 2, 4})
            mix.Add(Choir(piece.scale.Note(chord + third), bar * 1.1f), start, 0.16f, float(third - 2) * 0.3f);
        for (int i = 0; i < 8; ++i) {  // bass and broken chords
            // Added to the chord as steps of the scale, not half tones. In a scale of seven, 7 is
            // the chord's own note an octave higher; in one of five it is another note.
            const int pattern[] = {0, 4, 2, 4, 7, 4, 2, 4};
            if (i % 4 == 0 || i == 3)
                mix.Add(String(piece.scale.Note(chord) - 24, beat * 1.4f, 0.3f), start + beat * 0.5f * float(i), 0.5f);
            const float swing = piece.isEastern && i % 2 ? beat * 0.06f : 0;
            mix.Add(String(piece.scale.Note(chord + pattern[i]), beat * 1.5f, 0.55f),
                start + beat * 0.5f * float(i) + swing, 0.26f, i % 2 ? 0.4f : -0.4f);
        }
        for (int i = 0; i < 16; ++i) {
            const float at = start + beat * 0.25f * float(i);
            const char drum = piece.drums[size_t(i)], accent = piece.accents[size_t(i)];
            if (drum == 'O') mix.Add(Drum(58, 0.4f), at, 0.5f);
            if (drum == 'o') mix.Add(Drum(96, 0.3f), at, 0.4f, 0.25f);
            if (accent == 'x') mix.Add(Rattle(0.06f), at, 0.12f, -0.3f);
            if (accent == 'X') mix.Add(Rattle(0.16f), at, 0.2f, 0.3f);
        }
        // Six sixteenths from beat 2.5 to beat 3.75, each higher and louder than the one before.
        if (b % 8 == 7) {  // a roll leads into the next part
            for (int i = 0; i < 6; ++i)
                mix.Add(Drum(70 + 9.0f * float(i), 0.25f), start + beat * (2.5f + 0.25f * float(i)),
                    0.4f + 0.07f * float(i));
        }
    }
    for (size_t i = 0; i < piece.melody.size(); ++i) {
        // Skips rests, and holds that the loop below has already counted into the note before
        // them.
        if (std::abs(piece.melody[i]) == 99) continue;
        size_t length = 1;
        while (i + length < piece.melody.size() && piece.melody[i + length] == 99) ++length;
        // A note with two holds after it lasts three half beats. The extra twentieth lets it run
        // into the next one without a gap.
        const float note = piece.scale.Note(piece.melody[i]), seconds = beat * 0.5f * float(length) * 1.05f;
        mix.Add(piece.isEastern ? Flute(note, seconds) : Horn(note, seconds), beat * 0.5f * float(i),
            piece.isEastern ? 0.36f : 0.3f);
    }
    mix.Echo(0.5f, 0.8f);
    mix.Save(file, 0.8f);
}

// Play compares with the bare numbers 99 and -99, so these must stay the same as there. Real steps
// have to keep clear of both.
constexpr int H = 99, R = -99;

}  // namespace

void MakeMusic(const std::filesystem::path& folder) {
    // 16 bars at 126 beats a minute last about 30.5 seconds, and the 128 melody steps fill them.
    const Piece ruin{Scale(2, {0, 2, 4, 5, 7, 9, 10}), 126, {0, 0, 6, 3, 0, 0, 6, 4, 5, 3, 0, 4, 5, 3, 6, 6},
        {4, H, H, 5, 7, H, 4, H, 2, H, H, H, R, R, 0, 2, 3, H, H, 4, 6, H, 5, H, 3, H, H, H, R, R, R, R, 4, H, H, 5, 7,
            H, 9, H, 8, H, 7, H, 4, H, H, H, 6, H, 5, H, 3, H, 5, H, 4, H, H, H, H, H, R, R, 9, H, H, 8, 7, H, 5, H, 7,
            H, H, H, 5, H, 3, H, 4, H, H, 2, 4, H, 7, H, 8, H, H, H, 6, H, H, H, 9, H, H, 8, 7, H, 5, H, 7, H, 10, H, 9,
            H, H, H, 8, H, H, H, 6, H, H, H, 8, H, H, H, H, H, R, R},
        "O..o..O.O..oo.o.", "x.x.X.x.x.x.X.xx", false};
    // The scale has five notes, so step 5 is the root an octave up and step 9 the last note of
    // that octave. It is played with flute and swing.
    const Piece shrine{Scale(-3, {0, 1, 5, 7, 8}), 112, {0, 3, 3, 0, 3, 3, 1, 3, 4, 3, 0, 0, 0, 1, 3, 3},
        {5, H, H, 6, 5, H, H, H, 3, H, H, 4, 3, H, R, R, 2, H, 3, H, 5, H, H, H, 4, 3, 2, H, H, H, R, R, 5, H, H, 6, 8,
            H, H, H, 7, H, 6, H, 5, H, R, R, 6, H, 5, H, 3, H, 4, H, 3, H, H, H, H, H, R, R, 9, H, H, H, 8, H, 7, H, 8,
            H, H, H, H, H, R, R, 7, H, 6, 5, 6, H, 5, H, 5, H, H, H, H, H, R, R, 9, H, H, H, 10, H, 9, H, 8, H, 7, H, 6,
            H, H, H, 5, H, 6, H, 8, H, 6, H, 5, H, H, H, H, H, R, R},
        "O.....o.O.oo....", "..x...x...x..Xx.", true};
    Play(ruin, folder / "ruin.ogg");
    Play(shrine, folder / "shrine.ogg");
}

}  // namespace vorlan::art
