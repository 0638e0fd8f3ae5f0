#pragma once

#include <glm/glm.hpp>

#include <optional>

namespace vorlan {

// A rollback finds an entity elsewhere than it was foreseen. Its view keeps the difference at first and lets it melt away,
// so that it never jumps.
class RollbackDifference {
public:
    // Takes the entity's places in the two newest frames and tells how far from there it is shown. `newTicks` have come
    // since the last call.
    glm::vec3 Update(glm::vec3 before, glm::vec3 now, int newTicks, bool wasRolledBack, float seconds);

private:
    std::optional<glm::vec3> foreseen;  // its place in the frame that was the newest at the last call
    glm::vec3 step{0};                  // and its way in that tick
    glm::vec3 difference{0};
};

}  // namespace vorlan
