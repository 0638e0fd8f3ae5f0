/*
 * Turns a bot graph written in JSON into a flat list of state-machine assets that refer to one
 * another by GUID. Decisions come first, then the names of the states, then sets, then the states
 * themselves, so that each step finds the names it refers to. Nodes check their blackboard keys
 * against the GameData already in the list, so those assets have to be there before compilation
 * begins. A fault in the graph is reported through the JSON place where it was met.
 */
#include "sim/content/BotGraphCompiler.h"

#include "sim/bots/BotNodes.h"
#include "sim/tuning/GameData.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

namespace vorlan::sim {
namespace {

// Serves for a single graph: the tables of names below fill up while Compile runs and are never
// emptied.
class BotGraphCompiler {
public:
    BotGraphCompiler(const JsonPlace& graph, AssetList& assets) : graph(graph), assets(assets) {}

    // Named decisions are compiled before anything else because the transitions of sets and states
    // look them up by name. A decision may itself use those that stand before it, as each is
    // entered in the table once it is finished.
    void Compile() {
        graph.RefuseKeysBeside(std::array<std::string_view, 3>{"decisions", "sets", "states"});
        if (graph.Has("decisions")) {
            JsonPlace list = graph.At("decisions");
            for (const auto& entry : list.Object())
                decisions[std::string(entry.key())] = CompileDecision(list.At(entry.key()));
        }
        // The transitions in sets may lead to states, so the names have to be collected before the
        // sets are compiled.
        CollectStates(graph.At("states"));
        if (graph.Has("sets")) CompileSets(graph.At("sets"));
        auto root = std::make_unique<HFSMRoot>();
        root->Guid = root->Label = "BotGraph";
        root->StatesLinks = CompileStates(graph.At("states"), {}, 0);
        assets.push_back(std::move(root));
    }

private:
    template <class Visitor>
    static void ForEach(const JsonPlace& list, Visitor visit) {
        for (size_t i = 0; i < list.Array().size(); ++i) visit(list.At(i));
    }

    static std::string Text(const JsonPlace& place) { return std::string(std::string_view(place.Text())); }

    // Transitions may lead to states further down, so all names are known first.
    void CollectStates(const JsonPlace& list) {
        if (list.Array().empty()) list.Fail("expected at least one state");
        ForEach(list, [&](const JsonPlace& state) {
            JsonPlace name = state.At("name");
            // Names are unique in the whole graph and not just among siblings, as a state's GUID
            // is made of its name alone. A "Wait" nested in one state and another at the top would
            // both become "BotState/Wait".
            if (!states.insert(Text(name)).second) name.Fail("there is another state of this name");
            if (state.Has("states")) CollectStates(state.At("states"));
        });
    }

    std::string StateNamed(const JsonPlace& name) const {
        if (!states.contains(Text(name))) name.Fail("there is no such state");
        return "BotState/" + Text(name);
    }

    std::vector<HFSMStateLink> CompileStates(const JsonPlace& list, const HFSMStateLink& parent, int32_t level) {
        // Levels count from 0 at the top, so a level equal to MaxLevels is the first that is too
        // deep.
        if (level == HFSMState::MaxLevels) list.Fail("states can be nested 8 deep");
        std::vector<HFSMStateLink> links;
        ForEach(list, [&](const JsonPlace& place) { links.push_back(CompileState(place, parent, level)); });
        return links;
    }

    std::string CompileState(const JsonPlace& place, const HFSMStateLink& parent, int32_t level) {
        place.RefuseKeysBeside(std::array<std::string_view, 6>{"name", "enter", "update", "exit", "go", "states"});
        auto state = std::make_unique<HFSMState>();
        state->Label = Text(place.At("name"));
        // The GUID is kept apart because the state is moved into the list before the function
        // returns. Its children also need it as their parent link, and they enter the list before
        // the state itself; that does no harm, as the link is only a name.
        std::string guid = state->Guid = StateNamed(place.At("name"));
        state->ParentLink = parent;
        state->Level = level;
        state->OnEnterLinks = CompileActions(place, "enter");
        state->OnUpdateLinks = CompileActions(place, "update");
        state->OnExitLinks = CompileActions(place, "exit");
        if (place.Has("go")) state->Transitions = CompileTransitions(place.At("go"), state->Label);
        if (place.Has("states")) state->ChildrenLinks = CompileStates(place.At("states"), guid, level + 1);
        assets.push_back(std::move(state));
        return guid;
    }

