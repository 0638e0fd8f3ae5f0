/*
 * Steps a match between two bots to chosen ticks and compares its state before and after saving
 * and loading. Equal checksums at a later tick show that a loaded moment takes the same course
 * again, and an unchanged frame number shows that a refused file leaves the match alone. The
 * fixture turns the data folder to a temporary one and starts the match before each test.
 */
#include "match/flow/GameStateFileManager.h"

#include "app/EngineDB.h"
#include "base/Files.h"
#include "base/TemporaryFolder.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"
#include "match/flow/SimRunner.h"
#include "sim/content/MatchRequest.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace vorlan;

namespace {

struct GameStateFileManagerTest : testing::Test {
    // Declared before the engine, so the folder is still there while the engine is destroyed.
    const TemporaryFolder folder;
    Engine engine;

    GameStateFileManagerTest() {
        Platform::Current().dataFolder = folder.Path;
        EngineDB::Init();
        const sim::MatchSetup setup = sim::PrepareMatch({.Players = {}, .Bots = {"Spartacus:hard", "Thor:hard"}});
        SimStartParameters start;
        start.RuntimeConfig = setup.RuntimeConfig;
        start.SessionConfig = setup.Session;
        start.LocalSeats = {};
        SimRunner::StartGame(std::move(start));
    }
    ~GameStateFileManagerTest() override { SimRunner::ShutdownAll(true); }

    static const sim::SimFrameBase& Frame() { return SimRunner::Default()->Game()->Verified(); }
    uint64_t ChecksumAt(int tick) {
        // The limit keeps a match that stands still from hanging the test: for tick 900 it gives
        // up after 1800 steps, and the check below fails.
        for (int frame = 0; frame < 2 * tick && Frame().Number < tick; ++frame) engine.Step();
        EXPECT_EQ(Frame().Number, tick);
        return Frame().CalculateChecksum();
    }
};

TEST_F(GameStateFileManagerTest, MatchGoesOnAsItDidFromTheSavedMoment) {
    ChecksumAt(900);
    GameStateFileManager::SaveGameState("");
    const uint64_t later = ChecksumAt(1800);
    GameStateFileManager::LoadGameState("save");
    // The old tick is back without a step of the engine in between.
    EXPECT_EQ(Frame().Number, 900);
    EXPECT_EQ(ChecksumAt(1800), later);
}

TEST_F(GameStateFileManagerTest, MatchGoesOnWhenAFileIsRefused) {
    ChecksumAt(60);
    GameStateFileManager::SaveGameState("whole");
    const std::filesystem::path folder = Platform::Current().dataFolder;
    std::vector<uint8_t> bytes = ReadBinaryFile(folder / "whole.dat").value();
    bytes.resize(bytes.size() / 2);
    ASSERT_TRUE(WriteFile(folder / "half.dat", bytes));
    ChecksumAt(120);
    // The first is read but its content is cut off, the second doesn't exist, and the last two
    // have letters that a name may not have.
    for (const char* name : {"half", "missing", "../whole", "whole.dat"}) {
        LogCapture log;
        GameStateFileManager::LoadGameState(name);
        // A refusal is told once, whichever check it fails.
        EXPECT_EQ(std::ranges::count(log.text, '\n'), 1) << name << ": " << log.text;
        EXPECT_EQ(Frame().Number, 120) << name;
    }
}

}  // namespace
