/*
 * Drives the tutorial from step to step. OnInit starts the first, Update moves on when a step that
 * goes on by itself is done, and touching a waypoint or choosing a fighter moves it on from a
 * signal. Blows, heals, dodges and knockouts raise StepIteration when they are what the lesson
 * asks for. All of it works on the one TutorialStepInfo in the frame's globals, which the step
 * assets read in IsDone. StopStep has to come before that record is cleared, since it finds there
 * what must be taken away. Once the last step is done, Update forces the end of the match.
 */
#include "sim/rules/TutorialSystem.h"

#include "sim/character/CharacterAnimator.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/EdgeGrabs.h"
#include "sim/frame/Frame.h"
#include "sim/rules/ArenaSystem.h"
#include "sim/rules/TutorialStepData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/CustomAnimatorGraph.h"
#include "sim/tuning/FighterVariable.h"

#include <algorithm>

namespace vorlan::sim {

static TutorialStepInfo& CurrentStep(Frame& frame) { return frame.Global().TutorialInfo.CurrentStepInfo; }

static const std::vector<TutorialStepDataLink>& Steps(const Frame& frame) {
    return frame.RuntimeConfig().GameConfig.Tutorial->Steps;
}

// CurrentStepId must lie within the list, and StartNextStep keeps it there by not raising it at
// the last step.
static const TutorialStepData& CurrentStepData(const Frame& frame) {
    return *Steps(frame)[size_t(frame.Global().TutorialInfo.CurrentStepId)].Instance();
}

static bool IsStepDone(Frame& frame) { return CurrentStepData(frame).IsDone(frame, CurrentStep(frame)); }

static bool IsLastStep(const Frame& frame) {
    return size_t(frame.Global().TutorialInfo.CurrentStepId) + 1 >= Steps(frame).size();
}

static void CreateEffects(Frame& frame, const std::vector<CharacterEffectData>& effects) {
    const TutorialWaypoint* waypoint = frame.GetTutorialWaypoint(CurrentStep(frame).CurrentWaypoint);
    FixedVector2 position = waypoint ? waypoint->Transform2D.Position : FixedVector2::Zero();
    for (const CharacterEffectData& effect : effects)
        if (const EffectConfig* config = effect.EffectConfig.Instance()) frame.Signals.OnGlobalEffect(config, position);
}

static void StartStep(Frame& frame) {
    const TutorialStepData& step = CurrentStepData(frame);
    frame.Events.FueFunnelTutorial(step.FueTutorialChapter, step.FueTutorialStep);
    // Start makes the waypoint from which the effects below take their position, so it comes
    // first.
    step.Start(frame, CurrentStep(frame));
    TutorialInfo& tutorial = frame.Global().TutorialInfo;
    tutorial.IsInputBlocked = step.InputBlocked;
    tutorial.AllowedInput = step.AllowedInput;
    tutorial.NewAllowedInput = step.NewAllowedInput;
    CreateEffects(frame, step.OnStartEffects);
}

static void StopStep(Frame& frame) {
    // Input is freed even when the same step is about to run again; StartStep then sets the block
    // anew.
    frame.Global().TutorialInfo.IsInputBlocked = false;
    // Comes while the waypoint still exists, since the effects take their position from it.
    CreateEffects(frame, CurrentStepData(frame).OnStopEffects);
    TutorialStepInfo& step = CurrentStep(frame);
    frame.DestroyTutorialWaypoint(frame.GetTutorialWaypoint(step.CurrentWaypoint));
    step.CurrentWaypoint = EntityRefTutorialWaypoint::None();
    for (EntityRefCharacter shown : step.ChooseCharacters)
        if (Character* character = frame.GetCharacter(shown))
            character->CharacterInfo.DestroyOnFrame = frame.Number + 1;
}

// A step that isn't done runs again: the next waypoint.
static void StartNextStep(Frame& frame) {
    StopStep(frame);
    TutorialInfo& tutorial = frame.Global().TutorialInfo;
    if (IsStepDone(frame)) {
        // The last step stays current but stopped, and Update sees that the tutorial is over.
        if (IsLastStep(frame)) return;
        // Without this the old MarkStepAsDone and StepIteration would count for the next step.
        tutorial.CurrentStepInfo = {};
        ++tutorial.CurrentStepId;
    } else {
        ++tutorial.CurrentStepInfo.StepIteration;
    }
    StartStep(frame);
}

// The others wait for what the player does.
static bool GoesOnByItself(TutorialStepTypes type) {
    // Waypoints report done once the last point is shown, so going on by itself would take that
    // point away before the player got there.
    return type != TutorialStepTypes::None && type != TutorialStepTypes::Waypoints &&
           type != TutorialStepTypes::ChooseCharacter;
}

static bool IsPractising(Frame& frame, TutorialActionTypes action) {
    const TutorialStepInfo& step = CurrentStep(frame);
    return step.StepType == TutorialStepTypes::ExecuteAction && step.ExecuteActionType == action;
}

static bool IsBot(const Character& character) { return character.CharacterInfo.CharacterBotInfo.IsBot; }

static bool HasDefended(const CharacterStateData& state) {
    return state.StateType == CharacterStateType::Block || state.IsDodge();
}

// Any normal attack serves the NormalAttack lesson, heavy ones too, while the HeavyAttack lesson
// also wants "Heavy", spelled just so, in the state's name.
static bool HasPractised(Frame& frame, const CharacterStateData& state) {
    if (state.StateType == CharacterStateType::SpecialAttack)
        return IsPractising(frame, TutorialActionTypes::SpecialAttack);
    if (state.StateType != CharacterStateType::NormalAttack) return false;
    return IsPractising(frame, TutorialActionTypes::NormalAttack) ||
           (IsPractising(frame, TutorialActionTypes::HeavyAttack) &&
               state.StateName.find("Heavy") != std::string::npos);
}

// A bot that has decided to attack counts as striking even before its attack state begins.
static bool IsStriking(const Character& partner) {
    const CharacterInfo& info = partner.CharacterInfo;
    return info.CharacterBotInfo.CombatInfo.PrimaryState == CharacterBotCombatPrimaryStates::Attacking ||
           info.ActiveState == CharacterStateType::NormalAttack ||
           info.ActiveState == CharacterStateType::SpecialAttack;
}

// A pupil's shield stays up until his partner has seen it, and then until the blow has fallen, even if he lets go too early.
static void HoldShields(Frame& frame) {
    constexpr int32_t TicksToSee = 60;
    const bool isStruckAt = std::ranges::any_of(frame.Global().TutorialInfo.Bots, [&](EntityRefCharacter ref) {
        const Character* partner = frame.GetCharacter(ref);
        return partner && IsStriking(*partner);
    });
    for (Character& character : frame.GetAllCharacters()) {
        if (IsBot(character) || !IsBlocking(character)) continue;
        // New means that the state is 0 to 59 ticks old, and counts in the Defend lesson alone.
        // The hold against a blow works in other lessons too.
        const bool isNew =
            IsPractising(frame, TutorialActionTypes::Defend) && character.CharacterState.FramesAlive < TicksToSee;
        // A request already made goes first, so holding the shield doesn't wipe out another
        // action.
        if ((isStruckAt || isNew) && character.CharacterInfo.RequestAnimState == RequestAnimState::None)
            TellAnimator(character, RequestAnimState::Block);
    }
}

// Whoever may not jump couldn't come back from a fall, so he stops at the edge.
static void KeepOnArena(Frame& frame) {
    constexpr Fixed FromLedge = 0.7_fp, HighestFloor = 0.8_fp;
    const TutorialInfo& tutorial = frame.Global().TutorialInfo;
    if (!tutorial.IsInputBlocked || tutorial.AllowedInput.Jump) return;
    for (Character& character : frame.GetAllCharacters()) {
        FixedVector2& place = character.Transform2D.Position;
        if (IsBot(character) || place.Y < HighestFloor) continue;
        for (const EdgeGrab& ledge : frame.GetAllEdgeGrabs()) {
            const FixedVector2 edge = ledge.Transform2D.Position;
            // Positive on the arena's side of the ledge. With an edge at 5 and FaceDir -1, a
            // character at 4.6 gives 0.4, which is less than 0.7, and is put back to 4.3.
            const Fixed inwards = (place.X - edge.X) * ledge.Fields.FaceDir;
            if (inwards < 0 || inwards >= FromLedge) continue;
            place.X = edge.X + FromLedge * ledge.Fields.FaceDir;
            character.CharacterInfo.GeneralInfo.Velocity.X = 0;
            SetFixedPoint(character.CustomAnimator, EnumName(FighterVariable::Horizontal), 0);  // he doesn't run on
        }
    }
}

void TutorialSystem::OnInit(Frame& frame) {
    if (!frame.RuntimeConfig().GameConfig.TutorialEnabled()) return frame.SystemDisable<TutorialSystem>();
    frame.Global().TutorialInfo.CurrentStepId = 0;
    // Cleared before StartStep, because a waypoint step reads StepIteration in its Start.
    CurrentStep(frame) = {};
    StartStep(frame);
}

void TutorialSystem::Update(Frame& frame) {
    TutorialInfo& tutorial = frame.Global().TutorialInfo;
    if (IsLastStep(frame) && IsStepDone(frame)) {
        // The event goes out once, though this branch runs on each further tick until the match
        // ends.
        if (!tutorial.InformedTutorialDone) frame.Events.TutorialCompleted();
        tutorial.InformedTutorialDone = true;
        frame.Global().GameState.ForceGameEnd = true;
        return;
    }
    HoldShields(frame);
    KeepOnArena(frame);
    // At most one step is left here per tick: if the new step is done at once, the next line
    // returns and the following tick goes on.
    if (GoesOnByItself(CurrentStep(frame).StepType) && IsStepDone(frame)) StartNextStep(frame);
    if (IsStepDone(frame)) return;
    TutorialStepInfo& step = CurrentStep(frame);
    bool hasContinued = frame.GetPlayerCommand(0) == PlayerCommands::ContinueTutorialCommand;
    if (step.StepType == TutorialStepTypes::ReadMessage && hasContinued) step.MarkStepAsDone = true;
    CurrentStepData(frame).Update(frame, step);
}

void TutorialSystem::OnPlayerDataSet(Frame& frame, SimPlayerRef) {
    if (CurrentStep(frame).StepType != TutorialStepTypes::ChooseCharacter) return;
    // Marked first, for otherwise StartNextStep would take the step as unfinished and run it
    // again.
    CurrentStep(frame).MarkStepAsDone = true;
    StartNextStep(frame);
}

void TutorialSystem::OnTriggerDynamicCharacterTutorialWaypoint(
    Frame& frame, Character& character, TutorialWaypoint&, SimDynamicCollisionInfo) {
    // With three points, the first two touches lead to the next point and the third ends the step.
    if (!IsBot(character)) StartNextStep(frame);
}

// Whoever falls on his way back to the arena tries that way again, though nobody is kept at it for ever.
void TutorialSystem::OnCharacterDeath(Frame& frame, EntityRefCharacter characterRef) {
    constexpr int32_t FallsToPass = 3;
    const Character* character = frame.GetCharacter(characterRef);
    if (!character || IsBot(*character) || character->CharacterInfo.GeneralInfo.TotalDeaths >= FallsToPass) return;
    TutorialStepInfo& step = CurrentStep(frame);
    TutorialWaypoint* waypoint = frame.GetTutorialWaypoint(step.CurrentWaypoint);
    // The first point has no earlier one to go back to, and a point out over the edge isn't taken
    // back.
    if (!waypoint || step.StepIteration == 0 || IsOverTheEdge(frame, waypoint->Transform2D.Position)) return;
    // StopStep is left out, so no stop effects play, and this waypoint must be destroyed here
    // before Start stores a new one.
    frame.DestroyTutorialWaypoint(waypoint);
    --step.StepIteration;
    StartStep(frame);
}

void TutorialSystem::OnHit(Frame& frame, AttackInfo, Character& defender, Attack& attack) {
    const Character* attacker = frame.GetCharacter(attack.Fields.Source);
    if (!attacker) return;
    const CharacterStateData* defence = defender.CharacterState.CurrentState();
    const CharacterStateData* action = attacker->CharacterState.CurrentState();
    if (action && !IsBot(*attacker) && attacker->CharacterInfo.GeneralInfo.Debug &&
        CurrentStep(frame).StepType == TutorialStepTypes::ExecuteAction)
        LogInfo("execute action type {0} state name {1} statetype {2}", EnumName(CurrentStep(frame).ExecuteActionType),
            action->StateName, EnumName(action->StateType));
    // This needs a bot as attacker and hasPractised a player, so one blow counts once at most.
    bool hasDefended = IsBot(*attacker) && !IsBot(defender) && defence && HasDefended(*defence) &&
                       IsPractising(frame, TutorialActionTypes::Defend);
    bool hasPractised = !IsBot(*attacker) && action && HasPractised(frame, *action);
    if (hasDefended || hasPractised) ++CurrentStep(frame).StepIteration;
}

// Lets a special attack that heals count, without the blow that OnHit needs.
void TutorialSystem::OnHeal(Frame& frame, Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (!IsBot(character) && state && state->StateType == CharacterStateType::SpecialAttack &&
        IsPractising(frame, TutorialActionTypes::SpecialAttack))
        ++CurrentStep(frame).StepIteration;
}

// The attack touches the character for many ticks, which makes one dodge.
void TutorialSystem::OnCharacterDodged(Frame& frame, EntityRefCharacter characterRef) {
    constexpr int32_t TicksOfADodge = 30;
    const Character* character = frame.GetCharacter(characterRef);
    if (!character || IsBot(*character) || !IsPractising(frame, TutorialActionTypes::Defend)) return;
    const CharacterStateData* state = character->CharacterState.CurrentState();
    TutorialStepInfo& step = CurrentStep(frame);
    // NextIterationFrame serves as a pause: a dodge counted on frame 100 shuts out others until
    // frame 130.
    if (!state || !state->IsDodge() || frame.Number < step.NextIterationFrame) return;
    ++step.StepIteration;
    step.NextIterationFrame = frame.Number + TicksOfADodge;
}

// Counts bots that are knocked out during the KnockoutBot lesson; a player's own fall adds
// nothing.
void TutorialSystem::OnTriggerStaticCharacter(Frame& frame, Character& character, SimStaticCollisionInfo info) {
    if (IsKnockout(*info.StaticData, character) && IsBot(character) &&
        CurrentStep(frame).StepType == TutorialStepTypes::KnockoutBot)
        ++CurrentStep(frame).StepIteration;
}

}  // namespace vorlan::sim
