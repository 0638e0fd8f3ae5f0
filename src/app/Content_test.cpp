/*
 * Runs the content system from end to end in a temporary folder. The first tests look at
 * addresses, versions and names alone. ContentTest writes small bundles beside the program and
 * steps the engine until the routines are done; DownloadTest adds a session and a local server
 * from which the same content is fetched as one archive. Which bundles are open is mostly seen
 * from outside, by asking TextOf for a text that lies in one of them.
 */
#include "app/AssetBundleManager.h"
#include "app/BackendSession.h"
#include "app/VorlanManager.h"
#include "app/ZipUtility.h"
#include "base/Files.h"
#include "base/TemporaryFolder.h"
#include "engine/objects/AssetOnDemand.h"
#include "engine/objects/ContentSource.h"
#include "engine/objects/SceneFile.h"
#include "engine/objects/TextAsset.h"
#include "engine/platform/Platform.h"
#include "net/HttpServer.h"

#include <gmock/gmock.h>

#include <thread>

namespace vorlan {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(AssetBundleConfig, KnowsItsPlacesAndWhichIsNewer) {
    Engine engine;
    Platform& platform = Platform::Current();
    platform.version = "1.4";
    platform.dataFolder = "data";
    auto config = [](std::string version, int revision) {
        AssetBundleConfig made;
        made.Env = "production";
        made.Path = "http://x/{0}/{1}/{2}/{3}";
        made.Url = "http://old/{0}/{1}/{2}";
        made.Revisions = {{false, std::move(version), revision}};
        return made;
    };
    AssetBundleConfig seven = config("1.4", 7), eight = config("1.4", 8), other = config("1.5", 9);
    EXPECT_EQ(seven.GetUrlFormatted("a.zip"), "http://x/Production/1.4/7/StandaloneLinux64/a.zip");
    EXPECT_EQ(seven.MainManifestLocation(), "data/AssetBundles/Production/1.4/7/StandaloneLinux64");
    EXPECT_TRUE(eight.IsNewer(&seven));
    EXPECT_FALSE(seven.IsNewer(&seven));
    EXPECT_TRUE(seven.IsNewer(nullptr));
    EXPECT_TRUE(seven.IsNewer(&other)) << "that has nothing for this version of the game";
    EXPECT_FALSE(other.IsNewer(&seven));
    seven.Path.clear();
    // With an empty Path the address is made from Url, and comes out without version or revision.
    EXPECT_EQ(seven.GetUrlFormatted("a.zip"), "http://old/Production/StandaloneLinux64/a.zip");
    // Parts count as numbers: 12 is more than 2, though as text "12" comes before "2". With equal
    // beginnings the longer one is newer.
    EXPECT_GT(ReadVersion("1.4.12"), ReadVersion("1.4.2.1"));
    EXPECT_GT(ReadVersion("1.4.0"), ReadVersion("1.4"));
    for (const char* wrong : {"", "1.", "a", "1..2", "-1", "1.4b"}) EXPECT_TRUE(ReadVersion(wrong).empty()) << wrong;
}

TEST(BundleRegistry, ReadsListsAndNames) {
    // The second path goes on in an indented line and loses its \r, and "- d" lies past the end of
    // the list.
    EXPECT_THAT(ReadAssetPaths("Version: 1\nAssets:\n- a b/c.json\n- long\n  path.json\r\nDependencies:\n- d\n"),
        ElementsAre("a b/c.json", "long path.json"));
    EXPECT_TRUE(ReadAssetPaths("Assets: none").empty());
    EXPECT_EQ(BundleRegistry::GetBundleWithoutHash("a_b_c"), "a_b");
    EXPECT_EQ(BundleRegistry::GetBundleWithoutHash("a_"), "a_");
    EXPECT_THAT(BundleRegistry::GetDataBundleNames("a-b-c"), ElementsAre("a-b-data", "a-data"));
    EXPECT_THAT(BundleRegistry::GetDataBundleNames("a-data"), ElementsAre());
}

class ContentTest : public testing::Test {
protected:
    ContentTest() {
        Platform::Current().dataFolder = folder / "data";
        Platform::Current().contentFolder = folder / "program";
    }
    static void WriteWithList(const std::filesystem::path& bundle, const std::string& path, const std::string& text) {
        WriteBundle(bundle, {{path, text}});
        WriteFile(bundle.string() + ".manifest", "Assets:\n- " + path + "\nDependencies: []\n");
    }
    // One bundle of each kind: texts alone, data that arenas share, and a scene. The bundle with
    // the platform's name lists them.
    void WriteContent(const std::filesystem::path& target, const std::string& greeting) {
        WriteWithList(target / "texts", "texts/greeting.json", greeting);
        WriteWithList(target / "arenas-data", "shared/light.json", "light");
        WriteWithList(target / "arenas-hall-scene", "scenes/hall.scene.json", R"({"children": []})");
        WriteBundle(target / "StandaloneLinux64",
            {{"assetbundlemanifest.json", R"(["texts", "arenas-data", "arenas-hall-scene"])"}});
    }
    static std::string TextOf(std::string_view name) {
        const auto* asset = AssetBundleManager::LoadAsset<TextAsset>(name);
        return asset ? asset->text : "none";
    }
    // At most 5000 steps, which are 500 seconds of the game but can be little more than 5 of the
    // clock. A wait that is never over fails here instead of hanging.
    void StepUntil(const std::function<bool()>& isOver) {
        for (int i = 0; i < 5000 && !isOver(); ++i) {
            engine.Step(0.1f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the network has a clock of its own
        }
        EXPECT_TRUE(isOver());
    }

    Engine engine;
    const TemporaryFolder temporary;
    const std::filesystem::path& folder = temporary.Path;
};

TEST_F(ContentTest, OpensScenesWithWhatTheyShareOnDemand) {
    WriteContent(folder / "program", "hello");
    auto& content = NewObject("Content").AddComponent<AssetBundleManager>();
    content.streamingAssetPlatforms = {AssetBundlePlatform::StandaloneLinux64};
    content.alwaysLoadAssetBundles = {"texts"};
    content.allowDynamicUnload = true;
    content.StartRoutine(content.CRGetAssetBundle());
    StepUntil([&] { return content.AssetsLoaded(); });
    EXPECT_EQ(TextOf("texts/Greeting.json"), "hello");
    EXPECT_EQ(TextOf("shared/light"), "none");
    // Finds arenas-hall-scene by "Hall-scene" and opens arenas-data before it.
    content.LoadScene("Hall");
    StepUntil([&] { return engine.ActiveScene().name == "Hall"; });
    EXPECT_EQ(TextOf("shared/light"), "light");
    // This scene lies in no bundle, so going there leaves the hall's bundle unwanted.
    engine.assets.Add("scenes/empty", [] {
        auto scene = std::make_unique<SceneText>();
        scene->document = ParseJson("empty", "{}");
        return scene;
    }());
    content.LoadScene("empty");
    // With the hall's bundle closed nothing open needs arenas-data, so that goes too, while texts
    // is always loaded.
    StepUntil([&] { return TextOf("shared/light") == "none"; });
    EXPECT_EQ(TextOf("texts/greeting"), "hello");
}

TEST_F(ContentTest, KeepsOnlyThoseFightersOpenWhomTheSceneHasAskedFor) {
    const std::filesystem::path program = folder / "program";
    WriteWithList(program / "characters-thor", "looks/thor.template.json", "{}");
    WriteWithList(program / "characters-thor-frost", "views/Characters/Thor/Frost.template.json", "{}");
    WriteBundle(program / "StandaloneLinux64",
        {{"assetbundlemanifest.json", R"(["characters-thor", "characters-thor-frost"])"}});
    auto& content = NewObject("Content").AddComponent<AssetBundleManager>();
    content.streamingAssetPlatforms = {AssetBundlePlatform::StandaloneLinux64};
    content.alwaysLoadAssetBundles.clear();
    content.dynamicCharacterLoadingEnabled = content.allowDynamicUnload = true;
    content.StartRoutine(content.CRGetAssetBundle());
    StepUntil([&] { return content.AssetsLoaded(); });
    const AssetOnDemand<Template> look{"looks/thor"}, skin{"views/Characters/Thor/Frost"};
    EXPECT_FALSE(look.Get());
    // The second round shows that a fighter who was closed can be opened again in another scene.
    for (const char* scene : {"match", "menu"}) {
        content.StartRoutine(content.CRLoadCharacter(sim::Characters::Thor, "Frost"));
        StepUntil([&] { return look.Get() && skin.Get(); });
        // Changes nothing yet: both were opened for the scene that is still active.
        content.UnloadAllCharacterAssets();
        EXPECT_TRUE(look.Get()) << "he is shown before the " << scene;
        engine.ReplaceScene(std::make_unique<SceneObject>(scene));
        // Another scene is active now, so the two are no longer wanted.
        content.UnloadAllCharacterAssets();
        EXPECT_FALSE(look.Get() || skin.Get());
    }
}

TEST_F(ContentTest, NewPlayersWaitOnlyForWhatTheirLessonsNeed) {
    WriteContent(folder / "program", "hello");
    auto& content = NewObject("Content").AddComponent<AssetBundleManager>();
    content.streamingAssetPlatforms = {AssetBundlePlatform::StandaloneLinux64};
    // As a pattern the dot fits any name, so all three are to be always loaded; the next two lines
    // let texts alone hold up the start.
    content.alwaysLoadAssetBundles = {"."};
    content.allowTutorialSeparateLoad = true;
    content.bundlesRequiredForTutorial = {"texts"};
    content.splashScreenScene = engine.ActiveScene().name = "Splash";
    content.StartRoutine(content.CRGetAssetBundle());
    StepUntil([&] { return content.AssetsLoaded(); });
    EXPECT_EQ(TextOf("texts/greeting"), "hello");
    EXPECT_EQ(TextOf("shared/light"), "none");
    EXPECT_FALSE(content.AllBundlesLoaded());
    // Leaving the splash screen lets the others follow. Two are left, so a single step can't open
    // both.
    engine.ActiveScene().name = "Lessons";
    engine.Step();
    EXPECT_FALSE(content.AllBundlesLoaded()) << "one in each frame, since he has begun";
    StepUntil([&] { return content.AllBundlesLoaded(); });
    EXPECT_EQ(TextOf("shared/light"), "light");
    // Closes what the lessons don't need, even though it counts as always loaded.
    content.ResetNonTutorialBundles();
    EXPECT_FALSE(content.AllBundlesLoaded());
    EXPECT_EQ(TextOf("shared/light"), "none");
    EXPECT_EQ(TextOf("texts/greeting"), "hello");
}

// The service as far as content needs it.
class Service : public BackendSession {
public:
    bool isThere = true, letsWait = false;
    std::string config;

