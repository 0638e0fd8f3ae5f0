#pragma once

#include <glm/glm.hpp>

#include <optional>

namespace vorlan {

// Where to show an entity between two ticks, so that its view never jumps. When a rollback finds it elsewhere than it was
// foreseen, or a tick puts it onto a ledge, the view stays where it was and lets the difference melt away. Teleports are shown
// at once.
class SmoothPath {
public:
    struct Ticks {
        float factor;        // of the way from the tick before the newest one to the newest
        int newTicks;        // since the last call
        bool wasRolledBack;  // since the last call
        bool mayTeleport;    // what it does now
    };
    glm::vec3 Follow(glm::vec3 before, glm::vec3 now, const Ticks& ticks, float seconds);

private:
    std::optional<glm::vec3> newest;  // where it was in the newest tick at the last call
    glm::vec3 step{0};                // its way in that tick
    glm::vec3 leap{0};                // the part of it that can't have been a movement
    bool wasFar = false;              // whoever goes so far in the next tick, too, is just fast
    glm::vec3 difference{0};          // from where it is to where it is shown
};

}  // namespace vorlan
