/*
 * Checks reading, writing and copying of object trees, and the loading of assets and scenes from a
 * folder. Small component and asset types stand in for those of a game. SceneFileTest works on
 * text in memory with an engine of its own for each test, while ContentFolderTest adds a temporary
 * folder with files and opens it as content. The scene loads advance only through engine.Step, so
 * the tests decide how many frames pass.
 */
#include "engine/objects/SceneFile.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/TemporaryFolder.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/ContentSource.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneLoad.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

using testing::HasSubstr;

enum class Mood { Calm, Angry };
VORLAN_DESCRIBE_ENUM(Mood, Calm, Angry)

class Guard : public Component {
public:
    Mood mood = Mood::Calm;
    glm::vec4 colour{1};
    std::map<std::string, Ref<SceneObject>> posts;
    int rings = 0;
    float volume = 0;

    void OnRing() { ++rings; }
    void OnVolume(float value) { volume = value; }
};
// The first list holds the fields that files may set, the second the operations that an event's
// "call" may name. rings and volume are in neither, so they change only when the operations run.
VORLAN_COMPONENT(Guard, Component, (mood, colour, posts), (OnRing, OnVolume))

class Bell : public Component {
public:
    SceneEvent<> onRing;
    SceneEvent<int> onLoudness;
    Ref<Guard> guard;
};
VORLAN_COMPONENT(Bell, Component, (onRing, onLoudness, guard), ())

struct Verse {
    std::string text;
};
VORLAN_DESCRIBE(Verse, (), (text))

class Tune : public Asset {
public:
    std::vector<float> notes;
    std::vector<Verse> verses;
    // A file may give a template here, as in {"template": "ui/Card"}, and the reference then
    // points at that template's own object.
    Ref<SceneObject> singer;
};
VORLAN_ASSET(Tune, Asset, (notes, verses, singer))

std::unique_ptr<SceneObject> Read(std::string text) { return ReadObjectTree(ParseJson("hall.json", std::move(text))); }

// Door comes before Yard in the text, yet its Bell refers to Yard/Guard, so this works only if
// references are read after all objects exist.
constexpr const char* Hall = R"({
    "name": "Hall",
    "children": [
        {"name": "Door", "position": [1, 2, 3], "components": [
            {"type": "Bell", "guard": "Yard/Guard",
             "onRing": [{"object": "Yard/Guard", "call": "OnRing"}, {"object": "Door", "call": "SetActive", "with": false}],
             "onLoudness": [{"object": "Yard/Guard", "call": "OnVolume"}]}]},
        {"name": "Yard", "layer": "Outside", "children": [
            {"name": "Guard", "components": [
                {"type": "Guard", "mood": "Angry", "colour": "#FF000080", "posts": {"left": "Door", "right": null}}]}]}
    ]})";

class SceneFileTest : public testing::Test {
protected:
    // assets refers into engine, so engine has to be declared first.
    Engine engine;
    AssetLibrary& assets = engine.assets;
};

TEST_F(SceneFileTest, FieldsReferencesAndEventsComeAlive) {
    engine.ReplaceScene(Read(Hall));
    auto& guard = *FindFirst<Guard>();
    auto& bell = *FindFirst<Bell>();
    EXPECT_EQ(bell.guard, &guard);
    EXPECT_EQ(guard.mood, Mood::Angry);
    // The last two digits of #FF000080 are 128 in decimal, and 128 / 255 is about 0.502.
    EXPECT_NEAR(guard.colour.a, 0.5f, 0.01f);
    EXPECT_EQ(guard.posts["left"], &bell.Object());
    EXPECT_FALSE(guard.posts["right"]);
    // The event passes an int to an operation that takes a float.
    bell.onLoudness.Invoke(7);
    EXPECT_EQ(guard.volume, 7);
    bell.onRing.Invoke();
    EXPECT_EQ(guard.rings, 1);
    // The second entry of onRing calls SetActive with false on Door, the very object that holds
    // the Bell.
    EXPECT_FALSE(bell.Object().IsActive());
}

TEST_F(SceneFileTest, WhatIsWrittenReadsTheSame) {
    auto first = WriteObjectTree(*Read(Hall));
    // Two written forms are compared, not the input, because writing drops defaults and spells
    // references as full paths.
    EXPECT_EQ(first, WriteObjectTree(*Read(serialize(first))));
    EXPECT_EQ(first.at("children").at(0).at("components").at(0).at("guard"), "Hall/Yard/Guard");
}