    // A newcomer waits for 100 seconds, then for one more in which he neither waits nor is logged
    // in. CRWaitForAccount has to bridge that second with CRWaitForService.
    Routine CRLetIn() {
        letsWait = true;
        co_await Seconds(100);
        letsWait = false;
        co_await Seconds(1);  // until he is told about the content
        isThere = true;
    }

    bool ConnectedToInternet() const override { return isThere; }
    bool LoggedIn() const override { return isThere; }
    bool WaitsAsNewcomer() const override { return letsWait; }
    bool CheckAccountBanned() override { return false; }
    void ShowUnableToConnect() override {}
    bool HasTitleData() const override { return isThere; }
    const std::string* TitleData(std::string_view key) const override {
        return key == AssetBundleConfig::Key ? &config : nullptr;
    }
    std::optional<std::string> PlayFabGameVersion() const override { return {}; }
    void UpdatePlayfabPlayerName(const std::string&) override {}
    // Never calls back, so the configurations of these tests must have no PlayFab key, or
    // CRFindAddress would wait without end.
    void GetContentDownloadUrl(const std::string&, bool, std::function<void(const std::string&)>) override {}

private:
    void OnCreate() override { current = this; }
};

class DownloadTest : public ContentTest {
protected:
    DownloadTest() { Publish(1, "one"); }
    // Puts a revision on the server: packs a whole content folder into one archive and changes the
    // configuration to match. A manager notices when it next asks the service.
    void Publish(int revision, const std::string& greeting) {
        WriteContent(folder / "new", greeting);
        std::vector<BundledFile> files;
        for (const std::string& name : OpenContent(folder / "new")->Files())
            files.push_back({name, *ReadTextFile(folder / "new" / name)});
        WriteBundle(folder / "archive", files);
        archive = *ReadTextFile(folder / "archive");
        AssetBundleConfig config;
        config.Env = "Production";
        // "{1}" and "{3}" are put in as they are, so that GetUrlFormatted can fill them later.
        // What follows # isn't sent with a request, so the path still ends with the archive's
        // name.
        config.Path = Format("https://localhost:{0}/{1}/{2}#{3}", {server.Port(), "{1}", "{3}", key.Fingerprint});
        config.Revisions = {{false, Platform::Current().version, revision}};
        service.config = serialize(WriteJson(EnvironmentConfigHolder<AssetBundleConfig>{{config}}));
    }
    // As a fresh start of the program. Whether there is content in the end.
    bool Start() {
        if (content) Destroy(&content->Object());
        engine.Step();
        content = NewObject("Content").AddComponent<AssetBundleManager>();
        content->alwaysLoadAssetBundles = {"texts"};
        content->internetRequiredPopup = popup;
        // Closed first, since an open popup would end the wait below at once.
        popup.SetActive(false);
        content->StartRoutine(content->CRGetAssetBundle());
        StepUntil([&] { return content->AssetsLoaded() || popup.IsActive(); });
        return content->AssetsLoaded();
    }

