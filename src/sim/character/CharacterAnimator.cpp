/*
 * Connects a character with its animator in both directions. One half finds states in the animator
 * graph of the character's data and works out how long they last; the other writes the character's
 * condition into the animator's variables. The variables are addressed by the names of the
 * FighterVariable enumerators, so those names have to match the ones the graph uses.
 */
#include "sim/character/CharacterAnimator.h"

#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStatus.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/CustomAnimatorGraph.h"
#include "sim/tuning/FighterVariable.h"

namespace vorlan::sim {

// A character without a graph gives null, so callers must test the result.
const CustomAnimatorState* GetAnimatorState(const Character& character, int32_t id) {
    const CustomAnimatorGraph* graph = character.Fields.CharacterData()->AnimatorGraph.Instance();
    return graph ? graph->GetState(id) : nullptr;
}

// When several states share the name, the first one counts.
const CustomAnimatorState* GetAnimatorState(const Character& character, std::string_view name) {
    const CustomAnimatorGraph* graph = character.Fields.CharacterData()->AnimatorGraph.Instance();
    return graph ? graph->GetFirstStateByName(name) : nullptr;
}

// Goes by the id the animator holds, whereas GetAnimationLength goes by the name of the
// character's state. The two can therefore speak of different states.
const CustomAnimatorState* GetCurrentAnimatorState(const Character& character) {
    return GetAnimatorState(character, character.CustomAnimator.current_state_id);
}

Fixed GetAnimationLength(const Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    // The character's state and the animation are matched by name alone. Without a current state,
    // or without an animation of that name, the length is 0.
    const CustomAnimatorState* played = state ? GetAnimatorState(character, state->StateName) : nullptr;
    return played ? played->GetLength(character.CustomAnimator) : Fixed(0);
}

int32_t GetAnimationLengthInFrames(const Frame& frame, const Character& character) {
    // At 60 ticks a second, 0.51 seconds make 30.6 ticks, which become 31, so the last partial
    // tick still belongs to the animation.
    return FixedMath::CeilToInt(GetAnimationLength(character) * frame.SimulationRate());
}

int32_t GetEndFrame(const Frame& frame, const Character& character, const FrameData& window) {
    // An EndFrame of 0 marks an open window, so 0 can't be used as a real last frame.
    return window.EndFrame != 0 ? int32_t(window.EndFrame) : GetAnimationLengthInFrames(frame, character);
}

void SetEmpowermentAnimatorValues(Character& character, const PlayerConfig& playerConfig) {
    CustomAnimator& animator = character.CustomAnimator;
    SetInteger(animator, EnumName(FighterVariable::AttackEmp), playerConfig.Empowerments.Attack);
    SetInteger(animator, EnumName(FighterVariable::DefenceEmp), playerConfig.Empowerments.Defence);
    SetInteger(animator, EnumName(FighterVariable::AgilityEmp), playerConfig.Empowerments.Agility);
}

void UpdateAnimatorValues(const Input& input, Character& character) {
    CustomAnimator& animator = character.CustomAnimator;
    // While an attack is asked for, the direction comes from the queued input, not from where the
    // stick is now, so the attack keeps the direction it was entered with.
    const FixedVector2 stick =
        AsksForAttack(character) ? character.CharacterInfo.QueueInputInfo.QueuedInput.Directional : input.Directional;
    SetFixedPoint(animator, EnumName(FighterVariable::Horizontal), stick.X);
    SetFixedPoint(animator, EnumName(FighterVariable::Vertical), stick.Y);
    SetBoolean(animator, EnumName(FighterVariable::Grounded), character.CollisionInfo.below);
    SetBoolean(animator, EnumName(FighterVariable::Back), character.CollisionInfo.back);
    SetInteger(animator, EnumName(FighterVariable::Chained), character.CharacterState.Chained);
    // Both are written again from CharacterInfo, which replaces anything told directly before. A
    // value meant to last has to be stored there too.
    TellAnimator(character, character.CharacterInfo.RequestAnimState);
    TellAnimator(character, character.CharacterInfo.PrimaryAnimState);
}

// Writes to the animator only; the request kept in CharacterInfo isn't changed.
void TellAnimator(Character& character, RequestAnimState request) {
    SetInteger(character.CustomAnimator, EnumName(FighterVariable::RequestAnimState), int32_t(request));
}

void TellAnimator(Character& character, PrimaryAnimState reaction) {
    SetInteger(character.CustomAnimator, EnumName(FighterVariable::PrimaryAnimState), int32_t(reaction));
}

}  // namespace vorlan::sim
