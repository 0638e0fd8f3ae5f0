#pragma once

#include "sim/frame/PlayerConfig.h"

// What a fighter brings into a match out of his player's record.
namespace vorlan {

class CharacterConfig;
struct CharacterTitleDataLevel;
struct CharacterTitleDataTalentTree;

// These give the configuration with other levels, stars and powers.
sim::PlayerConfig SetRpgValues(sim::PlayerConfig config, const CharacterConfig& character,
    const CharacterTitleDataLevel& level, const CharacterTitleDataTalentTree& talentTree);
sim::PlayerConfig SetRpgValues(sim::PlayerConfig config, const CharacterConfig& character);  // the player's own

}  // namespace vorlan
