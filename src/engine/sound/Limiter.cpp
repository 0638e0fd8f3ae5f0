/*
 * Multiplies both sides by one gain, which is kept from call to call, so the balance between them
 * stays.
 */
#include "engine/sound/Limiter.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

void Limiter::Apply(std::span<float> samples) {
    constexpr float Loudest = 0.95f;
    for (size_t i = 0; i + 1 < samples.size(); i += 2) {
        const float peak = std::max(std::abs(samples[i]), std::abs(samples[i + 1]));
        // At 48000 pairs a second recovery is 1/6000, and half a second closes all but about 2% of
        // the gap to 1.
        gain += (1 - gain) * recovery;
        if (peak * gain > Loudest) gain = Loudest / peak;
        samples[i] *= gain;
        samples[i + 1] *= gain;
    }
}

}  // namespace vorlan
