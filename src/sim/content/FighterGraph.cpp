#include "sim/content/FighterGraph.h"

#include "sim/content/Content.h"
#include "sim/tuning/FighterVariable.h"

#include <algorithm>
#include <map>

namespace vorlan::sim {
namespace {

using Modes = AnimatorCondition::Modes;
using Variable = FighterVariable;
using Conditions = std::vector<AnimatorCondition>;

// States are known by their number across all graphs, so it follows from the name.
int32_t StateId(std::string_view name) {
    uint32_t hash = 2166136261u;
    for (char letter : name) hash = (hash ^ uint8_t(letter)) * 16777619u;
    return int32_t(hash >> 1) | 1;
}

AnimatorCondition Is(Variable variable, bool value) {
    return {.variableName = std::string(EnumName(variable)), .mode = value ? Modes::If : Modes::IfNot};
}
AnimatorCondition Compare(Variable variable, Modes mode, int32_t value) {
    return {.variableName = std::string(EnumName(variable)), .mode = mode, .thresholdFp = value, .thresholdInt = value};
}

AnimatorVariable::VariableType TypeOf(Variable variable) {
    using enum AnimatorVariable::VariableType;
    switch (variable) {
        case Variable::Horizontal:
        case Variable::Vertical:
            return FP;
        case Variable::Grounded:
        case Variable::Back:
            return Bool;
        default:
            return Int;
    }
}

std::vector<AnimatorVariable> FighterVariables() {
    std::vector<AnimatorVariable> variables;
    for (const auto& [variable, name] : EnumEntries<Variable>) {
        const AnimatorVariable::VariableType type = TypeOf(variable);
        variables.push_back({.name = std::string(name),
            .index = int32_t(variables.size()),
            .type = type,
            .defaultBool = type == AnimatorVariable::VariableType::Bool});
    }
    return variables;
}

bool IsDefence(const AuthoredState& state) {
    using enum CharacterStateType;
    return state.type == Block || state.type == DodgeForward || state.type == DodgeBackward || state.type == DodgeAir;
}

// Its button is up again. The first way in names the request that keeps it going.
AnimatorCondition IsReleased(const AuthoredState& state) {
    return Compare(Variable::RequestAnimState, Modes::NotEqual, int32_t(state.enter[0].request));
}

// Played when no action asks for something else: standing, running, falling, landing.
bool IsMovement(const AuthoredEnter& enter) {
    return enter.request == RequestAnimState::None && enter.primary == PrimaryAnimState::None && enter.from.empty();
}

// The next hit starts the reaction to the last one anew.
bool IsFreshHit(PrimaryAnimState primary) {
    return primary == PrimaryAnimState::FlinchStart || primary == PrimaryAnimState::KnockbackStart;
}

// A stick to the side is one to the left or one to the right, and a transition knows no "or".
std::vector<Conditions> ConditionsOf(const AuthoredState& state, const AuthoredEnter& enter) {
    Conditions all;
    if (enter.request != RequestAnimState::None)
        all.push_back(Compare(Variable::RequestAnimState, Modes::Equals, int32_t(enter.request)));
    if (enter.primary != PrimaryAnimState::None)
        all.push_back(Compare(Variable::PrimaryAnimState, Modes::Equals, int32_t(enter.primary)));
    if (enter.chained != 0) all.push_back(Compare(Variable::Chained, Modes::Equals, enter.chained));
    if (enter.grounded) all.push_back(Is(Variable::Grounded, *enter.grounded));
    else if (state.on != StatePlace::Both && enter.from.empty() && !enter.force && enter.primary == PrimaryAnimState{})
        all.push_back(Is(Variable::Grounded, state.on == StatePlace::Ground));
    if (enter.stick == StickDirection::Up) all.push_back(Compare(Variable::Vertical, Modes::Greater, 0));
    if (enter.stick == StickDirection::Down) all.push_back(Compare(Variable::Vertical, Modes::Less, 0));
    for (auto [variable, level] : {std::pair{Variable::AttackEmp, enter.empowerments.Attack},
             {Variable::DefenceEmp, enter.empowerments.Defence}, {Variable::AgilityEmp, enter.empowerments.Agility}})
        if (level > 0) all.push_back(Compare(variable, Modes::Greater, level - 1));
    if (enter.moving == false) all.push_back(Compare(Variable::Horizontal, Modes::Equals, 0));
    if (enter.stick != StickDirection::Side && enter.moving != true) return {all};
    Conditions left = all, right = all;
    left.push_back(Compare(Variable::Horizontal, Modes::Less, 0));
    right.push_back(Compare(Variable::Horizontal, Modes::Greater, 0));
    return {left, right};
}

class FighterGraph {
public:
    FighterGraph(const std::vector<const AuthoredState*>& states, Fixed groundSpeed)
        : states(states), groundSpeed(groundSpeed) {}

