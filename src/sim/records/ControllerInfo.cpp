/*
 * Finds the closest corners of two boxes by measuring all 16 pairs.
 */
#include "sim/records/ControllerInfo.h"

namespace vorlan::sim {

BoxCornersResult CalculateShortestDistance(const BoxCorners& one, const BoxCorners& two) {
    BoxCornersResult shortest{Fixed::Max(), {0, 0}, {0, 0}};
    for (FixedVector2 a : {one.TopLeft, one.TopRight, one.BottomLeft, one.BottomRight}) {
        for (FixedVector2 b : {two.TopLeft, two.TopRight, two.BottomLeft, two.BottomRight}) {
            Fixed distance = FixedVector2::Distance(a, b);
            // The strict comparison keeps the first of equal pairs, so the corner order in both
            // loops decides ties.
            if (distance < shortest.Distance) shortest = {distance, a, b};
        }
    }
    return shortest;
}

}  // namespace vorlan::sim
