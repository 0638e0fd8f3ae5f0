/*
 * A fixed-point number whose operators work on one signed 64-bit integer. Sums, differences and
 * products pass through uint64_t, where overflow is defined to wrap, and every division ends in
 * Quotient, which takes care of the divisors 0 and -1. Operators that mix in an integer leave out
 * the shift by FractionBits.
 */
#pragma once

#include <compare>
#include <concepts>
#include <cstdint>

namespace vorlan::sim {

// The number of the simulation: 64 bits, 16 of them behind the point. All arithmetic wraps, products round down,
// quotients toward zero. A division by zero gives 0 and one line in the log.
struct [[gnu::packed, gnu::aligned(4)]] Fixed {
    // The value times 65536: 1.5 is held as 98304.
    int64_t raw;

    static constexpr int FractionBits = 16;
    static constexpr int64_t One = int64_t(1) << FractionBits;

    // `Fixed a;` leaves raw unset, while `Fixed{}` gives 0.
    Fixed() = default;
    // Only integers convert implicitly; a float has to go through FromFloat or a literal.
    template <std::integral Int>
    constexpr Fixed(Int value) : raw(int64_t(uint64_t(value) << FractionBits)) {}

    static constexpr Fixed FromRaw(int64_t raw) {
        Fixed result{};
        result.raw = raw;
        return result;
    }
    // Single precision, truncated: 0.15 becomes 9830/65536.
    static constexpr Fixed FromFloat(float value) { return FromRaw(int64_t(value * float(One))); }

    static constexpr Fixed Max() { return FromRaw(INT64_MAX); }
    static constexpr Fixed Min() { return FromRaw(INT64_MIN); }
    static constexpr Fixed Pi() { return FromRaw(205887); }
    static constexpr Fixed Epsilon() { return FromRaw(1); }

    constexpr int ToInt() const { return int(raw >> FractionBits); }  // rounds down
    constexpr float ToFloat() const { return float(raw) * (1.0f / float(One)); }
    constexpr double ToDouble() const { return double(raw) / double(One); }
    constexpr explicit operator bool() const { return raw != 0; }

    constexpr Fixed operator-() const { return FromRaw(int64_t(0 - uint64_t(raw))); }
    constexpr Fixed& operator+=(Fixed b) { return *this = *this + b; }
    constexpr Fixed& operator-=(Fixed b) { return *this = *this - b; }
    constexpr Fixed& operator*=(Fixed b) { return *this = *this * b; }
    constexpr Fixed& operator/=(Fixed b) { return *this = *this / b; }

    friend constexpr Fixed operator+(Fixed a, Fixed b) { return FromRaw(int64_t(uint64_t(a.raw) + uint64_t(b.raw))); }
    friend constexpr Fixed operator-(Fixed a, Fixed b) { return FromRaw(int64_t(uint64_t(a.raw) - uint64_t(b.raw))); }
    friend constexpr Fixed operator*(Fixed a, Fixed b) {
        // The low 64 bits are kept before the shift, so results wrap from 2^31 on: 50000 * 50000
        // gives -1794967296.
        return FromRaw(int64_t(uint64_t(a.raw) * uint64_t(b.raw)) >> FractionBits);
    }
    friend constexpr Fixed operator/(Fixed a, Fixed b) {
        // Shifting the dividend first keeps the fraction: 5 / 2 is (327680 << 16) / 131072 =
        // 163840, which is 2.5. Dividends from 2^31 on lose their top bits to this shift.
        return FromRaw(Quotient(int64_t(uint64_t(a.raw) << FractionBits), b.raw));
    }
    template <std::integral Int>
    friend constexpr Fixed operator*(Fixed a, Int b) {
        // An integer carries no fraction bits, so nothing is shifted back and the whole range of
        // raw is usable.
        return FromRaw(int64_t(uint64_t(a.raw) * uint64_t(b)));
    }
    template <std::integral Int>
    friend constexpr Fixed operator*(Int a, Fixed b) {
        return b * a;
    }
    template <std::integral Int>
    friend constexpr Fixed operator/(Fixed a, Int b) {
        return FromRaw(Quotient(a.raw, int64_t(b)));
    }

    friend constexpr bool operator==(Fixed a, Fixed b) { return a.raw == b.raw; }
    friend constexpr std::strong_ordering operator<=>(Fixed a, Fixed b) { return int64_t(a.raw) <=> int64_t(b.raw); }

private:
    static constexpr int64_t Quotient(int64_t a, int64_t b) {
        if (b == 0) return DividedByZero();
        if (b == -1) return int64_t(0 - uint64_t(a));  // the smallest value has no positive twin
        return a / b;
    }
    // Not constexpr, so a division by zero inside a constant expression does not compile.
    static int64_t DividedByZero();
};

inline namespace literals {
// 0.25_fp: the value as single precision, truncated.
constexpr Fixed operator""_fp(long double value) { return Fixed::FromFloat(float(value)); }
constexpr Fixed operator""_fp(unsigned long long value) { return Fixed(value); }
}  // namespace literals

}  // namespace vorlan::sim