    Ref<AssetBundleManager> content;
    SceneObject& popup = NewObject("Popup");
    Service& service = NewObject("Service").AddComponent<Service>();
    std::string archive;
    std::atomic<int> requests = 0;
    TlsKey key = LoadTlsKey(folder / "key");
    // Stands last, so it is built after the key and the archive that it uses and destroyed before
    // them. It answers HEAD and GET alike.
    HttpServer server{{.Key = key}, [this](const HttpRequest& request) -> HttpAnswer {
                          ++requests;
                          const bool isKnown = request.Path.ends_with("/StandaloneLinux64.zip");
                          return {isKnown ? 200 : 404, archive, "application/zip"};
                      }};
};

TEST_F(DownloadTest, FetchesContentOnceAndAgainWhenThereIsNewer) {
    EXPECT_TRUE(Start());
    EXPECT_EQ(TextOf("texts/greeting"), "one");
    // Offline the cached configuration is taken, as its main manifest is on the device.
    service.isThere = false;
    EXPECT_TRUE(Start());
    EXPECT_EQ(TextOf("texts/greeting"), "one") << "also without a network";
    EXPECT_EQ(requests, 2) << "asked for its size and fetched once";
    service.isThere = true;
    Publish(2, "two");
    EXPECT_FALSE(content->IsOnNewestVersion());
    EXPECT_TRUE(Start());
    EXPECT_EQ(TextOf("texts/greeting"), "two");
    EXPECT_TRUE(content->IsOnNewestVersion());
}

TEST_F(DownloadTest, WaitsForTheAccountOfANewcomer) {
    // Nothing is cached in this fresh folder, so Start goes through CRWaitForAccount. The 101
    // seconds of CRLetIn are about 1010 steps, well within the 5000 of StepUntil.
    service.isThere = false;
    service.StartRoutine(service.CRLetIn());
    EXPECT_TRUE(Start());
    EXPECT_TRUE(service.isThere);
}

TEST_F(DownloadTest, FetchesAnewWhatTheDeviceHasDamaged) {
    EXPECT_TRUE(Start());
    std::filesystem::path texts;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "data"))
        if (entry.path().filename() == "texts") texts = entry.path();
    std::string bytes = *ReadTextFile(texts);
    // One bit in the middle changes and the length stays. CRC-32 notices any single changed bit.
    bytes[bytes.size() / 2] ^= 1;
    WriteFile(texts, bytes);
    EXPECT_TRUE(Start());
    EXPECT_EQ(TextOf("texts/greeting"), "one");
    // Both starts asked for the size and fetched the archive: two requests each.
    EXPECT_EQ(requests, 4);
}

