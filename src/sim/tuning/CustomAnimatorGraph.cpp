/*
 * Plays a graph of animator states on a CustomAnimator, which holds the ids, times and variables
 * that change. Loaded must run first, since it ties conditions to variables and empties a graph
 * that cannot be played; Initialise then readies an animator. UpdateGraphState moves the times of
 * the active states, begins transitions and completes them. GenerateBlendList reads those times
 * into a list of weighted clips, and CalculateRootMotion sums the way of the root over that list,
 * so both speak of the last update. An id of 0 means no state, and a to_state_id other than 0
 * means a transition is running.
 */
#include "sim/tuning/CustomAnimatorGraph.h"

#include "base/Log.h"

#include <boost/container/small_vector.hpp>

#include <algorithm>
#include <set>

namespace vorlan::sim {
namespace {

// Where a state stands in time, as the animator keeps it for the running state and for both ends of a transition.
struct Slot {
    // References, so what is written to a slot lands in the animator, which must outlive it.
    Fixed& time;
    Fixed& lastTime;
    Fixed& normalTime;
    Fixed& length;
};

Slot CurrentSlot(CustomAnimator& a) { return {a.time, a.last_time, a.normliased_time, a.length}; }
Slot FromSlot(CustomAnimator& a) {
    return {a.from_state_time, a.from_state_last_time, a.from_state_normliased_time, a.from_length};
}
Slot ToSlot(CustomAnimator& a) {
    return {a.to_state_time, a.to_state_last_time, a.to_state_normliased_time, a.to_length};
}

// A length of 0 gives 0 instead of a division by zero, and a time past the end gives 1: 3 of 2
// seconds is 1.
Fixed Normalise(Fixed time, Fixed length) { return length == 0 ? Fixed(0) : FixedMath::Clamp01(time / length); }

// False when the motion has no length.
bool Advance(const CustomAnimatorState& state, const CustomAnimator& animator, Slot slot, Fixed step) {
    Fixed length = state.GetLength(animator);
    // A state without motion has length 0 too, so it leaves before motions[0] is read.
    if (length == 0) return false;
    // Starts from the normalised time because the length of a tree changes with the variables.
    // Halfway through stays halfway: at 0.5, a length that grew from 2 to 4 gives 2 seconds, not
    // 1.
    Fixed last = slot.normalTime * length;
    Fixed time = last + step;
    bool isLooped = state.motions[0].looped();
    if (time > length) {
        // With length 2, normalised time 0.75 and a step of 0.75, time becomes 2.25. A loop turns
        // that into 0.25 with a last time of -0.5, so the two still lie one step apart; a clip
        // that does not loop stops at 2 with a last time of 1.5.
        time = isLooped ? FixedMath::Mod(time, length) : length;
        if (isLooped || last > length) last = time - step;
    }
    Fixed normal = time / length;
    slot.time = time;
    slot.lastTime = last;
    // A loop that lands exactly on its end is not wrapped above, but its normalised time becomes
    // 0, so the next step starts from the beginning.
    slot.normalTime = isLooped ? FixedMath::Mod(normal, 1) : FixedMath::Clamp01(normal);
    slot.length = length;
    return true;
}

template <class Value>
bool Compare(AnimatorCondition::Modes mode, Value value, Value threshold) {
    using enum AnimatorCondition::Modes;
    switch (mode) {
        case Greater:
            return value > threshold;
        case Less:
            return value < threshold;
        case Equals:
            return value == threshold;
        case NotEqual:
            return value != threshold;
        // If and IfNot end here; Holds settles them itself for Bool and Trigger.
        default:
            return false;
    }
}

bool Holds(const AnimatorCondition& condition, const CustomAnimatorGraph& graph, const CustomAnimator& animator) {
    if (condition.variable < 0) {
        LogError("Variable not found in graph: {0}", condition.variableName);
        return false;
    }
    // Slot i of the animator belongs to variable i of the graph. A variable beyond the last slot
    // has no value, so its condition does not hold.
    if (size_t(condition.variable) >= animator.AnimatorVariables.size()) return false;
    const CustomAnimatorRuntimeVariable& variable = animator.AnimatorVariables[size_t(condition.variable)];
    using enum AnimatorCondition::Modes;
    switch (graph.variables[size_t(condition.variable)].type) {
        case AnimatorVariable::VariableType::Int:
            return Compare(condition.mode, variable.Integer(), condition.thresholdInt);
        case AnimatorVariable::VariableType::FP:
            return Compare(condition.mode, variable.FP, condition.thresholdFp);
        case AnimatorVariable::VariableType::Bool:
            return (condition.mode == If && variable.Boolean()) || (condition.mode == IfNot && !variable.Boolean());
        case AnimatorVariable::VariableType::Trigger:
            // A trigger knows only If; IfNot never holds for it.
            return condition.mode == If && variable.Boolean();
    }
    return false;
}

void CheckTransition(
    const AnimatorTransition& transition, const CustomAnimatorGraph& graph, CustomAnimator& animator, Fixed step) {
    if (animator.to_state_id != 0) return;  // a running transition is never interrupted
    if (transition.destinationStateId == animator.current_state_id && !transition.canTransitionToSelf) return;
    // The time must be past the exit time, not just at it: with both at 0.5 the state waits for
    // another update.
    if (transition.hasExitTime && transition.exitTime >= animator.time) return;
    for (const AnimatorCondition& condition : transition.conditions)
        if (!Holds(condition, graph, animator)) return;
    const CustomAnimatorState* destination = graph.GetState(transition.destinationStateId);
    // Up to here nothing has been written, so a refused transition leaves the animator as it was.
    if (!destination) return;

    animator.transition_time = 0;
    animator.transition_duration = transition.duration;
    animator.transition_index = transition.index;
    // The running state becomes the source with its times, while current_state_id keeps naming it
    // until CompleteTransition.
    animator.from_state_id = animator.current_state_id;
    animator.from_state_time = animator.time;
    animator.from_state_last_time = animator.last_time;
    animator.from_state_normliased_time = animator.normliased_time;
    animator.from_length = animator.length;
    animator.to_state_id = transition.destinationStateId;
    animator.to_state_time = transition.offset;
    animator.to_state_last_time = FixedMath::Max(transition.offset - step, 0);
    animator.to_length = destination->GetLength(animator);
    // Advance goes on from the normalised time, so this is what makes the offset count: 0.5 in a
    // length of 2 starts at 0.25.
    animator.to_state_normliased_time = Normalise(transition.offset, animator.to_length);
}

void UpdateState(
    const CustomAnimatorState& state, const CustomAnimatorGraph& graph, CustomAnimator& animator, Fixed deltaTime) {
    if (!state.isAny && !state.HasMotion() && !state.isDefault) {
        // A state with nothing to play gives up its place, and a running transition ends with it.
        // UpdateLayer then lets the default state in when it next visits one. The default itself
        // may lack a motion and still look for transitions.
        animator.from_state_id = animator.current_state_id = animator.to_state_id = 0;
        return;
    }
    if (!state.isAny && state.HasMotion()) {
        Fixed step = deltaTime * state.speed;
        // During a transition to itself a state is both of its ends.
        bool isCurrent = state.id == animator.current_state_id && animator.to_state_id == 0;
        // Leaving here skips the transitions as well, so a state whose motion has length 0 does
        // not begin one.
        if (isCurrent && !Advance(state, animator, CurrentSlot(animator), step)) return;
        if (state.id == animator.from_state_id && !Advance(state, animator, FromSlot(animator), step)) return;
        if (state.id == animator.to_state_id && !Advance(state, animator, ToSlot(animator), step)) return;
    }
    // The order is the priority: the first that begins sets to_state_id, and the rest then turn
    // back at once.
    for (const AnimatorTransition& transition : state.transitions)
        CheckTransition(transition, graph, animator, deltaTime);
}

bool IsStateActive(const CustomAnimator& animator, const CustomAnimatorState& state) {
    if (state.isAny) return true;
    if (animator.to_state_id == 0) return state.id == animator.current_state_id;
    return state.id == animator.from_state_id || state.id == animator.to_state_id;
}

void CompleteTransition(CustomAnimator& animator) {
    animator.current_state_id = animator.to_state_id;
    animator.time = animator.to_state_time;
    animator.last_time = animator.to_state_last_time;
    // Needs to_length, so it has to come before the slots are cleared.
    animator.normliased_time = Normalise(animator.to_state_time, animator.to_length);
    animator.from_state_id = animator.to_state_id = animator.transition_index = 0;
    // The slots are copied, but their references still reach the animator's fields.
    for (Slot slot : {FromSlot(animator), ToSlot(animator)})
        slot.time = slot.lastTime = slot.normalTime = slot.length = 0;
    animator.transition_time = animator.transition_duration = 0;
}

void UpdateLayer(
    const CustomAnimatorLayer& layer, const CustomAnimatorGraph& graph, CustomAnimator& animator, Fixed deltaTime) {
    // Each state is judged as it is visited: a transition begun by an earlier one already moves a later destination.
    for (const CustomAnimatorState& state : layer.states) {
        if (!IsStateActive(animator, state)) {
            // Without a current state the default takes over and is updated in the same visit. A
            // second default finds the id already set.
            if (!state.isDefault || animator.current_state_id != 0) continue;
            animator.current_state_id = state.id;
        }
        UpdateState(state, graph, animator, deltaTime);
    }
    if (animator.to_state_id == 0) return;
    // A transition begun in this update is counted at once, so one no longer than deltaTime is
    // over in the update that began it.
    animator.transition_time += deltaTime;
    if (animator.transition_time >= animator.transition_duration) CompleteTransition(animator);
}

// Adds the clips at and below `index`. `entry` holds what they have in common: state, times and weight.
void AddClips(const CustomAnimatorState& state, size_t index, const CustomAnimator& animator,
    AnimatorRuntimeBlendData entry, Fixed transitionShare, BlendList& list) {
    const AnimatorMotion& motion = state.motions[index];
    if (motion.isAnimation) {
        entry.animationIndex = int32_t(index);
        entry.length = motion.animatorData.length;
        // The share is applied only here, once for each clip: children weighing 0.25 and 0.75 in a
        // state with a share of 0.5 enter the list with 0.125 and 0.375.
        entry.weight = entry.weight * transitionShare;
        list.Add(entry);
        return;
    }
    // There are MaxChildren weights, so childCount must not be larger.
    BlendWeights weights = CalculateWeights(motion, animator);
    for (size_t k = 0; k < size_t(motion.childCount); ++k) {
        if (weights[k] == 0) continue;
        entry.weight = weights[k];
        AddClips(state, size_t(motion.indexOfFirstChild) + k, animator, entry, transitionShare, list);
    }
}

// Where a state stands, which all its clips have in common.
AnimatorRuntimeBlendData EntryOf(
    const CustomAnimatorLayer& layer, const CustomAnimatorState& state, CustomAnimator animator) {
    // The destination is asked first, so a state fading into itself shows its new times. The slots
    // need an animator they may write to, which is why this works on a copy; the values are taken
    // from it before it goes.
    const Slot slot = state.id == animator.to_state_id     ? ToSlot(animator)
                      : state.id == animator.from_state_id ? FromSlot(animator)
                                                           : CurrentSlot(animator);
    AnimatorRuntimeBlendData entry{};
    entry.layerId = layer.id;
    entry.stateId = state.id;
    entry.weight = 1;
    entry.currentTime = slot.time;
    entry.lastTime = slot.lastTime;
    entry.normalTime = slot.normalTime;
    entry.calculatedLength = slot.length;
    return entry;
}

// How much of the pose belongs to the state while one fades into another.
Fixed ShareOf(const CustomAnimatorState& state, const CustomAnimator& animator) {
    if (animator.to_state_id == 0) return 1;
    // After 0.1 of 0.4 seconds the progress is 0.25: the source has 0.75 and the destination 0.25.
    const Fixed progress = Normalise(animator.transition_time, animator.transition_duration);
    return state.id == animator.from_state_id ? Fixed(1) - progress : progress;
}

// Looks for motions breadth first. What one search leaves in the queue, the next one meets before its own state's
// motions: a clip that follows a tree may then find that tree in its place, and its root rests.
class MotionSearch {
public:
    // Reads the first motion, so the state must have one. With a tree at 0 and its clips at 1 and
    // 2, finding 1 leaves 2 in the queue; a search for 2 then meets it first and leaves its own 0
    // behind.
    const AnimatorMotion* Find(const CustomAnimatorState& state, size_t wanted) {
        queue.push_back({&state.motions, 0});
        while (next < queue.size()) {
            // Copied out of the queue, because push_back may move its places while the children
            // are added.
            auto [motions, index] = queue[next++];
            const AnimatorMotion& motion = (*motions)[index];
            if (index == wanted) return &motion;
            for (int32_t child = 0; !motion.isAnimation && child < motion.childCount; ++child)
                queue.push_back({motions, size_t(motion.indexOfFirstChild + child)});
        }
        return nullptr;
    }

private:
    struct Place {
        const std::vector<AnimatorMotion>* Motions;
        size_t Index;
    };
    // Places are passed over by next rather than removed, so the queue grows with each search; up
    // to 128 need no heap.
    boost::container::small_vector<Place, 128> queue;
    size_t next = 0;
};

}  // namespace

void BlendList::Normalise() {
    Fixed total = 0;
    for (const AnimatorRuntimeBlendData& entry : *this) total += entry.weight;
    // Nothing to scale, and no division by zero. Otherwise the weights sum to 1 afterwards, even
    // if one end of a transition has no length and is left out: a lone 0.25 becomes 1.
    if (total == 0) return;
    for (size_t i = 0; i < Count; ++i) Entries[i].weight = Entries[i].weight / total;
}

Fixed CustomAnimatorState::GetLength(const CustomAnimator& animator) const {
    return HasMotion() ? CalculateLength(motions, 0, animator, 1) : Fixed(0);
}

bool CustomAnimatorState::MovesRoot() const {
    return std::ranges::any_of(motions, [](const AnimatorMotion& motion) { return motion.animatorData.MovesRoot(); });
}

void CustomAnimatorGraph::Loaded() {
    // Names are looked up once here, so that an update works with indices. An unknown name gets
    // -1, which does not make the graph faulty: Holds logs it and the condition fails.
    for (CustomAnimatorLayer& layer : layers)
        for (CustomAnimatorState& state : layer.states)
            for (AnimatorTransition& transition : state.transitions)
                for (AnimatorCondition& condition : transition.conditions)
                    condition.variable = VariableIndex(condition.variableName);
    if (std::string fault = FindFault(); !fault.empty()) {
        LogError("The animator graph {0} cannot be played: {1}.", Guid, fault);
        // One fault silences the whole graph: without layers an update visits nothing and the
        // blend list stays empty.
        layers.clear();
    }
}

void CustomAnimatorGraph::Initialise(CustomAnimator& animator) const {
    // FindVariable finds the graph again by this id, so variables can be set by name only after
    // this.
    animator.id = Id;
    // With no state set, the first update brings in the default one.
    animator.current_state_id = animator.to_state_id = 0;
    animator.speed = 1;
    animator.transition_time = animator.transition_duration = 0;
    // Variables beyond the animator's slots are passed over.
    for (size_t i = 0; i < std::min(variables.size(), animator.AnimatorVariables.size()); ++i) {
        CustomAnimatorRuntimeVariable& value = animator.AnimatorVariables[i];
        switch (variables[i].type) {
            case AnimatorVariable::VariableType::Int:
                value.SetInteger(variables[i].defaultInt);
                break;
            case AnimatorVariable::VariableType::FP:
                value.FP = variables[i].defaultFp;
                break;
            case AnimatorVariable::VariableType::Bool:
                value.SetBoolean(variables[i].defaultBool);
                break;
            case AnimatorVariable::VariableType::Trigger:
                break;
        }
    }
}

int32_t CustomAnimatorGraph::VariableIndex(std::string_view name) const {
    auto variable = std::ranges::find(variables, name, &AnimatorVariable::name);
    return variable == variables.end() ? -1 : int32_t(variable - variables.begin());
}

// Ids are unique across all layers, as FindFault demands, so the first match is the only one.
const CustomAnimatorState* CustomAnimatorGraph::GetState(int32_t stateId) const {
    for (const CustomAnimatorLayer& layer : layers)
        for (const CustomAnimatorState& state : layer.states)
            if (state.id == stateId) return &state;
    return nullptr;
}

const CustomAnimatorState* CustomAnimatorGraph::GetFirstStateByName(std::string_view name) const {
    for (const CustomAnimatorLayer& layer : layers)
        for (const CustomAnimatorState& state : layer.states)
            if (state.name == name) return &state;
    return nullptr;
}

// The layers share one animator, so a later layer sees the ids and times that an earlier one has
// just set.
void CustomAnimatorGraph::UpdateGraphState(CustomAnimator& animator, Fixed deltaTime) const {
    for (const CustomAnimatorLayer& layer : layers) UpdateLayer(layer, *this, animator, deltaTime);
}

BlendList CustomAnimatorGraph::GenerateBlendList(const CustomAnimator& animator) const {
    BlendList list;
    bool hasDefault = false;  // an animator without a state shows the default one
    for (const CustomAnimatorLayer& layer : layers) {
        for (const CustomAnimatorState& state : layer.states) {
            const bool isDefaultShown = state.isDefault && animator.current_state_id == 0 && !hasDefault;
            if (!IsStateActive(animator, state) && !isDefaultShown) continue;
            hasDefault |= isDefaultShown;
            // A state of length 0 adds no clip. The check also makes sure that there is a motion
            // at 0 for AddClips.
            if (state.isAny || state.GetLength(animator) == 0) continue;
            AddClips(state, 0, animator, EntryOf(layer, state, animator), ShareOf(state, animator), list);
        }
    }
    list.Normalise();
    return list;
}

AnimatorFrame CustomAnimatorGraph::CalculateRootMotion(const CustomAnimator& animator) const {
    AnimatorFrame sum{};
    // One search serves the whole list, so the order of the entries has a bearing on what it
    // finds.
    MotionSearch search;
    for (const AnimatorRuntimeBlendData& entry : GenerateBlendList(animator)) {
        const CustomAnimatorState* state = GetState(entry.stateId);
        if (!state) continue;
        const AnimatorMotion* motion = search.Find(*state, size_t(entry.animationIndex));
        if (!motion || !motion->isAnimation) continue;
        // The weights sum to 1, so this is an average: steps of 2 and 4 with weights 0.75 and 0.25
        // give 2.5.
        sum = sum + motion->animatorData.CalculateDelta(entry.lastTime, entry.currentTime) * entry.weight;
    }
    return sum;
}

std::string CustomAnimatorGraph::FindFault() const {
    std::set<int32_t> ids;
    for (const CustomAnimatorLayer& layer : layers)
        for (const CustomAnimatorState& state : layer.states) {
            // 0 is taken as the sign for no state, and an id used twice would make GetState
            // ambiguous.
            if (state.id == 0 || !ids.insert(state.id).second) return "state " + state.name + " has no id of its own";
            // A motion may only use variables that the animator has room for, so the smaller
            // number counts. An empty animator is made just to learn its slots.
            size_t slots = std::min(variables.size(), CustomAnimator{}.AnimatorVariables.size());
            if (std::string fault = sim::FindFault(state.motions, slots); !fault.empty())
                return "state " + state.name + ": " + fault;
        }
    // A second round, because a transition may lead to a state of a later layer, whose id must be
    // known first.
    for (const CustomAnimatorLayer& layer : layers)
        for (const CustomAnimatorState& state : layer.states)
            for (const AnimatorTransition& transition : state.transitions)
                if (!ids.contains(transition.destinationStateId))
                    return "state " + state.name + " leads to " + transition.destinationStateName +
                           ", which there is not";
    return {};
}

static CustomAnimatorRuntimeVariable* FindVariable(CustomAnimator& animator, std::string_view name) {
    const auto* graph = SimAssetDB::Find<CustomAnimatorGraph>(animator.id);
    int32_t index = graph ? graph->VariableIndex(name) : -1;
    bool hasSlot = index >= 0 && size_t(index) < animator.AnimatorVariables.size();
    // Null for an unknown graph, an unknown name or a variable without a slot; the setters below
    // then do nothing. They do not compare types, so the caller picks the one that fits the
    // variable.
    return hasSlot ? &animator.AnimatorVariables[size_t(index)] : nullptr;
}

void SetFixedPoint(CustomAnimator& animator, std::string_view name, Fixed value) {
    if (auto* variable = FindVariable(animator, name)) variable->FP = value;
}

void SetInteger(CustomAnimator& animator, std::string_view name, int32_t value) {
    if (auto* variable = FindVariable(animator, name)) variable->SetInteger(value);
}

void SetBoolean(CustomAnimator& animator, std::string_view name, bool value) {
    if (auto* variable = FindVariable(animator, name)) variable->SetBoolean(value);
}

}  // namespace vorlan::sim
