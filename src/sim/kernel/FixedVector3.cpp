/*
 * Blends two rotations along an arc, weighting each by a sine of its share of the angle.
 */
#include "sim/kernel/FixedVector3.h"

namespace vorlan::sim {

FixedQuaternion FixedQuaternion::Slerp(FixedQuaternion a, FixedQuaternion b, Fixed t) {
    t = FixedMath::Clamp01(t);
    Fixed cosine = a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
    // A quaternion and its negative describe the same rotation, so flipping b selects the shorter
    // arc.
    if (cosine < 0) {
        b = b * Fixed(-1);
        cosine = -cosine;
    }
    Fixed sine = FixedMath::Sqrt(FixedMath::Max(0, Fixed(1) - cosine * cosine));
    if (sine < 0.01_fp) return a + (b - a) * t;  // too close together for the division below
    Fixed angle = FixedMath::Atan2(sine, cosine);
    return a * (FixedMath::Sin((Fixed(1) - t) * angle) / sine) + b * (FixedMath::Sin(t * angle) / sine);
}

}  // namespace vorlan::sim
