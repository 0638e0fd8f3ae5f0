/*
 * Builds sounds as rows of samples and writes them as Ogg Vorbis. Tone methods add waves or noise
 * to a voice or reshape what is there, so the order of a chain matters; Mix::Add lays the voices
 * on two sides, Echo adds a room, and Save or SaveAt sets the level and calls Write. All chance
 * comes from one generator that each new Mix seeds again, so a Mix must exist before its tones are
 * made, and adding or moving a call that draws chances changes every later sound in that mix.
 */
#include "programs/art/sound/Synth.h"

#include "base/Files.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <stdexcept>
#include <string>

namespace vorlan::art::sound {

static std::minstd_rand random;

float Chance() { return float(random()) / float(std::minstd_rand::max()) * 2 - 1; }

// Adds up the phase instead of multiplying pitch by time, so a sliding pitch bends the wave
// without a jump.
Tone& Tone::Sine(std::function<float(float)> pitch, float level) {
    float phase = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        phase += pitch(float(i) / float(samples.size())) / Frequency;
        samples[i] += std::sin(phase * FullTurn) * level;
    }
    return *this;
}

Tone& Tone::Saw(float pitch, float level) {
    // Starts anywhere in the wave, so saws stacked on one tone don't all begin together. This uses
    // up one chance.
    float phase = Chance() / 2;
    for (float& sample : samples) {
        phase += pitch / Frequency;
        sample += (phase - std::floor(phase) - 0.5f) * 2 * level;
    }
    return *this;
}

Tone& Tone::Noise(float level) {
    for (float& sample : samples) sample += Chance() * level;
    return *this;
}

// Noise that runs round in a string as long as one wave, and loses its edge there.
Tone& Tone::Pluck(float pitch, float brightness, float level) {
    // One wave long in whole samples: 466 Hz gives 103. With fewer than two, a part would have no
    // neighbour to blend with.
    std::vector<float> string(std::max<size_t>(size_t(Frequency / pitch), 2));
    for (float& part : string) part = Chance();
    // Each part is passed about `pitch` times a second, so this alone takes a string of any pitch
    // down to a thousandth in 2.2 seconds.
    const float fade = std::pow(0.001f, 1 / (pitch * 2.2f));
    for (size_t i = 0; i < samples.size(); ++i) {
        float &here = string[i % string.size()], next = string[(i + 1) % string.size()];
        samples[i] += here * level;
        // The two weights add up to 1. Brightness 0.7 keeps 0.85 of a part and takes 0.15 of the
        // next; at 1 nothing blurs and only the fade is left.
        here = (here * (0.5f + brightness / 2) + next * (0.5f - brightness / 2)) * fade;
    }
    return *this;
}

Tone& Tone::LowPass(std::function<float(float)> cutoff) {
    float first = 0, second = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        // How far each filter moves towards its input in one sample: about 0.12 for a cutoff of
        // 1000 Hz. Two in a row cut twice as steeply as the one in HighPass.
        float share = 1 - std::exp(-FullTurn * cutoff(float(i) / float(samples.size())) / Frequency);
        first += (samples[i] - first) * share;
        second += (first - second) * share;
        samples[i] = second;
    }
    return *this;
}

Tone& Tone::HighPass(float cutoff) {
    float low = 0, share = 1 - std::exp(-FullTurn * cutoff / Frequency);
    for (float& sample : samples) {
        low += (sample - low) * share;
        sample -= low;
    }
    return *this;
}

Tone& Tone::Shape(float attack, float curve) {
    const float length = float(samples.size()) / Frequency;
    for (size_t i = 0; i < samples.size(); ++i) {
        float time = float(i) / Frequency;
        // Runs from 1 at the end of the attack to 0 at the end of the tone; curve 2 leaves a
        // quarter halfway. The small floors avoid dividing by zero when the attack is 0 or fills
        // the tone.
        float left = 1 - std::max(time - attack, 0.0f) / std::max(length - attack, 1e-4f);
        samples[i] *= std::min(time / std::max(attack, 1e-4f), 1.0f) * std::pow(std::max(left, 0.0f), curve);
    }
    return *this;
}

Tone& Tone::Drive(float amount) {
    // Dividing by tanh(amount) keeps 1 at 1 while quieter samples grow: with 2.2, 0.5 becomes
    // 0.82. The amount must not be 0.
    for (float& sample : samples) sample = std::tanh(sample * amount) / std::tanh(amount);
    return *this;
}

