#include "player/fighters/FighterInMatch.h"

#include "app/VorlanManager.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/fighters/CharacterConfig.h"

namespace vorlan {

sim::PlayerConfig SetRpgValues(sim::PlayerConfig config, const CharacterConfig& character,
    const CharacterTitleDataLevel& level, const CharacterTitleDataTalentTree& talentTree) {
    config.Attributes = character.GetPlayerAttributes(level.Level, level.Stars, talentTree);
    config.CharacterLevel = level.Level;
    config.CharacterStars = level.Stars;
    config.Empowerments = talentTree.GetPlayerEmpowerments(character);
    config.Modifiers = talentTree.GetModifiers(character);
    return config;
}

sim::PlayerConfig SetRpgValues(sim::PlayerConfig config, const CharacterConfig& character) {
    const std::shared_ptr<CharacterResultWrapper> record = character.CharacterInstance();
    const CharacterTitleData& data = record->GetCharacterTitleData(VorlanManager::onlineMode);
    return SetRpgValues(std::move(config), character, data.CharacterLevel, data.TalentTree);
}

}  // namespace vorlan
