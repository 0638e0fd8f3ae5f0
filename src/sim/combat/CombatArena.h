#pragma once

#include "sim/character/CharacterConfiguration.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterHelper.h"
#include "sim/character/CharacterStateData.h"
#include "sim/combat/AttackData.h"
#include "sim/combat/AttackSystem.h"
#include "sim/combat/CharacterAttack.h"
#include "sim/combat/CharacterSystem.h"
#include "sim/combat/GameModifierConfiguration.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/combat/ItemSpec.h"
#include "sim/combat/ItemSystem.h"
#include "sim/combat/KnockbackConfiguration.h"
#include "sim/combat/PlayerAttributesConfiguration.h"
#include "sim/combat/PlayerModifierConfiguration.h"
#include "sim/frame/GameData.h"
#include "sim/rules/AbstractGameType.h"
#include "sim/rules/MapConfig.h"

#include <gtest/gtest.h>

// Fighters on a floor for tests of what they do to each other. The test sets their states by hand.
namespace vorlan::sim {

class CombatArena : public testing::Test {
protected:
    CombatArena() {
        KnockbackConfiguration& knockback = Add<KnockbackConfiguration>("Knockback");
        knockback.CurrentDamageDivider = 9;
        knockback.AttackDamageDivider = 22;
        knockback.GlobalScaling = 1;
        knockback.GloballAdd = 16;
        knockback.WeightDivideOn = 240;
        knockback.WeightAdd = 140;
        knockback.FreezeFramesBase = 1.5f;
        knockback.FreezeFramesPerDamage = 0.3f;
        knockback.StunnedFramesPerPower = 0.4_fp;
        knockback.ShieldStunBase = 3;
        knockback.ShieldStunPerDamage = 0.6_fp;

        PlayerAttributesConfiguration& attributes = Add<PlayerAttributesConfiguration>("Attributes");
        ForEachField(attributes.Attack, Scale);
        ForEachField(attributes.Defence, Scale);
        ForEachField(attributes.Agility, Scale);
        attributes.Attack.Damage.maxPointsValue = 1.25_fp;
        attributes.Defence.Damage.maxPointsValue = 1.2_fp;

        GameModifierConfiguration& caps = Add<GameModifierConfiguration>("Caps");
        caps.MaxSizeMultiplier = 2;
        caps.MaxSpeedMultiplier = 2.5_fp;
        caps.MaxWeightMultiplier = 2;
        Add<CharacterConfiguration>("Characters");
        GameData& gameData = Add<GameData>("GameData");
        gameData.AttributesConfiguration = "Attributes";
        gameData.ModifierConfiguration = "Caps";
        gameData.CharacterConfiguration = "Characters";

        LifeGameType& lifes = Add<LifeGameType>("Lifes");
        lifes.Lifes = 3;
        lifes.RespawnDelay = 2;
        Add<PointsData>("Points").Points = {{.Position = {0, 2}}};
        Add<MapConfig>("MapConfig").SpawnPoints = "Points";
        SimMapAsset& map = Add<SimMapAsset>("Map");
        map.StaticColliders.emplace_back();
        map.StaticColliders.back().Position = {0, -1};
        map.StaticColliders.back().Extents = {20, 1};

        PlayerData& fighter = Add<PlayerData>("Fighter");
        fighter.Transform.ShapeConfig = SimShapeConfig::Box({0.4_fp, 0.9_fp});
        fighter.General.Weight = 100;
        fighter.Shield = {.Strength = 40, .RecoveryPerSecond = 4, .FadePerSecond = 6};
        fighter.Movement.Gravity = 26;
        for (auto type : {CharacterStateType::None, CharacterStateType::NormalAttack, CharacterStateType::Block,
                 CharacterStateType::DodgeForward, CharacterStateType::DodgeAir, CharacterStateType::Land,
                 CharacterStateType::SpecialAttackCounter, CharacterStateType::Throw})
            Add<CharacterStateData>(std::string(EnumName(type))).StateType = type;
    }

