/*
 * Checks that preferences survive being read again, are written on time, and are tried again after
 * a failed write. The tests write real files in temporary folders and move the engine's clock with
 * Step. Since the writer is a thread of its own, they poll for its files after a step, while Save
 * and Pause need no waiting.
 */
#include "engine/platform/Preferences.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/TemporaryFolder.h"
#include "engine/objects/Engine.h"

#include <gtest/gtest.h>

#include <thread>

namespace vorlan {
namespace {

using namespace std::chrono_literals;

TEST(Preferences, OutliveTheGameAndSetBrokenFilesAside) {
    LogCapture log;
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path / "new/kept.json";
    Engine engine;
    Preferences preferences(engine);
    preferences.Open(file);
    preferences.SetString("PlayerName", "Ölaf \"the\" 1st");
    preferences.SetInt("FrameRate", -1);
    preferences.SetFloat("ControlsSize", 1.0f);
    preferences.SetFloat("Other", 0.5f);
    preferences.DeleteKey("Other");
    EXPECT_TRUE(preferences.Save());

    Preferences next(engine);
    next.Open(file);
    EXPECT_EQ(next.GetString("PlayerName"), "Ölaf \"the\" 1st");
    EXPECT_EQ(next.GetInt("FrameRate", 60), -1);
    EXPECT_EQ(next.GetFloat("ControlsSize"), 1.0f);
    EXPECT_FALSE(next.HasKey("Other"));
    EXPECT_EQ(next.GetInt("PlayerName", 7), 7);

    WriteFile(file, "{\"PlayerName\": ");
    next.Open(file);
    EXPECT_FALSE(next.HasKey("PlayerName"));
    // Writes an empty set to the old path, which must leave the .broken file alone.
    EXPECT_TRUE(next.Save());
    EXPECT_EQ(ReadTextFile(file.string() + ".broken"), "{\"PlayerName\": ");
}

TEST(Preferences, AreWrittenSoonAfterAChangeAndWhenTheGameEnds) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path / "soon.json";
    {
        Engine engine;
        Preferences& preferences = Preferences::Current();
        preferences.Open(file);
        preferences.SetInt("a", 1);
        // 0.4 s is short of the half second after the change; the next step reaches 0.6.
        engine.Step(0.4f);
        EXPECT_FALSE(ReadTextFile(file));
        engine.Step(0.2f);
        for (int i = 0; i < 20'000 && !ReadTextFile(file); ++i) std::this_thread::sleep_for(1ms);
        EXPECT_EQ(ReadTextFile(file), R"({"a":1})");
        preferences.SetInt("a", 2);
        engine.Pause(true);
        EXPECT_EQ(ReadTextFile(file), R"({"a":2})");
        preferences.SetInt("a", 3);
    }
    // No step or pause followed the third value: the end of the engine wrote it.
    EXPECT_EQ(ReadTextFile(file), R"({"a":3})");
}

TEST(Preferences, AreWrittenOnceThereIsRoomAgain) {
    const LogCapture log;
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path / "kept.json", unfinished = folder.Path / "kept.json.new";
    for (const bool endsAtOnce : {false, true}) {
        std::filesystem::remove(file);
        // Writing to /dev/full fails for lack of room, and the link leads the unfinished file
        // there.
        std::filesystem::create_symlink("/dev/full", unfinished);
        Engine engine;
        Preferences& preferences = Preferences::Current();
        preferences.Open(file);
        preferences.SetInt("a", 1);
        EXPECT_FALSE(preferences.Save());
        std::filesystem::remove(unfinished);
        // The second round skips the waiting, so the destructor has to write what failed; the
        // check after the loop sees it.
        if (endsAtOnce) continue;
        // The first step takes up the failure and sets the attempt ten seconds on, which twelve
        // steps reach.
        for (int second = 0; second < 12; ++second) engine.Step(1);
        for (int i = 0; i < 20'000 && !ReadTextFile(file); ++i) std::this_thread::sleep_for(1ms);
        EXPECT_EQ(ReadTextFile(file), R"({"a":1})");
    }
    EXPECT_EQ(ReadTextFile(file), R"({"a":1})");
}

}  // namespace
}  // namespace vorlan
