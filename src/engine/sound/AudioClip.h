#pragma once

#include "engine/objects/Asset.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace vorlan {

// A sound: an Ogg or WAV file. It is decoded whole, a piece of music to forty megabytes, so not where nobody listens.
class AudioClip : public Asset {
public:
    static constexpr int Frequency = 48000, Sides = 2;
    static inline bool AreHeard = false;  // then they are decoded as they are loaded, beside the game

    using SharedSamples = std::shared_ptr<const std::vector<float>>;

    explicit AudioClip(std::vector<uint8_t> file);  // throws with the reason when it can't be read
    float Length() const { return length; }         // in seconds
    const SharedSamples& Samples() const;           // left and right in turn; throws when the file is damaged

private:
    mutable std::vector<uint8_t> file;  // until it is decoded
    mutable SharedSamples samples;      // who still plays them keeps them
    float length = 0;
};

}  // namespace vorlan
