#pragma once

#include "sim/kernel/CountedArray.h"
#include "sim/kernel/Described.h"
#include "sim/records/References.h"

#include <array>

namespace vorlan::sim {

// A count and its limit.
struct SurvivalWaveValue {
    int32_t CurrentValue;
    int32_t TotalValue;     // the whole part of the next, for each player
    Fixed CalculatedValue;  // grows from wave to wave

    bool Reached() const { return CurrentValue >= TotalValue; }
};
VORLAN_DESCRIBE(SurvivalWaveValue, (), (CurrentValue, TotalValue, CalculatedValue))

struct SurvivalWaveCreature {
    AssetRefCharacterData Entity_;
    SurvivalWaveValue MaxConcurrentCreatures;  // of this kind alive at once
    SurvivalWaveValue TotalSpawned;

    int32_t TotalToSpawn() const { return TotalSpawned.TotalValue - TotalSpawned.CurrentValue; }
    bool IsEmpty() const { return Entity_.IsNone(); }
    const CharacterData* Entity() const;
};
VORLAN_DESCRIBE(SurvivalWaveCreature, (), (Entity_, MaxConcurrentCreatures, TotalSpawned))

struct SurvivalWaveCreaturesList {
    std::array<SurvivalWaveCreature, 10> Creatures;
    int32_t CreaturesCount;

    bool IsSound() const { return IsCountOf(Creatures, CreaturesCount); }
};
VORLAN_DESCRIBE(SurvivalWaveCreaturesList, (), (Creatures, CreaturesCount))

struct SurvivalWave {
    int32_t Number;  // 0 before the first
    Bool32 Started;
    int32_t StartFrame;  // when the pause before this wave began; 0 while there was none
    SurvivalWaveValue MaxConcurrentCreatures;
    int32_t CreaturesToKill;
    int32_t CreaturesToSpawn;
    int32_t TotalCreatures;
    AssetRefAbstractGameMode GameModeConfig_;
    SurvivalWaveCreaturesList Creatures;
};
VORLAN_DESCRIBE(SurvivalWave, (),
    (Number, Started, StartFrame, MaxConcurrentCreatures, CreaturesToKill, CreaturesToSpawn, TotalCreatures,
        GameModeConfig_, Creatures))
static_assert(std::has_unique_object_representations_v<SurvivalWave>);

struct SurvivalConfiguration {
    SurvivalWave CurrentWave;
};
VORLAN_DESCRIBE(SurvivalConfiguration, (), (CurrentWave))

}  // namespace vorlan::sim
