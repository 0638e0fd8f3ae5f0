#pragma once

#include "sim/tuning/AnimatorMotion.h"

// The state machine that decides what a character does and how it is posed. The character system writes its
// variables, the conditions of the transitions read them.
namespace vorlan::sim {

struct AnimatorCondition {
    enum class Modes : int32_t { If = 1, IfNot = 2, Greater = 3, Less = 4, Equals = 6, NotEqual = 7 };

    std::string variableName;
    Modes mode = Modes::If;
    Fixed thresholdFp = 0;
    int32_t thresholdInt = 0;

    int32_t variable = -1;  // its place in the graph, found when the graph is loaded
};
VORLAN_DESCRIBE_ENUM(AnimatorCondition::Modes, If, IfNot, Greater, Less, Equals, NotEqual)
VORLAN_DESCRIBE(AnimatorCondition, (), (variableName, mode, thresholdFp, thresholdInt))

struct AnimatorTransition {
    int32_t index = 0;
    std::string name;
    Fixed duration = 0;  // seconds of cross-fade; 0 arrives within the same tick
    Fixed offset = 0;    // where the destination begins
    Fixed exitTime = 0;  // the running state must be past it
    bool hasExitTime = false;
    bool canTransitionToSelf = false;
    std::vector<AnimatorCondition> conditions;  // all must hold
    int32_t destinationStateId = 0;
    std::string destinationStateName;
};
VORLAN_DESCRIBE(AnimatorTransition, (),
    (index, name, duration, offset, exitTime, hasExitTime, canTransitionToSelf, conditions, destinationStateId,
        destinationStateName))

struct CustomAnimatorState {
    int32_t id = 0;  // unique in the graph; 0 stands for no state
    std::string name;
    bool isAny = false;      // never played: its transitions hold in every state
    bool isDefault = false;  // played when there is no other
    Fixed cycleOffset = 0;
    Fixed speed = 1;
    std::vector<AnimatorMotion> motions;
    std::vector<AnimatorTransition> transitions;  // the first that holds is taken

    bool HasMotion() const { return !motions.empty() && !motions[0].isEmpty(); }
    bool MovesRoot() const;
    Fixed GetLength(const CustomAnimator& animator) const;
};
VORLAN_DESCRIBE(CustomAnimatorState, (), (id, name, isAny, isDefault, cycleOffset, speed, motions, transitions))

struct CustomAnimatorLayer {
    int32_t id = 0;
    std::string name;
    std::vector<CustomAnimatorState> states;
};
VORLAN_DESCRIBE(CustomAnimatorLayer, (), (id, name, states))

struct AnimatorVariable {
    enum class VariableType : int32_t { Int, FP, Bool, Trigger };

    std::string name = "variable";
    int32_t index = 0;
    VariableType type = VariableType::Int;
    Fixed defaultFp = 0;
    int32_t defaultInt = 0;
    bool defaultBool = false;
};
VORLAN_DESCRIBE_ENUM(AnimatorVariable::VariableType, Int, FP, Bool, Trigger)
VORLAN_DESCRIBE(AnimatorVariable, (), (name, index, type, defaultFp, defaultInt, defaultBool))

// A clip that plays now, with its share in the pose.
struct AnimatorRuntimeBlendData {
    int32_t layerId;
    int32_t stateId;
    int32_t animationIndex;  // of the state's motions
    Fixed currentTime;
    Fixed normalTime;
    Fixed lastTime;
    Fixed weight;
    Fixed length;            // of the clip
    Fixed calculatedLength;  // of all that the state plays
};

struct BlendList {
    static constexpr size_t Capacity = 64;

    std::array<AnimatorRuntimeBlendData, Capacity> Entries;
    size_t Count = 0;

    void Add(const AnimatorRuntimeBlendData& entry) {
        if (Count < Capacity) Entries[Count++] = entry;
    }
    void Normalise();  // so that all weights add up to 1
    auto begin() const { return Entries.begin(); }
    auto end() const { return Entries.begin() + ptrdiff_t(Count); }
};

struct CustomAnimatorGraph : SimAsset {
    std::vector<CustomAnimatorLayer> layers;
    std::vector<AnimatorVariable> variables;
    bool rootMotion = false;                // clips move the character
    bool rootMotionAppliesPhysics = false;  // by its velocity rather than its place

    void Loaded() override;

    // Binds the animator to this graph. It starts at the default state, with the default of every variable.
    void Initialise(CustomAnimator& animator) const;

    int32_t VariableIndex(std::string_view name) const;  // -1 when there is none
    const CustomAnimatorState* GetState(int32_t stateId) const;
    const CustomAnimatorState* GetFirstStateByName(std::string_view name) const;

    void UpdateGraphState(CustomAnimator& animator, Fixed deltaTime) const;
    // The clips playing now; their weights add up to 1.
    BlendList GenerateBlendList(const CustomAnimator& animator) const;
    AnimatorFrame CalculateRootMotion(const CustomAnimator& animator) const;

    // What keeps the graph from being played, or nothing.
    std::string FindFault() const;
};
VORLAN_DESCRIBE(CustomAnimatorGraph, (SimAsset), (layers, variables, rootMotion, rootMotionAppliesPhysics))

// Nothing happens when the graph has no variable of the name.
void SetFixedPoint(CustomAnimator& animator, std::string_view name, Fixed value);
void SetInteger(CustomAnimator& animator, std::string_view name, int32_t value);
void SetBoolean(CustomAnimator& animator, std::string_view name, bool value);

}  // namespace vorlan::sim
