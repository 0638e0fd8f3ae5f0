/*
 * Plays a match of one player and two bots, all with the same character, and lets the player's
 * data arrive late. The colours on the models are compared at the end, after the fighters have had
 * time to change them.
 */
#include "match/view/CharacterColorPaletteController.h"

#include "app/EngineDB.h"
#include "app/VorlanManager.h"
#include "match/flow/GameManager.h"
#include "match/flow/SimInputProvider.h"
#include "match/flow/SimRunner.h"
#include "match/view/EntityTemplateViewUpdaterVorlan.h"
#include "sim/content/MatchRequest.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

struct NoPresses : SimInputProvider {
    // Empty input at every poll keeps the fighter idle, so the test depends on no device.
    std::pair<sim::Input, sim::SimInputFlags> PollInput(int) override { return {}; }
};

// As on a slow line.
TEST(CharacterColorPaletteControllerTest, BotsLeaveTheirColoursToWhoeverComesLater) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    EngineDB::Init();
    NewObject("Root").AddComponent<VorlanManager>();
    NewObject("Updater").AddComponent<EntityTemplateViewUpdaterVorlan>();
    NewObject("Input").AddComponent<NoPresses>();
    sim::MatchSetup setup = sim::PrepareMatch({.Players = {"Thor"}, .Bots = {"Thor", "Thor"}});
    for (sim::PlayerConfig& bot : setup.RuntimeConfig.GameConfig.Bots)
        bot.ColorPaletteIndex = 0;  // as they were chosen
    SimStartParameters start;
    start.RuntimeConfig = setup.RuntimeConfig;
    start.SessionConfig = setup.Session;
    start.LocalSeats = {0};
    SimRunner::StartGame(std::move(start));
    for (int frame = 0; frame < 60; ++frame) {
        // Half a second after the start at 60 steps a second, which leaves another half for the
        // colours to settle.
        if (frame == 30) GameManager::Game()->SendPlayerData(0, setup.PlayerPayload(0));
        engine.Step(1 / 60.0f);
    }
    std::vector<glm::vec4> worn;
    for (const auto* fighter : FindAll<CharacterColorPaletteController>()) {
        auto* body = fighter->Object().Find("Size/Avatar/Model")->GetComponent<ModelRenderer>();
        worn.push_back(body->FindMaterial("Cloth")->Colour("_Color"));
    }
    ASSERT_EQ(worn.size(), 3u);
    // All three pairs are compared, since two equal ones would be enough to fail.
    EXPECT_TRUE(worn[0] != worn[1] && worn[0] != worn[2] && worn[1] != worn[2]);
    SimRunner::ShutdownAll(true);
}

}  // namespace
}  // namespace vorlan