    std::vector<HFSMTransition> CompileTransitions(const JsonPlace& list, const std::string& from) {
        std::vector<HFSMTransition> transitions;
        ForEach(list, [&](const JsonPlace& place) {
            place.RefuseKeysBeside(std::array<std::string_view, 3>{"to", "set", "if"});
            // The two are equal when both are there and when neither is, so this one test refuses
            // both cases.
            if (place.Has("to") == place.Has("set")) place.Fail("expected either \"to\" or \"set\"");
            const JsonPlace target = place.At(place.Has("to") ? "to" : "set");
            // The reference stays valid until the end of the round: nothing called below adds to
            // this vector.
            HFSMTransition& added = transitions.emplace_back();
            added.Guid = from + " to " + Text(target);
            if (place.Has("to")) added.StateLink = StateNamed(target);
            else added.TransitionSetLink = SetNamed(target);
            if (place.Has("if")) added.DecisionLink = CompileDecision(place.At("if"));
        });
        return transitions;
    }

    // A set may hold those that stand before it.
    void CompileSets(const JsonPlace& list) {
        // A set enters the table only after its own transitions are compiled. So it can name
        // neither itself nor a later one, and sets can't form a circle.
        for (const auto& entry : list.Object()) {
            const JsonPlace place = list.At(entry.key());
            auto set = std::make_unique<HFSMTransitionSet>();
            set->Label = entry.key();
            set->Guid = "BotSet/" + set->Label;
            set->Transitions = CompileTransitions(place, set->Label);
            // A set without others in it has depth 1, any other is one deeper than the deepest it
            // holds. If A holds no set, B holds A, and C holds both A and B, their depths are 1, 2
            // and max(1 + 1, 2 + 1) = 3. The lookup with at() finds each link, since SetNamed has
            // let only known sets through.
            int depth = 1;
            for (const HFSMTransition& transition : set->Transitions)
                if (!transition.TransitionSetLink.IsNone())
                    depth = std::max(depth, sets.at(transition.TransitionSetLink.Guid) + 1);
            if (depth > HFSMTransitionSet::MaxDepth) place.Fail("sets can be nested 9 deep");
            sets[set->Guid] = depth;
            assets.push_back(std::move(set));
        }
    }

    std::string SetNamed(const JsonPlace& name) const {
        if (!sets.contains("BotSet/" + Text(name))) name.Fail("there is no such set before it");
        return "BotSet/" + Text(name);
    }

    std::vector<AIActionLink> CompileActions(const JsonPlace& state, std::string_view key) {
        std::vector<AIActionLink> links;
        // A state without this key gets an empty list, which is no fault.
        if (state.Has(key))
            ForEach(state.At(key), [&](const JsonPlace& node) { links.push_back(CompileNode<AIAction>(node)); });
        return links;
    }

    // "Decision", {"Decision": {parameters}}, {"all": [...]}, {"any": [...]}, {"not": ...} or an earlier one's name.
    std::string CompileDecision(const JsonPlace& place) {
        // A name given in the graph goes before a node type of the same name. If it is neither,
        // CompileNode reports it.
        if (place.Value().is_string()) {
            auto named = decisions.find(Text(place));
            return named != decisions.end() ? named->second : CompileNode<HFSMDecision>(place);
        }
        if (place.Has("all")) return CompileLogic("HFSMAndDecision", place, place.At("all"));
        if (place.Has("any")) return CompileLogic("HFSMOrDecision", place, place.At("any"));
        if (place.Has("not")) return CompileLogic("HFSMNotDecision", place, place.At("not"));
        return CompileNode<HFSMDecision>(place);
    }

