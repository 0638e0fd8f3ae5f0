/*
 * Compiles small graphs beside a blackboard with a single integer on it. One test then runs a bot
 * through the finished state machine, the other reads the faults that compiling throws. The asset
 * database and the hook for verified frames are shared by the whole program, so the fixture clears
 * both after each test.
 */
#include "sim/content/BotGraphCompiler.h"

#include "sim/bots/AIBlackboard.h"
#include "sim/bots/HFSM.h"
#include "sim/content/SimulationAssets.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/GameData.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

// Graphs for bots who remember how patient they are.
struct BotGraphCompilerTest : testing::Test {
    BotGraphCompilerTest() { RegisterSimulationAssets(); }
    ~BotGraphCompilerTest() override {
        // The hook refers to local variables of the test and must not outlive them.
        HFSMManager::OnVerifiedFrame = nullptr;
        SimAssetDB::Dispose();
    }

    static AssetList Compile(const std::string& graph) {
        AssetList assets;
        JsonDocument memory = ParseJson("memory.json", R"([
            {"type": "AIBlackboard", "guid": "Board", "Entries": [{"Type": "Integer", "Key": "Patience"}]},
            {"type": "AIBlackboardInitializer", "guid": "Values", "Blackboard": "Board",
                "InitialValues": [{"Key": "Patience", "Value": {"asInteger": 3}}]},
            {"type": "GameData", "guid": "Game", "BlackboardInitializer": "Values"}])");
        // The GameData has to be in the list before the graph is compiled, because the keys of its
        // nodes are checked against it.
        ReadPlainAssets(std::move(memory), assets);
        JsonDocument document = ParseJson("graph.json", graph);
        document.RefuseUnknownKeys = true;
        CompileBotGraph(JsonPlace(document), assets);
        return assets;
    }
    static std::string FaultOfGraph(const std::string& graph) {
        try {
            Compile(graph);
        } catch (const JsonError& error) { return error.what(); }
        // Only a JsonError counts as a fault; any other exception lets the test fail.
        return "none";
    }
};

// The way from "Wait" leads through "Whatever", whose first entry is barred by the negated
// TrueDecision, to "Bored". That one opens when the timer has reached the Patience of 3, so the
// third update is the first to end in "Leave".
TEST_F(BotGraphCompilerTest, BotsTakeTheWaysOfSetsAndNumbersFromTheirBlackboard) {
    SimAssetDB::Init(Compile(R"({
        "sets": {
            "Bored": [{"to": "Leave", "if": {"HFSMFrameTimerDecision": {"FramesToTrueState": {"blackboard": "Patience"}}}}],
            "Never": [{"set": "Bored"}],
            "Whatever": [{"set": "Never", "if": {"not": "TrueDecision"}}, {"set": "Bored"}]
        },
        "states": [{"name": "Wait", "go": [{"set": "Whatever"}]}, {"name": "Leave"}]})"));
    auto context = std::make_shared<SimFrameContext>();
    context->BlackboardDataSize = SimAssetDB::Find<AIBlackboard>("Board")->DataSize;
    Frame frame(context);
    frame.IsVerified = true;
    Character& bot = *frame.CreateCharacter();
    // The bot's memory is created first, then filled with the initial values, and only then does
    // the machine start that reads from it.
    frame.BotMemory().CreateBlackboardMemory(bot);
    SimAssetDB::Find<AIBlackboardInitializer>("Values")->Initialise(frame, bot);
    HFSMManager::Init(frame, bot, SimAssetDB::Find<HFSMRoot>("BotGraph"));

    std::vector<std::string> states;
    HFSMManager::OnVerifiedFrame = [&](const Frame& seen) {
        EXPECT_EQ(&seen, &frame);
        states.push_back(bot.HFSMAgent.Data.CurrentState()->Label);
    };
    for (int tick = 0; tick < 4; ++tick) HFSMManager::Update(frame, bot);
    // The fifth update is not verified and must not call the hook: the list below still has four
    // names.
    frame.IsVerified = false;
    HFSMManager::Update(frame, bot);
    EXPECT_THAT(states, testing::ElementsAre("Wait", "Wait", "Leave", "Leave"));
}

TEST_F(BotGraphCompilerTest, TellsTheAuthorWhatIsntThere) {
    // Each `way` becomes the only transition of the only state, which is why the faults lie at
    // states[0].go[0].
    const auto faultOf = [](const std::string& way) {
        return FaultOfGraph(
            R"({"sets": {"Ways": [{"to": "Wait"}]}, "states": [{"name": "Wait", "go": [)" + way + "]}]}");
    };
    using testing::HasSubstr;
    EXPECT_EQ(faultOf(R"({"set": "Ways"})"), "none");
    EXPECT_THAT(faultOf(R"({"set": "Way"})"), HasSubstr("graph.json:1: states[0].go[0].set: there is no such set"));
    EXPECT_THAT(faultOf(R"({"set": "Ways", "to": "Wait"})"), HasSubstr("either \"to\" or \"set\""));
    EXPECT_THAT(faultOf(R"({"to": "Wait", "if": {"CheckBlackboardInt": {"Key": "Patiens"}}})"),
        HasSubstr("graph.json:1: states[0].go[0].if: the bots' blackboard has no Integer Patiens"));
    // Patience is on the blackboard, but as an Integer, while this timer wants an FP. An entry has
    // to match in type as well as in key.
    EXPECT_THAT(faultOf(R"({"to": "Wait", "if": {"TimerDecision": {"TimeToTrueState": {"blackboard": "Patience"}}}})"),
        HasSubstr("has no FP Patience"));
    // No key is given here, so the one that's missed is the node's default.
    EXPECT_THAT(FaultOfGraph(R"({"states": [{"name": "Wait", "update": ["WatchBlows"]}]})"), HasSubstr("UsualBlow"));
}

}  // namespace
}  // namespace vorlan::sim
