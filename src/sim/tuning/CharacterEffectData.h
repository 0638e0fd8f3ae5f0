#pragma once

#include "sim/records/FrameData.h"
#include "sim/records/References.h"

namespace vorlan::sim {

// Something to see or hear. The view knows what it looks like.
struct EffectConfig : SimAsset {
    bool resetWhenEnd = true;  // it ends with the state that started it
};
VORLAN_DESCRIBE(EffectConfig, (SimAsset), (resetWhenEnd))

struct CharacterEffectData {
    sim::FrameData FrameData{};
    EffectConfigLink EffectConfig;
};
VORLAN_DESCRIBE(CharacterEffectData, (), (FrameData, EffectConfig))

}  // namespace vorlan::sim