    // The parts are compiled first and come into the list before the node that links to them. A
    // single part needs no array: {"not": "TrueDecision"} gives a node with one link.
    std::string CompileLogic(std::string_view type, const JsonPlace& place, const JsonPlace& parts) {
        std::unique_ptr<SimAsset> node = SimAssetTypes::Find(type)->Create();
        auto& links = dynamic_cast<HFSMLogicalDecision&>(*node).Decisions;
        if (parts.Value().is_array())
            ForEach(parts, [&](const JsonPlace& part) { links.push_back(CompileDecision(part)); });
        else links.push_back(CompileDecision(parts));
        return Add(place, std::move(node));
    }

    template <class Kind>
    std::string CompileNode(const JsonPlace& place) {
        bool hasParameters = place.Value().is_object();
        if (hasParameters && place.Object().size() != 1) place.Fail("expected the name of one node");
        std::string name = hasParameters ? std::string(place.Object().begin()->key()) : Text(place);
        const SimAssetType* type = SimAssetTypes::Find(name);
        std::unique_ptr<SimAsset> node = type ? type->Create() : nullptr;
        // Find gives null for an unknown name, and the cast gives null for a node of another kind,
        // such as an action where a decision is expected. Both end here.
        if (!dynamic_cast<Kind*>(node.get())) place.Fail("there is no such node here: " + name);
        if (hasParameters) type->ReadFields(place.At(name), *node);
        // This also concerns nodes given by name alone: their fields keep the defaults, and a
        // default key may be missing from the blackboard too.
        for (const AIBlackboardEntry& entry : GetBlackboardEntries(*node))
            if (!IsOnBlackboard(entry))
                place.Fail("the bots' blackboard has no " + std::string(EnumName(entry.Type)) + " " + entry.Key);
        return Add(place, std::move(node));
    }

    template <class T>
    const T* Find(const AssetLink<T>& link) const {
        // Null stands for a GUID that isn't in the list as well as for an asset of another type.
        auto found = std::ranges::find(assets, link.Guid, [](const auto& asset) { return asset->Guid; });
        return found == assets.end() ? nullptr : dynamic_cast<const T*>(found->get());
    }

    // On that of every kind of match.
    bool IsOnBlackboard(const AIBlackboardEntry& entry) const {
        // Assets other than GameData have no say, so a list without GameData lets every entry
        // pass. A GameData whose initializer or blackboard can't be found lets none pass.
        return std::ranges::all_of(assets, [&](const auto& asset) {
            const auto* game = dynamic_cast<const GameData*>(asset.get());
            if (!game) return true;
            const AIBlackboardInitializer* values = Find(game->BlackboardInitializer);
            const AIBlackboard* board = values ? Find(values->Blackboard) : nullptr;
            return board && board->Find(entry.Key, entry.Type);
        });
    }

    // Nodes keep nothing between ticks, so equal ones are one.
    std::string Add(const JsonPlace& place, std::unique_ptr<SimAsset> node) {
        // The GUID is the node's own JSON, so equal text means an equal node: "TrueDecision"
        // becomes BotNode/TrueDecision wherever it stands. Parameters written in another order
        // give another text and so a second node.
        node->Guid = "BotNode/" + (place.Value().is_string() ? Text(place) : boost::json::serialize(place.Value()));
        std::string guid = node->Guid;
        // A node that is there already is dropped, and the caller links to the first one.
        if (nodes.insert(guid).second) assets.push_back(std::move(node));
        return guid;
    }

    const JsonPlace& graph;
    AssetList& assets;
    std::map<std::string, std::string> decisions;  // GUIDs by the names that the graph gives them
    std::set<std::string> states;
    std::map<std::string, int> sets;  // how deep they are nested, by their GUIDs
    std::set<std::string> nodes;
};

}  // namespace

void CompileBotGraph(const JsonPlace& graph, AssetList& assets) { BotGraphCompiler(graph, assets).Compile(); }

}  // namespace vorlan::sim
