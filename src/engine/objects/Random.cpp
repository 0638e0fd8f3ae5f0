/*
 * Draws numbers and points from the current engine's one generator, so each draw shifts those that
 * follow.
 */
#include "engine/objects/Random.h"

#include "engine/objects/Engine.h"

namespace vorlan {

int RandomInt(int min, int maxExclusive) {
    // An empty range gives `min` without a draw.
    if (maxExclusive <= min) return min;
    return std::uniform_int_distribution(min, maxExclusive - 1)(Engine::Current().random);
}

float RandomFloat(float min, float max) {
    return min + (max - min) * float(Engine::Current().random()) / float(std::mt19937::max());
}

glm::vec2 RandomInCircle() {
    while (true) {
        float x = RandomFloat(-1, 1);
        float y = RandomFloat(-1, 1);
        if (x * x + y * y <= 1) return {x, y};
    }
}

glm::vec3 RandomInSphere() {
    while (true) {
        // A miss draws all three coordinates anew: keeping the circle's point would crowd the rim.
        glm::vec2 point(RandomInCircle());
        float z = RandomFloat(-1, 1);
        if (glm::dot(point, point) + z * z <= 1) return {point, z};
    }
}

}  // namespace vorlan
