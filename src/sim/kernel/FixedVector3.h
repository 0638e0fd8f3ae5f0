/*
 * A 3D vector and a quaternion as plain groups of Fixed parts, with arithmetic that runs part by
 * part. The quaternion has just the operators that blending needs: its product takes a number, not
 * a second quaternion, and nothing here brings a result back to length 1.
 */
#pragma once

#include "sim/kernel/FixedVector2.h"

namespace vorlan::sim {

struct FixedVector3 {
    Fixed X;
    Fixed Y;
    Fixed Z;

    friend constexpr FixedVector3 operator+(FixedVector3 a, FixedVector3 b) {
        return {a.X + b.X, a.Y + b.Y, a.Z + b.Z};
    }
    friend constexpr FixedVector3 operator-(FixedVector3 a, FixedVector3 b) {
        return {a.X - b.X, a.Y - b.Y, a.Z - b.Z};
    }
    friend constexpr FixedVector3 operator*(FixedVector3 a, Fixed b) { return {a.X * b, a.Y * b, a.Z * b}; }
    friend constexpr bool operator==(FixedVector3 a, FixedVector3 b) { return a.X == b.X && a.Y == b.Y && a.Z == b.Z; }
    constexpr FixedVector3& operator+=(FixedVector3 b) { return *this = *this + b; }

    static constexpr FixedVector3 Lerp(FixedVector3 a, FixedVector3 b, Fixed t) {
        return a + (b - a) * FixedMath::Clamp01(t);
    }
};

// W is the scalar part, 1 for no rotation. `FixedQuaternion{}` is all zeros and therefore not the
// identity.
struct FixedQuaternion {
    Fixed X;
    Fixed Y;
    Fixed Z;
    Fixed W;

    static constexpr FixedQuaternion Identity() { return {0, 0, 0, 1}; }

    friend constexpr FixedQuaternion operator+(FixedQuaternion a, FixedQuaternion b) {
        return {a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.W + b.W};
    }
    friend constexpr FixedQuaternion operator-(FixedQuaternion a, FixedQuaternion b) {
        return {a.X - b.X, a.Y - b.Y, a.Z - b.Z, a.W - b.W};
    }
    friend constexpr FixedQuaternion operator*(FixedQuaternion a, Fixed b) {
        return {a.X * b, a.Y * b, a.Z * b, a.W * b};
    }
    // Compares the parts, so a quaternion and its negative differ although they describe the same
    // rotation.
    friend constexpr bool operator==(FixedQuaternion a, FixedQuaternion b) {
        return a.X == b.X && a.Y == b.Y && a.Z == b.Z && a.W == b.W;
    }

    // Along the shorter arc, with t clamped to 0..1.
    static FixedQuaternion Slerp(FixedQuaternion a, FixedQuaternion b, Fixed t);
};

}  // namespace vorlan::sim
