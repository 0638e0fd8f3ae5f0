/*
 * Runs PassesFilter over one small table: a list of filters with the answer each must get, then
 * two that are too deep or too long.
 */
#include "services/rooms/RoomFilter.h"

#include <gtest/gtest.h>

using namespace vorlan;

TEST(RoomFilter, ReadsAllThatSearchesAskFor) {
    const PropertyTable table{{"C0", 3}, {"C3", 250}, {"C5", "den"}, {"C7", 1}, {"Start", true}};
    const struct {
        const char* filter;
        bool passes;
    } cases[] = {
        {"", true},
        {"C0 = 3", true},
        {"C0==3 and C3<=250 AND C5='den'", true},
        {"3 != C0 OR 'den' == C5", true},
        {"C3 > 250 OR C3 < 250 OR C3 >= 251", false},
        {"C0 = 1 AND C0 = 1 OR C7 = 1", true},
        {"C0 = 1 AND (C0 = 1 OR C7 = 1)", false},
        {"Start = 1", true},
        {"C9 != 5", false},  // there is none
        {"C5 = 3", false},
        {"C0 = -3", false},
        {"C0 = 3)", false},
        {"C0 = 3 OR", false},
        {"C5 = 'den", false},
        {"C0 = 99999999999999999999", false},
        {"'; DROP TABLE rooms; --", false},
    };
    for (const auto& [filter, passes] : cases) EXPECT_EQ(PassesFilter(table, filter), passes) << filter;
    // A million open brackets must end at the depth limit, not with a full stack.
    EXPECT_FALSE(PassesFilter(table, std::string(1 << 20, '(')));
    std::string endless = "C0 = 3";
    // 101 comparisons, each of them true, so only the limit of 32 can make the answer false.
    for (int i = 0; i < 100; ++i) endless += " OR C0 = 3";
    EXPECT_FALSE(PassesFilter(table, endless));
}
