#pragma once

#include "sim/bots/HFSM.h"
#include "sim/kernel/SimAssetTypes.h"

// The decisions and actions that bot graphs are made of. Content names them by their type, so they live in the source
// files that register them.
namespace vorlan::sim {

void RegisterTargetNodes();
void RegisterCombatNodes();
void RegisterDefenceNodes();
void RegisterPatienceNodes();
void RegisterHabitNodes();
void RegisterRecoveryNodes();
void RegisterEdgeNodes();
void RegisterItemNodes();
void RegisterSpareNodes();

// A node without parameters is a plain function.
template <bool (*Function)(Frame&, Character&)>
struct PlainDecision final : HFSMDecision {
    bool Decide(Frame& frame, Character& bot) const override { return Function(frame, bot); }
};

template <void (*Function)(Frame&, Character&)>
struct PlainAction final : AIAction {
    void Update(Frame& frame, Character& bot) const override { Function(frame, bot); }
};

template <bool (*Function)(Frame&, Character&)>
void AddDecision(const char* name) {
    SimAssetTypes::Add<PlainDecision<Function>, HFSMDecision>(name);
}

template <void (*Function)(Frame&, Character&)>
void AddAction(const char* name) {
    SimAssetTypes::Add<PlainAction<Function>, AIAction>(name);
}

}  // namespace vorlan::sim
