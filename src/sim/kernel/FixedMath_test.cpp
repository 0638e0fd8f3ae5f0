/*
 * Checks the fixed-point number, its math functions and the 2D vector in three ways: against raw
 * values worked out by hand, against the double-precision functions of the standard library, and
 * against results that must come out exactly, such as roots of squares and right angles. Comparing
 * raw integers makes a difference of a single step visible.
 */
#include "sim/kernel/FixedVector3.h"

#include "base/Log.h"

#include <gtest/gtest.h>

#include <cmath>

namespace vorlan::sim {
namespace {

TEST(Fixed, TruncatesDecimalsAsSinglePrecision) {
    struct Case {
        Fixed value;
        int64_t raw;
    };
    // 0.7 times 65536 is 45875.2 and becomes 45875; -0.15 gives -9830.4, which goes toward zero to
    // -9830 and not down to -9831.
    for (Case c : {Case{0.025_fp, 1638}, {0.0001_fp, 6}, {0.01_fp, 655}, {0.7_fp, 45875}, {0.65_fp, 42598},
             {0.25_fp, 16384}, {0.15_fp, 9830}, {Fixed::FromFloat(-0.15f), -9830}})
        EXPECT_EQ(c.value.raw, c.raw);
}

TEST(Fixed, ProductsRoundDownAndQuotientsTowardZero) {
    // The raw product -1 shifted right by 16 stays -1, while the raw quotient -1.5 is cut to -1.
    EXPECT_EQ((Fixed::FromRaw(-1) * Fixed::FromRaw(1)), Fixed::FromRaw(-1));
    EXPECT_EQ((Fixed::FromRaw(-3) / Fixed(2)), Fixed::FromRaw(-1));
    EXPECT_EQ((Fixed::FromRaw(-3) / 2), Fixed::FromRaw(-1));
    EXPECT_EQ((Fixed::Max() + Fixed::FromRaw(1)).raw, Fixed::Min().raw);
    EXPECT_EQ((Fixed::Min() / -1).raw, Fixed::Min().raw);
    EXPECT_EQ(FixedMath::FloorToInt(Fixed::FromRaw(-1)), -1);
    // A half is added and the sum rounded down: 2.5 becomes 3 and -2.5 becomes -2.
    EXPECT_EQ(FixedMath::RoundToInt(Fixed(5) / 2), 3);
    EXPECT_EQ(FixedMath::RoundToInt(Fixed(-5) / 2), -2);
}

TEST(Fixed, DivisionByZeroIsLoggedAndGivesZero) {
    LogCapture log;
    EXPECT_EQ((Fixed(5) / Fixed(0)), Fixed::FromRaw(0));
    // The integer overload is a separate path into the same check for zero.
    EXPECT_EQ((Fixed(5) / 0), Fixed::FromRaw(0));
    EXPECT_NE(log.text.find("Division by zero"), std::string::npos);
}

TEST(FixedMath, StaysWithinAStepOfTheTrueFunctions) {
    // Covers about -15.26 to 15.26, more than two turns each way. The odd step varies the fraction
    // bits from sample to sample.
    for (int64_t raw = -1'000'000; raw < 1'000'000; raw += 997) {
        Fixed x = Fixed::FromRaw(raw);
        EXPECT_NEAR(FixedMath::Sin(x).raw, std::sin(x.ToDouble()) * 65536, 1.01);
        EXPECT_NEAR(FixedMath::Cos(x).raw, std::cos(x.ToDouble()) * 65536, 1.01);
        EXPECT_NEAR(FixedMath::Atan2(x, Fixed(-3)).raw, std::atan2(x.ToDouble(), -3.0) * 65536, 1.01);
        if (raw > 0) EXPECT_NEAR(FixedMath::Sqrt(x).raw, std::sqrt(x.ToDouble()) * 65536, 1.01);
    }
}

TEST(FixedMath, RootsAreExactAtEachSquareAndRightBeforeIt) {
    // Small roots are tried one by one, larger ones in steps of about a 999th, which reaches 2^62
    // in some tens of thousands of rounds.
    for (uint64_t root = 1; root < uint64_t(1) << 62; root += root / 999 + 1) {
        const auto square = static_cast<unsigned __int128>(root) * root;
        ASSERT_EQ(FixedMath::Root(square), root);
        ASSERT_EQ(FixedMath::Root(square - 1), root - 1);
    }
    EXPECT_EQ(FixedMath::Root(~static_cast<unsigned __int128>(0)), UINT64_MAX);
}

TEST(FixedVector2, KeepsTheLengthOfShortVectors) {
    // A 3-4-5 triangle in raw steps. As Fixed products its squares would be 9 >> 16 and 16 >> 16,
    // both 0.
    FixedVector2 tiny{Fixed::FromRaw(3), Fixed::FromRaw(-4)};
    EXPECT_EQ(tiny.Magnitude(), Fixed::FromRaw(5));
    EXPECT_EQ(tiny.Normalized(), (FixedVector2{Fixed(3) / 5, Fixed(-4) / 5}));
    EXPECT_EQ(FixedVector2::Zero().Normalized(), FixedVector2::Zero());
}

TEST(FixedVector2, RightAnglesAreExactWhateverTheLength) {
    // The raw length 2^62 is the one that takes the halving path in TurnBetween.
    for (int64_t scale : {int64_t(1), int64_t(77777), int64_t(1) << 50, int64_t(1) << 62}) {
        Fixed s = Fixed::FromRaw(scale);
        FixedVector2 right{s, 0}, up{0, s}, left{-s, 0}, diagonal{s, s};
        EXPECT_EQ(FixedVector2::Angle(right, right), Fixed(0));
        EXPECT_EQ(FixedVector2::Angle(right, up), Fixed(90));
        EXPECT_EQ(FixedVector2::Angle(up, right), Fixed(90));
        EXPECT_EQ(FixedVector2::Angle(right, left), Fixed(180));
        EXPECT_EQ(FixedVector2::Angle(diagonal, right), Fixed(45));
        EXPECT_LT(FixedVector2::RadiansSigned(up, right), Fixed(0));
    }
    EXPECT_EQ(FixedVector2::Angle(FixedVector2::Zero(), FixedVector2::Up()), Fixed(0));
}

}  // namespace
}  // namespace vorlan::sim
