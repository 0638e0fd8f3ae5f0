/*
 * Computes single notes sample by sample, in two ways. Hold drives three slightly detuned
 * oscillators through a low pass for as long as a note is played, and Strike adds up partials that
 * die away by themselves. Both get their frequency from Pitch and return a finished tone.
 */
#include "programs/art/sound/Instruments.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace vorlan::art::sound {

// Twelve half tones double the frequency: note 0 is 261.63 Hz, 12 is 523.26 Hz and 9 is about 440
// Hz.
float Pitch(float note) { return 261.63f * std::pow(2.0f, note / 12); }

// A saw whose edge is rounded off, so that high notes stay clean.
static float Saw(float phase, float step) {
    // The plain wave jumps from 1 to -1 when the phase wraps. Within one step of the jump both
    // sides are bent towards 0, where they meet.
    float wave = 2 * phase - 1;
    if (phase < step) wave += std::pow(1 - phase / step, 2.0f);
    else if (phase > 1 - step) wave -= std::pow(1 - (1 - phase) / step, 2.0f);
    return wave;
}

Tone Hold(const Instrument& instrument, float note, float seconds) {
    Tone tone(seconds + instrument.release);
    // The three start at different phases, or they would begin as one loud wave.
    float phases[] = {0, 0.37f, 0.71f}, first = 0, second = 0, share = 0, bend = 1;
    for (size_t i = 0; i < tone.samples.size(); ++i) {
        const float time = float(i) / Frequency;
        // Pitch and filter move slowly, so working them out every 32 samples is enough. Vibrato
        // sets in after 0.2 seconds and is full after 0.45.
        if (i % 32 == 0) {
            const float settled = std::clamp(time * 4 - 0.8f, 0.0f, 1.0f);
            bend = Pitch(
                note + instrument.vibrato * settled * std::sin(time * 34) - instrument.scoop * std::exp(-time * 22));
            const float heard = instrument.bright + instrument.bloom * std::exp(-time * 7);
            share = 1 - std::exp(-FullTurn * std::min(bend * heard, 16000.0f) / Frequency);
        }
        float wave = Chance() * instrument.breath * (0.2f + std::exp(-time * 12));
        for (int player = 0; player < 3; ++player) {
            const float step = bend * (1 + instrument.detune * float(player - 1)) / Frequency;
            float& phase = phases[player];
            phase += step;
            if (phase >= 1) phase -= 1;
            wave +=
                (Saw(phase, step) * (1 - instrument.roundness) + std::sin(phase * FullTurn) * instrument.roundness) / 3;
        }
        first += (wave - first) * share;
        second += (first - second) * share;
        // The release was added to the length, so it begins when the asked seconds are over. The
        // attack must be above zero, as the first sample divides zero by it.
        const float left = float(tone.samples.size() - i) / Frequency;
        tone.samples[i] = second * instrument.level *
                          std::min({1.0f, time / instrument.attack, left / instrument.release}) *
                          std::exp(-instrument.fade * time);
    }
    return tone;
}

Tone Strike(const Body& body, float note) {
    static constexpr float String[] = {
        1, 2.001f, 3.004f, 4.01f, 5.02f, 6.03f, 7.05f, 8.08f, 9.11f, 10.15f, 11.2f, 12.26f};
    const std::span<const float> partials = body.partials.empty() ? std::span<const float>(String) : body.partials;
    Tone tone(body.seconds);
    float level = body.level;
    for (float partial : partials) {
        const double turn = FullTurn * Pitch(note) * partial / Frequency;
        // Partials are listed from low to high, so the first one too high for the sample rate ends
        // the loop.
        if (turn > 2) break;
        // Each sample follows from the two before it: a wave that dies away.
        const double loss = std::exp(-6.0 * (0.7 + 0.3 * partial) / (body.seconds * Frequency));
        double before = 0, now = std::sin(turn) * level;
        for (float& sample : tone.samples) {
            sample += float(now);
            const double next = 2 * std::cos(turn) * loss * now - loss * loss * before;
            before = now;
            now = next;
        }
        level *= body.bright;
    }
    // Whatever still rings at the end is faded to exactly zero, so that the tone doesn't stop with
    // a click.
    const size_t end = std::min<size_t>(tone.samples.size(), 900);
    for (size_t i = 0; i < end; ++i) tone.samples[tone.samples.size() - 1 - i] *= float(i) / float(end);
    return tone;
}

}  // namespace vorlan::art::sound