TEST_F(SceneFileTest, WrongFilesAreRefusedWithPlaceAndReason) {
    struct {
        const char *text, *error;
    } const cases[] = {
        {"{\"children\": [{},\n{\"components\": [{\"type\": \"Bell\", \"onRing\": [{\"object\": \"Nobody\", \"call\": "
         "\"Run\"}]}]}]}",
            "hall.json:2: children[1].components[0].onRing[0].object: there is no object \"Nobody\""},
        {R"({"components": [{"type": "Gurad"}]})", "components[0].type: there is no component \"Gurad\""},
        {R"({"components": [{"type": "Guard", "mod": 1}]})", "components[0].mod: Guard has no such field"},
        {R"({"components": [{"type": "Guard", "mood": "Sad"}]})", "components[0].mood: unknown name \"Sad\""},
        {R"({"components": [{"type": "Bell", "guard": "Nobody"}]})", "there is no object \"Nobody\""},
        {R"({"name": "X", "components": [{"type": "Bell", "guard": "X"}]})", "\"X\" has no such component"},
        {R"({"name": "X", "components": [{"type": "Bell", "onRing": [{"object": "X", "call": "Run"}]}]})",
            "onRing[0].call: \"X\" has no operation of that name"},
        {R"({"postion": [0, 0, 0]})", "postion: objects have no such key"},
        {R"({"template": "card"})", "there is no template \"card\""},
    };
    for (const auto& each : cases) {
        try {
            Read(each.text);
            // Records the failure without leaving the loop, so the other cases still run.
            ADD_FAILURE() << "accepted: " << each.text;
        } catch (const JsonError& error) { EXPECT_THAT(error.what(), HasSubstr(each.error)); }
    }
}

TEST_F(SceneFileTest, TemplatesAreCopiedChangedAndExtended) {
    auto card = std::make_unique<Template>();
    card->object =
        Read(R"({"name": "Card", "components": [{"type": "Guard", "mood": "Angry"}, {"type": "Bell", "guard": "Card"}],
        "children": [{"name": "Title"}]})");
    // Stored as ui/Card but asked for as ui/card below, so the lookup has to ignore case.
    assets.Add("ui/Card", std::move(card));
    engine.ReplaceScene(Read(R"({"children": [{"name": "One", "template": "ui/card",
        "components": [{"type": "Guard", "colour": [0, 0, 0, 1]}],
        "children": [{"name": "Title", "active": false}, {"name": "Price"}]}]})"));
    SceneObject& one = engine.ActiveScene().Child(0);
    EXPECT_EQ(one.name, "One");
    // The entry for Guard gives only a colour, so the mood is still the template's.
    EXPECT_EQ(one.GetComponent<Guard>()->mood, Mood::Angry);
    EXPECT_EQ(one.GetComponent<Guard>()->colour, glm::vec4(0, 0, 0, 1));
    // The template's Bell refers to the template's Guard; in the copy the reference has to lead to
    // the copied Guard.
    EXPECT_EQ(one.GetComponent<Bell>()->guard, one.GetComponent<Guard>());
    // Title was found in the copy and changed, Price was added.
    EXPECT_EQ(one.ChildCount(), 2);
    EXPECT_FALSE(one.Find("Title")->IsActive());
}

class ContentFolderTest : public SceneFileTest {
protected:
    ContentFolderTest() {
        std::filesystem::create_directories(folder / "ui");
        WriteFile(folder / "ui/Card.template.json", R"({"name": "Card"})");
        WriteFile(
            folder / "Song.asset.json", R"({"type": "Tune", "notes": [1, 2], "singer": {"template": "ui/Card"}})");
        WriteFile(folder / "scenes/Hall.scene.json", Hall);
        // This is valid JSON, so the fault shows only when the tree is built from it.
        WriteFile(folder / "scenes/Broken.scene.json", "{\"children\": 3}");
        assets.Open(folder);
    }

    // folder refers into temporary, so the order of these two matters.
    const TemporaryFolder temporary;
    const std::filesystem::path& folder = temporary.Path;
};