    std::unique_ptr<CustomAnimatorGraph> Build() {
        CustomAnimatorLayer layer{.id = 1, .name = "Base"};
        layer.states.push_back(BuildAnyState());
        for (const AuthoredState* state : states) layer.states.push_back(BuildState(*state));
        auto graph = std::make_unique<CustomAnimatorGraph>();
        graph->layers.push_back(std::move(layer));
        graph->variables = FighterVariables();
        graph->rootMotion =
            std::ranges::any_of(states, [](const AuthoredState* state) { return state->AnimationData.MovesRoot(); });
        return graph;
    }

private:
    struct Way {
        const AuthoredState* To;
        const AuthoredEnter* By;
    };

    // All ways that fit, those that ask for most first.
    template <class Fits>
    std::vector<Way> Ways(Fits fits) const {
        std::multimap<size_t, Way, std::greater<>> byConditions;
        for (const AuthoredState* state : states)
            for (const AuthoredEnter& enter : state->enter)
                if (fits(*state, enter)) byConditions.insert({ConditionsOf(*state, enter)[0].size(), {state, &enter}});
        std::vector<Way> ways;
        for (const auto& [count, way] : byConditions) ways.push_back(way);
        return ways;
    }

    struct When {
        int32_t Tick = 0;  // of the state that is left; 0 for at once
        Conditions Also{};
    };

    // None of them fades: a press during a fade would wait for its end, or be forgotten with it.
    void Add(CustomAnimatorState& from, const Way& way, const When& when, bool toSelf = false) {
        for (Conditions& conditions : ConditionsOf(*way.To, *way.By)) {
            AnimatorTransition& transition = from.transitions.emplace_back();
            transition.index = ++transitionCount;
            transition.hasExitTime = when.Tick > 0;
            transition.exitTime = (Fixed(when.Tick) - 0.5_fp) / TicksPerSecond;  // half a tick keeps clear of rounding
            transition.canTransitionToSelf = toSelf;
            transition.conditions = std::move(conditions);
            transition.conditions.insert(transition.conditions.end(), when.Also.begin(), when.Also.end());
            transition.destinationStateId = StateId(way.To->name);
        }
    }

    // First in the graph, so that what it leads to advances on the same tick.
    CustomAnimatorState BuildAnyState() {
        CustomAnimatorState any{.id = StateId("Any"), .name = "Any", .isAny = true};
        for (const Way& way : Ways([](const AuthoredState&, const AuthoredEnter& enter) {
                 return enter.from.empty() && (enter.force || enter.primary != PrimaryAnimState::None);
             }))
            Add(any, way, {}, IsFreshHit(way.By->primary));
        return any;
    }

    CustomAnimatorState BuildState(const AuthoredState& state) {
        CustomAnimatorState built{.id = StateId(state.name), .name = state.name};
        built.isDefault = &state == states[0];
        // Whoever runs faster takes quicker steps, not longer ones.
        constexpr Fixed SpeedOfClip = 9.6_fp;
        if (state.type == CharacterStateType::Walk && groundSpeed > 0) built.speed = groundSpeed / SpeedOfClip;
        AnimatorMotion& motion = built.motions.emplace_back();
        motion.name = state.AnimationData.clipName;
        motion.animatorData = state.AnimationData;

        AddFollowUps(built, state);
        if (state.until != StateEnd::Recovered && state.until != StateEnd::Never) AddActions(built, state);
        AddEnds(built, state);
        return built;
    }

    // What is held for as long as its button is goes on to them on its release.
    void AddFollowUps(CustomAnimatorState& built, const AuthoredState& state) {
        When when{.Tick = state.cancel.value_or(0)};
        if (state.until == StateEnd::Released) when.Also = {IsReleased(state)};
        for (const Way& way : Ways([&](const AuthoredState&, const AuthoredEnter& enter) {
                 return std::ranges::count(enter.from, state.name) > 0;
             }))
            Add(built, way, when);
    }

