#include "hud/HudController.h"
#include "match/flow/GameManager.h"
#include "match/view/MatchSceneTest.h"

namespace vorlan {
namespace {

class BotsAlone : public MatchSceneTest {
protected:
    BotsAlone() : MatchSceneTest({.Players = {"Spartacus"}, .Bots = {"Thor:easy", "Anubis:easy"}}, 60) {}
};

TEST_F(BotsAlone, DecideTheRestUnseenWhileThePlayerReadsHisPlace) {
    auto secondsUntil = [&](float longest, auto condition) {
        float seconds = 0;
        for (; seconds < longest && !condition(); seconds += engine.time.delta) engine.Step();
        return seconds;
    };
    const HudController& hud = *HudController::Instance();
    auto isPlaceShown = [&] { return hud.outAmongBots->Object().IsActive(); };
    auto areResultsShown = [&] { return hud.endGameController->Object().IsActive(); };

    SetKey(SDL_SCANCODE_A, true);  // over the edge, again and again
    ASSERT_LT(secondsUntil(60, isPlaceShown), 60);
    EXPECT_TRUE(hud.place->text.ends_with("3")) << hud.place->text;
    const float secondsToRead = secondsUntil(30, areResultsShown);
    EXPECT_GT(secondsToRead, 1.4f);
    EXPECT_LT(secondsToRead, 6);
}

}  // namespace
}  // namespace vorlan
