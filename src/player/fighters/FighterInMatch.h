#pragma once

#include "player/inventory/InventoryActiveCharacterGear.h"
#include "sim/frame/PlayerConfig.h"

// What a fighter brings into a match out of his player's record.
namespace vorlan {

class CharacterConfig;
struct CharacterTitleDataLevel;
struct CharacterTitleDataTalentTree;

// Who the player is in every match: his name and ratings, the fighter in this look and, where progress counts, what that
// one has learned.
sim::PlayerConfig PlayerInMatch(const InventoryActiveCharacterGear& look, bool countsProgress = true);

// The fighter alone, as anybody may wear him.
void SetFighter(sim::PlayerConfig& config, const InventoryActiveCharacterGear& look);

// These give the configuration with other levels, stars and powers.
sim::PlayerConfig SetRpgValues(sim::PlayerConfig config, const CharacterConfig& character,
    const CharacterTitleDataLevel& level, const CharacterTitleDataTalentTree& talentTree);
sim::PlayerConfig SetRpgValues(sim::PlayerConfig config, const CharacterConfig& character);  // the player's own

}  // namespace vorlan
