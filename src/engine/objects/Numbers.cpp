/*
 * Eases values towards a target and makes smooth noise over a plane, with the caller's velocity as
 * the only state kept between calls.
 */
#include "engine/objects/Numbers.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace vorlan {

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float seconds) {
    // No time has passed, so the velocity stays as it is too.
    if (seconds <= 0) return current;
    // A critically damped spring, solved exactly: steps of any length lead to the same place.
    const float stiffness = 2 / std::max(smoothTime, 0.0001f), fade = std::exp(-stiffness * seconds);
    // Both results below need `push` from the old velocity, so it is taken before that is
    // overwritten.
    const float distance = current - target, push = velocity + stiffness * distance;
    velocity = (velocity - stiffness * push * seconds) * fade;
    return target + (distance + push * seconds) * fade;
}

glm::vec3 SmoothDamp(glm::vec3 current, glm::vec3 target, glm::vec3& velocity, float smoothTime, float seconds) {
    for (int i = 0; i < 3; ++i) current[i] = SmoothDamp(current[i], target[i], velocity[i], smoothTime, seconds);
    return current;
}

float MoveTowards(float current, float target, float most) {
    // With `most` 3 and target 10, 2 goes to 5, while 9 lands on 10 exactly.
    return std::abs(target - current) <= most ? target : current + std::copysign(most, target - current);
}

static float Slope(int x, int y, float toX, float toY) {  // one of eight directions for each crossing of the grid
    uint32_t hash = uint32_t(x) * 0x27d4eb2du ^ uint32_t(y) * 0x165667b1u;
    hash = (hash ^ hash >> 15) * 0x85ebca6bu;
    // The top three bits give 0 to 7, in steps of 45 degrees.
    const float angle = float(hash >> 29) * 0.785398163f;
    return std::cos(angle) * toX + std::sin(angle) * toY;
}

float PerlinNoise(float x, float y) {
    // Floor rather than a cast keeps offsets within 0..1 below zero too: -0.25 lies in cell -1 at
    // 0.75.
    const float left = std::floor(x), low = std::floor(y);
    const float u = x - left, v = y - low;
    auto soften = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    const int i = int(left), j = int(low);
    // A corner's slope is zero at the corner itself, so whole coordinates give 0.5.
    const float bottom = std::lerp(Slope(i, j, u, v), Slope(i + 1, j, u - 1, v), soften(u));
    const float top = std::lerp(Slope(i, j + 1, u, v - 1), Slope(i + 1, j + 1, u - 1, v - 1), soften(u));
    return std::clamp(0.5f + std::lerp(bottom, top, soften(v)) * 0.7f, 0.0f, 1.0f);
}

}  // namespace vorlan
