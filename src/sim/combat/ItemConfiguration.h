#pragma once

#include "sim/frame/RuntimeConfig.h"
#include "sim/records/FrameData.h"

#include <string>
#include <vector>

namespace vorlan::sim {

class Frame;

struct ItemSpawnFrequencyBracket {
    ItemSpawnFrequency Frequency = ItemSpawnFrequency::Low;
    std::string name;     // also the key of its localised text
    FrameData Seconds{};  // the time to the next item, in seconds
};
VORLAN_DESCRIBE(ItemSpawnFrequencyBracket, (), (Frequency, name, Seconds))

struct ItemConfiguration : SimAsset {
    Fixed Gravity = 0;  // an item falls at this times the tick's seconds
    int32_t InitialFrameToStart = 600;
    std::vector<ItemSpawnFrequencyBracket> SpawnFrequencyBrackets;

    // The one for the match's frequency, or none.
    const ItemSpawnFrequencyBracket* GetCurrentBracket(const Frame& frame) const;
    // One of the match's enabled items, by their chances. Draws a random number.
    const ItemSpec* GetItemToSpawn(Frame& frame) const;
};
VORLAN_DESCRIBE(ItemConfiguration, (SimAsset), (Gravity, InitialFrameToStart, SpawnFrequencyBrackets))

}  // namespace vorlan::sim
