/*
 * Gives creatures their own rules on top of CharacterData: health that can run out, damage that
 * changes with time, a single life and an optional owner. TotalDamage counts up from 0 and is
 * compared with TotalHealth, so no remaining health is stored. Update moves that figure and
 * LateUpdate acts on it. Both creation methods start from the base class and then overwrite what
 * differs for a creature.
 */
#include "sim/rules/CreatureData.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterSkinData.h"
#include "sim/frame/Frame.h"

namespace vorlan::sim {

const SimTemplateAsset* CreatureData::GetTemplate(const CharacterSkinData* skin) const {
    return SimAssetDB::Find<SimTemplateAsset>(skin ? skin->TemplateSkin : Template);
}

void CreatureData::Update(Frame& frame, Character& character) const {
    if (HealthData.DamagePerSecond == Fixed(0)) return;
    Fixed& damage = character.CharacterInfo.GeneralInfo.TotalDamage;
    // Spreads the rate over the ticks: 6 per second at 60 ticks adds 0.1 each tick. A negative
    // rate heals, and Max stops that at 0.
    damage = FixedMath::Max(0, damage + HealthData.DamagePerSecond / frame.SimulationRate());
}

void CreatureData::LateUpdate(Frame& frame, Character& character) const {
    constexpr int32_t TicksUntilRemoved = 120;
    CharacterInfo& info = character.CharacterInfo;
    // A TotalHealth of 0 or less means that damage alone doesn't kill this creature.
    if (HealthData.TotalHealth <= Fixed(0) || info.GeneralInfo.TotalDamage < HealthData.TotalHealth) return;
    // Damage stays above the limit after death, so without this test the signal would repeat every
    // tick and the removal frame would keep moving away.
    if (info.GeneralInfo.IsDead) return;
    frame.Signals.OnCharacterDeath(character.EntityRef());
    // Leaves the dead creature in place for a while: killed on frame 1000, it is due for removal
    // on frame 1120.
    info.DestroyOnFrame = frame.Number + TicksUntilRemoved;
}

Character* CreatureData::CreateCharacter(
    Frame& frame, const PlayerConfig& playerConfig, bool canWin, bool isBot, bool addToTeam) const {
    Character* creature = CharacterData::CreateCharacter(frame, playerConfig, canWin, isBot, addToTeam);
    if (!creature) return nullptr;
    creature->CreatureInfo.IsCreature = true;
    // Set after the base class has done its work, so it replaces whatever number of lives was
    // given there.
    creature->CharacterInfo.GeneralInfo.Lifes = 1;
    return creature;
}

Character* CreatureData::CreateCharacterFor(
    Frame& frame, const PlayerConfig& playerConfig, bool canWin, bool isBot, const Character& owner) const {
    // Passes false for addToTeam, so an owned creature is tied to its owner through the reference
    // below. The result is null if creation failed.
    Character* creature = CreateCharacter(frame, playerConfig, canWin, isBot, false);
    if (creature) creature->CreatureInfo.Owner = owner.EntityRef();
    return creature;
}

const BotDifficultyConfiguration* CreatureData::GetDifficulty(const Frame& frame, const PlayerConfig& config) const {
    const BotDifficultyConfiguration* own = Difficulty.Instance();
    // The creature's own difficulty comes first; the base class is asked only if none is set.
    return own ? own : CharacterData::GetDifficulty(frame, config);
}

}  // namespace vorlan::sim
