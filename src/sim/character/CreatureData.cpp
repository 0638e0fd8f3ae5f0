#include "sim/character/CreatureData.h"

#include "sim/frame/Frame.h"
#include "sim/tuning/CharacterSkinData.h"

namespace vorlan::sim {

const SimTemplateAsset* CreatureData::GetTemplate(const CharacterSkinData* skin) const {
    return SimAssetDB::Find<SimTemplateAsset>(skin ? skin->TemplateSkin : Template);
}

void CreatureData::Update(Frame& frame, Character& character) const {
    if (HealthData.DamagePerSecond == Fixed(0)) return;
    Fixed& damage = character.CharacterInfo.GeneralInfo.TotalDamage;
    damage = FixedMath::Max(0, damage + HealthData.DamagePerSecond / frame.SimulationRate());
}

void CreatureData::LateUpdate(Frame& frame, Character& character) const {
    constexpr int32_t TicksUntilRemoved = 120;
    CharacterInfo& info = character.CharacterInfo;
    if (HealthData.TotalHealth <= Fixed(0) || info.GeneralInfo.TotalDamage < HealthData.TotalHealth) return;
    if (info.GeneralInfo.IsDead) return;
    frame.Signals.OnCharacterDeath(character.EntityRef());
    info.DestroyOnFrame = frame.Number + TicksUntilRemoved;
}

Character* CreatureData::CreateCharacter(
    Frame& frame, const PlayerConfig& playerConfig, bool canWin, bool isBot, bool addToTeam) const {
    Character* creature = CharacterData::CreateCharacter(frame, playerConfig, canWin, isBot, addToTeam);
    if (!creature) return nullptr;
    creature->CreatureInfo.IsCreature = true;
    creature->CharacterInfo.GeneralInfo.Lifes = 1;
    return creature;
}

Character* CreatureData::CreateCharacterFor(
    Frame& frame, const PlayerConfig& playerConfig, bool canWin, bool isBot, const Character& owner) const {
    Character* creature = CreateCharacter(frame, playerConfig, canWin, isBot, false);
    if (creature) creature->CreatureInfo.Owner = owner.EntityRef();
    return creature;
}

AssetRefBotDifficultyConfiguration CreatureData::GetDifficulty(const Frame& frame, const PlayerConfig& config) const {
    AssetRefBotDifficultyConfiguration own = Difficulty.Ref();
    return own.IsNone() ? CharacterData::GetDifficulty(frame, config) : own;
}

}  // namespace vorlan::sim
