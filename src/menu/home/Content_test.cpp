/*
 * Loads the shipped content and checks it for mistakes that no compiler sees: broken references,
 * screens that the trail can't show, popups without a way to close them and team colours that look
 * alike. Each test opens its own Engine on VORLAN_CONTENT, and all but the first read the Menu
 * scene and gather components from it. Lower bounds on some counts keep a test from passing
 * because it found nothing to check.
 */
#include "app/VorlanManager.h"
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
    // This has to stand before the first load, since mistakes show up in the log and not in what
    // the loads return.
    LogCapture log;
    int scenes = 0;
    for (const std::string& name : engine.assets.NamesIn("")) {
        if (const auto* scene = engine.assets.Load<SceneText>(name)) {
            ReadObjectTree(scene->document);
            ++scenes;
        }
        // The result isn't needed: loading is what makes a bad template write to the log.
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

// One man in twelve sees less of red or of green.
TEST(ShippedContent, TellsTeamsApartForWhoeverCantTellRedFromGreen) {
    // glm takes these by column, so the first group is what red light becomes: through weakRed,
    // (1, 0, 0) turns into (0.15, 0.11, 0).
    const glm::mat3 weakRed{{0.15f, 0.11f, 0}, {1.05f, 0.79f, -0.05f}, {-0.2f, 0.1f, 1.05f}};
    const glm::mat3 weakGreen{{0.37f, 0.28f, -0.01f}, {0.86f, 0.67f, 0.04f}, {-0.23f, 0.05f, 0.97f}};
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    const auto menu = ReadObjectTree(engine.assets.Load<SceneText>("scenes/Menu")->document);
    const auto& teams = menu->GetComponentsInChildren<VorlanManager>(true).at(0)->teamConfiguration;
    for (const glm::mat3& eyes : {weakRed, weakGreen}) {
        const auto seen = [&](const TeamConfiguration& team) {
            // The matrix works on light, so the colour is raised to 2.2 first and brought back
            // after. Negative entries can push a channel below 0, where pow gives no usable
            // result, hence the clamp. Pure red through weakRed ends near (0.42, 0.37, 0).
            const glm::vec3 light = eyes * glm::pow(glm::vec3(team.color), glm::vec3(2.2f));
            return glm::pow(glm::clamp(light, 0.0f, 1.0f), glm::vec3(1 / 2.2f));
        };
        for (size_t i = 0; i < teams.size(); ++i)
            for (size_t k = 0; k < i; ++k)
                EXPECT_GT(glm::distance(seen(teams[i]), seen(teams[k])), 0.3f) << i + 1 << " and " << k + 1;
    }
}

}  // namespace
}  // namespace vorlan
