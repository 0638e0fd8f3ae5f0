#include "sim/content/ContentChecks.h"

#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStateData.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/character/CustomAnimatorGraph.h"
#include "sim/combat/AttackData.h"
#include "sim/combat/GameModifierConfiguration.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/combat/ItemSpec.h"
#include "sim/combat/KnockbackConfiguration.h"
#include "sim/combat/PlayerAttributesConfiguration.h"
#include "sim/combat/PlayerModifierConfiguration.h"
#include "sim/kernel/SimAssetDB.h"

#include <algorithm>

namespace vorlan::sim {

namespace {

class Checker {
public:
    std::string Faults;

    void Check(const SimAsset& asset) {
        current = &asset;
        Try<CharacterData>(asset);
        Try<PlayerData>(asset);
        Try<CharacterStateData>(asset);
        Try<AttackData>(asset);
        Try<ItemSpec>(asset);
        Try<ItemConfiguration>(asset);
        Try<PlayerModifierConfiguration>(asset);
        Try<PlayerAttributesConfiguration>(asset);
        Try<KnockbackConfiguration>(asset);
        Try<GameModifierConfiguration>(asset);
    }

private:
    template <class Asset>
    void Try(const SimAsset& asset) {
        if (auto* known = dynamic_cast<const Asset*>(&asset)) Look(*known);
    }
    void Require(bool isRight, std::string_view otherwise) {
        if (!isRight) Faults += current->Guid + ": " + std::string(otherwise) + "\n";
    }

    void Look(const CharacterData& character) {
        const CharacterStateManager* states = character.StateManager.Instance();
        const CustomAnimatorGraph* graph = character.AnimatorGraph.Instance();
        Require(states && graph, "a character needs states and a graph");
        Require(character.CooldownExecutions.size() <= 10, "a character has at most 10 cooldowns");
        if (!states || !graph) return;
        for (const CustomAnimatorLayer& layer : graph->layers)
            for (const CustomAnimatorState& state : layer.states)
                Require(state.isAny || states->GetStateData(state.name),
                    "who is in '" + state.name + "' could not be hit, as the state has no data");
    }

    void Look(const PlayerData& fighter) {
        for (auto action :
            {AirStateExecutionType::JumpAir, AirStateExecutionType::DodgeAir, AirStateExecutionType::SpecialAirUp})
            Require(fighter.GetAirStateExecution(action), "air jumps, dodges and specials need a limit");
    }

    void Look(const CharacterStateData& state) {
        using enum CharacterStateType;
        const bool leavesGround = state.StateType == Jump || state.StateType == JumpAir || state.StateType == DodgeAir;
        Require(!leavesGround || state.HasMovement(), "a jump or air dodge begins at the end of a movement window");
        Require((state.StateType != JumpAir && state.StateType != DodgeAir) ||
                    state.General.AirExecutionType == AirStateExecutionType::None,
            "air jumps and dodges are counted already");
        Require(state.StateType != GrabHold || state.General.ResetRequestAnimState,
            "no throw can start unless the hold answers its own request");
        Require(!state.AnimationData.looped || !state.AttackData.Instance() || state.StateType == SpecialAttackHold,
            "a looped state strikes anew with every round");
        Require(state.effects.size() <= 20, "a state has at most 20 effects");
        Require(!state.Collision.Enabled || !state.Collision.CollisionMaskVertical.HasLayer(SimLayer::Character),
            "characters would stand on themselves");
        for (const CharacterRotationStateInfo& window : state.Rotation)
            Require(!window.FaceDirFlipAtEnd || (window.FrameData.EndFrame != 0 && !leavesGround),
                "turning round needs a last frame, and can't happen in a jump or dodge");
    }

    void Look(const AttackData& attack) {
        bool isOpen = false;
        for (const AttackBoxData& box : attack.AttackBox) {
            Require(box.FrameData.StartFrame >= 1, "boxes start at frame 1 or later");
            Require(!box.Random.Enabled || box.Random.ToDamage > 0, "random boxes need a largest damage");
            isOpen |= box.FrameData.EndFrame == 0;
        }
        Require(!isOpen || attack.General.OverwriteDurationInFrames > 0, "a box without an end needs a duration");
        Require(attack.Physics.Gravity <= 0, "the gravity of attacks is below 0");
        Require(!attack.IsAbsorb() || attack.Event.RequestAnimStateOnHit == RequestAnimState::SpecialAttackAbsorbed,
            "who absorbs has to notice it");
        Require(!attack.IsReflector() || attack.Force.Value > 0 ||
                    (attack.Event.NoKnockBack && attack.Event.NoFreezeFrames),
            "a reflector without damage would still launch");
        const AttackData* next = attack.Event.CreateAttackOnHit.Instance();
        for (int i = 0; next && i < 64; ++i) next = next->Event.CreateAttackOnHit.Instance();
        Require(!next, "its hits create attacks without an end");
    }

    void Look(const ItemSpec& item) {
        if (item.Type != ItemType::Place) return;
        Require(item.Trigger == ItemTrigger::SelfExecuting, "what is placed has to fire by itself");
        const AttackData* attack = item.AttackData.Instance();
        Require(!attack || !attack->IsMelee(), "its attack would follow whoever placed it");
    }

    void Look(const ItemConfiguration& items) { Require(items.Gravity >= 0, "the gravity of items is above 0"); }

    void Look(const PlayerModifierConfiguration& perk) {
        using enum CharacterModifierTrigger;
        constexpr int32_t hour = 60 * 60 * 60;
        const int32_t duration = perk.Modifier.Modifier.FramesAlive;
        Require(duration > 0 && perk.MaxActiveCount > 0, "it never runs");
        Require(perk.Trigger != Permanent || duration >= hour, "what is permanent outlasts a match");
        Require(perk.Trigger != OnDeath || perk.Target == TargetPlayerModifier::Other,
            "death takes away what the dead have just got");
        Require(perk.Trigger != OnGroundDodge && perk.Trigger != OnDodge, "nothing ever sets it off");
        for (const EffectConfigLink& effect : perk.Modifier.Effects)
            Require(!effect.Instance() || effect->resetWhenEnd, "nobody would stop its effect");
    }

    void Look(const PlayerAttributesConfiguration& attributes) {
        Require(attributes.MaxPoints > 0, "values are divided by its points");
    }

    void Look(const KnockbackConfiguration& knockback) {
        Require(knockback.CurrentDamageDivider != 0 && knockback.AttackDamageDivider != 0 && knockback.WeightAdd > 0,
            "its divisors are not 0");
    }

    void Look(const GameModifierConfiguration& caps) {
        Require(caps.MaxSizeMultiplier >= 1 && caps.MaxSpeedMultiplier >= 1 && caps.MaxWeightMultiplier >= 1,
            "characters would shrink and stop");
    }

    const SimAsset* current = nullptr;
};

}  // namespace

std::string FindContentFaults() {
    Checker checker;
    for (int32_t id = 1; id <= SimAssetDB::Count(); ++id) checker.Check(*SimAssetDB::FindAsset(id));
    return checker.Faults;
}

}  // namespace vorlan::sim
