#pragma once

namespace vorlan {

class Camera;
class Rectangle;

// How many of a rectangle's four corners lie in the picture of a camera, whatever stands before them.
int CountCornersVisibleFrom(const Rectangle& rectangle, const Camera& camera);
inline bool IsFullyVisibleFrom(const Rectangle& rectangle, const Camera& camera) {
    return CountCornersVisibleFrom(rectangle, camera) == 4;
}
inline bool IsVisibleFrom(const Rectangle& rectangle, const Camera& camera) {
    return CountCornersVisibleFrom(rectangle, camera) > 0;
}

}  // namespace vorlan
