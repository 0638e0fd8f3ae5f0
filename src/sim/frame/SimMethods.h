#pragma once

#include "sim/frame/Frame.h"
#include "sim/kernel/FixedVector2.h"

// Small sums and draws that every part of the simulation uses.
namespace vorlan::sim {

// The nearest tick, halves up.
inline int32_t SecondsToFrames(const Frame& frame, Fixed seconds) {
    return FixedMath::RoundToInt(seconds * frame.SimulationRate());
}

// One of the elements of a list that has some.
template <class List>
auto& GetRandomElement(Frame& frame, List& list) {
    return list.at(size_t(frame.RandomInt(0, int32_t(list.size()))));
}

// A whole number from min to max, the more often the nearer to min. Both are whole numbers.
Fixed RandomBiasedLowerRange(Frame& frame, Fixed min, Fixed max);

constexpr Fixed MoveTowards(Fixed current, Fixed target, Fixed maxDelta) {
    Fixed way = target - current;
    return FixedMath::Abs(way) <= maxDelta ? target : current + FixedMath::Sign(way) * maxDelta;
}

// Whether x lies between the two or on one of them, whichever is the smaller.
constexpr bool IsBetweenX(FixedVector2 point, Fixed first, Fixed second) {
    return FixedMath::Min(first, second) <= point.X && point.X <= FixedMath::Max(first, second);
}
constexpr bool IsBetweenX(FixedVector2 point, FixedVector2 first, FixedVector2 second) {
    return IsBetweenX(point, first.X, second.X);
}

// Ask before a line is put together, since that allocates.
bool LogEnabled(const Frame& frame, bool SystemLogger::* system);

inline FixedVector2 RadianToVector2(Fixed radians) { return {FixedMath::Cos(radians), FixedMath::Sin(radians)}; }
inline FixedVector2 DegreeToVector2(Fixed degrees) { return RadianToVector2(FixedMath::DegToRad(degrees)); }

}  // namespace vorlan::sim
