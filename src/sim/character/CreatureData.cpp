/*
 * Adds to the common character what sets a creature apart: its own template and difficulty, a
 * single life, and death by accumulated damage. Update shifts the damage total over time and
 * LateUpdate compares that same total with the health, so wear can kill as well as blows.
 */
#include "sim/character/CreatureData.h"

#include "sim/frame/Frame.h"
#include "sim/frame/Teams.h"
#include "sim/tuning/CharacterSkinData.h"

namespace vorlan::sim {

// A skin replaces the creature's own template outright. Template is used only when skin is null.
const SimTemplateAsset* CreatureData::GetTemplate(const CharacterSkinData* skin) const {
    return SimAssetDB::Find<SimTemplateAsset>(skin ? skin->TemplateSkin : Template);
}

void CreatureData::Update(Frame& frame, Character& character) const {
    if (HealthData.DamagePerSecond == 0) return;
    Fixed& damage = character.CharacterInfo.GeneralInfo.TotalDamage;
    // The rate is per second, so 6 at 60 ticks a second adds 0.1 a tick. The floor of 0 keeps
    // healing from storing up as negative damage.
    damage = FixedMath::Max(0, damage + HealthData.DamagePerSecond / frame.SimulationRate());
}

void CreatureData::LateUpdate(Frame& frame, Character& character) const {
    const CharacterGeneralInfo& info = character.CharacterInfo.GeneralInfo;
    // Damage equal to the health already kills. The check of IsDead keeps the signal from being
    // sent again for a creature that is already dead.
    if (HealthData.TotalHealth > 0 && info.TotalDamage >= HealthData.TotalHealth && !info.IsDead)
        frame.Signals.OnCharacterDeath(character.EntityRef());
}

Character* CreatureData::CreateCharacter(Frame& frame, const PlayerConfig& playerConfig, CharacterRole role) const {
    Character* creature = CharacterData::CreateCharacter(frame, playerConfig, role);
    if (!creature) return nullptr;
    creature->CreatureInfo.IsCreature = true;
    creature->CharacterInfo.GeneralInfo.Lifes = 1;
    return creature;
}

Character* CreatureData::CreateCharacterFor(
    Frame& frame, const PlayerConfig& playerConfig, const Character& owner) const {
    // Goes through the override above, so a summoned creature gets its mark and its single life
    // too.
    Character* creature = CreateCharacter(frame, playerConfig, CharacterRole::Summoned);
    if (!creature) return nullptr;
    creature->CreatureInfo.Owner = owner.EntityRef();
    UpdateTeams(frame);  // until now it was a member of his
    return creature;
}

AssetRefBotDifficultyConfiguration CreatureData::GetDifficulty(const Frame& frame, const PlayerConfig& config) const {
    AssetRefBotDifficultyConfiguration own = Difficulty.Ref();
    return own.IsNone() ? CharacterData::GetDifficulty(frame, config) : own;
}

}  // namespace vorlan::sim
