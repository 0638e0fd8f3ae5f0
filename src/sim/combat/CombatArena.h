/*
 * Sets up a match in which tests can let one fighter's attack meet another without moving them
 * together. A test first registers an attack with AddAttack, creates it for a fighter with Strike,
 * and then reports the contact with Touch.
 */
#pragma once

#include "sim/character/FighterArena.h"
#include "sim/combat/AttackSystem.h"
#include "sim/combat/CharacterAttack.h"
#include "sim/combat/CharacterSystem.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/combat/ItemSystem.h"
#include "sim/tuning/AttackData.h"

// The arena for tests of what fighters do to each other.
namespace vorlan::sim {

class CombatArena : public FighterArena {
protected:
    // Gives an attack with one box, on frames 1 to 10, and fixed knockback values. The returned
    // reference lets a test change what it needs.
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

    // An attack of the fighter that can hit now.
    Attack& Strike(Character& fighter, std::string_view guid) {
        // The guid must have been added before, since the result of the search is used unchecked.
        Attack& attack = *CreateAttack(*frame, fighter, *SimAssetDB::Find<AttackData>(guid), fighter.Transform2D,
            fighter.CollisionInfo.faceDir, AttackOrigin::Hand);
        // Set directly, so the test needn't run ticks until the attack is enabled.
        attack.Fields.phase = AttackPhase::enabled;
        return attack;
    }
    // The two touch, as the physics step reports it.
    void Touch(Attack& attack, Character& defender) {
        frame->Signals.OnTriggerDynamicAttackCharacter(attack, defender, SimDynamicCollisionInfo{});
    }

private:
    void AddSystems(SimFrameContext& context) override {
        context.AddSystem<ItemSystem>();
        context.AddSystem<CharacterSystem>();
        context.AddSystem<AttackSystem>();
    }
};

}  // namespace vorlan::sim
