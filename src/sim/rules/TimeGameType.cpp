#include "sim/rules/TimeGameType.h"

#include "sim/frame/Frame.h"

namespace vorlan::sim {

void TimeGameType::Initialize(Frame& frame) const { frame.Global().GameState.TimeLeft = Time; }

void TimeGameType::InitCharacter(Frame&, Character& character) const { character.CharacterInfo.GeneralInfo.Lifes = 0; }

bool TimeGameType::CanRespawn(Frame& frame, Character& character) const {
    if (!frame.RuntimeConfig().GameConfig.InfiniteMode)
        ++frame.Global().GameState.Teams[size_t(character.Fields.TeamId)].TotalDeaths;
    return true;
}

bool TimeGameType::GameEnd(Frame& frame) const {
    Fixed& timeLeft = frame.Global().GameState.TimeLeft;
    if (frame.RuntimeConfig().GameConfig.InfiniteMode || timeLeft > 0) return false;
    timeLeft = 0;
    return true;
}

TeamOrder TimeGameType::GetWinningTeamsInOrder(const Frame& frame) const {
    return GetTeamsOrderedByKillDeath(frame, true);
}

}  // namespace vorlan::sim
