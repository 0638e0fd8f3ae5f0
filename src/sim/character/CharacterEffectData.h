#pragma once

#include "sim/character/FrameData.h"
#include "sim/frame/References.h"

namespace vorlan::sim {

class Frame;
struct Character;

// Something to see or hear. The view knows what it looks like.
struct EffectConfig : SimAsset {
    bool resetWhenEnd = true;  // it ends with the state that started it

    void Execute(Frame& frame, const Character& character) const;
    void Execute(Frame& frame, FixedVector2 position) const;
    void Stop(Frame& frame, const Character& character) const;
};
VORLAN_DESCRIBE(EffectConfig, (SimAsset), (resetWhenEnd))

struct CharacterEffectData {
    sim::FrameData FrameData{};
    EffectConfigLink EffectConfig;
};
VORLAN_DESCRIBE(CharacterEffectData, (), (FrameData, EffectConfig))

}  // namespace vorlan::sim
