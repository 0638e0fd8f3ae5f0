#pragma once

#include "sim/kernel/SimAsset.h"
#include "sim/records/CharacterStateChange.h"
#include "sim/records/CollisionInfo.h"
#include "sim/records/References.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan::sim {

class Frame;
struct Character;

// The states of a fighter, and how it passes from one to the next. Its animator decides when.
struct CharacterStateManager : SimAsset {
    CharacterStateGroupDataLink GeneralStateGroup;
    std::vector<CharacterStateDataLink> States;  // replace those of the group that bear the same name

    void Loaded() override;

    // None for a state of the animator that means nothing to the character.
    const CharacterStateData* GetStateData(const Character& character, int32_t animatorStateId) const;
    const CharacterStateData* GetStateData(std::string_view stateName) const;

    void OnBeforeStateChange(Frame& frame, Character& character, const CharacterStateChange& change) const;
    void OnStateChange(Frame& frame, Character& character, const CharacterStateChange& change) const;

private:
    std::map<std::string, const CharacterStateData*, std::less<>> statesByName;
};
VORLAN_DESCRIBE(CharacterStateManager, (SimAsset), (GeneralStateGroup, States))

// Counts an action that is allowed a few times only until the character lands.
void HandleAirStateExecution(Character& character, AirStateExecutionType type);

}  // namespace vorlan::sim
