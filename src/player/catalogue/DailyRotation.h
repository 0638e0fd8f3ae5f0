#pragma once

#include "player/catalogue/StoreData.h"

namespace vorlan {

// A store with daily offers shows some of its items, drawn anew each day and alike on all devices. Each of its places
// names the types and rarities that may stand there; one that nothing fits stays empty and isn't shown.
void RotateDaily(StoreData& store, UtcTime day);

// The draws of a day: Knuth's subtractive generator.
class DailyNumbers {
public:
    explicit DailyNumbers(int32_t seed);
    int Next(int count);  // from 0 to below `count`

private:
    int32_t table[56]{};
    int next = 0, nextPartner = 21;
};

}  // namespace vorlan
