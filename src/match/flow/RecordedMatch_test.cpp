/*
 * Plays matches between two bots to check that a recorded one can be watched later just as it was,
 * and that unfit files are refused. The engine is stepped by hand, and two matches count as equal
 * when their verified frames have the same checksum at the same tick. MatchRecorder leaves its
 * files in a temporary folder, and LoadMatch turns them into parameters for SimRunner. The pack
 * path and the assets outlive a test, so the fixture puts both back.
 */
#include "match/flow/RecordedMatch.h"

#include "app/EngineDB.h"
#include "base/Files.h"
#include "base/TemporaryFolder.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"
#include "match/flow/MatchRecorder.h"
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/kernel/AssetPack.h"
#include "sim/tuning/KnockbackConfiguration.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace vorlan;

namespace {

struct RecordedMatchTest : testing::Test {
    Engine engine;
    const TemporaryFolder temporary;
    const std::filesystem::path& folder = temporary.Path;
    const std::filesystem::path usualPack = Platform::Current().simulationPack;

    RecordedMatchTest() {
        EngineDB::Init();
        MatchRecorder::KeepIn(folder / "kept.match");
    }
    // The match has to end while the engine member still exists, and the usual path has to be back
    // before the assets are loaded again.
    ~RecordedMatchTest() override {
        SimRunner::ShutdownAll(true);
        Platform::Current().simulationPack = usualPack;
        EngineDB::Init(true);
    }

