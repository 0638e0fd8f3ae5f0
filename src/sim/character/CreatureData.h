#pragma once

#include "sim/character/CharacterData.h"

namespace vorlan::sim {

struct CreatureHealthData {
    Fixed TotalHealth = 0;      // the damage that kills it; 0 for none
    Fixed DamagePerSecond = 0;  // wears it down, or heals it when negative
};
VORLAN_DESCRIBE(CreatureHealthData, (), (TotalHealth, DamagePerSecond))

// A character that the game brings into a match, for a wave or for the fighter that summons it. It has one life.
struct CreatureData : CharacterData {
    std::string Template;
    BotDifficultyConfigurationLink Difficulty;
    CreatureHealthData HealthData;

    std::string TemplateString() const override { return Template; }
    const SimTemplateAsset* GetTemplate(const CharacterSkinData* skin) const override;
    void Update(Frame& frame, Character& character) const override;
    void LateUpdate(Frame& frame, Character& character) const override;
    Character* CreateCharacter(Frame& frame, const PlayerConfig& playerConfig, CharacterRole role) const override;
    AssetRefBotDifficultyConfiguration GetDifficulty(const Frame& frame, const PlayerConfig& config) const override;

    Character* CreateCharacterFor(Frame& frame, const PlayerConfig& playerConfig, const Character& owner) const;
};
VORLAN_DESCRIBE(CreatureData, (CharacterData), (Template, Difficulty, HealthData))

}  // namespace vorlan::sim
