/*
 * Tests the state machine on small graphs built in memory: the order in which states are left and
 * entered, timers, the choice of transitions, nested sets, skipped actions, missing links and the
 * correction of the stick. Actions write their labels to a shared trace and decisions look theirs
 * up in a shared set, so a test opens a way by name and reads back what ran. A test first
 * assembles its graph, then Start hands the assets to SimAssetDB and enters the initial state, and
 * each Tick runs one update.
 */
#include "sim/bots/HFSM.h"
#include "sim/bots/BotAssets.h"
#include "sim/frame/Frame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

namespace vorlan::sim {
namespace {

using testing::ElementsAre;
using testing::Pair;

// Cleared for each test and again at the start of each Tick; right after Start it holds what
// entering the first states noted.
std::vector<std::string> trace;
std::set<std::string> open;

struct Note : AIAction {
    // Index of the last action to skip. The default of -1 skips none, since Run takes the larger
    // of this and the current index.
    int32_t Next = NEXT_ACTION_DEFAULT;

    void Update(Frame&, Character&) const override { trace.push_back(Label); }
    int32_t NextAction(const Frame&, const Character&) const override { return Next; }
};

// Holds in every tick while its label is in the set, so a way stays open until the test removes
// it.
struct Gate : HFSMDecision {
    bool Decide(Frame&, Character&) const override { return open.contains(Label); }
};

// States named after the way to them: "A12" is the second child of "A1". Each notes "+name" when entered, its name on
// every update and "-name" when left. "A12>B" is a transition that waits until the test opens it.
class HFSMTest : public testing::Test {
protected:
    HFSMTest() {
        RegisterBotAssets();
        trace.clear();
        open.clear();
    }
    ~HFSMTest() override {
        // The hook is global and may hold references to a test's local variables, so it must not
        // outlive the test.
        HFSMManager::StateChanged = nullptr;
        SimAssetDB::Dispose();
    }

    template <class T>
    T& Add(std::string guid) {
        auto asset = std::make_unique<T>();
        // Stays valid after the move below and while the list grows, as the asset itself stays
        // where it is on the heap.
        T& added = *asset;
        added.Guid = added.Label = std::move(guid);
        assets.push_back(std::move(asset));
        return added;
    }
    HFSMState& State(const std::string& name) {
        for (auto& asset : assets)
            if (asset->Guid == name) return dynamic_cast<HFSMState&>(*asset);
        ADD_FAILURE() << name;
        throw std::out_of_range(name);
    }
    // Parents must be listed before their children, because a child looks its parent up to join
    // its list. The order also decides which state is initial and which child is entered first.
    void AddStates(const std::vector<std::string>& names) {
        HFSMRoot& root = Add<HFSMRoot>("Root");
        for (const std::string& name : names) {
            HFSMState& state = Add<HFSMState>(name);
            // The length of the name gives the depth: "A" is level 0 and "A12" level 2, with "A1"
            // as its parent.
            state.Level = int32_t(name.size()) - 1;
            state.OnEnterLinks = {Add<Note>("+" + name).Guid};
            state.OnUpdateLinks = {Add<Note>("~" + name).Guid};
            state.OnExitLinks = {Add<Note>("-" + name).Guid};
            if (state.Level == 0) {
                root.StatesLinks.push_back(name);
            } else {
                state.ParentLink = name.substr(0, name.size() - 1);
                State(state.ParentLink.Guid).ChildrenLinks.push_back(name);
            }
        }
    }
    // The transition and its gate share one name, so the string that opens the way is also the one
    // StateChanged reports.
    HFSMTransition Way(const std::string& from, const std::string& to) {
        HFSMTransition way{.Guid = from + ">" + to};
        way.DecisionLink = Add<Gate>(way.Guid).Guid;
        way.StateLink = to;
        return way;
    }
    void Connect(const std::string& from, const std::string& to) { State(from).Transitions.push_back(Way(from, to)); }

    void Start() {
        // Gives the assets away, so Add, State and Connect are of use only before this.
        SimAssetDB::Init(std::move(assets));
        HFSMManager::Init(frame, bot, SimAssetDB::Find<HFSMRoot>("Root"));
    }
    std::string Tick() {
        trace.clear();
        HFSMManager::Update(frame, bot);
        std::string text;
        for (const std::string& entry : trace) text += (text.empty() ? "" : " ") + entry;
        return text;
    }
    std::string Current() const { return bot.HFSMAgent.Data.CurrentState()->Guid; }
    Fixed Timer(int level) const { return bot.HFSMAgent.Data.Times.at(size_t(level)); }

