/*
 * Carries the gap that a rollback opens as an offset, which shrinks to about 37% every 0.08
 * seconds.
 */
#include "match/view/RollbackDifference.h"

#include <cmath>

namespace vorlan {

glm::vec3 RollbackDifference::Update(glm::vec3 before, glm::vec3 now, int newTicks, bool wasRolledBack, float seconds) {
    constexpr float MeltSeconds = 0.08f, Teleport = 3;
    difference *= std::exp(-seconds / MeltSeconds);
    // `before` is newTicks - 1 ticks later than `foreseen`, which is therefore carried on by as
    // many steps before the two are compared.
    if (wasRolledBack && foreseen) difference += *foreseen + step * float(newTicks - 1) - before;
    if (glm::length(difference) > Teleport) difference = glm::vec3(0);
    foreseen = now;
    step = now - before;
    return difference;
}

}  // namespace vorlan
