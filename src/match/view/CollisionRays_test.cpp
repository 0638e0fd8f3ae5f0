/*
 * Looks for the colours of the rays in the painted picture of a match, once with the logger on and
 * once with it off. The fixture sets the logger as assets load, so it has to exist before
 * WatchedMatch is built in the test's body.
 */
#include "match/view/CollisionRays.h"

#include "app/EngineDB.h"
#include "match/flow/GameManager.h"
#include "match/view/InkTest.h"
#include "match/view/MatchSceneTest.h"
#include "match/view/SimToView.h"
#include "sim/tuning/SystemLogger.h"

namespace vorlan {
namespace {

struct CollisionRaysTest : testing::TestWithParam<bool> {
    CollisionRaysTest() {
        logging = EngineDB::OnAssetLoad().Add([](EngineDB::AssetList& assets) {
            for (const auto& asset : assets)
                if (auto* logger = dynamic_cast<sim::SystemLogger*>(asset.get())) logger->CharacterSystem = GetParam();
        });
    }
    ~CollisionRaysTest() override { EngineDB::Dispose(); }  // others have none on

    Subscription logging;
};

struct WatchedMatch : MatchSceneTest {
    WatchedMatch() : MatchSceneTest({.Players = {"Thor"}, .Bots = {"Spartacus"}}) {
        EngineDB::Dispose();
        // Has to be set before the rays' component is created, or it destroys itself.
        Platform::Current().isDevelopmentBuild = true;
        Step(60);
        // Waits up to 600 more steps for the player to land; the test then asserts that he did.
        for (int i = 0; i < 600 && !GameManager::GetLocalPlayer()->CollisionInfo.below; ++i) Step(1);
        pictures.Paint();
    }
    // Needed only because the type is built as a plain object within another test.
    void TestBody() override {}

    CanvasPictures pictures;
};

TEST_P(CollisionRaysTest, AreSeenByDevelopersWhileTheLoggerIsOn) {
    const WatchedMatch match;
    const sim::Character& fighter = *GameManager::GetLocalPlayer();
    ASSERT_TRUE(fighter.CollisionInfo.below);
    const sim::BoxCorners& corners = fighter.CharacterInfo.ControllerInfo.RaycastOrigins;
    const int side = fighter.CollisionInfo.moveDir;
    const glm::vec2 foot = ToView(side == -1 ? corners.BottomLeft : corners.BottomRight);
    // One unit from the foot is the far end of the lowest sideways ray.
    EXPECT_EQ(HasInk(match.pictures, {1, 0, 1, 1}, foot + glm::vec2(side, 0)), GetParam());
    EXPECT_EQ(HasInk(match.pictures, {1, 0.92f, 0.016f, 1}, foot - glm::vec2(0, 1)), GetParam());
}
INSTANTIATE_TEST_SUITE_P(, CollisionRaysTest, testing::Bool());

}  // namespace
}  // namespace vorlan