    bool HasFollowUp(const AuthoredState& state) const {
        return state.IsLinkOfChain() || std::ranges::any_of(states, [&](const AuthoredState* other) {
            return std::ranges::any_of(other->enter,
                [&](const AuthoredEnter& enter) { return std::ranges::count(enter.from, state.name) > 0; });
        });
    }

    // What has a follow-up breaks off early for that alone. A hit stuns for half a second, and whoever could do
    // anything out of a jab would never let go of his prey.
    void AddActions(CustomAnimatorState& built, const AuthoredState& state) {
        const int32_t end = state.until == StateEnd::Clip ? state.ticks : 0, early = state.cancel.value_or(end);
        const int32_t others = HasFollowUp(state) ? end : early;
        for (const Way& way : Ways([](const AuthoredState&, const AuthoredEnter& enter) {
                 return enter.from.empty() && !enter.force && enter.request != RequestAnimState::None;
             })) {
            const bool isNextInChain = state.IsLinkOfChain() && way.By->chained == state.attack->chain;
            // A press to defend comes through only when the attack may be broken off, so it is answered at once.
            const bool isAnsweredAtOnce = state.attack && IsDefence(*way.To);
            const bool mayRepeat = state.attack || state.IsSpecialAttack() || state.type == CharacterStateType::JumpAir;
            const bool isSame = mayRepeat && way.To == &state;
            Add(built, way, {.Tick = isAnsweredAtOnce ? 0 : isNextInChain ? early : others}, isSame);
        }
    }

    void AddEnds(CustomAnimatorState& built, const AuthoredState& state) {
        bool isReaction = state.until == StateEnd::Recovered;
        if (state.on == StatePlace::Air && !isReaction && state.until != StateEnd::Never) {
            int32_t takeOff = state.Movement.empty() ? 0 : int32_t(state.Movement[0].FrameData.EndFrame) + 1;
            for (const Way& way : Ways([](const AuthoredState& to, const AuthoredEnter& enter) {
                     return to.type == CharacterStateType::Land && IsMovement(enter);
                 }))
                Add(built, way, {.Tick = takeOff});
        }
        for (const Way& way : Ways([&](const AuthoredState& to, const AuthoredEnter& enter) {
                 return to.type != CharacterStateType::Land && IsMovement(enter) && &to != &state;
             })) {
            // While a landing keeps a fighter busy, its stick says nothing: whoever moves has got over it.
            bool isRunOff = state.type == CharacterStateType::Land && way.By->moving == true;
            if (state.leaveOn != RequestAnimState::None)
                Add(built, way, {.Also = {Compare(Variable::RequestAnimState, Modes::Equals, int32_t(state.leaveOn))}});
            switch (state.until) {
                case StateEnd::Clip:
                    Add(built, way, {.Tick = isRunOff ? 0 : state.ticks});
                    break;
                case StateEnd::Always:
                    Add(built, way, {});
                    break;
                case StateEnd::Released:
                    Add(built, way, {.Also = {IsReleased(state)}});
                    break;
                case StateEnd::Recovered:
                    Add(built, way, {.Also = {Compare(Variable::PrimaryAnimState, Modes::Equals, 0)}});
                    break;
                case StateEnd::Never:
                    break;
            }
        }
    }

    const std::vector<const AuthoredState*>& states;
    Fixed groundSpeed;
    int32_t transitionCount = 0;
};

}  // namespace

std::unique_ptr<CustomAnimatorGraph> BuildFighterGraph(
    const std::vector<const AuthoredState*>& states, Fixed groundSpeed) {
    return FighterGraph(states, groundSpeed).Build();
}

void CompleteGraph(CustomAnimatorGraph& graph) {
    if (graph.variables.empty()) graph.variables = FighterVariables();
    for (CustomAnimatorLayer& layer : graph.layers)
        for (CustomAnimatorState& state : layer.states) {
            if (state.id == 0) state.id = StateId(state.name);
            for (AnimatorTransition& transition : state.transitions)
                if (transition.destinationStateId == 0)
                    transition.destinationStateId = StateId(transition.destinationStateName);
            for (AnimatorMotion& motion : state.motions) {
                AnimatorData& clip = motion.animatorData;
                if (clip.frameCount == 0) clip.frameCount = FixedMath::CeilToInt(clip.length * clip.frameRate);
            }
        }
}

}  // namespace vorlan::sim