Tone& Tone::Times(std::function<float(float)> level) {
    for (size_t i = 0; i < samples.size(); ++i) samples[i] *= level(float(i) / float(samples.size()));
    return *this;
}

Tone Thump(float pitch, float seconds) {
    // A falling pitch makes the blow: 130 slides from 312 to 78 Hz.
    return Tone(seconds).Sine(Slide(pitch * 2.4f, pitch * 0.6f)).Shape(0.002f, 2.2f).Drive(2.2f);
}

Tone Whoosh(float pitch, float seconds) {
    return Tone(seconds)
        .Noise()
        .LowPass([=](float place) { return pitch * (0.35f + std::sin(place * 3.1416f)); })
        .HighPass(pitch * 0.35f)
        .Times([](float place) { return std::pow(std::sin(std::sqrt(place) * 3.1416f), 2.0f); });
}

Tone Bell(float pitch, float seconds) {
    // The upper waves aren't whole multiples of the lowest, which makes it ring like metal and not
    // like a string.
    return Tone(seconds)
        .Sine(Steady(pitch))
        .Sine(Steady(pitch * 2.76f), 0.5f)
        .Sine(Steady(pitch * 5.4f), 0.22f)
        .Shape(0.002f, 3);
}

Mix::Mix(std::filesystem::path itsName, double seconds)
    : name(std::move(itsName)), left(size_t(std::lround(seconds * Frequency))), right(left.size()) {
    // Only the last part of the path is the seed, so a sound is the same in whatever folder it
    // lands.
    const std::string letters = name.filename().string();
    std::seed_seq seed(letters.begin(), letters.end());
    random.seed(seed);
}

void Mix::Add(const Tone& tone, float at, float level, float pan) {
    const auto start = size_t(at * Frequency + 0.5f);
    // In the middle both sides get the full level; pan 0.4 leaves 0.6 on the left and 1 on the
    // right. Beyond -1 or 1 a side would turn upside down.
    const float toLeft = level * std::min(1.0f, 1 - pan), toRight = level * std::min(1.0f, 1 + pan);
    for (size_t i = 0; i < tone.samples.size(); ++i) {
        size_t place = (start + i) % left.size();
        left[place] += tone.samples[i] * toLeft;
        right[place] += tone.samples[i] * toRight;
    }
}

void Mix::Add(const Mix& other) {
    for (size_t i = 0; i < left.size(); ++i) {
        // A shorter mix is repeated until this one is full, and a longer one is cut off.
        left[i] += other.left[i % other.left.size()];
        right[i] += other.right[i % other.left.size()];
    }
}

void Mix::Echo(float level, float seconds) {
    for (auto* side : {&left, &right}) {
        // A copy, because the side changes after each delay while the next ones still need the
        // sound without echo.
        const std::vector<float> dry = *side;
        // The right side's delays are 7% longer, so the two echoes differ and the room sounds
        // wide.
        const float spread = side == &left ? 1 : 1.07f;
        for (float part : {0.31f, 0.43f, 0.59f, 0.71f, 0.83f, 1.0f}) {
            const auto delay = size_t(part * spread * seconds * 0.25f * Frequency);
            std::vector<float> wet(dry.size());
            float soft = 0;
            for (int round = 0; round < 2; ++round) {  // the second one begins with the first one's end
                for (size_t i = 0; i < wet.size(); ++i) {
                    // The size is added before subtracting because size_t can't go below 0, and
                    // the remainder allows delays longer than the mix.
                    size_t before = (i + wet.size() - delay % wet.size()) % wet.size();
                    // 0.62 of the echo comes back each time, so it dies away; moving only 0.45 of
                    // the way to each new value makes every repeat duller.
                    soft += (wet[before] * 0.62f + dry[before] - soft) * 0.45f;
                    wet[i] = soft;
                }
            }
            for (size_t i = 0; i < wet.size(); ++i) (*side)[i] += wet[i] * level / 6;
        }
    }
}

void Mix::Save(float loudest) {
    float peak = 1e-6f;
    for (size_t i = 0; i < left.size(); ++i) peak = std::max({peak, std::abs(left[i]), std::abs(right[i])});
    for (auto* side : {&left, &right})
        for (float& sample : *side) sample *= loudest / peak;
    Write();
}

