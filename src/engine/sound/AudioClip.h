#pragma once

#include "engine/objects/Asset.h"

#include <cstdint>
#include <memory>
#include <span>

struct Mix_Chunk;

namespace vorlan {

// A sound, decoded whole: an Ogg or WAV file.
class AudioClip : public Asset {
public:
    explicit AudioClip(std::span<const uint8_t> file);  // throws with the reason when it can't be read
    ~AudioClip() override;
    float Length() const { return length; }  // in seconds
    std::span<const float> Samples() const;  // left and right in turn, 48000 times a second

private:
    friend class Sound;
    Mix_Chunk* samples;
    float length;
};

}  // namespace vorlan
