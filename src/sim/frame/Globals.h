#pragma once

#include "sim/combat/ItemData.h"
#include "sim/frame/FreezeFrameData.h"
#include "sim/frame/Input.h"
#include "sim/kernel/SimBitSet256.h"
#include "sim/kernel/SimCollider.h"
#include "sim/kernel/SimRNG.h"
#include "sim/rules/GameState.h"
#include "sim/rules/TutorialInfo.h"

#include <array>

namespace vorlan::sim {

// What a match has once, beside its entities.
struct Globals {
    std::array<Input, Input::MAX_COUNT> input;  // of each seat
    SimRNG RngSession;
    SimMapRef Map;
    SimBitSet256 Systems;  // which of them are enabled
    Fixed DeltaTime;       // seconds of one tick
    sim::GameState GameState;
    sim::FreezeFrameData FreezeFrameData;  // the freeze of the whole match
    sim::ItemData ItemData;
    sim::TutorialInfo TutorialInfo;
    Bool32 GameStarted;
};
VORLAN_DESCRIBE(Globals, (),
    (input, RngSession, Map, Systems, DeltaTime, GameState, FreezeFrameData, ItemData, TutorialInfo, GameStarted))

}  // namespace vorlan::sim
