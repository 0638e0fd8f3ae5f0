/*
 * Fills and empties the meter of a character's special ability. Changes go through SetValue, which
 * stores the value and signals it together with the full mark. IsEnabledFor and Gathers depend on
 * the ability's settings and not on the meter.
 */
#include "sim/character/CharacterSpecialAbility.h"

#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"

#include <algorithm>

namespace vorlan::sim {

static void SetValue(Frame& frame, Character& character, Fixed value) {
    Fixed full = character.Fields.CharacterData()->SpecialAbility.GatherValue;
    character.CharacterInfo.SpecialAbilityInfo.Value = value;
    frame.Signals.OnCharacterSpecialAbilityChange(character.EntityRef(), value, full);
}

// An ability that gathers nothing could not fill its meter, so it is off whatever the requirement
// says.
bool CharacterSpecialAbility::IsEnabledFor(const PlayerConfig& playerConfig) const {
    if (GatherTypes.empty()) return false;
    switch (Requirement) {
        case CharacterSpecialAbilityRequirement::None:
            return true;
        case CharacterSpecialAbilityRequirement::AttackEmp:
            return playerConfig.Empowerments.Attack >= 1;
        case CharacterSpecialAbilityRequirement::DefenceEmp:
            return playerConfig.Empowerments.Defence >= 1;
        case CharacterSpecialAbilityRequirement::AgilityEmp:
            return playerConfig.Empowerments.Agility >= 1;
    }
    return false;
}

// None is refused even when the list has it.
bool CharacterSpecialAbility::Gathers(CharacterSpecialAbilityTypes type) const {
    return type != CharacterSpecialAbilityTypes::None && std::ranges::count(GatherTypes, type) > 0;
}

// Enabled is asked here and not in IncrementValue, so a disabled ability may have a full meter and
// still not count as charged.
bool IsFullyCharged(const Character& character) {
    const CharacterSpecialAbilityInfo& info = character.CharacterInfo.SpecialAbilityInfo;
    return info.Enabled && info.Value >= character.Fields.CharacterData()->SpecialAbility.GatherValue;
}

void IncrementValue(Frame& frame, Character& character, CharacterSpecialAbilityTypes type, Fixed amount) {
    const CharacterSpecialAbility& ability = character.Fields.CharacterData()->SpecialAbility;
    if (!ability.Gathers(type)) return;
    // With 95 of 100, adding 10 stores 100. The signal goes out even when the meter was full
    // already.
    Fixed value = character.CharacterInfo.SpecialAbilityInfo.Value + amount;
    SetValue(frame, character, FixedMath::Min(ability.GatherValue, value));
}

void ResetValue(Frame& frame, Character& character) { SetValue(frame, character, 0); }

}  // namespace vorlan::sim
