/*
 * Works out lengths and angles of 2D vectors from raw values widened to 128 bits, which keeps the
 * low bits that a Fixed product shifts away. Angles come from the cross and dot product by way of
 * TurnOf, while rotating and moving use ordinary Fixed arithmetic.
 */
#include "sim/kernel/FixedVector2.h"

namespace vorlan::sim {
namespace {

using Wide = __int128;

}  // namespace

// The turn from a to b, worked out from the exact cross and dot product.
static int64_t TurnBetween(FixedVector2 a, FixedVector2 b) {
    // Halving the values of very long vectors keeps the sums within 128 bits.
    Wide ax = a.X.raw >> 1, ay = a.Y.raw >> 1, bx = b.X.raw >> 1, by = b.Y.raw >> 1;
    // Halving drops the lowest bit, which would turn a raw 1 into 0, so vectors with both parts
    // below this limit keep their full values.
    constexpr int64_t Long = int64_t(1) << 60;
    auto isLong = [](FixedVector2 v) { return FixedMath::Abs(v.X).raw >= Long || FixedMath::Abs(v.Y).raw >= Long; };
    if (!isLong(a)) ax = a.X.raw, ay = a.Y.raw;
    if (!isLong(b)) bx = b.X.raw, by = b.Y.raw;
    return FixedMath::TurnOf(ax * by - ay * bx, ax * bx + ay * by);
}

Fixed FixedVector2::Magnitude() const {
    auto square = [](int64_t value) { return static_cast<unsigned __int128>(Wide(value) * value); };
    return Fixed::FromRaw(int64_t(FixedMath::Root(square(X.raw) + square(Y.raw))));
}

FixedVector2 FixedVector2::Normalized() const {
    Fixed length = Magnitude();
    // Tested first, since dividing by a zero length would write a line to the log.
    return length == 0 ? Zero() : *this / length;
}

Fixed FixedVector2::Angle(FixedVector2 a, FixedVector2 b) {
    int64_t turn = TurnBetween(a, b);
    return FixedMath::TurnToDegrees(turn < 0 ? -turn : turn);
}

Fixed FixedVector2::RadiansSigned(FixedVector2 a, FixedVector2 b) {
    return FixedMath::TurnToRadians(TurnBetween(a, b));
}

FixedVector2 FixedVector2::Rotate(FixedVector2 v, Fixed radians) {
    Fixed sin = FixedMath::Sin(radians), cos = FixedMath::Cos(radians);
    return {v.X * cos - v.Y * sin, v.X * sin + v.Y * cos};
}

FixedVector2 FixedVector2::MoveTowards(FixedVector2 from, FixedVector2 to, Fixed maxDistance) {
    FixedVector2 way = to - from;
    Fixed distance = way.Magnitude();
    // Returning the target itself avoids overshooting and, unless maxDistance is negative, keeps a
    // distance of 0 away from the division.
    if (distance <= maxDistance) return to;
    return from + way / distance * maxDistance;
}

}  // namespace vorlan::sim
