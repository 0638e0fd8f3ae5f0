#pragma once

#include "sim/character/CharacterMovement.h"
#include "sim/character/CharacterSpecialAbility.h"
#include "sim/frame/Characters.h"
#include "sim/kernel/SimBody.h"
#include "sim/kernel/SimLayerMask.h"
#include "sim/records/CollisionInfo.h"
#include "sim/records/References.h"
#include "sim/tuning/CharacterEffectData.h"

#include <string>
#include <vector>

namespace vorlan::sim {

class Frame;
struct Character;
struct PlayerConfig;

struct TransformCharacterData {
    SimShapeConfig ShapeConfig{};   // the body's box
    FixedVector2 EdgeGrabOffset{};  // from the corner of a ledge to the body that hangs there
};
VORLAN_DESCRIBE(TransformCharacterData, (), (ShapeConfig, EdgeGrabOffset))

struct GeneralCharacterData {
    Fixed Weight = 0;
};
VORLAN_DESCRIBE(GeneralCharacterData, (), (Weight))

struct CollisionCharacterData {
    bool Enabled = false;
    SimLayerMask CollisionMaskHorizontal{};
};
VORLAN_DESCRIBE(CollisionCharacterData, (), (Enabled, CollisionMaskHorizontal))

struct CharacterGenericEffects {
    CharacterEffectData Cooldown;  // shown when a state is entered too early
};
VORLAN_DESCRIBE(CharacterGenericEffects, (), (Cooldown))

struct LagCharacterData {
    int32_t LandBase = 0;  // ticks after every landing
};
VORLAN_DESCRIBE(LagCharacterData, (), (LandBase))

struct ShieldCharacterData {
    Fixed Strength = 0;
    Fixed RecoveryPerSecond = 0;
    Fixed FadePerSecond = 0;
};
VORLAN_DESCRIBE(ShieldCharacterData, (), (Strength, RecoveryPerSecond, FadePerSecond))

// What a new character is to be in the match.
enum class CharacterRole {
    Player,
    Bot,       // fights for the victory as players do
    Extra,     // can't win the match: a creature of a wave, a partner in a lesson
    Summoned,  // fights for its owner, but is no member of the team
};

// What all characters of one kind have in common. PlayerData and CreatureData are the two sorts of it.
struct CharacterData : SimAsset {
    TransformCharacterData Transform;
    GeneralCharacterData General;
    CollisionCharacterData Collision;
    CharacterGenericEffects Effects;
    LagCharacterData Lag;
    ShieldCharacterData Shield;
    CharacterMovement Movement;
    std::vector<AirStateExecution> AirExecutions;  // how often each action is allowed before landing
    std::vector<CooldownExecution> CooldownExecutions;
    CharacterSpecialAbility SpecialAbility;
    std::vector<CharacterSkinDataLink> Skins;
    CharacterStateManagerLink StateManager;
    CustomAnimatorGraphLink AnimatorGraph;
    CharacterBotDataLink BotData;

    virtual std::string TemplateString() const = 0;
    Characters TemplateAsCharacters() const;              // Random for what is no playable fighter
    virtual void Update(Frame&, Character&) const {}      // each tick, after input and movement
    virtual void LateUpdate(Frame&, Character&) const {}  // each tick, last of all
    // Brings a character into the match, on its spawn point. None when there is no room or the record makes no sense.
    virtual Character* CreateCharacter(Frame& frame, const PlayerConfig& playerConfig, CharacterRole role) const;
    virtual AssetRefBotDifficultyConfiguration GetDifficulty(
        const Frame& frame, const PlayerConfig& playerConfig) const;
    virtual const SimTemplateAsset* GetTemplate(const CharacterSkinData* skin) const = 0;  // what the view shows

    Fixed GetWeight(const Frame& frame, const Character& character) const;

    // None when the action isn't limited.
    const AirStateExecution* GetAirStateExecution(AirStateExecutionType type) const;
    int32_t AmountAirStateExecutionLeft(const Character& character, AirStateExecutionType type) const;
    bool CanExecuteStateInAir(const Character& character, AirStateExecutionType type) const;

    const CooldownExecution* GetCooldownExecution(CooldownExecutionType type) const;
    bool IsCooling(const Frame& frame, const Character& character, CooldownExecutionType type) const;
    bool IsOnCooldown(const Frame& frame, Character& character, CooldownExecutionType type) const;  // forgets it after
    // The action was used on this tick. Actions that the asset gives no cooldown are not noted.
    void RecordCooldown(const Frame& frame, Character& character, CooldownExecutionType type) const;
};
VORLAN_DESCRIBE(CharacterData, (SimAsset),
    (Transform, General, Collision, Effects, Lag, Shield, Movement, AirExecutions, CooldownExecutions, SpecialAbility,
        Skins, StateManager, AnimatorGraph, BotData))

bool HasSkin(const Character& character);  // one of its kind's, and not just other colours

// A fighter that can be played.
struct PlayerData : CharacterData {
    Characters Template = Characters::Random;
    std::string Form;  // what he looks like while he is this one, where it isn't himself

    std::string TemplateString() const override { return std::string(EnumName(Template)); }
    const SimTemplateAsset* GetTemplate(const CharacterSkinData* skin) const override;
};
VORLAN_DESCRIBE(PlayerData, (CharacterData), (Template, Form))

}  // namespace vorlan::sim
