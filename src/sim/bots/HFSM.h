#pragma once

#include "sim/kernel/KernelJson.h"
#include "sim/records/HFSMAgent.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

// The state machine of the bots: a tree of states with actions and transitions, all of them assets that every bot
// shares. What a bot does with them lies in its HFSMData.
namespace vorlan::sim {

class Frame;
struct Character;

struct AIAction : SimAsset {
    static constexpr int32_t NEXT_ACTION_DEFAULT = -1;

    std::string Label;

    virtual void Update(Frame& frame, Character& bot) const = 0;
    // The place in its list up to which the following actions are skipped.
    virtual int32_t NextAction(const Frame&, const Character&) const { return NEXT_ACTION_DEFAULT; }
};
VORLAN_DESCRIBE(AIAction, (SimAsset), (Label))

struct HFSMDecision : SimAsset {
    std::string Label;

    virtual bool Decide(Frame& frame, Character& bot) const = 0;
};
VORLAN_DESCRIBE(HFSMDecision, (SimAsset), (Label))

// One that puts others together: all of them, any of them, or not the first.
struct HFSMLogicalDecision : HFSMDecision {
    std::vector<HFSMDecisionLink> Decisions;
};
VORLAN_DESCRIBE(HFSMLogicalDecision, (HFSMDecision), (Decisions))

// Leads to a state or, without one, to a set of further transitions. Without a decision it always holds.
struct HFSMTransition {
    std::string Guid;
    int32_t EventKey = 0;  // others than 0 wait for an event, which nobody raises
    HFSMDecisionLink DecisionLink;
    HFSMStateLink StateLink;
    HFSMTransitionSetLink TransitionSetLink;
};
VORLAN_DESCRIBE(HFSMTransition, (), (Guid, EventKey, DecisionLink, StateLink, TransitionSetLink))

struct HFSMTransitionSet : SimAsset {
    static constexpr int MaxDepth = 9;  // of sets within sets

    std::string Label;
    HFSMDecisionLink PrerequisiteLink;
    std::vector<HFSMTransition> Transitions;
};
VORLAN_DESCRIBE(HFSMTransitionSet, (SimAsset), (Label, PrerequisiteLink, Transitions))

struct HFSMState : SimAsset {
    static constexpr int32_t MaxLevels = 8;

    std::string Label;
    std::vector<AIActionLink> OnUpdateLinks;
    std::vector<AIActionLink> OnEnterLinks;
    std::vector<AIActionLink> OnExitLinks;
    std::vector<HFSMTransition> Transitions;   // the first that holds is taken
    std::vector<HFSMStateLink> ChildrenLinks;  // the first is entered with this state
    HFSMStateLink ParentLink;
    int32_t Level = 0;  // depth in the tree

    bool IsChildOf(const HFSMState& other) const;
};
VORLAN_DESCRIBE(HFSMState, (SimAsset),
    (Label, OnUpdateLinks, OnEnterLinks, OnExitLinks, Transitions, ChildrenLinks, ParentLink, Level))

struct HFSMRoot : SimAsset {
    std::string Label;
    std::vector<HFSMStateLink> StatesLinks;  // of the top level; the first is the initial one
    std::vector<std::string> EventsNames;

    std::map<std::string, int32_t> RegisteredEvents;  // the keys of those names for transitions; set at loading

    void Loaded() override;
    const HFSMState* InitialState() const { return StatesLinks.empty() ? nullptr : StatesLinks[0].Instance(); }
};
VORLAN_DESCRIBE(HFSMRoot, (SimAsset), (Label, StatesLinks, EventsNames))

namespace HFSMManager {

// For tools that watch bots think: hears of every state that one enters, on verified ticks, with the GUID of the
// transition that led there. Must not touch the match.
inline std::function<void(EntityRef bot, const HFSMState& state, const std::string& transition)> StateChanged;
// The same for every verified tick, once for each bot that has thought in it.
inline std::function<void(const Frame& frame)> OnVerifiedFrame;

// Enters the graph, or enters it anew.
void Init(Frame& frame, Character& bot, const HFSMRoot* root);

// Leaves all that the next state doesn't lie in, then enters it and its first children down to a leaf.
void ChangeState(Frame& frame, Character& bot, const HFSMState& next, const std::string& transition);

// One tick: from the top level down, each level's timer, actions and transitions, until a transition is taken.
void Update(Frame& frame, Character& bot);

}  // namespace HFSMManager
}  // namespace vorlan::sim
