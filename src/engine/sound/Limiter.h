#pragma once

#include <span>

namespace vorlan {

// Keeps many sounds at once below full scale: turns them down in the instant in which they would clip, and up again
// within half a second.
class Limiter {
public:
    explicit Limiter(float frequency) : recovery(8 / frequency) {}

    void Apply(std::span<float> samples);  // left and right in turn

private:
    float recovery;
    float gain = 1;
};

}  // namespace vorlan
