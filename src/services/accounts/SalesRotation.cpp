/*
 * Works out from a store's schedule when its sale changes, draws the items of a player's sale and
 * counts what he buys. FindSchedule gives the schedule that the other functions take. RenewSale
 * has to run before AmountLeftToBuy is asked, since it replaces a sale that is over, and
 * IncrementItemBought then counts a purchase. DateToGenerateNew ties them together: it says when
 * the next draw is due, ends the present sale and is part of the seed.
 */
#include "services/accounts/SalesRotation.h"

#include "base/ToEnum.h"
#include "services/accounts/DailyRotation.h"

#include <algorithm>

namespace vorlan::accounts {

// A frequency that isn't known counts as daily.
static bool IsWeekly(const TitleDataStoreSalesConfigDetails& schedule) {
    return ToEnum<TitleDataStoreSalesFrequency>(schedule.Frequency) == TitleDataStoreSalesFrequency::Weekly;
}

// DayOfWeek begins with Sunday as 0, as std::chrono::weekday does, so the number can be passed on.
// A name that isn't known becomes Sunday.
static std::chrono::weekday WeekdayOf(const TitleDataStoreSalesConfigDayDetails& entry) {
    return std::chrono::weekday(unsigned(ToEnum<DayOfWeek>(entry.DayOfWeek).value_or(DayOfWeek::Sunday)));
}

// The last such day, today included, at the entry's hour. That may still lie ahead.
static UtcTime LastStart(const TitleDataStoreSalesConfigDayDetails& entry, UtcTime now) {
    using namespace std::chrono;
    const auto today = floor<days>(now);
    // The difference of two weekdays is 0 to 6 days, never negative: on a Wednesday, an entry for
    // Friday gives 5 days back.
    return today - (weekday(today) - WeekdayOf(entry)) + hours(entry.HourOfDay);
}

static bool IsActive(const TitleDataStoreSalesConfigDayDetails& entry, bool isWeekly, UtcTime now) {
    const UtcTime start = LastStart(entry, now);
    // A daily entry runs for 24 hours, across midnight: one for Monday at 18 is active until
    // Tuesday at 18. A weekly one is active at all times.
    return isWeekly || (now >= start && now <= start + std::chrono::days(1));
}

// The reference points into Details, so adding another store may leave it dangling.
PlayerTitleDataStoreSalesInfoDetails& PlayerTitleDataStoreInfo::SaleOf(PlayerTitleDataStoreTypes type) {
    auto found = std::ranges::find(Details, EnumName(type), &PlayerTitleDataStoreInfoDetails::StoreType);
    if (found == Details.end()) found = Details.insert(found, {.StoreType = std::string(EnumName(type))});
    return found->SalesDetails;
}

const TitleDataStoreSalesConfigDetails* FindSchedule(
    const TitleDataStoreConfig& config, PlayerTitleDataStoreTypes type) {
    const auto found = std::ranges::find_if(config.Config, [=](const TitleDataStoreConfigDetails& each) {
        return ToEnum<PlayerTitleDataStoreTypes>(each.StoreType) == type;
    });
    return found == config.Config.end() ? nullptr : &found->SaleDetails;
}

const TitleDataStoreSalesConfigDayDetails* ActiveDetails(
    const TitleDataStoreSalesConfigDetails& schedule, UtcTime now) {
    const auto active = std::ranges::find_if(
        schedule.Details, [&](const auto& entry) { return IsActive(entry, IsWeekly(schedule), now); });
    // The first active entry wins. In a weekly schedule that is the front one, on which
    // NeedToCalculateAgain relies as well.
    return active == schedule.Details.end() ? nullptr : &*active;
}

bool NeedToCalculateAgain(const TitleDataStoreSalesConfigDetails& schedule, UtcTime lastUserTime, UtcTime now) {
    if (IsWeekly(schedule))
        return !schedule.Details.empty() && lastUserTime <= LastStart(schedule.Details.front(), now);
    return std::ranges::any_of(schedule.Details,
        [&](const auto& entry) { return IsActive(entry, false, now) && lastUserTime <= LastStart(entry, now); });
}

UtcTime CalculateNewDate(const TitleDataStoreSalesConfigDetails& schedule, UtcTime now) {
    using namespace std::chrono;
    const TitleDataStoreSalesConfigDayDetails& entry = *ActiveDetails(schedule, now);
    const auto today = floor<days>(now);
    if (IsWeekly(schedule)) {
        const days ahead = WeekdayOf(entry) - weekday(today);
        // On the entry's own day the next date must be a week ahead. With today's date
        // NeedToCalculateAgain would stay true, and each call would draw again and forget what was
        // bought.
        return today + (ahead == days(0) ? days(7) : ahead) + hours(entry.HourOfDay);
    }
    // With an entry that began yesterday at 18, the next date is today at 18 if it is 10 now.
    const bool isStillToCome = now - today < hours(entry.HourOfDay);
    return today + days(isStillToCome ? 0 : 1) + hours(entry.HourOfDay);
}

// Long ago when nothing was drawn yet.
static UtcTime DateTimeToGenerateNew(const PlayerTitleDataStoreSalesInfoDetails& sale) {
    return ParseTime(sale.DateToGenerateNew).value_or(UtcTime());
}

// Unsigned arithmetic wraps the same way everywhere, and uint8_t makes the sign of char
// irrelevant, so game and service get the same seed. "ab" gives 97 * 31 + 98 = 3105.
static int32_t SeedOf(const std::string& text) {
    uint32_t seed = 0;
    for (const char letter : text) seed = seed * 31 + uint8_t(letter);
    return int32_t(seed & 0x7fffffff);
}

void RenewSale(PlayerTitleDataStoreSalesInfoDetails& sale, const TitleDataStoreSalesConfigDetails& schedule,
    std::vector<std::string> itemsWithSale, const std::string& player, UtcTime now) {
    // A new date lies at most 7 days and the entry's hour ahead of today's midnight, so one beyond
    // 8 days was made while the clock was ahead.
    constexpr std::chrono::days LongestSale(8);
    const UtcTime end = DateTimeToGenerateNew(sale);
    const bool wasSetBack = end > now + LongestSale;  // the clock
    if (!NeedToCalculateAgain(schedule, wasSetBack ? UtcTime() : end, now)) return;
    // This also clears the items and the purchases of the old sale. A draw is only due while an
    // entry is active, so ActiveDetails finds one here.
    sale = {.DateToGenerateNew = FormatTime(CalculateNewDate(schedule, now))};
    const int wanted = ActiveDetails(schedule, now)->NumberOfItems;
    DailyNumbers numbers(SeedOf(player + sale.DateToGenerateNew));
    while (!itemsWithSale.empty() && int(sale.CurrentSaleItemIds.size()) < wanted) {
        // Each pick depends on the order of the list, which must be the same wherever the sale is
        // drawn. Taking the item out keeps it from being picked twice.
        const auto item = itemsWithSale.begin() + numbers.Next(int(itemsWithSale.size()));
        sale.CurrentSaleItemIds.push_back(*item);
        itemsWithSale.erase(item);
    }
}

UtcTime EndOfSale(const PlayerTitleDataStoreSalesInfoDetails& sale, const TitleDataStoreSalesConfigDetails& schedule) {
    const UtcTime next = DateTimeToGenerateNew(sale);
    return IsWeekly(schedule) ? std::chrono::floor<std::chrono::days>(next) : next;
}

static auto FindBought(auto& sale, std::string_view itemId) {
    return std::ranges::find(sale.ItemsBought, itemId, &PlayerTitleDataStoreSalesItemBoughtInfo::ItemId);
}

int AmountLeftToBuy(const PlayerTitleDataStoreSalesInfoDetails& sale, const TitleDataStoreSalesConfigDetails& schedule,
    std::string_view itemId, UtcTime now) {
    const TitleDataStoreSalesConfigDayDetails* active = ActiveDetails(schedule, now);
    const bool isOnSale = std::ranges::count(sale.CurrentSaleItemIds, itemId) > 0 && now < DateTimeToGenerateNew(sale);
    if (!active || !isOnSale) return 0;
    const auto bought = FindBought(sale, itemId);
    // More may have been bought than a schedule changed since then allows: 5 bought of 3 leaves 0,
    // not -2.
    return std::max(0, active->MaxAmount - (bought == sale.ItemsBought.end() ? 0 : bought->Total));
}

// Doesn't look at the limit: AmountLeftToBuy has to be asked before.
void IncrementItemBought(PlayerTitleDataStoreSalesInfoDetails& sale, const std::string& itemId) {
    const auto bought = FindBought(sale, itemId);
    if (bought == sale.ItemsBought.end()) sale.ItemsBought.push_back({itemId, 1});
    else ++bought->Total;
}

}  // namespace vorlan::accounts
