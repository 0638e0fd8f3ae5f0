/*
 * Answers two questions for the item spawner from the match's settings: how long to wait, and
 * which item comes next.
 */
#include "sim/combat/ItemConfiguration.h"

#include "sim/frame/Frame.h"
#include "sim/tuning/ItemSpec.h"

namespace vorlan::sim {

const ItemSpawnFrequencyBracket* ItemConfiguration::GetCurrentBracket(const Frame& frame) const {
    for (const ItemSpawnFrequencyBracket& bracket : SpawnFrequencyBrackets)
        if (bracket.Frequency == frame.RuntimeConfig().GameConfig.ItemSpawnFrequency) return &bracket;
    return nullptr;
}

const ItemSpec* ItemConfiguration::GetItemToSpawn(Frame& frame) const {
    const std::vector<ItemSpecLink>& enabled = frame.RuntimeConfig().GameConfig.EnabledItems;
    if (enabled.empty()) return nullptr;
    const int roll = frame.RandomInt(0, frame.Global().ItemData.TotalSpawnRate + 1);
    int sum = 0;
    for (const ItemSpecLink& link : enabled) {
        // The roll falls to the first item whose running sum reaches it. With chances 5 and 5, a
        // roll of 6 passes the first (5) and takes the second (10). Links without a spec add
        // nothing.
        const ItemSpec* spec = link.Instance();
        if (spec) sum += spec->SpawnChance;
        if (spec && sum >= roll) return spec;
    }
    return enabled[frame.RandomInt(0, int(enabled.size()))].Instance();
}

}  // namespace vorlan::sim
