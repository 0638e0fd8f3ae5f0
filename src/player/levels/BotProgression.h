#pragma once

#include "app/VorlanManager.h"
#include "player/fighters/CharacterTitleDataLevel.h"
#include "player/talents/CharacterTitleDataTalentTree.h"

// Bots have no account, so what they have learned is drawn.
namespace vorlan {

// Of a difficulty's bots; nothing learned for one that the game doesn't offer.
BotRpgLevelConfiguration GetRpgLevel(const sim::BotDifficultyConfigurationLink& difficulty);

CharacterTitleDataLevel GetCharacterLevel(const BotRpgLevelConfiguration& bots);
CharacterTitleDataLevel GetCharacterLevel(int level);  // with as many stars as such a level has on average
// Talents for as many tokens as the level brings. `nodes` may be none.
CharacterTitleDataTalentTree GetTalentTree(const BotRpgLevelConfiguration& bots,
    const TalentTreeCharacterNodeManager* nodes, const CharacterTitleDataLevel& level);

}  // namespace vorlan
