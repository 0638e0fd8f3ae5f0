#include "app/Numbers.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

using namespace std::chrono_literals;

TEST(Numbers, TellWaitingTimes) {
    EXPECT_EQ(ToUserString(24h + 2h + 3min + 4s), "1d 02:03:04");
    EXPECT_EQ(ToUserString(59s), "00:00:59");
    EXPECT_EQ(ToUserString(59s, true), "0d 00:00:59");
    EXPECT_EQ(ToUserString(-5s), "00:00:00");
}

TEST(Numbers, StandInThousands) {
    EXPECT_EQ(InThousands(999), "999");
    EXPECT_EQ(InThousands(1234567), "1,234,567");
    EXPECT_EQ(InThousands(-1000), "-1,000");
}

TEST(Numbers, CountEveryScratchAsDamage) {
    EXPECT_EQ(WholeDamage(0), 0);
    EXPECT_EQ(WholeDamage(83.1f), 84);
    EXPECT_EQ(WholeDamage(84), 84);
    EXPECT_EQ(WholeDamage(1e20f), 1'000'000'000);
}

TEST(Numbers, ShowPlayersIdsInFours) {
    EXPECT_EQ(InFours("48271930"), "4827 1930");
    EXPECT_EQ(InFours("482719305"), "4827 1930 5");
    EXPECT_EQ(InFours(""), "");
}

}  // namespace
}  // namespace vorlan
