/*
 * Replaces a store's items with a selection that depends on the day. The day's number seeds
 * DailyNumbers, and each position in turn draws from the visible items that fit it and aren't
 * chosen yet. The same seed gives the same numbers, so the order of items and positions, and the
 * number of draws, decide the outcome.
 */
#include "player/catalogue/DailyRotation.h"

#include "base/ToEnum.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace vorlan {
namespace {

constexpr int32_t Largest = std::numeric_limits<int32_t>::max();

}  // namespace

// Brings a negative difference back by adding the largest int: -5 becomes 2147483642. Callers
// subtract in 64 bits so that nothing overflows before this.
static int32_t WithoutSign(int64_t number) { return int32_t(number < 0 ? number + Largest : number); }

template <class E>
static bool Names(const std::vector<std::string>& names, E value) {
    // A name that E doesn't have counts as E's zero value. An empty list matches nothing.
    return std::ranges::any_of(names, [=](const std::string& name) { return ToEnum<E>(name).value_or(E()) == value; });
}

// Sculptures that nobody needs any more have no place.
static bool FitsPosition(const StoreItemWrapper& item, const accounts::RoulateItemPositionInfo& position) {
    const CatalogItemCustomData& data = *item.CatalogItem->CustomData;
    if (!Names(position.Rarities, data.ItemLevel()) || !Names(position.Types, data.ItemType())) return false;
    return !data.IsSculpture() || !item.CatalogItem->AlreadyBought();
}

DailyNumbers::DailyNumbers(int32_t seed) {
    // The smallest int has no positive counterpart, so std::abs can't take it and Largest stands
    // in.
    int32_t last = 161803398 - (seed == std::numeric_limits<int32_t>::min() ? Largest : std::abs(seed));
    table[55] = last;
    int32_t current = 1;
    for (int i = 1; i < 55; ++i) {
        // 21 and 55 share no divisor, so the steps reach each place from 1 to 54 once: 21, 42, 8
        // and so on. Place 55 holds the seed's number, and place 0 stays unused.
        const int place = 21 * i % 55;
        table[place] = current;
        current = WithoutSign(int64_t(last) - current);
        last = table[place];
    }
    for (int round = 0; round < 4; ++round)
        for (int i = 1; i < 56; ++i) table[i] = WithoutSign(int64_t(table[i]) - table[1 + (i + 30) % 55]);
}

int DailyNumbers::Next(int count) {
    next = next == 55 ? 1 : next + 1;
    nextPartner = nextPartner == 55 ? 1 : nextPartner + 1;
    int64_t sample = int64_t(table[next]) - table[nextPartner];
    // Keeps the fraction below 1; otherwise the result could equal `count`, one past the end of a
    // caller's list.
    if (sample == Largest) --sample;
    table[next] = WithoutSign(sample);
    return int(double(table[next]) * (1.0 / Largest) * count);
}

void RotateDaily(StoreData& store, UtcTime day) {
    using namespace std::chrono;
    const auto& positions = store.CustomData.Roulation.ItemPositions;
    std::vector<StoreItemWrapper> visible = store.StoreItems;
    std::erase_if(visible, [](const StoreItemWrapper& item) { return !item.IsVisible(); });
    // With no more visible items than positions there is nothing to choose, and the store stays as
    // it is, invisible items included.
    if (!store.CustomData.Roulation.Enabled || positions.empty() || positions.size() >= visible.size()) return;

    // Whole days since the start of 2000: any hour of 2 January 2000 gives seed 1.
    DailyNumbers numbers(int32_t(floor<days>(day - sys_days(year(2000) / 1 / 1)).count()));
    std::vector<StoreItemWrapper> chosen;
    for (const accounts::RoulateItemPositionInfo& position : positions) {
        std::vector<const StoreItemWrapper*> candidates;
        for (const StoreItemWrapper& item : visible)
            if (FitsPosition(item, position)) candidates.push_back(&item);
        const auto isChosen = [&](const StoreItemWrapper* item) {
            return std::ranges::count(chosen, item->StoreItem.ItemId,
                       [](const StoreItemWrapper& each) { return each.StoreItem.ItemId; }) > 0;
        };
        // Also true when there are no candidates. Skipping here draws no number, and it guarantees
        // that the loop below finds an item not yet chosen and ends.
        if (std::ranges::all_of(candidates, isChosen)) continue;
        const StoreItemWrapper* drawn;
        do drawn = candidates[size_t(numbers.Next(int(candidates.size())))];
        while (isChosen(drawn));
        chosen.push_back(*drawn);
    }
    store.StoreItems = std::move(chosen);
}

}  // namespace vorlan
