#pragma once

#include "sim/kernel/KernelJson.h"
#include "sim/rules/Teams.h"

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
    virtual void UpdateTeamAlive(Frame&, int32_t) const {}
    virtual bool GameEnd(Frame& frame) const = 0;
    virtual const TeamData& GetWinningTeam(const Frame& frame) const;
    virtual TeamOrder GetWinningTeamsInOrder(const Frame& frame) const;
};
VORLAN_DESCRIBE(AbstractGameType, (SimAsset), (Name, RespawnDelay, ShowTimerFrom))

// Everybody has a few lives; the last team standing wins.
struct LifeGameType : AbstractGameType {
    int32_t Lifes = 3;
    Fixed TotalTime = 0;  // seconds

    GameTypes GetGameType() const override { return GameTypes::Lifes; }
    void Initialize(Frame& frame) const override;
    void InitCharacter(Frame& frame, Character& character) const override;
    bool CanRespawn(Frame& frame, Character& character) const override;
    void UpdateTeamAlive(Frame& frame, int32_t teamId) const override;
    bool GameEnd(Frame& frame) const override;
    const TeamData& GetWinningTeam(const Frame& frame) const override;
    TeamOrder GetWinningTeamsInOrder(const Frame& frame) const override;
};
VORLAN_DESCRIBE(LifeGameType, (AbstractGameType), (Lifes, TotalTime))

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
