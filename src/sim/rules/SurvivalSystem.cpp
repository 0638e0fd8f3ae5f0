/*
 * Runs the waves of a survival match on a single SurvivalWave in the global GameState. Update
 * closes a wave that has no creatures left to kill, waits for the pause, starts the next wave and
 * fills the arena up to the limits, while OnCharacterDeath frees places and lowers
 * CreaturesToKill. Counts are kept for the wave as a whole and for each kind, and both have to
 * change together. OnInit must run first, since it sets the mode that the rest reads its
 * configuration from.
 */
#include "sim/rules/SurvivalSystem.h"

#include "sim/character/CreatureData.h"
#include "sim/frame/Frame.h"
#include "sim/frame/SimMethods.h"
#include "sim/rules/SurvivalGameMode.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/SystemLogger.h"

#include <algorithm>

namespace vorlan::sim {

const CharacterData* SurvivalWaveCreature::Entity() const { return Entity_.Asset(); }

// The cast checks nothing, so Update and OnCharacterDeath test IsSurvival before they get here.
static const SurvivalGameMode& ModeOf(const SurvivalWave& wave) {
    return static_cast<const SurvivalGameMode&>(*wave.GameModeConfig_.Asset());
}

static bool LogsWaves(const Frame& frame) { return LogEnabled(frame, &SystemLogger::SurvivalSystem); }

static bool IsSurvival(const Frame& frame) { return frame.Global().GameState.CurrentGameMode() == GameModes::Survival; }

// Sets a new limit for all players together, and starts to count anew. Bots that help out bring no creatures along.
static void SetValue(const Frame& frame, SurvivalWaveValue& value, Fixed forEachPlayer) {
    int32_t players = std::max(frame.PlayerDataCount(), 1);
    // Keeps the exact number for one player, from which the next wave grows. TotalValue is cut to
    // whole creatures before it is multiplied, so 4 players get a multiple of 4.
    value.CalculatedValue = forEachPlayer;
    value.TotalValue = forEachPlayer.ToInt() * players;
    value.CurrentValue = 0;
}

static bool IsDone(const SurvivalWave& wave) {
    if (wave.CreaturesToKill != 0) return false;
    // A StartFrame of 0 means that no wave was stopped yet, and the first pause still needs its
    // starting point. Between two waves StartFrame is set and Started is false, so the old wave
    // isn't stopped again in each tick.
    return wave.StartFrame == 0 || wave.Started;
}

static void StopWave(Frame& frame, SurvivalWave& wave) {
    if (LogsWaves(frame)) LogInfo("Frame {0}: Stopping wave: {1}", frame.Number, wave.Number);
    wave.Started = false;
    // Despite its name this is the frame in which the last wave ended, and the pause counts from
    // it.
    wave.StartFrame = frame.Number;
    // Number is 0 until the first wave starts, so the call that only sets the clock announces no
    // end.
    if (wave.Number >= 1) frame.Signals.OnWaveEnded(wave);
}

static bool ShouldStartWave(const Frame& frame, const SurvivalWave& wave) {
    Fixed pause = ModeOf(wave).WaveConfiguration.TimeBetweenWaves;
    // Strictly less: after a stop in frame 100 and a pause of 60 frames, the next wave starts in
    // frame 161.
    return !wave.Started && wave.StartFrame + SecondsToFrames(frame, pause) < frame.Number;
}

static std::span<SurvivalWaveCreature> Kinds(SurvivalWaveCreaturesList& list) {
    return Used(list.Creatures, list.CreaturesCount);
}

// The result points into the given list and is valid only as long as that list is.
static SurvivalWaveCreature* FindKind(SurvivalWaveCreaturesList& list, const CharacterData* data) {
    auto kinds = Kinds(list);
    auto kind = std::ranges::find_if(kinds, [&](const SurvivalWaveCreature& entry) { return entry.Entity() == data; });
    return kind == kinds.end() ? nullptr : &*kind;
}

// A kind that the last wave had too grows from there.
static SurvivalWaveCreature MakeKind(
    const Frame& frame, const CreatureConfiguration& config, const SurvivalWaveCreature* previous) {
    SurvivalWaveCreature kind{};
    kind.Entity_.Set(config.Creature.Instance());
    // With a MaxEntities of 4 and an increment of 1.5, a kind has 4, 6 and then 9 creatures for
    // each player. One that was not in the last wave begins with the configured numbers.
    Fixed factor = previous ? config.IncrementPerWave : Fixed(1);
    Fixed total = previous ? previous->TotalSpawned.CalculatedValue : config.MaxEntities;
    Fixed atOnce = previous ? previous->MaxConcurrentCreatures.CalculatedValue : config.MaxConcurrentEntities;
    SetValue(frame, kind.TotalSpawned, total * factor);
    SetValue(frame, kind.MaxConcurrentCreatures, atOnce * factor);
    return kind;
}

static void StartNewWave(Frame& frame, SurvivalWave& wave) {
    if (LogsWaves(frame)) LogInfo("Frame {0}: Starting a new wave!", frame.Number);
    const WaveConfiguration& config = ModeOf(wave).WaveConfiguration;
    // A copy, because the list is cleared next and MakeKind still needs the old numbers.
    SurvivalWaveCreaturesList previous = wave.Creatures;
    wave.Creatures = {};
    wave.TotalCreatures = 0;
    for (const CreatureConfiguration& creature : config.Creatures) {
        SurvivalWaveCreature kind = MakeKind(frame, creature, FindKind(previous, creature.Creature.Instance()));
        // A kind that Append refuses isn't counted either, so TotalCreatures covers just the kinds
        // in the list.
        if (!Append(wave.Creatures.Creatures, wave.Creatures.CreaturesCount, kind)) break;
        wave.TotalCreatures += kind.TotalSpawned.TotalValue;
    }
    wave.CreaturesToKill = wave.CreaturesToSpawn = wave.TotalCreatures;
    // Number goes up only further down; 0 means that there is no earlier limit to grow from.
    Fixed atOnce = wave.Number >= 1
                       ? wave.MaxConcurrentCreatures.CalculatedValue * config.MaxConcurrentCreaturesIncrement
                       : Fixed(config.MaxConcurrentCreatures);
    SetValue(frame, wave.MaxConcurrentCreatures, atOnce);
    wave.Started = true;
    ++wave.Number;
    frame.Signals.OnWaveStarted(wave);
}

// Kinds with more to come are the likelier choice.
static SurvivalWaveCreature* GetCreatureToSpawn(Frame& frame, SurvivalWave& wave) {
    int32_t roll = frame.RandomInt(0, wave.CreaturesToSpawn);
    int32_t sum = 0;
    for (SurvivalWaveCreature& kind : Kinds(wave.Creatures)) {
        if (kind.TotalToSpawn() <= 0 || kind.MaxConcurrentCreatures.Reached()) continue;
        sum += kind.TotalToSpawn();
        if (sum >= roll) return &kind;
    }
    if (LogsWaves(frame))
        LogError("Couldn't find creature to spawn, something in the SurvivalWave.GetCreatureToSpawn method is broken!");
    return nullptr;  // a kind is at its own limit; another tick draws again
}

static bool Spawn(Frame& frame, const SurvivalWave& wave, SurvivalWaveCreature& kind) {
    PlayerConfig config;
    config.TeamId = ModeOf(wave).CreatureTeamId;
    config.IndexInRoom = -1;  // any spawn point
    // Counts change only after a creature was created, so a failed attempt leaves them alone and a
    // later tick tries again.
    if (!kind.Entity()->CreateCharacter(frame, config, CharacterRole::Extra)) return false;
    ++kind.MaxConcurrentCreatures.CurrentValue;
    ++kind.TotalSpawned.CurrentValue;
    return true;
}

static void SpawnCreatures(Frame& frame, SurvivalWave& wave) {
    // Fills all free places within one tick. Each turn lowers CreaturesToSpawn or returns, so the
    // loop ends.
    while (wave.CreaturesToSpawn > 0 && !wave.MaxConcurrentCreatures.Reached()) {
        SurvivalWaveCreature* kind = GetCreatureToSpawn(frame, wave);
        if (!kind) {
            if (LogsWaves(frame))
                LogError(
                    "Couldn't find creature to spawn, something in the SurvivalWave.GetCreatureToSpawn method is "
                    "broken! Not spawning anything!");
            return;
        }
        if (LogsWaves(frame)) LogInfo("Spawning creature!");
        if (!Spawn(frame, wave, *kind)) return;
        --wave.CreaturesToSpawn;
        ++wave.MaxConcurrentCreatures.CurrentValue;
    }
}

static void CreatureKilled(const Frame& frame, SurvivalWave& wave, const Character& creature) {
    SurvivalWaveCreature* kind = FindKind(wave.Creatures, creature.Fields.CharacterData());
    if (!kind) {
        if (LogsWaves(frame))
            LogError(
                "Creature: {0} got killed but couldn't be found!", creature.Fields.CharacterData()->TemplateString());
        return;
    }
    // TotalSpawned stays as it is, so a death frees a place but adds no creature to the wave. The
    // counts stop at zero because IsDone waits for exactly 0 and would never see a negative number
    // as done.
    for (int32_t* count :
        {&wave.MaxConcurrentCreatures.CurrentValue, &wave.CreaturesToKill, &kind->MaxConcurrentCreatures.CurrentValue})
        *count = std::max(*count - 1, 0);
}

void SurvivalSystem::OnInit(Frame& frame) {
    if (!IsSurvival(frame)) return;
    if (LogsWaves(frame)) LogInfo("Frame {0}: Initialising the Wave system!", frame.Number);
    frame.Global().GameState.Survival.CurrentWave.GameModeConfig_ = frame.Global().GameState.GameMode_;
}

void SurvivalSystem::Update(Frame& frame) {
    int32_t delay = frame.RuntimeConfig().GameData->GeneralGameData.InitialSpawnDelayInFrames;
    if (!IsSurvival(frame) || frame.Global().GameState.Phase != GamePhase::Gameplay || frame.Number < delay) return;
    SurvivalWave& wave = frame.Global().GameState.Survival.CurrentWave;
    // StopWave sets StartFrame to this very frame, so even with a pause of 0 the next wave starts
    // one tick later at the earliest.
    if (IsDone(wave)) StopWave(frame, wave);
    if (ShouldStartWave(frame, wave)) StartNewWave(frame, wave);
    if (wave.Started) SpawnCreatures(frame, wave);
}

void SurvivalSystem::OnCharacterDeath(Frame& frame, EntityRefCharacter characterRef) {
    const Character* character = frame.GetCharacter(characterRef);
    // CreatureSystem destroys the creature on its death too, so this has to come first: once the
    // character is gone, the kill isn't counted.
    if (!character || !character->CreatureInfo.IsCreature || !IsSurvival(frame)) return;
    SurvivalWave& wave = frame.Global().GameState.Survival.CurrentWave;
    // Creatures of other teams aren't part of the wave and mustn't lower its counts.
    if (character->Fields.TeamId == ModeOf(wave).CreatureTeamId) CreatureKilled(frame, wave, *character);
}

}  // namespace vorlan::sim
