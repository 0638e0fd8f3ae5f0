#include "match/view/SmoothPath.h"

#include <cmath>
#include <utility>

namespace vorlan {

glm::vec3 SmoothPath::Follow(glm::vec3 before, glm::vec3 now, const Ticks& ticks, float seconds) {
    constexpr float MeltSeconds = 0.08f, ShortestLeap = 0.6f, Teleport = 3;
    constexpr float LongestMistake = 15;  // on a slow line somebody has long turned round, or been struck
    if (glm::distance(before, now) > Teleport) before = now;
    difference *= std::exp(-seconds / MeltSeconds);
    if (ticks.newTicks > 0) difference -= std::exchange(leap, glm::vec3(0));
    if (newest && (ticks.wasRolledBack || ticks.newTicks > 1)) {
        const glm::vec3 surprise = *newest - leap + step * float(ticks.newTicks - 1) - before;
        const float length = glm::length(surprise);
        const bool hasLeapt = length >= ShortestLeap && length < Teleport;  // in a tick that no frame has shown
        if (ticks.wasRolledBack || hasLeapt) difference += surprise;
    }
    const glm::vec3 way = now - before;
    if (ticks.newTicks > 0 || ticks.wasRolledBack) {
        const bool isFar = newest && glm::length(way) >= ShortestLeap;
        const bool isFast = wasFar && leap == glm::vec3(0);  // and not in the middle of a leap
        leap = isFar && !isFast ? way - step : glm::vec3(0);
        wasFar = isFar;
    }
    if (glm::length(difference) > (ticks.mayTeleport ? Teleport : LongestMistake)) difference = glm::vec3(0);
    newest = now;
    step = way - leap;
    return glm::mix(before, now - leap, ticks.factor) + difference;
}

}  // namespace vorlan
