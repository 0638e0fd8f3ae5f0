#pragma once

#include "sim/kernel/SimBitSet256.h"
#include "sim/kernel/SimCollider.h"
#include "sim/kernel/SimRNG.h"
#include "sim/records/FreezeFrameData.h"
#include "sim/records/GameState.h"
#include "sim/records/Input.h"
#include "sim/records/ItemData.h"
#include "sim/records/TutorialInfo.h"

#include <array>

namespace vorlan::sim {

// What a match has once, beside its entities.
struct Globals {
    // Regions of the navigation that are switched off. They stand first since the checksum passes over leading zeros: at
    // another place they would change every match's.
    UInt64 NavMeshRegions;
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
    (input, RngSession, Map, Systems, DeltaTime, GameState, FreezeFrameData, ItemData, TutorialInfo, GameStarted,
        NavMeshRegions))

}  // namespace vorlan::sim
