/*
 * Decides when a player's sale is renewed, what goes on it and how much he may still buy. The time
 * from DateTimeToGenerateNew goes into NeedToCalculateAgain; when that says yes, GetNewSaleItemIds
 * and CalculateNewDate supply the new items and the next time, which the caller has to store.
 * IncrementItemBought alone changes the player's record.
 */
#include "player/catalogue/SalesRotation.h"

#include "base/ToEnum.h"
#include "engine/objects/Random.h"

#include <algorithm>

namespace vorlan {
namespace {

using namespace std::chrono;

// The order must stay: DayOf passes the value to std::chrono::weekday, which counts from Sunday as
// 0.
enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
VORLAN_DESCRIBE_ENUM(DayOfWeek, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)

}  // namespace

static bool IsWeekly(const TitleDataStoreSalesConfigDetails& schedule) { return schedule.Frequency == "Weekly"; }

static weekday DayOf(const TitleDataStoreSalesConfigDayDetails& entry) {
    return weekday(unsigned(ToEnum<DayOfWeek>(entry.DayOfWeek).value_or(DayOfWeek::Sunday)));
}

// The last such day, today included, at the entry's hour. That may still lie ahead.
static UtcTime LastStart(const TitleDataStoreSalesConfigDayDetails& entry, UtcTime now) {
    const auto today = floor<days>(now);
    // Weekdays subtract to 0 to 6 days, never less: on a Wednesday, a Monday entry goes back 2
    // days.
    return today - (weekday(today) - DayOf(entry)) + hours(entry.HourOfDay);
}

static bool IsActive(const TitleDataStoreSalesConfigDayDetails& entry, bool isWeekly, UtcTime now) {
    const UtcTime start = LastStart(entry, now);
    // A weekly entry is active at any time; a daily one for 24 hours from its start, both ends
    // included.
    return isWeekly || (now >= start && now <= start + days(1));
}

static auto FindBought(auto& sale, std::string_view itemId) {
    return std::ranges::find(sale.ItemsBought, itemId, &PlayerTitleDataStoreSalesItemBoughtInfo::ItemId);
}

const TitleDataStoreSalesConfigDayDetails* ActiveDetails(
    const TitleDataStoreSalesConfigDetails& schedule, UtcTime now) {
    // The first active entry in the schedule's order wins, as when one day's sale ends at the
    // minute the next begins. The result points into the schedule and lasts no longer than its
    // entries.
    const auto active = std::ranges::find_if(
        schedule.Details, [&](const auto& entry) { return IsActive(entry, IsWeekly(schedule), now); });
    return active == schedule.Details.end() ? nullptr : &*active;
}

// lastUserTime is the date set for the next draw, and reaching it exactly counts as due. A weekly
// schedule goes by its first entry alone, whose start may be later today, so it is due from
// midnight.
bool NeedToCalculateAgain(const TitleDataStoreSalesConfigDetails& schedule, UtcTime lastUserTime, UtcTime now) {
    if (IsWeekly(schedule))
        return !schedule.Details.empty() && lastUserTime <= LastStart(schedule.Details.front(), now);
    return std::ranges::any_of(schedule.Details,
        [&](const auto& entry) { return IsActive(entry, false, now) && lastUserTime <= LastStart(entry, now); });
}

UtcTime CalculateNewDate(const TitleDataStoreSalesConfigDetails& schedule, UtcTime now) {
    const TitleDataStoreSalesConfigDayDetails& entry = *ActiveDetails(schedule, now);
    const auto today = floor<days>(now);
    if (IsWeekly(schedule)) {
        const days ahead = DayOf(entry) - weekday(today);
        // On the entry's own day the difference is 0 and becomes a week; on a Wednesday, a Monday
        // entry lies 5 days ahead.
        return today + (ahead == days(0) ? days(7) : ahead) + hours(entry.HourOfDay);
    }
    // The active entry's hour also serves for the next day: with 10, 09:00 leads to 10:00 today
    // and 12:00 to 10:00 tomorrow.
    const bool isStillToCome = now - today < hours(entry.HourOfDay);
    return today + days(isStillToCome ? 0 : 1) + hours(entry.HourOfDay);
}

std::vector<std::string> GetNewSaleItemIds(
    const TitleDataStoreSalesConfigDetails& schedule, std::vector<std::string> itemsWithSale, UtcTime now) {
    const TitleDataStoreSalesConfigDayDetails* active = ActiveDetails(schedule, now);
    std::vector<std::string> drawn;
    while (active && !itemsWithSale.empty() && int(drawn.size()) < active->NumberOfItems) {
        // Each draw leaves the local copy of the list, so no entry comes up twice.
        const auto item = itemsWithSale.begin() + RandomInt(0, int(itemsWithSale.size()));
        drawn.push_back(*item);
        itemsWithSale.erase(item);
    }
    return drawn;
}

UtcTime DateTimeToGenerateNew(const PlayerTitleDataStoreSalesInfoDetails& sale) {
    // A missing or unreadable date becomes the start of 1970, which makes a new draw due.
    return ParseTime(sale.DateToGenerateNew).value_or(UtcTime());
}

int AmountLeftToBuy(const PlayerTitleDataStoreSalesInfoDetails& sale, std::string_view itemId, int maxAmountToBuy) {
    // An item without a record counts as bought 0 times.
    const auto bought = FindBought(sale, itemId);
    return maxAmountToBuy - (bought == sale.ItemsBought.end() ? 0 : bought->Total);
}

bool ItemIsInSale(const PlayerTitleDataStoreSalesInfoDetails& sale, std::string_view itemId, int maxAmountToBuy) {
    return std::ranges::count(sale.CurrentSaleItemIds, itemId) > 0 && AmountLeftToBuy(sale, itemId, maxAmountToBuy) > 0;
}

void IncrementItemBought(PlayerTitleDataStoreSalesInfoDetails& sale, const std::string& itemId) {
    // Checks neither the sale nor the limit, so ask ItemIsInSale before counting a purchase.
    const auto bought = FindBought(sale, itemId);
    if (bought == sale.ItemsBought.end()) sale.ItemsBought.push_back({itemId, 1});
    else ++bought->Total;
}

}  // namespace vorlan
