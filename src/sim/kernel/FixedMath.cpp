#include "sim/kernel/FixedMath.h"

#include "base/Log.h"

#include <array>
#include <bit>
#include <cmath>

namespace vorlan::sim {

int64_t Fixed::DividedByZero() {
    LogWarning("Division by zero in the simulation, taken as 0.");
    return 0;
}

namespace FixedMath {
namespace {

// 2 pi with 48 bits behind the point.
constexpr int64_t TwoPi48 = 1768559438007110;

// The sine of the first quarter turn. `angle` is in radians with 48 bits behind the point; the result has 30.
int64_t SineOfQuarter(int64_t angle) {
    int64_t x = angle >> 18;
    int64_t square = (x * x) >> 30;
    // x (1 - x^2/(2*3) (1 - x^2/(4*5) (1 - ...)))
    int64_t sum = int64_t(1) << 30;
    for (int factor : {14 * 15, 12 * 13, 10 * 11, 8 * 9, 6 * 7, 4 * 5, 2 * 3})
        sum = (int64_t(1) << 30) - ((square * sum) >> 30) / factor;
    return (x * sum) >> 30;
}

Fixed SineOfTurnedAngle(int64_t angle) {
    constexpr int64_t Half = TwoPi48 / 2, Quarter = TwoPi48 / 4;
    bool negative = angle >= Half;
    if (negative) angle -= Half;
    if (angle > Quarter) angle = Half - angle;
    int64_t sine = (SineOfQuarter(angle) + (1 << 13)) >> 14;
    return Fixed::FromRaw(negative ? -sine : sine);
}

// The angle within one turn, from 0 up, in radians with 48 bits behind the point.
int64_t WithinOneTurn(Fixed radians) {
    auto angle = int64_t((__int128(radians.raw) << 32) % TwoPi48);
    return angle < 0 ? angle + TwoPi48 : angle;
}

// The angles whose tangent is 2^-i, as parts of a turn.
constexpr int Steps = 40;
const std::array<int64_t, Steps> StepAngles = {35184372088832, 20770547670515, 10974586953444, 5570871696862,
    2796246208089, 1399486241028, 699913886760, 349978300884, 174991820497, 87496244017, 43748163730, 21874087080,
    10937044192, 5468522177, 2734261099, 1367130551, 683565276, 341782638, 170891319, 85445659, 42722830, 21361415,
    10680707, 5340354, 2670177, 1335088, 667544, 333772, 166886, 83443, 41722, 20861, 10430, 5215, 2608, 1304, 652, 326,
    163, 81};

}  // namespace

Fixed Sin(Fixed radians) { return SineOfTurnedAngle(WithinOneTurn(radians)); }

Fixed Cos(Fixed radians) {
    int64_t angle = WithinOneTurn(radians) + TwoPi48 / 4;
    return SineOfTurnedAngle(angle >= TwoPi48 ? angle - TwoPi48 : angle);
}

Fixed Tan(Fixed radians) { return Sin(radians) / Cos(radians); }

uint64_t Root(unsigned __int128 square) {
    // A double holds all of such a square, and enough of its root. Nearly all are that small.
    if (square < uint64_t(1) << 52) return uint64_t(std::sqrt(double(uint64_t(square))));
    // Any guess will do, since the exact root is worked out from it.
    constexpr unsigned __int128 Largest = UINT64_MAX;
    auto root = static_cast<unsigned __int128>(std::sqrt(static_cast<double>(square)));
    if (square >> 100) root = (root + square / root) / 2;
    if (root > Largest) root = Largest;
    while (root * root > square) --root;
    while (root < Largest && (root + 1) * (root + 1) <= square) ++root;
    return uint64_t(root);
}

Fixed Sqrt(Fixed a) {
    if (a.raw <= 0) return 0;
    return Fixed::FromRaw(int64_t(Root(static_cast<unsigned __int128>(a.raw) << Fixed::FractionBits)));
}

int64_t TurnOf(__int128 y, __int128 x) {
    if (y == 0) return x < 0 ? WholeTurn / 2 : 0;
    if (x == 0) return y < 0 ? -WholeTurn / 4 : WholeTurn / 4;

    // Bring the vector into the right half and to 60 bits, then turn it onto the x axis step by step.
    int64_t turn = 0;
    if (x < 0) {
        turn = y < 0 ? -WholeTurn / 2 : WholeTurn / 2;
        x = -x;
        y = -y;
    }
    __int128 larger = y < 0 ? (-y > x ? -y : x) : (y > x ? y : x);
    auto high = uint64_t(static_cast<unsigned __int128>(larger) >> 64);
    int bits = high ? 128 - std::countl_zero(high) : 64 - std::countl_zero(uint64_t(larger));
    int shift = bits - 60;
    auto u = int64_t(shift > 0 ? x >> shift : x << -shift);
    auto v = int64_t(shift > 0 ? y >> shift : y << -shift);
    for (int i = 0; i < Steps && v != 0; ++i) {
        int64_t du = v >> i, dv = u >> i;
        if (v > 0) {
            u += du;
            v -= dv;
            turn += StepAngles[i];
        } else {
            u -= du;
            v += dv;
            turn -= StepAngles[i];
        }
    }
    return turn;
}

Fixed TurnToDegrees(int64_t turn) {
    return Fixed::FromRaw(int64_t((__int128(turn) * (360 * Fixed::One) + WholeTurn / 2) >> 48));
}

Fixed TurnToRadians(int64_t turn) {
    constexpr __int128 TwoPi32 = 26986075409;  // 2 pi with 32 bits behind the point
    return Fixed::FromRaw(int64_t((__int128(turn) * TwoPi32 + (__int128(1) << 63)) >> 64));
}

Fixed Atan2(Fixed y, Fixed x) { return TurnToRadians(TurnOf(y.raw, x.raw)); }

}  // namespace FixedMath
}  // namespace vorlan::sim
