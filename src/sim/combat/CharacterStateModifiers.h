#pragma once

#include "sim/character/FrameData.h"
#include "sim/combat/CharacterModifier.h"

namespace vorlan::sim {

// What a state gives to characters on the first frame of the window.
struct CharacterStateModifiers {
    sim::FrameData FrameData{};
    CharacterModifierData Modifier;
};
VORLAN_DESCRIBE(CharacterStateModifiers, (), (FrameData, Modifier))

}  // namespace vorlan::sim
