#pragma once

#include "services/accounts/TitleData.h"

namespace vorlan::accounts {

// What a store with daily offers could sell to somebody.
struct DailyCandidate {
    std::string ItemId;
    CatalogItemType Type{};
    CatalogItemLevel Rarity{};
    bool IsUseful = true;  // sculptures that nobody needs any more have no place
};

// A store with daily offers shows some of its items, drawn anew each day and alike on all devices. Each of its places
// names the types and rarities that may stand there; one that nothing fits stays empty. Returns the ids of what is sold.
std::vector<std::string> DrawDailyItems(
    const StoreRoulateData& rotation, const std::vector<DailyCandidate>& all, UtcTime day);

// The draws of a day: Knuth's subtractive generator.
class DailyNumbers {
public:
    explicit DailyNumbers(int32_t seed);
    int Next(int count);  // from 0 to below `count`

private:
    int32_t table[56]{};
    int next = 0, nextPartner = 21;
};

}  // namespace vorlan::accounts
