#include "sim/frame/AbstractGameType.h"

#include "sim/frame/Frame.h"

namespace vorlan::sim {

const AbstractGameType* GameState::GameType() const { return GameType_.Asset(); }

void AbstractGameType::Update(Frame& frame) const { frame.Global().GameState.Time += frame.DeltaTime(); }

const TeamData& AbstractGameType::GetWinningTeam(const Frame& frame) const {
    TeamOrder order = GetWinningTeamsInOrder(frame);
    return frame.Global().GameState.Teams[size_t(order.empty() ? 0 : order[0])];
}

TeamOrder AbstractGameType::GetWinningTeamsInOrder(const Frame& frame) const {
    return GetTeamsOrderedByKillDeath(frame, false);
}

}  // namespace vorlan::sim
