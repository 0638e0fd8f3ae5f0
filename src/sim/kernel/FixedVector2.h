/*
 * A 2D vector of two Fixed parts whose operators work part by part, and so wrap and round as Fixed
 * does. Simple arithmetic is constexpr and inline, while whatever needs a root, a sine or an angle
 * is only declared here. Up is +Y, so counter-clockwise leads from Right to Up.
 */
#pragma once

#include "sim/kernel/FixedMath.h"

namespace vorlan::sim {

// An aggregate: `FixedVector2 v;` leaves both parts unset, `FixedVector2{}` gives zero.
struct FixedVector2 {
    Fixed X;
    Fixed Y;

    static constexpr FixedVector2 Zero() { return {0, 0}; }
    static constexpr FixedVector2 Up() { return {0, 1}; }
    static constexpr FixedVector2 Down() { return {0, -1}; }
    static constexpr FixedVector2 Left() { return {-1, 0}; }
    static constexpr FixedVector2 Right() { return {1, 0}; }

    constexpr FixedVector2 operator-() const { return {-X, -Y}; }
    constexpr FixedVector2& operator+=(FixedVector2 b) { return *this = *this + b; }
    constexpr FixedVector2& operator-=(FixedVector2 b) { return *this = *this - b; }
    constexpr FixedVector2& operator*=(Fixed b) { return *this = *this * b; }

    friend constexpr FixedVector2 operator+(FixedVector2 a, FixedVector2 b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr FixedVector2 operator-(FixedVector2 a, FixedVector2 b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr FixedVector2 operator*(FixedVector2 a, Fixed b) { return {a.X * b, a.Y * b}; }
    friend constexpr FixedVector2 operator*(Fixed a, FixedVector2 b) { return {a * b.X, a * b.Y}; }
    friend constexpr FixedVector2 operator/(FixedVector2 a, Fixed b) { return {a.X / b, a.Y / b}; }
    // An integer on the right matches this overload exactly and skips the shift of a Fixed
    // product; an integer on the left is converted to Fixed first.
    template <std::integral Int>
    friend constexpr FixedVector2 operator*(FixedVector2 a, Int b) {
        return {a.X * b, a.Y * b};
    }
    template <std::integral Int>
    friend constexpr FixedVector2 operator/(FixedVector2 a, Int b) {
        return {a.X / b, a.Y / b};
    }
    friend constexpr bool operator==(FixedVector2 a, FixedVector2 b) { return a.X == b.X && a.Y == b.Y; }

    // From the exact sum of the squares: short vectors keep their length.
    Fixed Magnitude() const;
    FixedVector2 Normalized() const;  // a zero vector stays zero

    // Each product loses its bits below 1/65536, so very short vectors can give 0; Magnitude and
    // Angle work on the raw values instead.
    static constexpr Fixed Dot(FixedVector2 a, FixedVector2 b) { return a.X * b.X + a.Y * b.Y; }
    // Positive when b lies counter-clockwise from a: Right and Up give 1 * 1 - 0 * 0 = 1.
    static constexpr Fixed Cross(FixedVector2 a, FixedVector2 b) { return a.X * b.Y - a.Y * b.X; }
    static Fixed Distance(FixedVector2 a, FixedVector2 b) { return (a - b).Magnitude(); }
    static constexpr FixedVector2 Lerp(FixedVector2 a, FixedVector2 b, Fixed t) {
        return {FixedMath::Lerp(a.X, b.X, t), FixedMath::Lerp(a.Y, b.Y, t)};
    }
    static constexpr FixedVector2 Scale(FixedVector2 a, FixedVector2 b) { return {a.X * b.X, a.Y * b.Y}; }
    static constexpr FixedVector2 Abs(FixedVector2 a) { return {FixedMath::Abs(a.X), FixedMath::Abs(a.Y)}; }
    // The normal must have length 1. For v = (1, -1) and Up, the dot product is -1, so (0, -2) is
    // subtracted and (1, 1) remains.
    static constexpr FixedVector2 Reflect(FixedVector2 v, FixedVector2 normal) {
        return v - normal * (Dot(v, normal) * 2);
    }

    // Degrees between the two, 0 to 180; 0 when either is zero.
    static Fixed Angle(FixedVector2 a, FixedVector2 b);
    // Radians from a to b, counter-clockwise positive.
    static Fixed RadiansSigned(FixedVector2 a, FixedVector2 b);
    // Counter-clockwise for positive radians: a quarter turn takes Right to about Up.
    static FixedVector2 Rotate(FixedVector2 v, Fixed radians);
    // Gives exactly `to` once it is within maxDistance; a negative maxDistance leads away from it.
    static FixedVector2 MoveTowards(FixedVector2 from, FixedVector2 to, Fixed maxDistance);
};

}  // namespace vorlan::sim
