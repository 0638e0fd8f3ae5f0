#pragma once

#include "sim/frame/AbstractGameMode.h"

namespace vorlan::sim {

// One kind of creature. The numbers are those of the first wave, for each player; they grow from wave to wave.
struct CreatureConfiguration {
    CreatureDataLink Creature;
    Fixed MaxEntities = 0;
    Fixed MaxConcurrentEntities = 0;  // alive at once
    Fixed IncrementPerWave = 1;       // a factor
};
VORLAN_DESCRIBE(CreatureConfiguration, (), (Creature, MaxEntities, MaxConcurrentEntities, IncrementPerWave))

struct WaveConfiguration {
    Fixed MinTimeBetweenSpawn = 0;
    Fixed TimeBetweenWaves = 0;  // seconds, before the first one too
    int32_t MaxConcurrentCreatures = 0;
    Fixed MaxConcurrentCreaturesIncrement = 1;
    std::vector<CreatureConfiguration> Creatures;  // at most 10
};
VORLAN_DESCRIBE(WaveConfiguration, (),
    (MinTimeBetweenSpawn, TimeBetweenWaves, MaxConcurrentCreatures, MaxConcurrentCreaturesIncrement, Creatures))

// Everybody against endless waves of creatures.
struct SurvivalGameMode : AbstractGameMode {
    int32_t CreatureTeamId = 0;
    sim::WaveConfiguration WaveConfiguration;
    sim::WaveConfiguration SpecialWaveConfiguration;

    GameModes GetGameMode() const override { return GameModes::Survival; }
};
VORLAN_DESCRIBE(SurvivalGameMode, (AbstractGameMode), (CreatureTeamId, WaveConfiguration, SpecialWaveConfiguration))

}  // namespace vorlan::sim
