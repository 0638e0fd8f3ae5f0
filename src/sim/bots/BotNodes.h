#pragma once

#include "sim/bots/AIBlackboard.h"
#include "sim/bots/AIConfig.h"
#include "sim/bots/HFSM.h"
#include "sim/kernel/SimAssetTypes.h"

#include <functional>
#include <string>
#include <typeinfo>
#include <vector>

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

// What of the blackboard a node asks for, so that whoever writes a graph hears of keys that aren't there.
std::vector<AIBlackboardEntry> GetBlackboardEntries(const SimAsset& node);

namespace BotNodes {

using Entries = std::vector<AIBlackboardEntry>;
void SetEntries(const std::type_info& node, std::function<Entries(const SimAsset&)> entries);

template <class T>
void AddEntry(const AIBlackboardValueKey<T>& key, Entries& entries) {
    entries.push_back({AIBlackboardTypeOf<T>(), key.Key});
}
template <class T>
void AddEntry(const AIParam<T>& parameter, Entries& entries) {
    if (parameter.Source == AIParamSource::Blackboard) entries.push_back({AIBlackboardTypeOf<T>(), parameter.Key});
}
template <class Field>
void AddEntry(const Field&, Entries&) {}

}  // namespace BotNodes

template <class Node>
void AddNode(const char* name) {
    SimAssetTypes::Add<Node>(name);
    BotNodes::SetEntries(typeid(Node), [](const SimAsset& node) {
        BotNodes::Entries entries;
        ForEachField(static_cast<const Node&>(node),
            [&](std::string_view, const auto& field) { BotNodes::AddEntry(field, entries); });
        return entries;
    });
}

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
void AddAction(const char* name, BotNodes::Entries entries = {}) {
    SimAssetTypes::Add<PlainAction<Function>, AIAction>(name);
    if (!entries.empty()) BotNodes::SetEntries(typeid(PlainAction<Function>), [=](const SimAsset&) { return entries; });
}

}  // namespace vorlan::sim
