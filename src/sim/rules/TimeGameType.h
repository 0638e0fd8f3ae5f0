#pragma once

#include "sim/frame/AbstractGameType.h"

namespace vorlan::sim {

// Whoever has the most kills, less his deaths, when the time is up.
struct TimeGameType : AbstractGameType {
    Fixed Time = 0;  // seconds

    GameTypes GetGameType() const override { return GameTypes::Time; }
    void Initialize(Frame& frame) const override;
    void InitCharacter(Frame& frame, Character& character) const override;
    bool CanRespawn(Frame& frame, Character& character) const override;
    bool GameEnd(Frame& frame) const override;
    TeamOrder GetWinningTeamsInOrder(const Frame& frame) const override;
};
VORLAN_DESCRIBE(TimeGameType, (AbstractGameType), (Time))

}  // namespace vorlan::sim
