/*
 * Checks that a folder and a bundle give the same content, and that assets can be read on another
 * thread while the game goes on. The loader for .slow files notes its thread in readOn and waits
 * as long as isReadingHeld is true; SlowText counts the instances that are alive. The asset tests
 * open an engine, set worksBeside before they call Prepare, and ask IsDone until the reading is
 * over.
 */
#include "engine/objects/ContentSource.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/TemporaryFolder.h"
#include "engine/objects/Engine.h"
#include "engine/objects/TextAsset.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace vorlan {
namespace {

TEST(ContentSource, BundlesOpenLikeFolders) {
    const TemporaryFolder temporary;
    const std::filesystem::path& folder = temporary.Path;
    // In sorted order, as Files gives them. The second has a zero byte, which needs the explicit
    // length.
    const std::vector<BundledFile> files{{"texts/a.json", "{}"}, {"texts/deep/Öl.json", std::string("\0\1", 2)}};
    for (const BundledFile& file : files) WriteFile(folder / "loose" / file.path, file.bytes);
    WriteBundle(folder / "bundle", files);
    WriteBundle(folder / "again", files);
    EXPECT_EQ(ReadTextFile(folder / "bundle"), ReadTextFile(folder / "again"));

    for (const char* path : {"loose", "bundle"}) {
        const std::unique_ptr<ContentSource> source = OpenContent(folder / path);
        EXPECT_EQ(source->Files(), (std::vector<std::string>{files[0].path, files[1].path})) << path;
        for (const BundledFile& file : files) EXPECT_EQ(source->Read(file.path), file.bytes) << path;
        EXPECT_FALSE(source->Read("texts/b.json"));
        // From loose this leads to the bundle beside it, a file that does exist, so it has to be
        // refused by its path.
        EXPECT_FALSE(source->Read("texts/../../bundle")) << "it lies outside";
        // Joining an absolute path to a folder gives the absolute path alone, which would reach
        // the file.
        EXPECT_FALSE(source->Read((folder / "bundle").string()));
    }
    // A zip archive has its directory at the end, which is cut off here.
    WriteFile(folder / "damaged", ReadTextFile(folder / "bundle")->substr(0, 50));
    EXPECT_THROW(OpenContent(folder / "damaged"), std::runtime_error);
    EXPECT_THROW(OpenContent(folder / "missing"), std::runtime_error);
}

// Assets of a kind that may be read on any thread.
std::thread::id readOn;
std::atomic<bool> isReadingHeld = false;
struct SlowText : TextAsset {
    static inline std::atomic<int> Alive = 0;
    SlowText() { ++Alive; }
    ~SlowText() override { --Alive; }
};
const bool readsSlow = AssetLibrary::AddLoader(
    ".slow",
    [](const AssetFile& file) -> std::unique_ptr<Asset> {
        // Thrown before readOn is set, so that the failing file leaves it alone.
        if (file.bytes == "broken") throw std::runtime_error("it is broken");
        readOn = std::this_thread::get_id();
        isReadingHeld.wait(true);
        return std::make_unique<SlowText>();
    },
    AssetLibrary::Thread::Any);

TEST(AssetLibrary, ReadsBesideTheGameWhatAnAssetNames) {
    ASSERT_TRUE(readsSlow);
    const TemporaryFolder folder;
    const std::filesystem::path bundle = folder.Path / "bundle";
    // a leads to things/c by way of things/b.json, which it spells with a capital B; "nothing" has
    // no file.
    WriteBundle(bundle, {{"a.json", R"({"uses": ["things/B.json", "nothing"]})"}, {"things/b.json", R"(["things/c"])"},
                            {"things/c.slow", "c"}, {"things/d.slow", "broken"}});
    Engine engine;
    engine.assets.Open(bundle);
    engine.assets.worksBeside = true;
    const auto preparation = engine.assets.Prepare({"a", "things/d"});
    EXPECT_TRUE(engine.assets.Load<TextAsset>("things/c")) << "waits for it";
    EXPECT_NE(readOn, std::this_thread::get_id());
    while (!preparation->IsDone()) std::this_thread::yield();
    // Captured after the reading is done, so the message has to come from Load.
    LogCapture log;
    EXPECT_FALSE(engine.assets.Load<TextAsset>("things/d"));
    EXPECT_EQ(log.text, "Can't load things/d.slow: it is broken\n");
    EXPECT_TRUE(engine.assets.Prepare({"a"})->IsDone()) << "all is there";
}

TEST(AssetLibrary, WhoeverAsksSecondWaitsForWhatIsOnItsWay) {
    const TemporaryFolder folder;
    WriteFile(folder.Path / "song.slow", "la");
    Engine engine;
    engine.assets.Open(folder.Path);
    engine.assets.worksBeside = true;
    isReadingHeld = true;
    const auto first = engine.assets.Prepare({"song"});
    const auto second = engine.assets.Prepare({"song"});
    EXPECT_FALSE(first->IsDone());
    EXPECT_FALSE(second->IsDone()) << "whoever loads it now stands still until it is there";
    // The value changes before the notice; a waiter that wakes and still finds true would sleep
    // on.
    isReadingHeld = false;
    isReadingHeld.notify_all();
    while (!first->IsDone() || !second->IsDone()) std::this_thread::yield();
    EXPECT_TRUE(engine.assets.Load<TextAsset>("song"));
}

TEST(AssetLibrary, ForgetsWhatIsReleasedBeforeAnybodyHasLoadedIt) {
    const TemporaryFolder folder;
    WriteFile(folder.Path / "song.slow", "la");
    Engine engine;
    engine.assets.Open(folder.Path);
    engine.assets.worksBeside = true;
    const auto preparation = engine.assets.Prepare({"song"});
    while (!preparation->IsDone()) std::this_thread::yield();
    EXPECT_EQ(SlowText::Alive, 1);
    engine.assets.Release("song");
    // It goes at once, though the preparation is still held.
    EXPECT_EQ(SlowText::Alive, 0);
    EXPECT_TRUE(engine.assets.Load<TextAsset>("song")) << "it is read anew";
}

}  // namespace
}  // namespace vorlan
