#pragma once

#include "engine/objects/Asset.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

struct Mix_Chunk;

namespace vorlan {

// A sound: an Ogg or WAV file. It is decoded whole, a piece of music to forty megabytes, so not where nobody listens.
class AudioClip : public Asset {
public:
    static constexpr int Frequency = 48000, Sides = 2;
    static inline bool AreHeard = false;  // then they are decoded as they are loaded, beside the game

    explicit AudioClip(std::vector<uint8_t> file);  // throws with the reason when it can't be read
    ~AudioClip() override;                          // silences whoever plays it
    float Length() const { return length; }         // in seconds
    std::span<const float> Samples() const;         // left and right in turn; throws when the file is damaged

private:
    friend class Sound;
    mutable std::vector<uint8_t> file;  // until it is decoded
    mutable std::vector<float> samples;
    float length = 0;
    std::unique_ptr<Mix_Chunk> chunk;  // the samples as SDL_mixer plays them
};

}  // namespace vorlan