    // An asset that the test fills before `Start`.
    template <class T>
    T& Add(std::string guid) {
        auto asset = std::make_unique<T>();
        asset->Guid = std::move(guid);
        T& result = *asset;
        assets.push_back(std::move(asset));
        return result;
    }

    AttackData& AddAttack(std::string guid, AttackType type, Fixed damage) {
        AttackData& attack = Add<AttackData>(std::move(guid));
        attack.General.HitType = type;
        attack.Transform.ShapeConfig = SimShapeConfig::Box({1, 1});
        attack.Force.Value = damage;
        attack.Force.KnockbackScale = 1;
        attack.Force.KnockbackBase = 24;
        attack.Force.KnockBackDegree = 40;
        AttackBoxData box{};
        box.FrameData = {1, 10};
        attack.AttackBox = {box};
        return attack;
    }

    void Start(std::vector<std::string> items = {}) {
        SimAssetDB::Init(std::move(assets));
        context = std::make_shared<SimFrameContext>();
        context->AddSystem<ItemSystem>();
        context->AddSystem<CharacterSystem>();
        context->AddSystem<AttackSystem>();
        RuntimeConfig& config = context->RuntimeConfig;
        config.GameData = "GameData";
        config.KnockbackConfig = "Knockback";
        config.MapConfig = "MapConfig";
        config.Map = "Map";
        config.ItemConfig = "Items";
        for (std::string& item : items) config.GameConfig.EnabledItems.emplace_back(std::move(item));
        frame = std::make_unique<Frame>(context);
        frame->Global().GameState.GameType_.Set(SimAssetDB::Find<AbstractGameType>("Lifes"));
        frame->Global().GameState.Phase = GamePhase::Gameplay;
        frame->Global().GameState.TeamsCount = 20;
        frame->Start();
    }

    Character& AddFighter(Fixed x, int team) {
        Character& fighter = *frame->CreateCharacter();
        fighter.Fields.CharacterData_.Set(SimAssetDB::Find<CharacterData>("Fighter"));
        fighter.Fields.TeamId = team;
        fighter.CollisionInfo.faceDir = 1;
        fighter.CollisionInfo.below = true;
        fighter.Transform2D.Position = {x, 0.9_fp};
        fighter.CharacterInfo.GeneralInfo.ShieldAmount = 40;
        fighter.CharacterInfo.GeneralInfo.Lifes = 3;
        CharacterHelper::InitialiseDynamicBody(fighter);
        Enter(fighter, CharacterStateType::None);
        return fighter;
    }

    static void Enter(Character& fighter, CharacterStateType type) {
        fighter.CharacterState.CurrentState_.Set(SimAssetDB::Find<CharacterStateData>(EnumName(type)));
        fighter.CharacterState.FramesAlive = 1;
        fighter.CharacterInfo.ActiveState = type;
    }

    // An attack of the fighter that can hit now.
    Attack& Strike(Character& fighter, std::string_view guid) {
        Attack& attack = *CreateAttack(*frame, fighter, *SimAssetDB::Find<AttackData>(guid), fighter.Transform2D,
            fighter.CollisionInfo.faceDir, AttackOrigin::Hand);
        attack.Fields.phase = AttackPhase::enabled;
        return attack;
    }

    // A button that went down on the tick before.
    static SimButton Held() {
        SimButton button{};
        for (int tick : {1, 2}) button.Update(tick, true);
        return button;
    }

    // The two touch, as the physics step reports it.
    void Touch(Attack& attack, Character& defender) {
        frame->Signals.OnTriggerDynamicAttackCharacter(attack, defender, SimDynamicCollisionInfo{});
    }

    void TearDown() override { SimAssetDB::Dispose(); }

    std::shared_ptr<SimFrameContext> context;
    std::unique_ptr<Frame> frame;

private:
    static constexpr auto Scale = [](std::string_view, PlayerAttributeConfiguration& curve) {
        curve = {PlayerAttributeType::ScalingScaling, 1, 1};
    };

    std::vector<std::unique_ptr<SimAsset>> assets;
};

}  // namespace vorlan::sim
