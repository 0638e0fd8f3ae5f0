#pragma once

#include "sim/kernel/KernelJson.h"

#include <vector>

namespace vorlan::sim {

class Frame;
struct Character;
struct PlayerConfig;

enum class CharacterSpecialAbilityRequirement : int32_t { None, AttackEmp, DefenceEmp, AgilityEmp };
VORLAN_DESCRIBE_ENUM(CharacterSpecialAbilityRequirement, None, AttackEmp, DefenceEmp, AgilityEmp)

// What fills the meter of the special ability.
enum class CharacterSpecialAbilityTypes : int32_t { None, DamageDone, DamageTaken, Kills, TimeInSeconds };
VORLAN_DESCRIBE_ENUM(CharacterSpecialAbilityTypes, None, DamageDone, DamageTaken, Kills, TimeInSeconds)

struct CharacterSpecialAbility {
    CharacterSpecialAbilityRequirement Requirement = CharacterSpecialAbilityRequirement::None;
    std::vector<CharacterSpecialAbilityTypes> GatherTypes;
    Fixed GatherValue = 0;  // the full meter
    bool ResetOnDeath = false;

    bool IsEnabledFor(const PlayerConfig& playerConfig) const;
    bool Gathers(CharacterSpecialAbilityTypes type) const;
};
VORLAN_DESCRIBE(CharacterSpecialAbility, (), (Requirement, GatherTypes, GatherValue, ResetOnDeath))

// The meter of one character. Only what its ability gathers moves it.
bool IsFullyCharged(const Character& character);
void IncrementValue(Frame& frame, Character& character, CharacterSpecialAbilityTypes type, Fixed amount);
void ResetValue(Frame& frame, Character& character);

}  // namespace vorlan::sim
