#pragma once

#include "sim/records/CharacterModifier.h"
#include "sim/records/FrameData.h"

namespace vorlan::sim {

// What a state gives to characters on the first frame of the window.
struct CharacterStateModifiers {
    sim::FrameData FrameData{};
    CharacterModifierData Modifier;
};
VORLAN_DESCRIBE(CharacterStateModifiers, (), (FrameData, Modifier))

}  // namespace vorlan::sim
