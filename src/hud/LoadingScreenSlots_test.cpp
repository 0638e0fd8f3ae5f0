/*
 * Runs the loading screen in a loaded arena and checks what its cards show, where fighters stand
 * and where messages go. Both tests build an engine, load the scene and step until the manager of
 * the screen exists, then start and stop the screen directly. The first test goes on with one
 * screen throughout, so its later parts also check what an earlier match leaves behind.
 */
#include "hud/LoadingScreenSlots.h"

#include "app/VorlanManager.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneLoad.h"
#include "engine/platform/Platform.h"
#include "ui/ToastWrapper.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(LoadingScreen, ShowsLevelsAndPowersOnlyWhereTheyCount) {
    Engine engine;
    Platform::Current().contentFolder = VORLAN_CONTENT;
    engine.assets.Open(VORLAN_CONTENT);
    LoadSceneAsync("ruin");
    // The scene comes in over several steps, so the wait is bounded at 600 and the assertion below
    // ends the test before a missing manager is used.
    for (int i = 0; i < 600 && !LoadingScreenManager::Instance(); ++i) engine.Step();
    ASSERT_TRUE(LoadingScreenManager::Instance());
    LoadingScreenManager& screen = *LoadingScreenManager::Instance();

    // Only the rival has a power, so his card can show both a level and an attack sign.
    const sim::PlayerConfig me{.Character = "Thor", .TeamId = 0, .CharacterLevel = 3};
    const sim::PlayerConfig rival{
        .Character = "Cupid", .TeamId = 1, .CharacterLevel = 40, .Empowerments = {.Attack = 1}};
    for (const bool doLevelsCount : {true, false}) {
        sim::RuntimeConfig match;
        match.GameData = "GameData";
        // The override replaces the attributes of the same match, so the second round differs from
        // the first in this alone.
        if (!doLevelsCount) match.GameConfig.AttributesOverrideConfiguration = "EqualAttributes";
        screen.StartLoadingScreen(me, match, {rival}, false);
        const SceneObject& card = *screen.loadingScreenWrapper->Find("Slots/2/Card");
        EXPECT_EQ(card.Find("Level")->IsActive(), doLevelsCount);
        EXPECT_EQ(card.Find("Facts/Attack")->IsActive(), doLevelsCount);
        screen.StopLoadingScreen();
    }
    // Level 40 would be seen if levels were on, so a hidden level tells of the missing rules.
    screen.StartLoadingScreen({}, {}, {me, rival}, true);  // a watcher doesn't know the rules yet
    EXPECT_FALSE(screen.loadingScreenWrapper->Find("Slots/2/Card/Level")->IsActive());
    screen.StopLoadingScreen();
    // The screen takes some steps to go, which is why its visibility is awaited and not checked at
    // once.
    for (int i = 0; i < 600 && screen.LoadingScreenVisible(); ++i) engine.Step();
    EXPECT_FALSE(screen.LoadingScreenVisible());
    VorlanManager::Instance()->ShowToast("Copied", false, {}, ToastLocation::Top);
    engine.Step();
    screen.StartLoadingScreen(me, {}, {rival}, false);
    engine.Step();
    EXPECT_FALSE(FindFirst<ToastController>()) << "what was said in the menu lies over nobody's face";
    EXPECT_EQ(screen.loadingScreenWrapper->GetRectangle()->anchoredPosition.y, 0) << "it is where the first one was";

    auto& slots = *FindFirst<LoadingScreenSlots>();
    // Starts the screen anew and reads the offsets without a step between, as they are set during
    // the start. One more slot than there are others is read, because the local player comes
    // first.
    const auto stand = [&](const std::vector<sim::PlayerConfig>& others) {
        screen.StopLoadingScreen();
        screen.StartLoadingScreen(me, {}, others, false);
        std::vector<float> offsets;
        for (size_t i = 0; i <= others.size(); ++i) offsets.push_back(slots.slots[i]->fighter->anchoredPosition.x);
        return offsets;
    };
    // One against two makes three participants: the left team of one stands at -20, both of the
    // right team at 80.
    EXPECT_EQ(stand({rival, rival}), (std::vector<float>{-20, 80, 80}));
    // Three teams of one have no right team, so the second and third take the middle offsets.
    EXPECT_EQ(stand({rival, {.Character = "Thor", .TeamId = 2}}), (std::vector<float>{-20, -20, -20}));
    EXPECT_EQ(stand({rival}), (std::vector<float>{-360, 360}));
    // Offsets are read at each start, so a changed list counts from the next one.
    slots.previewOffsets.TwoPlayers.OffsetRightTeam.OnePlayerInTeam = {300};
    EXPECT_EQ(stand({rival}).back(), 300);

    const Ref<CharacterPreviewController> place =
        screen.loadingScreenWrapper->Find("Slots/2")->GetComponent<LoadingScreenSlot>()->characterPreview;
    // The preview has to hold a fighter first, or finding it empty later would prove nothing.
    for (int i = 0; i < 600 && place->IsEmpty(); ++i) engine.Step();
    ASSERT_FALSE(place->IsEmpty());
    screen.StopLoadingScreen();
    for (int i = 0; i < 600 && screen.LoadingScreenVisible(); ++i) engine.Step();
    screen.StartLoadingScreen(me, {}, {{.Character = "Athena", .TeamId = 1}}, false);
    EXPECT_TRUE(place->IsEmpty()) << "the last rival slides in before the next one is there";
}

// The arena below the screen has a place for messages where the cards stand.
TEST(LoadingScreen, MessagesLeaveTheNamesFreeOnPhones) {
    Engine engine;
    Platform::Current().contentFolder = VORLAN_CONTENT;
    // The flag is set before the scene loads, so whatever asks for it while loading already sees a
    // phone.
    Platform::Current().isMobile = true;
    engine.assets.Open(VORLAN_CONTENT);
    LoadSceneAsync("ruin");
    for (int i = 0; i < 600 && !LoadingScreenManager::Instance(); ++i) engine.Step();
    ASSERT_TRUE(LoadingScreenManager::Instance());
    LoadingScreenManager& screen = *LoadingScreenManager::Instance();
    screen.StartLoadingScreen({.Character = "Thor"}, {}, {{.Character = "Cupid", .TeamId = 1}}, false);
    VorlanManager::Instance()->ShowToast("Waiting for Ben", false, {}, ToastLocation::Top);
    for (int i = 0; i < 60; ++i) engine.Step();
    const auto* message = FindFirst<ToastController>();
    ASSERT_TRUE(message);
    // Corner 0 is at the bottom and corner 1 at the top, with y growing upwards: the foot of the
    // message must lie above the head of each card.
    const float foot = message->Object().GetRectangle()->WorldCorners()[0].y;
    for (const char* slot : {"Slots/1/Card", "Slots/2/Card"})
        EXPECT_GT(foot, screen.loadingScreenWrapper->Find(slot)->GetRectangle()->WorldCorners()[1].y);
}

}  // namespace
}  // namespace vorlan