TEST_F(ContentFolderTest, AssetsAreFoundByAnyFormOfTheirNameUntilTheirFolderCloses) {
    Ref<Tune> song = assets.Load<Tune>("song");
    ASSERT_TRUE(song);
    EXPECT_EQ(song->notes.size(), 2u);
    EXPECT_EQ(song, assets.Load<Tune>("SONG.asset.json"));
    EXPECT_EQ(assets.Load<Template>("song"), nullptr);
    EXPECT_EQ(Instantiate(*song->singer).name, "Card(Clone)");
    EXPECT_EQ(assets.LoadAll<Asset>("ui").size(), 1u);
    // Closing the folder ends the life of its assets, which empties the references to them.
    assets.Close(folder);
    EXPECT_FALSE(song);
    EXPECT_EQ(assets.Load<Tune>("song"), nullptr);
}

TEST_F(ContentFolderTest, FieldsThatNobodyKnowsAreMisspeltUnlessTheContentMayBeNewer) {
    const LogCapture log;
    WriteFile(folder / "Ode.asset.json", R"({"type": "Tune", "verses": [{"text": "a"}, {"txet": "b"}]})");
    // The fixture opened the folder before this file existed, so it is opened again.
    assets.Open(folder);
    EXPECT_FALSE(assets.Load<Tune>("ode"));
    EXPECT_THAT(log.text, HasSubstr("Ode.asset.json:1: verses[1].txet: unknown key"));
    engine.Part<ContentAge>().MayBeNewer = true;
    assets.Open(folder);
    EXPECT_TRUE(assets.Load<Tune>("ode"));
}

TEST_F(ContentFolderTest, SceneWaitsAtNineTenthsUntilItMayTakeOver) {
    // Lies in the active scene, so the reference empties as soon as that scene is replaced.
    Ref<SceneObject> old = NewObject("old");
    auto load = LoadSceneAsync("Hall");
    load->allowActivation = false;
    // One step builds the tree once the assets are prepared, and a later one raises the progress
    // to 0.9. The remaining steps change nothing while activation is forbidden.
    for (int i = 0; i < 5; ++i) engine.Step();
    EXPECT_FLOAT_EQ(load->Progress(), 0.9f);
    EXPECT_FALSE(load->IsDone());
    EXPECT_TRUE(old);
    load->allowActivation = true;
    engine.Step();
    EXPECT_TRUE(load->IsDone());
    EXPECT_FALSE(old);
    EXPECT_EQ(engine.ActiveScene().name, "Hall");
}

TEST_F(ContentFolderTest, RoutineWaitsForSceneAndMissingOnesFail) {
    LogCapture log;
    Component& host = NewObject("host").AddComponent<Component>();
    // The routine runs on this component, which has to outlive the change of scene.
    KeepAcrossScenes(host.Object());
    auto missing = LoadSceneAsync("Nowhere");
    // The load must fail by itself before the next one begins. Otherwise LoadSceneAsync would
    // cancel it, which counts as a failure too but logs no reason.
    for (int i = 0; i < 3; ++i) engine.Step();
    auto broken = LoadSceneAsync("Broken");
    for (int i = 0; i < 3; ++i) engine.Step();
    RoutineHandle routine = host.StartRoutine([]() -> Routine { co_await LoadSceneAsync("Hall"); });
    for (int i = 0; i < 3; ++i) engine.Step();
    EXPECT_TRUE(routine.IsDone());
    EXPECT_TRUE(missing->HasFailed() && missing->IsDone() && broken->HasFailed());
    EXPECT_EQ(engine.ActiveScene().name, "Hall");
    EXPECT_THAT(log.text, HasSubstr("Nowhere: there is no such scene"));
    EXPECT_THAT(log.text, HasSubstr("Broken.scene.json:1: children: expected a list"));
    EXPECT_FALSE(engine.IsQuitting());
    // Set before the first step, so the failure finds it and quits with an exit code of 1.
    LoadSceneAsync("Nowhere")->isNeeded = true;
    for (int i = 0; i < 3; ++i) engine.Step();
    EXPECT_TRUE(engine.IsQuitting());
    EXPECT_NE(engine.Part<ExitCode>().Value, 0);
}

TEST_F(ContentFolderTest, SceneThatNobodyWantsAnyMoreStaysAway) {
    const std::string here = engine.ActiveScene().name;
    // The second request cancels the first at once, without any step between them.
    auto first = LoadSceneAsync("Hall"), second = LoadSceneAsync("Hall");
    EXPECT_TRUE(first->HasFailed());
    CancelSceneLoad();
    for (int i = 0; i < 3; ++i) engine.Step();
    EXPECT_TRUE(second->HasFailed());
    EXPECT_EQ(engine.ActiveScene().name, here);
}

}  // namespace
}  // namespace vorlan