    std::vector<std::unique_ptr<SimAsset>> assets;
    // Must stand before bot, which refers to a character in it: members are initialised in the
    // order of declaration.
    Frame frame{std::make_shared<SimFrameContext>()};
    Character& bot = *frame.CreateCharacter();
};

struct ChangeCase {
    const char* Way;
    const char* Trace;
    const char* State;
};
class StateChangeTest : public HFSMTest, public testing::WithParamInterface<ChangeCase> {};

// Starts in A11 with a tick of nothing, then the way opens.
TEST_P(StateChangeTest, LeavesUpToTheCommonAncestorAndEntersDownToALeaf) {
    AddStates({"A", "A1", "A11", "A12", "A2", "B", "B1", "B11", "B111"});
    std::string way = GetParam().Way;
    // "A1>A12" is split into "A1", which gets the transition, and "A12", where it leads.
    Connect(way.substr(0, way.find('>')), way.substr(way.find('>') + 1));
    Start();
    EXPECT_THAT(trace, ElementsAre("+A", "+A1", "+A11"));
    EXPECT_EQ(Tick(), "~A ~A1 ~A11");
    open.insert(way);
    EXPECT_EQ(Tick(), GetParam().Trace);
    EXPECT_EQ(Current(), GetParam().State);
}

// Parents are asked first, so a way from A1 is taken before A11 updates and "~A11" is absent. A
// state doesn't lie in itself, so "A1>A1" leaves and enters it again, while "A1>A12" keeps it.
// Entering begins at the target: "A11>B11" notes neither "+B" nor "+B1".
INSTANTIATE_TEST_SUITE_P(Ways, StateChangeTest,
    testing::Values(ChangeCase{"A11>A12", "~A ~A1 ~A11 -A11 +A12", "A12"},
        ChangeCase{"A11>A11", "~A ~A1 ~A11 -A11 +A11", "A11"}, ChangeCase{"A1>A1", "~A ~A1 -A11 -A1 +A1 +A11", "A11"},
        ChangeCase{"A1>A12", "~A ~A1 -A11 +A12", "A12"}, ChangeCase{"A>A2", "~A -A11 -A1 +A2", "A2"},
        ChangeCase{"A11>B", "~A ~A1 ~A11 -A11 -A1 -A +B +B1 +B11 +B111", "B111"},
        ChangeCase{"A11>B11", "~A ~A1 ~A11 -A11 -A1 -A +B11 +B111", "B111"}),
    [](const auto& info) {
        std::string name = info.param.Way;
        // GoogleTest allows only letters, digits and underscores in these names, so "A11>B"
        // becomes "A11ToB".
        name.replace(name.find('>'), 1, "To");
        return name;
    });

TEST_F(HFSMTest, EachLevelHasATimerThatRestartsWithItsState) {
    AddStates({"A", "A1", "A2"});
    Connect("A1", "A2");
    Start();
    for (int i = 0; i < 10; ++i) Tick();
    EXPECT_EQ(Timer(1), frame.DeltaTime() * 10);
    open.insert("A1>A2");
    // This tick takes the way and sets the timer of level 1 to 0 for A2; the next adds one step. A
    // is never left, so its timer reaches 10 + 2 = 12 steps.
    Tick();
    Tick();
    EXPECT_EQ(Timer(0), frame.DeltaTime() * 12);
    EXPECT_EQ(Timer(1), frame.DeltaTime());
    EXPECT_EQ(bot.HFSMAgent.Data.Time, Timer(1));  // of the state that asked last
}

TEST_F(HFSMTest, TakesTheFirstWayThatHoldsAndNeverOneThatWaitsForAnEvent) {
    AddStates({"A", "B", "C", "D"});
    for (const char* to : {"B", "C", "D"}) Connect("A", to);
    // AddStates adds the root before anything else, so it is asset 0.
    HFSMRoot& root = dynamic_cast<HFSMRoot&>(*assets[0]);
    root.EventsNames = {"Bell", "Gong"};
    // B would come first and its gate is opened too, but a key other than 0 rules it out. C then
    // wins over D by its place.
    State("A").Transitions[0].EventKey = 2;
    Start();
    EXPECT_THAT(root.RegisteredEvents, ElementsAre(Pair("Bell", 1), Pair("Gong", 2)));
    open = {"A>B", "A>C", "A>D"};
    Tick();
    EXPECT_EQ(Current(), "C");
}

TEST_F(HFSMTest, SetsOfWaysMayHoldOthersNineDeep) {
    AddStates({"A", "B", "C"});
    // Builds sets that each lead to the next, with the gated way in the last, and hangs the first
    // on A.
    auto chain = [&](const std::string& name, int depth, const std::string& to) {
        for (int i = 1; i <= depth; ++i) {
            HFSMTransitionSet& set = Add<HFSMTransitionSet>(name + std::to_string(i));
            HFSMTransition next{};
            next.TransitionSetLink = name + std::to_string(i + 1);
            set.Transitions = {i < depth ? next : Way(name, to)};
        }
        State("A").Transitions.emplace_back().TransitionSetLink = name + "1";
    };
    // A's own transitions are checked at depth 0 and set 1 at depth 1, so set 9 is just within
    // MaxDepth and set 10 is refused, though its gate is open.
    chain("TooDeep", 10, "B");
    chain("Deep", 9, "C");
    Start();
    open = {"TooDeep>B"};
    EXPECT_EQ(Tick(), "~A");
    open.insert("Deep>C");
    Tick();
    EXPECT_EQ(Current(), "C");
}

TEST_F(HFSMTest, AnActionMaySkipThoseBehindIt) {
    AddStates({"A"});
    State("A").OnUpdateLinks.clear();
    for (int i = 0; i < 6; ++i) State("A").OnUpdateLinks.push_back(Add<Note>(std::to_string(i)).Guid);
    // The last six assets are actions 0 to 5, so size - 5 is action 1 and size - 2 is action 4.
    // Next = 3 moves the index to 3 and the loop goes on at 4; there max(4, 0) stays 4, and 5
    // follows.
    dynamic_cast<Note&>(*assets[assets.size() - 5]).Next = 3;  // action 1 goes on at 4
    dynamic_cast<Note&>(*assets[assets.size() - 2]).Next = 0;  // action 4 can't go back
    Start();
    EXPECT_EQ(Tick(), "0 1 4 5");
}

TEST_F(HFSMTest, WhatContentLeftOutIsPassedOver) {
    AddStates({"A", "B"});
    State("A").OnUpdateLinks.emplace_back("Nothing");
    // A decision that is named but not found blocks the way, whereas a transition with no decision
    // named would hold.
    State("A").Transitions.push_back(HFSMTransition{.DecisionLink = "Nothing", .StateLink = "B"});
    State("A").Transitions.push_back(HFSMTransition{.StateLink = "Nothing"});
    Start();
    EXPECT_EQ(Tick(), "~A");
    HFSMManager::Init(frame, bot, nullptr);  // no graph at all: nothing is entered
    EXPECT_TRUE(bot.HFSMAgent.Data.Root_.IsNone());
}

TEST_F(HFSMTest, WalksOnWhileItChangesItsMindUntilItIsBelowItsOpponent) {
    AddStates({"A"});
    Connect("A", "A");
    Start();
    // The way from A to itself is taken in every tick, so each one counts as a change of mind.
    open = {"A>A"};
    Character& opponent = *frame.CreateCharacter();
    bot.CharacterInfo.CharacterBotInfo.Targets.Opponent = opponent.EntityRef();
    bot.CharacterInfo.RawInput.Directional.X = bot.CollisionInfo.faceDir = 1;
    const auto stickAt = [&](Fixed way) {
        opponent.Transform2D.Position = {way, 5};
        // The wish is emptied each time, so a stick of 1 afterwards can only come from RawInput.
        bot.CharacterInfo.CharacterBotInfo.BotInput = {};
        Tick();
        return bot.CharacterInfo.CharacterBotInfo.BotInput.Directional.X;
    };
    EXPECT_EQ(stickAt(0.1_fp), 1);
    // Now the opponent is behind the bot and within a step, so the stick stays at 0.
    EXPECT_EQ(stickAt(-0.1_fp), 0);
    EXPECT_EQ(stickAt(-1), 1) << "it is on its way elsewhere";
}

TEST_F(HFSMTest, NobodyTurnsRoundForWhatItNoLongerWants) {
    AddStates({"A"});
    Connect("A", "A");
    Start();
    bot.CharacterInfo.RawInput.Directional.X = bot.CollisionInfo.faceDir = 1;
    const auto stickAfter = [&](const Input& wish) {
        bot.CharacterInfo.CharacterBotInfo.BotInput = wish;
        Tick();
        return bot.CharacterInfo.CharacterBotInfo.BotInput.Directional.X;
    };
    // The way is still closed, and without a change of state the wish to turn is left alone.
    EXPECT_EQ(stickAfter({.Directional = {-1, 0}}), -1);
    open = {"A>A"};
    EXPECT_EQ(stickAfter({.Directional = {-1, 0}}), 1);
    EXPECT_EQ(stickAfter({.Directional = {-1, 0}, .NormalAttack = true}), -1) << "it strikes there";
}

TEST_F(HFSMTest, ToolsHearOfEveryStateOnceTheTickIsCertain) {
    AddStates({"A", "B", "B1"});
    Connect("A", "B");
    std::vector<std::string> heard;
    HFSMManager::StateChanged = [&](EntityRef ref, const HFSMState& state, const std::string& transition) {
        EXPECT_EQ(ref, bot.EntityRef());
        heard.push_back(state.Guid + " by '" + transition + "'");
    };
    Start();
    EXPECT_THAT(heard, ElementsAre());  // a predicted tick
    // Entering A went unheard above; from here on the hook is called.
    frame.IsVerified = true;
    open.insert("A>B");
    Tick();
    // B1 is entered as the first child of B and not by a transition of its own, so no name comes
    // with it.
    EXPECT_THAT(heard, ElementsAre("B by 'A>B'", "B1 by ''"));
}

}  // namespace
}  // namespace vorlan::sim