void Mix::SaveAt(float loudness) {
    // Decibels to a factor: 6 more is about twice the samples. Loudness is measured before the
    // peaks are bent.
    const float gain = std::pow(10.0f, (loudness - Loudness()) / 20);
    constexpr float Knee = 0.5f, Room = 0.4f;  // peaks bend instead of breaking
    for (auto* side : {&left, &right}) {
        for (float& sample : *side) {
            sample *= gain;
            // Up to 0.5 nothing changes; above it 0.9 becomes about 0.8, and no peak gets past
            // 0.9. The bend starts with slope 1, so there is no corner to hear.
            if (const float over = std::abs(sample) - Knee; over > 0)
                sample = std::copysign(Knee + Room * std::tanh(over / Room), sample);
        }
    }
    Write();
}

// The mean over all blocks of .4 seconds that aren't much quieter than the rest. Ears hear little of the lowest sounds.
float Mix::Loudness() const {
    constexpr size_t Step = size_t(Frequency / 10), Steps = 4;
    // Tenths of a second, with silent ones behind them so that even a sound shorter than 0.4
    // seconds fills a block.
    std::vector<double> power(left.size() / Step + 1 + Steps);
    for (const auto* side : {&left, &right}) {
        double x1 = 0, x2 = 0, y1 = 0, y2 = 0, z1 = 0, z2 = 0;
        for (size_t i = 0; i < side->size(); ++i) {
            const double x = (*side)[i];
            // The weighting filters of ITU-R BS.1770: this one lifts the highs, the next removes
            // the lowest sounds. The numbers hold for 48000 samples a second only.
            const double y = 1.5351249 * x - 2.6916962 * x1 + 1.1983928 * x2 + 1.6906593 * y1 - 0.7324808 * y2;
            const double z = y - 2 * y1 + y2 + 1.9900475 * z1 - 0.9900723 * z2;
            x2 = x1, x1 = x, y2 = y1, y1 = y, z2 = z1, z1 = z;
            power[i / Step] += z * z / double(Step * Steps);
        }
    }
    std::vector<double> blocks;
    for (size_t i = 0; i + Steps < power.size(); ++i)
        blocks.push_back(power[i] + power[i + 1] + power[i + 2] + power[i + 3]);
    double gate = 0;
    // The first round takes the mean of all blocks and sets the gate at a tenth of it, 10 dB
    // lower; the second takes the mean of those that pass, which is the result. In silence none
    // pass, and the tiny starting values still give a finite number.
    for (int round = 0; round < 2; ++round) {
        double sum = 1e-12, count = 1e-9;
        for (double block : blocks)
            if (block >= gate) sum += block, ++count;
        gate = sum / count / (round ? 1 : 10);
    }
    return float(-0.691 + 10 * std::log10(gate));
}

void Mix::Write() const {
    std::string bytes;
    auto write = [&](const ogg_page& page) {
        bytes.append(reinterpret_cast<const char*>(page.header), size_t(page.header_len));
        bytes.append(reinterpret_cast<const char*>(page.body), size_t(page.body_len));
    };
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 2, long(Frequency), 0.35f)) throw std::runtime_error("no Vorbis encoder");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);
    ogg_packet headers[3];
    vorbis_analysis_headerout(&state, &comment, &headers[0], &headers[1], &headers[2]);
    // The three headers must come first, and flushing ends their page early so that sound starts
    // on a fresh one, as Vorbis in Ogg requires.
    for (ogg_packet& header : headers) ogg_stream_packetin(&stream, &header);
    ogg_page page;
    while (ogg_stream_flush(&stream, &page)) write(page);

    bool isEnd = false;
    for (size_t at = 0; !isEnd;) {
        // Once all samples are handed over this is 0, which makes the encoder give out what it
        // still holds and mark the last page; that page ends the loop.
        const size_t count = std::min<size_t>(1024, left.size() - at);
        float** buffer = vorbis_analysis_buffer(&state, int(count));
        for (size_t i = 0; i < count; ++i) {
            buffer[0][i] = left[at + i];
            buffer[1][i] = right[at + i];
        }
        vorbis_analysis_wrote(&state, int(count));  // none ends the stream
        at += count;
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) {
                    write(page);
                    isEnd |= ogg_page_eos(&page) != 0;
                }
            }
        }
    }
    // The info goes last, since the encoder's state refers to it until it is cleared.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);

    const std::string file = name.string() + ".ogg";
    if (!WriteFile(file, bytes)) throw std::runtime_error("can't write " + file);
}

}  // namespace vorlan::art::sound
