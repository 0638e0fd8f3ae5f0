/*
 * Turns a base value and attribute points into the resulting value, linear in the points between
 * none and the maximum.
 */
#include "sim/tuning/PlayerAttributesConfiguration.h"

#include "sim/kernel/FixedMath.h"

namespace vorlan::sim {

// Each step rounds, so their order is part of the result.
Fixed PlayerAttributeConfiguration::Calculate(Fixed base, Fixed points, Fixed maxPoints) const {
    points = FixedMath::Max(FixedMath::Min(points, maxPoints), 0);
    switch (type) {
        case PlayerAttributeType::FlatFlat:
            return (base + baseValue) + (maxPointsValue - baseValue) / maxPoints * points;
        case PlayerAttributeType::ScalingFlat:
            return (maxPointsValue - baseValue) / maxPoints * points + base * baseValue;
        case PlayerAttributeType::ScalingScaling:
            break;
    }
    // A base of 10 with factors 1 to 1.5 and half the points: change is 0.25, the result 12.5.
    // With 1 to 0.5 it is 7.5.
    const Fixed change = points / maxPoints * FixedMath::Abs(maxPointsValue - baseValue);
    return maxPointsValue < baseValue ? base * baseValue - change * base : change * base + base * baseValue;
}

}  // namespace vorlan::sim
