#pragma once

#include "engine/objects/Asset.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

struct Mix_Chunk;

namespace vorlan {

// A sound, decoded whole: an Ogg or WAV file.
class AudioClip : public Asset {
public:
    static constexpr int Frequency = 48000, Sides = 2;

    explicit AudioClip(std::span<const uint8_t> file);  // throws with the reason when it can't be read
    ~AudioClip() override;                              // silences whoever plays it
    float Length() const { return float(samples.size()) / float(Sides * Frequency); }  // in seconds
    std::span<const float> Samples() const { return samples; }                         // left and right in turn

private:
    friend class Sound;
    std::vector<float> samples;
    std::unique_ptr<Mix_Chunk> chunk;  // the same, as SDL_mixer plays it
};

}  // namespace vorlan
