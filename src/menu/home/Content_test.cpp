#include "base/Log.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"
#include "engine/pictures/Texture.h"
#include "ui/MenuScreen.h"
#include "ui/PopupScreen.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

// Each names only components, fields, objects and assets that there are.
TEST(ShippedContent, OpensEverySceneAndTemplate) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    LogCapture log;
    int scenes = 0;
    for (const std::string& name : engine.assets.NamesIn("")) {
        if (const auto* scene = engine.assets.Load<SceneText>(name)) {
            ReadObjectTree(scene->document);
            ++scenes;
        }
        engine.assets.Load<Template>(name);
        if (const auto* texture = engine.assets.Load<Texture>(name)) EXPECT_FALSE(texture->Pixels().empty()) << name;
    }
    EXPECT_GT(scenes, 2);
    EXPECT_EQ(log.errors, "");
}

// A step back leads to what the trail shows last, so no screen may be missing there.
TEST(ShippedContent, NamesEveryScreenInTheTrail) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    const auto menu = ReadObjectTree(engine.assets.Load<SceneText>("scenes/Menu")->document);
    const std::vector<MenuScreen*> screens = menu->GetComponentsInChildren<MenuScreen>(true);
    EXPECT_GT(screens.size(), 10u);
    for (const MenuScreen* screen : screens) {
        const bool namesItself = screen->overview != nullptr;  // after the one whom it shows
        if (screen->screenConfig.history.addToHistory && !namesItself)
            EXPECT_TRUE(screen->ShowAfterInBreadCrump()) << screen->Object().name;
    }
}

TEST(ShippedContent, ClosesEveryPopupThatWantsNoAnswerWithAPressBeside) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    const auto menu = ReadObjectTree(engine.assets.Load<SceneText>("scenes/Menu")->document);
    const std::vector<PopupScreen*> popups = menu->GetComponentsInChildren<PopupScreen>(true);
    EXPECT_GT(popups.size(), 10u);
    for (const PopupScreen* popup : popups) {
        const bool wantsAnswer = popup->Object().name == "PlayerName", closesItself = popup->Object().Find("Outside");
        if (!wantsAnswer && !closesItself)
            EXPECT_TRUE(popup->closeButton && popup->closeButton->Object().IsActive()) << popup->Object().name;
    }
}

}  // namespace
}  // namespace vorlan
