/*
 * Match rules that hold only tuning values here; lives, time left and team state are in the frame,
 * which the const methods read and change.
 */
#pragma once

#include "sim/frame/AbstractGameType.h"

namespace vorlan::sim {

// Everybody has a few lives; the last team standing wins.
struct LifeGameType : AbstractGameType {
    int32_t Lifes = 3;
    Fixed TotalTime = 0;  // seconds

    GameTypes GetGameType() const override { return GameTypes::Lifes; }
    void Initialize(Frame& frame) const override;
    void InitCharacter(Frame& frame, Character& character) const override;
    // Not a plain query: outside infinite mode each call takes a life, so ask once per death.
    bool CanRespawn(Frame& frame, Character& character) const override;
    bool GameEnd(Frame& frame) const override;
    const TeamData& GetWinningTeam(const Frame& frame) const override;
    TeamOrder GetWinningTeamsInOrder(const Frame& frame) const override;
};
VORLAN_DESCRIBE(LifeGameType, (AbstractGameType), (Lifes, TotalTime))

}  // namespace vorlan::sim
