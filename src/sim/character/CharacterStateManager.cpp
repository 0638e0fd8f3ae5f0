/*
 * Carries a character from one animator state to the next. OnBeforeStateChange has to come first,
 * while CharacterState still describes the state being left, and settles what becomes of its
 * attack. OnStateChange then clears the per-state records, looks the new state up and applies what
 * it brings: charge, ledge, grab, animator requests, air count, meter and lag. Lookups go by name
 * through statesByName, which Loaded must have filled.
 */
#include "sim/character/CharacterStateManager.h"

#include "sim/character/CharacterAnimator.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterMovement.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/EdgeGrabs.h"
#include "sim/character/Holds.h"
#include "sim/character/Invulnerability.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/CustomAnimatorGraph.h"

#include <algorithm>

namespace vorlan::sim {

// The next attack of a group doesn't hit whom the last one hit.
static void HandOverHits(const Attack* attack, const AttackData* nextAttack, CharacterState& state) {
    CooldownExecutionType group = state.HittedEntities.AttackGroup;
    // The list goes on when the next attack has the same group as the old one and that group isn't
    // None. In any other case it starts empty.
    bool goesOn = attack && nextAttack && group != CooldownExecutionType::None && group == nextAttack->General.HitGroup;
    if (goesOn) state.HittedEntities = attack->Fields.HittedEntities;
    else state.HittedEntities = {};
}

static void TransferInfoAndDestroyAttack(Frame& frame, Character& character, const CharacterStateData* next) {
    Attack* attack = frame.GetAttack(character.CharacterState.LinkedAttack);
    // Comes before the attack is destroyed, since the list is copied out of it. It also runs
    // without an attack, to empty the list.
    HandOverHits(attack, next ? next->AttackData.Instance() : nullptr, character.CharacterState);
    if (!attack) return;
    const AttackData* data = attack->Fields.AttackData();
    bool outlives = data && (data->IsProjectile() || data->IsHealArea() || data->IsRemoteGrab());
    // An attack that outlives its state stays in the world and is marked Invulnerable; one already
    // marked stays too.
    if (attack->Fields.Invulnerable || outlives) attack->Fields.Invulnerable = true;
    else frame.DestroyAttack(attack);
}

// A special attack needs both hands: the weapon shows and the item doesn't.
static void ShowWeaponOrItem(Frame& frame, const Character& character, const CharacterStateChange& change) {
    if (!character.CharacterItemInfo.IsHoldingItem()) return;
    const CharacterStateData* from = change.FromState.StateData();
    const CharacterStateData* to = change.ToState.StateData();
    bool enters = to && to->IsSpecialAttack();
    // Going from one special attack to another sends the events again with the same values;
    // between two other states nothing is sent.
    if (!enters && !(from && from->IsSpecialAttack())) return;
    frame.Events.CharacterWeaponVisibility(character.EntityRef(), enters);
    frame.Events.ItemVisibilityChanged(character.CharacterItemInfo.LinkedHoldingItem, !enters);
}

static void ResetStateRelatedInfo(Character& character, bool isRestart) {
    CharacterInfo& info = character.CharacterInfo;
    const FixedVector2 aim = info.QueueInputInfo.QueuedInput.Directional;  // the new state may still turn to it
    info.QueueInputInfo = {};
    info.QueueInputInfo.QueuedInput.Directional = aim;
    info.MovementStateInfo = {};
    info.InputLockStateInfo = {};
    info.LockedStateInfo = {};
    info.KnockbackResistanceStateInfo = {};
    info.IntangibleStateInfo = {};
    info.RotationStateInfo = {};

    CharacterState& state = character.CharacterState;
    state.FramesAlive = 0;
    state.StateTypeDone = state.ShortHopDone = state.DirectionalAirDodge = state.IsOnCooldown = false;
    // The link can go because OnBeforeStateChange has already dealt with the attack.
    state.LinkedAttack = EntityRefAttack::None();
    state.SpawnedCreature = EntityRefCharacter::None();
    // A restart keeps the charge multipliers, because HandleCharge is not called for it and could
    // not set them again.
    if (isRestart) return;
    state.ActiveCharge = false;
    state.ChargeMultipliers = {};
}

// The length used here is that of the current state, so CurrentState_ must be set first. An attack
// without a chain leaves the earlier ChainAttackInfo as it was.
static void OpenChainBuffer(const Frame& frame, Character& character, const AttackData* attack) {
    if (!attack || !attack->Chain.ChainEnabled()) return;
    // With a rate of 60 the extra is 30 ticks: in frame 1000, an animation of 40 ticks stores 1070
    // as the end, or 1040 without the extra.
    int32_t extra = attack->Chain.AdditionalBuffer ? frame.SimulationRate() / 2 : 0;
    character.CharacterInfo.ChainAttackInfo = {attack->Chain.ChainedRequestAnimState, attack->Chain.ChainedValue,
        frame.Number + GetAnimationLengthInFrames(frame, character) + extra};
}

// At 40 percent a second, 1.5 seconds give a factor of 1.6, and 0 seconds give 1.
static Fixed ChargeFactor(float chargedSeconds, Fixed percentPerSecond) {
    return Fixed::FromFloat(chargedSeconds) * percentPerSecond / 100 + 1;
}

// The charge that was held goes into the new state; a charging state starts another.
static void HandleCharge(const Frame& frame, Character& character, const CharacterStateData& state) {
    CharacterInfo& info = character.CharacterInfo;
    if (info.Charge.ActiveCharge) {
        float held = float(info.FramesCharging) / float(frame.SimulationRate());
        // At 60 ticks a second, 90 charging frames are 1.5 seconds; with a maximum of 1, just 1
        // counts.
        float seconds = std::min(held, float(info.Charge.MaxSecondsCharging));
        const ChargeMultipliers& percent = info.Charge.Multipliers;
        character.CharacterState.ActiveCharge = true;
        character.CharacterState.ChargeMultipliers = {ChargeFactor(seconds, percent.damageMultiplier),
            ChargeFactor(seconds, percent.velocityMultiplier), ChargeFactor(seconds, percent.movementMultiplier),
            ChargeFactor(seconds, percent.sizeMultiplier)};
        info.Charge.ActiveCharge = false;
        info.FramesCharging = 0;
    }
    // Must stay behind the block above, which would otherwise take the new charge for the held one
    // and use it up at once.
    if (state.StateType == CharacterStateType::SpecialAttackCharge) info.Charge = state.Charge;
}

static void HandleGrabState(Frame& frame, Character& character, const CharacterStateData& state) {
    CharacterFields& fields = character.Fields;
    CharacterInfo& info = character.CharacterInfo;
    bool holds = state.StateType == CharacterStateType::Grab || state.StateType == CharacterStateType::GrabHold ||
                 state.StateType == CharacterStateType::Throw;
    // Leaving the holding states frees the other one, but just when he still names this character,
    // as someone else may hold him by now.
    if (IsGrabbing(character) && !holds) {
        Character* held = frame.GetCharacter(fields.GrabbingCharacter);
        if (held && held->Fields.GrabbedByCharacter == character.EntityRef()) ReleaseGrabDefender(*held);
        fields.GrabbingCharacter = EntityRefCharacter::None();
        if (!info.IsInPrimary()) info.RequestAnimState = RequestAnimState::None;
    }
    // The reference still names a holder while the character's own info says it isn't grabbed: the
    // holder lets go if he is in GrabHold.
    if (IsGrabbed(character) && !info.IsGrabbed()) {
        Character* holder = frame.GetCharacter(fields.GrabbedByCharacter);
        if (holder && CheckCharacterState(*holder, CharacterStateType::GrabHold)) ReleaseGrabAttacker(*holder);
    }
}

// The requests that a state of type None doesn't wipe out. HandleAnimatorParameters forgets the
// others there, unless the character is in a primary state.
static bool SurvivesAPlainState(RequestAnimState request) {
    switch (request) {
        case RequestAnimState::NormalAttack:
        case RequestAnimState::SpecialAttack:
        case RequestAnimState::Jump:
        case RequestAnimState::EdgeGrab:
        case RequestAnimState::SpecialAttackUp:
        case RequestAnimState::Spawn:
        case RequestAnimState::Dizzy:
        case RequestAnimState::Grab:
        case RequestAnimState::GrabHold:
        case RequestAnimState::SpecialAttackAbsorbed:
            return true;
        default:
            return false;
    }
}

// Info and animator are told together so that they don't disagree.
static void AdvancePrimary(Character& character, PrimaryAnimState primary) {
    character.CharacterInfo.PrimaryAnimState = primary;
    TellAnimator(character, primary);
}

// Answers the request that led into the state.
static void HandleAnimatorParameters(Character& character, const CharacterStateData& state) {
    CharacterInfo& info = character.CharacterInfo;
    RequestAnimState request = info.RequestAnimState;
    // Once the game is over, or Victory or Defeat is requested, the request has to stand.
    if (info.GeneralInfo.IsGameOver || request == RequestAnimState::Victory || request == RequestAnimState::Defeat)
        return;
    bool isForgotten =
        state.StateType == CharacterStateType::None && !SurvivesAPlainState(request) && !info.IsInPrimary();
    if (state.General.ResetRequestAnimState || isForgotten) {
        info.RequestAnimState = RequestAnimState::None;
        TellAnimator(character, RequestAnimState::None);
    }
    // Entering the state uses up the start of a flinch or knockback: the primary state moves on to
    // the stage that follows it.
    if (state.StateType == CharacterStateType::Flinch && info.PrimaryAnimState == PrimaryAnimState::FlinchStart)
        AdvancePrimary(character, PrimaryAnimState::Flinch);
    if (state.StateType == CharacterStateType::KnockbackStart &&
        info.PrimaryAnimState == PrimaryAnimState::KnockbackStart)
        AdvancePrimary(character, PrimaryAnimState::KnockBackLoop);
}

static void HandleLandLag(
    const Frame& frame, Character& character, const CharacterStateData* from, const AttackData* attack) {
    int32_t& owed = character.CharacterInfo.LagInfo.Land;
    // Having been in Land pays the lag, so it is cleared before the new attack's is compared. With
    // 12 owed and a new lag of 8, 12 stays; coming from Land, it becomes 8.
    if (from && from->StateType == CharacterStateType::Land) owed = 0;
    if (attack) owed = std::max(owed, CalculateAttackLandLag(frame, character, attack->Lag.Land));
}

void CharacterStateManager::Loaded() {
    statesByName.clear();
    auto add = [this](const std::vector<CharacterStateDataLink>& states) {
        for (const CharacterStateDataLink& link : states)
            if (const CharacterStateData* state = link.Instance()) statesByName[state->StateName] = state;
    };
    if (const CharacterStateGroupData* group = GeneralStateGroup.Instance()) add(group->States);
    // The manager's own states come last and so replace general ones of the same name. Links
    // without an instance are left out.
    add(States);
}

const CharacterStateData* CharacterStateManager::GetStateData(std::string_view stateName) const {
    auto found = statesByName.find(stateName);
    return found == statesByName.end() ? nullptr : found->second;
}

// Goes from the id to the animator state's name and from there to the asset; null when either step
// finds nothing.
const CharacterStateData* CharacterStateManager::GetStateData(
    const Character& character, int32_t animatorStateId) const {
    const CustomAnimatorState* state = GetAnimatorState(character, animatorStateId);
    return state ? GetStateData(state->name) : nullptr;
}

void CharacterStateManager::OnBeforeStateChange(
    Frame& frame, Character& character, const CharacterStateChange& change) const {
    character.CharacterState.Chained = 0;
    SetInvurnableAfterState(frame, character);
    TransferInfoAndDestroyAttack(frame, character, change.ToState.StateData());
    ShowWeaponOrItem(frame, character, change);
}

void CharacterStateManager::OnStateChange(
    Frame& frame, Character& character, const CharacterStateChange& change) const {
    CharacterInfo& info = character.CharacterInfo;
    bool isRestart = change.FromState.StateId == change.ToState.StateId;
    ResetStateRelatedInfo(character, isRestart);

    // Matters just when the new state has no asset, because LastState is set again below. It must
    // read the current state before the next lines replace it.
    if (const CharacterStateData* left = character.CharacterState.CurrentState()) info.LastState = left->StateType;
    const CharacterStateData* state = GetStateData(character, change.ToState.StateId);
    character.CharacterState.CurrentState_.Set(state);
    if (!state) {
        info.ActiveState = CharacterStateType::None;
        LogInfo("Character changed to an animator state with no asset linked");
        return;
    }
    info.LastState = info.ActiveState;
    info.ActiveState = state->StateType;
    if (state->StateType == CharacterStateType::EndGame) info.RequestAnimState = RequestAnimState::None;

    const CharacterData& data = *character.Fields.CharacterData();
    const AttackData* attack = state->AttackData.Instance();
    if (data.IsOnCooldown(frame, character, state->General.CooldownExecutionType))
        character.CharacterState.IsOnCooldown = true;
    OpenChainBuffer(frame, character, attack);
    if (!isRestart) HandleCharge(frame, character, *state);
    HandleEdgegrabState(frame, character, *state);
    HandleGrabState(frame, character, *state);
    HandleAnimatorParameters(character, *state);
    bool gotAway = state->StateType == CharacterStateType::GrabHold && !IsGrabbing(character);
    if (gotAway) ReleaseGrabAttacker(character);  // while the hands were closing
    HandleAirStateExecution(character, state->General.AirExecutionType);
    // Entering such a state spends the whole meter, restarts included.
    if (state->SpecialAbility.Enabled) ResetValue(frame, character);
    HandleLandLag(frame, character, change.FromState.StateData(), attack);
}

void HandleAirStateExecution(Character& character, AirStateExecutionType type) {
    // Just the types that the character's data has an entry for are counted. The first execution
    // adds a record with 1, later ones raise it.
    if (!character.Fields.CharacterData()->GetAirStateExecution(type)) return;
    if (AirStateExecution* known = character.CollisionInfo.GetAirStateExecution(type)) ++known->TotalTimesExecuted;
    else character.CollisionInfo.AddAirStateExecution({type, 1});
}

}  // namespace vorlan::sim
