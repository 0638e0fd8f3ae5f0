#pragma once

#include "sim/frame/SimSystemBase.h"
#include "sim/records/GameState.h"

namespace vorlan::sim {

// Leads a match from its countdown to its winner.
struct GameSystem : SimSystemBase {
    void OnInit(Frame& frame) override;
    void Update(Frame& frame) override;

    void OnGameStarted(Frame& frame);
    void OnGameEnded(Frame& frame, SimGameEndData end);
    void OnGlobalEffect(Frame& frame, AssetRefEffectConfig effect, FixedVector2 position);
};

}  // namespace vorlan::sim