    static SimStartParameters BotMatch() {
        const sim::MatchSetup setup = sim::PrepareMatch({.Players = {}, .Bots = {"Spartacus:hard", "Thor:hard"}});
        SimStartParameters start;
        start.RuntimeConfig = setup.RuntimeConfig;
        start.SessionConfig = setup.Session;
        // Without this the default would count seat 0 as a player at this device.
        start.LocalSeats = {};
        return start;
    }
    static const sim::SimFrameBase& Frame() { return SimRunner::Default()->Game()->Verified(); }
    uint64_t PlayUntil(int tick) {
        // The limit makes a match that stands still fail instead of looping forever: for tick 900
        // it takes at most 1800 steps.
        for (int frame = 0; frame < 2 * tick && Frame().Number < tick; ++frame) engine.Step();
        EXPECT_EQ(Frame().Number, tick);
        return Frame().CalculateChecksum();
    }
    // As a designer's next version has it.
    void ChangeContent() const {
        sim::AssetList assets = sim::LoadPack(usualPack);
        for (const auto& asset : assets)
            if (auto* knockback = dynamic_cast<sim::KnockbackConfiguration*>(asset.get()))
                knockback->AttackDamageDivider *= 2;
        Platform::Current().simulationPack = folder / "changed.pack";
        ASSERT_TRUE(WriteFile(folder / "changed.pack", sim::WriteAssetPack(assets)));
        EngineDB::Init(true);
    }
    static std::string ReasonToRefuse(const std::filesystem::path& file) {
        try {
            LoadMatch(file);
        } catch (const std::runtime_error& error) { return error.what(); }
        return "";
    }
};

// Whoever shows a match: the beginning of one that has long begun isn't celebrated.
struct Viewer : SimCallbacks {
    void OnGameStart(sim::SimGame&) override { begin = 0; }
    void OnGameStartFromSnapshot(sim::SimGame&, int tick) override { begin = tick; }
    // Stays -1 until a hook is called, so a missing call can't pass for a start at tick 0.
    int begin = -1;
};

// With other values than it was played with, and for whoever came into it late.
TEST_F(RecordedMatchTest, KeptMatchIsSeenAsItWas) {
    SimRunner::StartGame(BotMatch());
    PlayUntil(900);
    SimStartParameters late = BotMatch();
    // Taken at tick 900 before this match goes on to 2000, so both have to reach the same end.
    late.Snapshot = sim::SimSnapshot{900, Frame().Serialize()};
    const uint64_t end = PlayUntil(2000);
    SimRunner::StartGame(late);
    EXPECT_EQ(PlayUntil(2000), end);
    SimRunner::ShutdownAll(true);
    ChangeContent();
    SimRunner::StartGame(BotMatch());
    EXPECT_NE(PlayUntil(2000), end) << "today's values make another match of it";

    // Added only now, so it hears of the watched matches and not of the three played before.
    const auto& viewer = NewObject("Viewer").AddComponent<Viewer>();
    for (const auto& [name, first] : {std::pair("kept.match", 0), std::pair("kept-2.match", 900)}) {
        SimRunner::StartGame(LoadMatch(folder / name));
        EXPECT_EQ(Frame().Number, first) << name;
        EXPECT_EQ(viewer.begin, first) << name;
        EXPECT_EQ(PlayUntil(2000), end) << name;
        // The recording ends at tick 2000, so one more step has nothing left to play.
        engine.Step();
        EXPECT_EQ(Frame().Number, 2000) << "it stands still";
    }
    SimRunner::ShutdownAll(true);
    EXPECT_FALSE(exists(folder / "kept-4.match")) << "what is watched isn't kept again";
}

TEST_F(RecordedMatchTest, DamagedFileIsRefusedAndTheContentStays) {
    SimRunner::StartGame(BotMatch());
    PlayUntil(300);
    sim::SimReplay replay = SimRunner::Default()->Game()->Recording();
    SimRunner::ShutdownAll(true);
    const std::vector<uint8_t> whole = ReadBinaryFile(folder / "kept.match").value();
    // Compared after all refusals but before the last load, which succeeds and so brings in the
    // file's assets.
    const uint64_t content = sim::SimAssetDB::ContentHash();

    const std::filesystem::path damaged = folder / "damaged.match";
    // Four bytes are already enough to be told as cut off; only length 0 is no match at all.
    for (size_t length : {size_t(0), size_t(4), size_t(20), whole.size() / 2, whole.size() - 1}) {
        ASSERT_TRUE(WriteFile(damaged, std::span(whole).first(length)));
        EXPECT_NE(ReasonToRefuse(damaged).find(length > 0 ? "cut off" : "no recorded match"), std::string::npos);
    }
    std::vector<uint8_t> changed = whole;
    // One flipped bit keeps the length, so this must be told apart from a file that is cut off.
    changed[whole.size() / 2] ^= 1;
    ASSERT_TRUE(WriteFile(damaged, changed));
    EXPECT_NE(ReasonToRefuse(damaged).find("it was changed"), std::string::npos);
    ASSERT_TRUE(WriteFile(damaged, std::string_view("{}")));
    EXPECT_NE(ReasonToRefuse(damaged).find("no recorded match"), std::string::npos);
    ASSERT_TRUE(WriteFile(damaged, std::string_view("Vorlan match 2\n")));
    EXPECT_NE(ReasonToRefuse(damaged).find("another version"), std::string::npos);
    // It still begins with the line written above, yet the answer must differ: a size of 1 GiB
    // rules it out first.
    std::filesystem::resize_file(damaged, uintmax_t(1) << 30);  // takes no place on the disk
    EXPECT_NE(ReasonToRefuse(damaged).find("no recorded match"), std::string::npos);
    EXPECT_NE(ReasonToRefuse(folder / "missing.match").find("no such file"), std::string::npos);

    // Written with other rules.
    replay.Checksums.back().Checksum ^= 1;
    // The file itself is whole; only its last checksum differs from what playing the match gives.
    ASSERT_TRUE(SaveMatch(damaged, replay));
    EXPECT_NE(ReasonToRefuse(damaged).find("another version"), std::string::npos);
    EXPECT_EQ(sim::SimAssetDB::ContentHash(), content);
    EXPECT_EQ(ReasonToRefuse(folder / "kept.match"), "");
}

}  // namespace
