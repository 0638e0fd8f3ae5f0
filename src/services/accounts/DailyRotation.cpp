/*
 * Picks the items that a store sells on one day. The day's number seeds a generator, and the
 * store's places draw from it in turn among the candidates that fit them. The offer therefore
 * depends on the order of the candidates and on the number of draws made before.
 */
#include "services/accounts/DailyRotation.h"

#include "base/ToEnum.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace vorlan::accounts {

static constexpr int32_t Largest = std::numeric_limits<int32_t>::max();

// Brings a difference back from below zero: -1 becomes 2147483646. It takes 64 bits so that the
// subtraction can't overflow.
static int32_t WithoutSign(int64_t number) { return int32_t(number < 0 ? number + Largest : number); }

template <class E>
static bool Names(const std::vector<std::string>& names, E value) {
    return std::ranges::any_of(names, [=](const std::string& name) { return ToEnum<E>(name).value_or(E()) == value; });
}

DailyNumbers::DailyNumbers(int32_t seed) {
    int32_t last = 161803398 - (seed == std::numeric_limits<int32_t>::min() ? Largest : std::abs(seed));
    table[55] = last;
    int32_t current = 1;
    for (int i = 1; i < 55; ++i) {
        // 21 and 55 have no common divisor, so 21, 42, 8 and so on reach each place from 1 to 54
        // once. Place 0 stays unused.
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
    // Kept below Largest so that the quotient below stays under 1 and the result under `count`.
    if (sample == Largest) --sample;
    table[next] = WithoutSign(sample);
    return int(double(table[next]) * (1.0 / Largest) * count);
}

std::vector<std::string> DrawDailyItems(
    const StoreRoulateData& rotation, const std::vector<DailyCandidate>& all, UtcTime day) {
    using namespace std::chrono;
    std::vector<std::string> chosen;
    // With no fewer places than items there is nothing to draw, and even items that aren't useful
    // are sold.
    if (!rotation.Enabled || rotation.ItemPositions.empty() || rotation.ItemPositions.size() >= all.size()) {
        for (const DailyCandidate& item : all) chosen.push_back(item.ItemId);
        return chosen;
    }
    DailyNumbers numbers(int32_t(floor<days>(day - sys_days(year(2000) / 1 / 1)).count()));
    for (const RoulateItemPositionInfo& position : rotation.ItemPositions) {
        std::vector<std::string> fitting;
        for (const DailyCandidate& item : all)
            if (item.IsUseful && Names(position.Rarities, item.Rarity) && Names(position.Types, item.Type))
                fitting.push_back(item.ItemId);
        const auto isChosen = [&](const std::string& id) { return std::ranges::count(chosen, id) > 0; };
        // Also true when nothing fits. Without this the loop below would draw from an empty list
        // or never end.
        if (std::ranges::all_of(fitting, isChosen)) continue;
        std::string drawn;
        do drawn = fitting[size_t(numbers.Next(int(fitting.size())))];
        while (isChosen(drawn));
        chosen.push_back(drawn);
    }
    return chosen;
}

}  // namespace vorlan::accounts
