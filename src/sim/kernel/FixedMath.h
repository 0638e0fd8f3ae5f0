#pragma once

#include "sim/kernel/Fixed.h"

// Functions over Fixed, in integer arithmetic only.
namespace vorlan::sim::FixedMath {

constexpr Fixed Abs(Fixed a) { return a < Fixed(0) ? -a : a; }
constexpr Fixed Min(Fixed a, Fixed b) { return b < a ? b : a; }
constexpr Fixed Max(Fixed a, Fixed b) { return a < b ? b : a; }
constexpr Fixed Clamp(Fixed value, Fixed low, Fixed high) { return value < low ? low : value > high ? high : value; }
constexpr Fixed Clamp01(Fixed value) { return Clamp(value, 0, 1); }

constexpr Fixed Floor(Fixed a) { return Fixed::FromRaw(a.raw & ~(Fixed::One - 1)); }
constexpr int FloorToInt(Fixed a) { return a.ToInt(); }
constexpr int CeilToInt(Fixed a) { return (a + Fixed::FromRaw(Fixed::One - 1)).ToInt(); }
constexpr int RoundToInt(Fixed a) { return (a + Fixed::FromRaw(Fixed::One / 2)).ToInt(); }  // halves up

constexpr int Sign(Fixed a) { return (a.raw > 0) - (a.raw < 0); }  // 0 for 0
constexpr int ToSign(Fixed a) { return a.raw < 0 ? -1 : 1; }       // +1 for 0

constexpr Fixed Lerp(Fixed a, Fixed b, Fixed t) { return a + (b - a) * Clamp01(t); }
constexpr Fixed Mod(Fixed a, Fixed b) {  // keeps the dividend's sign
    return b.raw == 0 || b.raw == -1 ? Fixed(0) : Fixed::FromRaw(a.raw % b.raw);
}

Fixed Sqrt(Fixed a);  // 0 for negative values

Fixed Sin(Fixed radians);
Fixed Cos(Fixed radians);
Fixed Tan(Fixed radians);
Fixed Atan2(Fixed y, Fixed x);  // radians, -pi to pi; 0 for the zero vector

constexpr Fixed DegToRad(Fixed degrees) { return degrees * Fixed::Pi() / 180; }
constexpr Fixed RadToDeg(Fixed radians) { return radians * 180 / Fixed::Pi(); }

// The integer root of a 128-bit sum of squares.
uint64_t Root(unsigned __int128 square);

// The direction of a vector of any length as a part of the full turn: 2^48 is a whole turn, the result lies
// between -2^47 and 2^47. Multiples of a quarter turn come out exactly.
int64_t TurnOf(__int128 y, __int128 x);
inline constexpr int64_t WholeTurn = int64_t(1) << 48;

// A turn as degrees and as radians, rounded to the nearest.
Fixed TurnToDegrees(int64_t turn);
Fixed TurnToRadians(int64_t turn);

}  // namespace vorlan::sim::FixedMath
