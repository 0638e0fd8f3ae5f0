#pragma once

#include "programs/art/sound/Synth.h"

#include <span>

// What the music is played on. Notes are half tones from middle C.
namespace vorlan::art::sound {

float Pitch(float note);

// Bowed, blown or sung: it lasts as long as somebody plays.
struct Instrument {
    float level = 1;
    float attack = 0.03f, release = 0.15f;
    float fade = 0;     // what is lost in a second
    float bright = 4;   // harmonics that are heard
    float bloom = 0;    // so many more at the beginning
    float vibrato = 0;  // in half tones, once a note has settled
    float breath = 0;
    float roundness = 0;    // 0 a saw, 1 a sine
    float detune = 0.004f;  // between its three players
    float scoop = 0;        // half tones below, from where it slides into the note
};
Tone Hold(const Instrument& instrument, float note, float seconds);

// Plucked or struck: it rings by itself, high partials for a shorter time.
struct Body {
    float level = 1;
    float seconds = 1.5f;
    float bright = 0.6f;                // how loud each partial is, beside the one before
    std::span<const float> partials{};  // none: those of a string
};
Tone Strike(const Body& body, float note);

}  // namespace vorlan::art::sound
