#pragma once

#include "sim/frame/AbstractGameType.h"

namespace vorlan::sim {

enum class GameModes : int32_t { Versus, Survival };
VORLAN_DESCRIBE_ENUM(GameModes, Versus, Survival)

// Systems that only some modes need.
enum class Systems : int32_t { Survival, Creatures };
VORLAN_DESCRIBE_ENUM(Systems, Survival, Creatures)

// Against whom a match is played. The rest is up to the game type in force.
struct AbstractGameMode : SimAsset {
    AbstractGameTypeLink OverrideGameType;  // in the place of the room's
    std::vector<Systems> EnableSystems;

    virtual GameModes GetGameMode() const = 0;
    virtual void Initialize(Frame& frame) const;
    virtual void InitCharacter(Frame& frame, Character& character) const;
    virtual void Update(Frame& frame) const;
};
VORLAN_DESCRIBE(AbstractGameMode, (SimAsset), (OverrideGameType, EnableSystems))

}  // namespace vorlan::sim
