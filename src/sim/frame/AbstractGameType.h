#pragma once

#include "sim/frame/Teams.h"
#include "sim/kernel/KernelJson.h"

namespace vorlan::sim {

enum class GameTypes : int32_t { Time, Lifes };
VORLAN_DESCRIBE_ENUM(GameTypes, Time, Lifes)

// How a match is won, and when it is over.
struct AbstractGameType : SimAsset {
    std::string Name;         // also the key of its texts
    Fixed RespawnDelay = 0;   // seconds
    Fixed ShowTimerFrom = 0;  // seconds left

    virtual GameTypes GetGameType() const = 0;
    virtual void Initialize(Frame& frame) const = 0;
    virtual void InitCharacter(Frame& frame, Character& character) const = 0;
    virtual void Update(Frame& frame) const;  // every tick that is played

    // Asked once for every death; counts it.
    virtual bool CanRespawn(Frame& frame, Character& character) const = 0;
    void UpdateTeamAlive(Frame& frame, int32_t teamId) const;  // after a death: who and what is left of it
    virtual bool GameEnd(Frame& frame) const = 0;
    virtual const TeamData& GetWinningTeam(const Frame& frame) const;
    virtual TeamOrder GetWinningTeamsInOrder(const Frame& frame) const;
};
VORLAN_DESCRIBE(AbstractGameType, (SimAsset), (Name, RespawnDelay, ShowTimerFrom))

}  // namespace vorlan::sim
