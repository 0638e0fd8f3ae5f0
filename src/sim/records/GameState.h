/*
 * Keeps the state of the whole match in one flat record: the phase, the clocks, the chosen rules,
 * the survival wave and the teams. The rules are held as asset references and not as pointers, and
 * methods that return pointers stand beside them for the callers. Teams is an array of fixed size
 * with its count next to it, so only the first TeamsCount entries mean anything.
 */
#pragma once

#include "sim/kernel/CountedArray.h"
#include "sim/records/SurvivalWave.h"
#include "sim/records/TeamData.h"

namespace vorlan::sim {

enum class GamePhase : int32_t { Gathering, Countdown, Gameplay, GameOver, ChooseCharacter, KnockoutBorders };
VORLAN_DESCRIBE_ENUM(GamePhase, Gathering, Countdown, Gameplay, GameOver, ChooseCharacter, KnockoutBorders)

enum class GameModes : int32_t;

// Where the match stands. All times are seconds.
struct GameState {
    GamePhase Phase;
    // Flags are Bool32 because the assertion below rejects padding bytes, which a one-byte bool
    // before a wider field would bring in.
    Bool32 PlayersSpawned;
    Bool32 ForceGameEnd;  // whatever the game type says
    Fixed TimeLeft;
    Fixed Time;  // played so far
    Fixed CountdownTimeLeft;
    Fixed EndgameTimeLeft;
    Bool32 EndgameSent;
    AssetRefAbstractGameType GameType_;
    AssetRefAbstractGameMode GameMode_;
    SurvivalConfiguration Survival;
    int32_t TeamsCount;
    std::array<TeamData, MaxTeams> Teams;

    static constexpr int32_t HashSeed = 443;
    // True in Gathering, Countdown and ChooseCharacter as well; compare Phase with Gameplay to
    // learn whether the fight itself is running.
    bool IsPlaying() const { return Phase != GamePhase::GameOver; }
    bool IsSound() const { return IsCountOf(Teams, TeamsCount); }

    const AbstractGameType* GameType() const;
    const AbstractGameMode* GameMode() const;
    GameModes CurrentGameMode() const;
};
VORLAN_DESCRIBE(GameState, (),
    (Phase, PlayersSpawned, ForceGameEnd, TimeLeft, Time, CountdownTimeLeft, EndgameTimeLeft, EndgameSent, GameType_,
        GameMode_, Survival, TeamsCount, Teams))
static_assert(std::has_unique_object_representations_v<GameState>);

// How the match ended.
struct SimGameEndData {
    int32_t TeamId;  // the winner

    static constexpr int32_t HashSeed = 449;
};
VORLAN_DESCRIBE(SimGameEndData, (), (TeamId))

}  // namespace vorlan::sim
