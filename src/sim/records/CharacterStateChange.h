/*
 * Describes one character's change of state, with each side given as the animator's state id
 * paired with a reference to the data of that state.
 */
#pragma once

#include "sim/records/References.h"

namespace vorlan::sim {

struct CharacterStateChangeData {
    int32_t StateId;  // of the animator
    AssetRefCharacterStateData StateData_;

    const CharacterStateData* StateData() const;
};
VORLAN_DESCRIBE(CharacterStateChangeData, (), (StateId, StateData_))

struct CharacterStateChange {
    EntityRefCharacter Character;
    CharacterStateChangeData FromState;
    CharacterStateChangeData ToState;
};
VORLAN_DESCRIBE(CharacterStateChange, (), (Character, FromState, ToState))

}  // namespace vorlan::sim
