/*
 * Counts the corners of a rectangle that a camera has in its picture, by way of their viewport
 * places.
 */
#include "engine/drawing/CornersInView.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>

namespace vorlan {

int CountCornersVisibleFrom(const Rectangle& rectangle, const Camera& camera) {
    return int(std::ranges::count_if(rectangle.WorldCorners(), [&](glm::vec3 corner) {
        const glm::vec3 seen = camera.WorldToViewport(corner);
        // Behind the camera the division mirrors points, which could bring them into 0..1, hence
        // the test of z. Clamping z to itself leaves just x and y to be compared.
        return seen.z > 0 && seen == glm::clamp(seen, glm::vec3(0), glm::vec3(1, 1, seen.z));
    }));
}

}  // namespace vorlan
