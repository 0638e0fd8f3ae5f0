/*
 * Checks when sales change, what a player finds in them, and that the numbers drawn can be
 * repeated. The tests pass in fixed UTC times, so results don't depend on the day they run. A
 * schedule gives the next date through CalculateNewDate, and NeedToCalculateAgain compares that
 * date with a given moment. RenewSale fills a player's record, which the later checks of amounts
 * and end times read.
 */
#include "services/accounts/DailyRotation.h"
#include "services/accounts/SalesRotation.h"

#include <gtest/gtest.h>

#include <set>

namespace vorlan::accounts {
namespace {

// Dereferences the result unchecked, so pass only texts that ParseTime can read.
UtcTime At(const char* time) { return *ParseTime(time); }

TEST(SalesRotation, DailySalesBeginAtTheirHour) {
    TitleDataStoreSalesConfigDetails schedule{.Frequency = "Daily"};
    for (const char* day : {"Sunday", "Monday", "Tuesday"}) schedule.Details.push_back({day, 10, 2, 1});
    const UtcTime monday = At("2024-05-06T12:00:00Z");
    // The 6th is a Monday, but until 10:00 Sunday's entry is still the active one.
    EXPECT_EQ(ActiveDetails(schedule, At("2024-05-06T09:59:00Z"))->DayOfWeek, "Sunday");
    EXPECT_EQ(ActiveDetails(schedule, At("2024-05-06T10:01:00Z"))->DayOfWeek, "Monday");
    EXPECT_TRUE(NeedToCalculateAgain(schedule, {}, monday));
    const UtcTime next = CalculateNewDate(schedule, monday);
    EXPECT_EQ(next, At("2024-05-07T10:00:00Z"));
    EXPECT_FALSE(NeedToCalculateAgain(schedule, next, monday));
    EXPECT_TRUE(NeedToCalculateAgain(schedule, next, At("2024-05-07T10:00:01Z")));
    // Before the hour of the day, the next date is still the same day, not the day after.
    EXPECT_EQ(CalculateNewDate(schedule, At("2024-05-06T09:00:00Z")), At("2024-05-06T10:00:00Z"));
}

TEST(SalesRotation, WeeklySalesAreDueFromTheFirstMinuteOfTheirDay) {
    const TitleDataStoreSalesConfigDetails schedule{.Frequency = "weekly", .Details = {{"Monday", 12, 1, 1}}};
    // Unlike a daily sale, a weekly one asked for on its own day before its hour gets the date a
    // week later.
    const UtcTime next = CalculateNewDate(schedule, At("2024-05-06T08:00:00Z"));
    EXPECT_EQ(next, At("2024-05-13T12:00:00Z"));
    EXPECT_FALSE(NeedToCalculateAgain(schedule, next, At("2024-05-12T23:59:00Z")));
    // Due from midnight, twelve hours before the date that was calculated.
    EXPECT_TRUE(NeedToCalculateAgain(schedule, next, At("2024-05-13T00:00:00Z")));
}

TEST(SalesRotation, GameAndServiceFindTheSameSaleAndItEndsWithItsShareOrItsDay) {
    const TitleDataStoreSalesConfigDetails schedule{.Frequency = "Daily", .Details = {{"Monday", 10, 2, 2}}};
    const UtcTime monday = At("2024-05-06T12:00:00Z");
    PlayerTitleDataStoreSalesInfoDetails inGame, inService;
    std::set<std::vector<std::string>> found;
    for (const char* player : {"A", "B", "C", "D", "E"}) {
        // Both records start empty for each player, so neither sale can be left over from the
        // player before.
        inGame = inService = {};
        RenewSale(inGame, schedule, {"hat", "coat", "shoes", "belt"}, player, monday);
        // Twenty hours later is Tuesday 08:00, still before the change at 10:00, so both draws
        // must agree.
        RenewSale(inService, schedule, {"hat", "coat", "shoes", "belt"}, player, monday + std::chrono::hours(20));
        EXPECT_EQ(inGame.CurrentSaleItemIds, inService.CurrentSaleItemIds);
        found.insert(inGame.CurrentSaleItemIds);
    }
    EXPECT_GT(found.size(), 1u);
    // From here on inGame holds the sale of the last player, "E".
    const std::string first = inGame.CurrentSaleItemIds.at(0), second = inGame.CurrentSaleItemIds.at(1);
    EXPECT_NE(first, second);
    EXPECT_EQ(AmountLeftToBuy(inGame, schedule, "socks", monday), 0);
    IncrementItemBought(inGame, first);
    // Each item has its own share of two: buying the first twice takes it from 2 to 1 to 0 and
    // leaves the second at 2.
    EXPECT_EQ(AmountLeftToBuy(inGame, schedule, first, monday), 1);
    IncrementItemBought(inGame, first);
    EXPECT_EQ(AmountLeftToBuy(inGame, schedule, first, monday), 0);
    EXPECT_EQ(AmountLeftToBuy(inGame, schedule, second, monday), 2);
    // Monday 12:00 plus 22 hours is Tuesday 10:00: the sale is over, although none of the second
    // item was bought.
    EXPECT_EQ(AmountLeftToBuy(inGame, schedule, second, monday + std::chrono::hours(22)), 0);
}

TEST(SalesRotation, ASaleLastsForAsLongAsPlayersAreTold) {
    // A Friday on the first day of a year, so its week spans two years.
    const UtcTime friday = At("2027-01-01T12:00:00Z");
    for (const char* frequency : {"Daily", "Weekly"}) {
        SCOPED_TRACE(frequency);
        TitleDataStoreSalesConfigDetails schedule{.Frequency = frequency, .Details = {{"Monday", 8, 1, 1}}};
        if (schedule.Frequency == "Daily") schedule.Details = {{"Friday", 8, 1, 1}, {"Saturday", 8, 1, 1}};
        const std::vector<std::string> items{"hat", "coat", "shoes", "belt"};
        PlayerTitleDataStoreSalesInfoDetails sale;
        RenewSale(sale, schedule, items, "A", friday);
        const UtcTime end = EndOfSale(sale, schedule);
        const std::string drawn = sale.DateToGenerateNew;
        // DateToGenerateNew shows whether a new sale was drawn: one second before the end it must
        // stay, at the end it must change.
        RenewSale(sale, schedule, items, "A", end - std::chrono::seconds(1));
        EXPECT_EQ(sale.DateToGenerateNew, drawn);
        RenewSale(sale, schedule, items, "A", end);
        EXPECT_NE(sale.DateToGenerateNew, drawn);
    }
}

TEST(SalesRotation, ASaleFromAClockThatRanAheadMakesWay) {
    const TitleDataStoreSalesConfigDetails schedule{.Frequency = "Weekly", .Details = {{"Monday", 0, 2, 1}}};
    PlayerTitleDataStoreSalesInfoDetails sale;
    RenewSale(sale, schedule, {"hat", "coat", "shoes", "belt"}, "A", At("2034-05-06T12:00:00Z"));
    // The stored date lies about ten years ahead. If RenewSale merely waited for it, the player
    // would keep the old sale until then.
    RenewSale(sale, schedule, {"hat", "coat", "shoes", "belt"}, "A", At("2024-05-06T12:00:00Z"));
    EXPECT_EQ(sale.DateToGenerateNew, "2024-05-13T00:00:00Z");
}

TEST(DailyNumbers, AreTheSameOnEveryDevice) {
    DailyNumbers numbers(0), others(9000), again(9000);
    // Fixed results for a start value of 0. A change to how the numbers are made fails here, even
    // if two generators still agree with each other.
    EXPECT_EQ(numbers.Next(100), 72);
    EXPECT_EQ(numbers.Next(100), 81);
    EXPECT_EQ(numbers.Next(100), 76);
    // Two generators with the same start value must stay in step over many draws, and the upper
    // bound itself is never drawn.
    for (int i = 0; i < 200; ++i) {
        const int number = others.Next(7);
        EXPECT_EQ(number, again.Next(7));
        EXPECT_TRUE(number >= 0 && number < 7);
    }
}

}  // namespace
}  // namespace vorlan::accounts
