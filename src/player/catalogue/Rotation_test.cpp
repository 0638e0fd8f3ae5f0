/*
 * Checks the sales schedule at its edges, the counting of purchases and the fixed number sequence
 * behind the daily offers. The times are written out because the outcome hangs on the weekday and
 * hour; 6 May 2024 is a Monday.
 */
#include "engine/objects/Engine.h"
#include "player/catalogue/DailyRotation.h"
#include "player/catalogue/SalesRotation.h"

#include <gtest/gtest.h>

#include <set>

namespace vorlan {
namespace {

UtcTime At(const char* time) { return *ParseTime(time); }

TEST(SalesRotation, DailySalesBeginAtTheirHour) {
    const Engine engine;  // has the dice
    TitleDataStoreSalesConfigDetails schedule{.Frequency = "Daily"};
    for (const char* day : {"Sunday", "Monday", "Tuesday"}) schedule.Details.push_back({day, 10, 2, 1});
    const UtcTime monday = At("2024-05-06T12:00:00Z");
    // Sunday's sale runs for 24 hours, until Monday at 10:00, so a minute before that it is still
    // the active one.
    EXPECT_EQ(ActiveDetails(schedule, At("2024-05-06T09:59:00Z"))->DayOfWeek, "Sunday");
    EXPECT_EQ(ActiveDetails(schedule, At("2024-05-06T10:01:00Z"))->DayOfWeek, "Monday");
    // An empty time means that nothing was drawn yet, so a draw is due at once.
    EXPECT_TRUE(NeedToCalculateAgain(schedule, {}, monday));
    const UtcTime next = CalculateNewDate(schedule, monday);
    EXPECT_EQ(next, At("2024-05-07T10:00:00Z"));
    EXPECT_FALSE(NeedToCalculateAgain(schedule, next, monday));
    EXPECT_TRUE(NeedToCalculateAgain(schedule, next, At("2024-05-07T10:00:01Z")));
    // Before today's hour the next draw is today, not tomorrow.
    EXPECT_EQ(CalculateNewDate(schedule, At("2024-05-06T09:00:00Z")), At("2024-05-06T10:00:00Z"));

    const auto drawn = GetNewSaleItemIds(schedule, {"a", "b", "c", "d"}, monday);
    EXPECT_EQ(std::set(drawn.begin(), drawn.end()).size(), 2u);
    // Asked for two with only one item to give, the draw stops early.
    EXPECT_EQ(GetNewSaleItemIds(schedule, {"a"}, monday).size(), 1u);
}

TEST(SalesRotation, WeeklySalesAreDueFromTheFirstMinuteOfTheirDay) {
    const TitleDataStoreSalesConfigDetails schedule{.Frequency = "Weekly", .Details = {{"Monday", 12, 1, 1}}};
    const UtcTime next = CalculateNewDate(schedule, At("2024-05-06T08:00:00Z"));
    // On the sale's own day the next date is a full week on, even though noon is still ahead.
    EXPECT_EQ(next, At("2024-05-13T12:00:00Z"));
    EXPECT_FALSE(NeedToCalculateAgain(schedule, next, At("2024-05-12T23:59:00Z")));
    EXPECT_TRUE(NeedToCalculateAgain(schedule, next, At("2024-05-13T00:00:00Z")));
}

TEST(SalesRotation, AnItemIsOnSaleUntilItsShareIsBought) {
    PlayerTitleDataStoreSalesInfoDetails sale{.CurrentSaleItemIds = {"hat"}};
    EXPECT_TRUE(ItemIsInSale(sale, "hat", 2));
    EXPECT_FALSE(ItemIsInSale(sale, "coat", 2));
    IncrementItemBought(sale, "hat");
    IncrementItemBought(sale, "hat");
    EXPECT_FALSE(ItemIsInSale(sale, "hat", 2));
    // The limit is the caller's: two bought against a limit of 1 leaves -1, not 0.
    EXPECT_EQ(AmountLeftToBuy(sale, "hat", 1), -1);
}

TEST(DailyNumbers, AreTheSameOnEveryDevice) {
    DailyNumbers numbers(0), others(9000), again(9000);
    // Pins the exact sequence for seed 0; other values here would mean that the daily offers
    // change.
    EXPECT_EQ(numbers.Next(100), 72);
    EXPECT_EQ(numbers.Next(100), 81);
    EXPECT_EQ(numbers.Next(100), 76);
    // 200 draws go round the 55 stored numbers more than three times, so the wrapping of both
    // indices is covered too.
    for (int i = 0; i < 200; ++i) {
        const int number = others.Next(7);
        EXPECT_EQ(number, again.Next(7));
        EXPECT_TRUE(number >= 0 && number < 7);
    }
}

}  // namespace
}  // namespace vorlan
