/*
 * Looks through a match's configuration and names the first thing that would stop it from running
 * or ending. The session's numbers come first and end the search at once when they are bad; the
 * groups after them all write into one Faults, which keeps the earliest message. The order of the
 * checks therefore decides which fault is reported. Pointers that a check hands back are tested
 * before use, since the search goes on after a missing asset.
 */
#include "sim/content/MatchChecks.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterData.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/frame/Characters.h"
#include "sim/frame/Entities.h"
#include "sim/rules/LifeGameType.h"
#include "sim/rules/SurvivalGameMode.h"
#include "sim/rules/TutorialStepData.h"
#include "sim/tuning/CharacterConfiguration.h"
#include "sim/tuning/EdgeGrabData.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/GameModifierConfiguration.h"
#include "sim/tuning/KnockbackConfiguration.h"
#include "sim/tuning/MapConfig.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

namespace vorlan::sim {
namespace {

// Keeps the first fault.
struct Faults {
    std::string First;

    // Hands the condition back, so that a caller can stop where later checks depend on it. Once a
    // fault is kept, later ones are dropped but the checks still run.
    bool Check(bool isFine, const std::string& fault) {
        if (!isFine && First.empty()) First = fault;
        return isFine;
    }
    template <class Asset>
    const Asset* Need(const AssetLink<Asset>& link, const std::string& what) {
        // Need returns null after reporting a link without an instance, so whoever reads the asset
        // has to test the result. The guid in the message shows which name failed.
        Check(link.Instance(), "there is no " + what + " \"" + link.Guid + "\"");
        return link.Instance();
    }
    // A list that exists but is empty is a fault too. A missing list is reported by Need and not
    // looked into.
    void NeedPoints(const PointsDataLink& link, const std::string& what) {
        if (const PointsData* points = Need(link, what)) Check(!points->Points.empty(), "there are no " + what);
    }
};

}  // namespace

static void CheckGameData(Faults& faults, const RuntimeConfig& config) {
    const GameData* data = faults.Need(config.GameData, "game data");
    // Everything below reads through data. The missing asset is already noted, so leaving here
    // loses no message.
    if (!data) return;
    faults.Need(data->BotConfiguration, "bot configuration");
    faults.Need(data->EdgeConfiguration, "edge configuration");
    faults.Need(data->CharacterConfiguration, "character configuration");
    faults.Need(data->ModifierConfiguration, "modifier configuration");
    // Curves that exist but allow no points count as missing.
    const PlayerAttributesConfiguration* attributes = config.AttributesConfiguration();
    faults.Check(attributes && attributes->MaxPoints > 0, "there are no attribute curves");
}

static void CheckArena(Faults& faults, const RuntimeConfig& config) {
    faults.Need(config.Map, "map");
    const MapConfig* map = faults.Need(config.MapConfig, "arena");
    if (!map) return;
    // Both links can be valid and still not fit together: the arena names its own map, and it has
    // to be the one the match loads.
    faults.Check(map->Map == config.Map, "the arena belongs to another map");
    faults.NeedPoints(map->SpawnPoints, "spawn points");
    faults.NeedPoints(map->PatrolPoints, "patrol points");
    faults.NeedPoints(map->ItemSpawnPoints, "spawn points of items");
    if (const EdgeGrabData* ledges = faults.Need(map->EdgeGrabData, "ledges"))
        faults.Check(int32_t(ledges->Locations.size()) <= EdgeGrab::MAX_COUNT, "the arena has too many ledges");
}

// A kind or a wave whose limit rounds to 0 never comes to its end.
static void CheckWaves(Faults& faults, const SurvivalGameMode& mode, const RuntimeConfig& config, int32_t fighters) {
    const WaveConfiguration& waves = mode.WaveConfiguration;
    // The mode's own game type goes before the configured one, as in FindFault. The cast gives
    // null for a missing type as well as for one of another class, so a single check covers both.
    const auto* type = dynamic_cast<const LifeGameType*>(
        mode.OverrideGameType.IsNone() ? config.GameModeData.GameType.Instance() : mode.OverrideGameType.Instance());
    faults.Check(type && type->TotalTime > 0, "survival needs the game type of lives with a time limit");
    faults.Check(!waves.Creatures.empty() && waves.Creatures.size() <= 10, "a wave needs 1 to 10 kinds of creatures");
    faults.Check(
        waves.MaxConcurrentCreatures >= 1 && waves.MaxConcurrentCreaturesIncrement >= 1, "a wave lets no creature in");
    // Each limit of a kind has to be at least 1. A concurrent limit of 0.5, for example, is above
    // 0 and still refused.
    for (const CreatureConfiguration& kind : waves.Creatures)
        faults.Check(kind.MaxEntities >= 1 && kind.MaxConcurrentEntities >= 1 && kind.IncrementPerWave >= 1,
            "a wave never gets rid of its creatures \"" + kind.Creature.Guid + "\"");
    // Stricter than the check in FindFault, which lets the fighters fill every place: here at
    // least one has to stay free for a creature.
    faults.Check(fighters < Character::MAX_COUNT, "the fighters leave no room for creatures");
    faults.Check(mode.CreatureTeamId >= 0 && mode.CreatureTeamId < MaxTeams, "the creatures have no team");
    for (const PlayerConfig& bot : config.GameConfig.Bots)
        faults.Check(bot.TeamId != mode.CreatureTeamId, "a bot is in the team of the creatures");
}

static void CheckTutorial(Faults& faults, const TutorialData& tutorial) {
    // Without steps there is no last one, and back() below must not be called on an empty list.
    if (!faults.Check(!tutorial.Steps.empty(), "the tutorial has no steps")) return;
    for (const TutorialStepDataLink& link : tutorial.Steps) {
        const TutorialStepData* step = faults.Need(link, "tutorial step");
        // A missing step is null here, and a cast of null gives null, so both branches skip it
        // after Need has reported it.
        if (const auto* way = dynamic_cast<const TutorialStepWaypointData*>(step)) {
            faults.NeedPoints(way->Waypoints, "waypoints");
            // Compares addresses, not guids, so the same waypoint step may stand earlier in the
            // list as well. It works because link is a reference into Steps; a copy would never
            // match.
            faults.Check(&link != &tutorial.Steps.back(), "the tutorial ends before its last waypoint is reached");
        }
        if (const auto* choice = dynamic_cast<const TutorialStepChooseCharacterData*>(step)) {
            faults.Check(choice->TimeBeforeFirstSpawn > 0, "the tutorial's fighters come before it begins");
            // A time of 1.75 leaves no remainder when divided by 0.25 and passes; 2.1 leaves one
            // and is refused.
            for (const TutorialStepCameraTimings& timing : choice->CameraTimings)
                faults.Check(FixedMath::Mod(timing.TimeInSeconds, Fixed(1) / 4) == 0,
                    "a camera of the tutorial falls between two ticks; its time must be a multiple of 0.25 seconds");
        }
    }
}

std::string FindFault(const RuntimeConfig& config, const SimSessionConfig& session) {
    Faults faults;
    // The player count is used further down, so numbers that can't be played by end the search
    // before anything is added up.
    if (!faults.Check(session.IsPlayable(), "its session has numbers that no match runs by")) return faults.First;
    CheckGameData(faults, config);
    CheckArena(faults, config);
    faults.Need(config.BotDifficulty, "bot difficulty");
    faults.Need(config.PlayerNotPresentConfig, "bot for absent players");
    faults.Need(config.ItemConfig, "item configuration");
    faults.Need(config.KnockbackConfig, "knock-back configuration");

    const GameConfig& game = config.GameConfig;
    // Seats that people play and bots share the same room: 20 players and one bot make 21.
    const int32_t fighters = session.PlayerCount + int32_t(game.Bots.size());
    faults.Check(fighters <= Character::MAX_COUNT, "there is no room for so many fighters");
    // A bot needs both an asset for its fighter and a name that the list of characters knows;
    // either can be wrong while the other is right.
    for (const PlayerConfig& bot : game.Bots) {
        faults.Need(bot.CharacterData, "fighter");
        faults.Check(
            FindCharacters(bot.Character).has_value(), "nobody knows a bot's fighter \"" + bot.Character + "\"");
        faults.Check(bot.TeamId >= 0 && bot.TeamId < MaxTeams, "a bot has no team");
    }

    const AbstractGameMode* mode = faults.Need(config.GameModeData.GameMode, "game mode");
    // The configured game type is needed only when the mode brings none of its own, so a match
    // whose mode overrides it may leave it empty.
    if (mode && mode->OverrideGameType.IsNone()) faults.Need(config.GameModeData.GameType, "game type");
    if (mode && !mode->OverrideGameType.IsNone()) faults.Need(mode->OverrideGameType, "game type");
    // The cast is null for other modes and for a missing one, so only survival matches have their
    // waves checked.
    if (const auto* survival = dynamic_cast<const SurvivalGameMode*>(mode))
        CheckWaves(faults, *survival, config, fighters);
    if (game.TutorialEnabled())
        if (const TutorialData* tutorial = faults.Need(game.Tutorial, "tutorial")) CheckTutorial(faults, *tutorial);
    return faults.First;
}

}  // namespace vorlan::sim
