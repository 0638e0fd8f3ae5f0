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
    if (newest && ticks.wasRolledBack) difference += *newest + step * float(ticks.newTicks - 1) - before;
    if (newest && ticks.newTicks > 0) leap = now - before - step;
    if (glm::length(leap) < ShortestLeap) leap = glm::vec3(0);
    if (glm::length(difference) > (ticks.mayTeleport ? Teleport : LongestMistake)) difference = glm::vec3(0);
    newest = now;
    step = now - before - leap;
    return glm::mix(before, now - leap, ticks.factor) + difference;
}

}  // namespace vorlan