TEST_F(DownloadTest, NeverTakesDamagedContentForWhole) {
    LogCapture log;
    const std::string whole = archive;
    // The server sends each of these with status 200, so the status can't give them away.
    for (const std::string& damaged : {whole.substr(0, whole.size() / 2), std::string("no archive"), std::string()}) {
        archive = damaged;
        EXPECT_FALSE(Start()) << log.text;
    }
    archive = whole;
    EXPECT_TRUE(Start());
    EXPECT_EQ(TextOf("texts/greeting"), "one");
}

TEST_F(ContentTest, UnpacksInSlicesAndStaysInsideItsFolder) {
    // Three names lead out of the folder: up with a slash, up with a backslash and from the root.
    // The empty file must still arrive.
    WriteBundle(folder / "archive", {{"a/b.txt", std::string(1000, 'b')}, {"../out.txt", "x"}, {"..\\out.txt", "x"},
                                        {"/root.txt", "x"}, {"empty.txt", ""}});
    LogCapture log;
    const RoutineHandle run = NewObject("Host").AddComponent<AssetBundleManager>().StartRoutine(
        ZipUtility::ExtractZipFile(*ReadTextFile(folder / "archive"), folder / "target", 300));
    int frames = 0;
    while (run.IsRunning()) engine.Step(), ++frames;
    // 1000 bytes at 300 a frame are four slices: 300, 300, 300 and 100.
    EXPECT_EQ(frames, 4);
    EXPECT_THAT(OpenContent(folder / "target")->Files(), ElementsAre("a/b.txt", "empty.txt"));
    EXPECT_FALSE(exists(folder / "out.txt"));
    EXPECT_THAT(log.text, HasSubstr("points out of its folder"));
}

}  // namespace
}  // namespace vorlan
