#include "hud/HudController.h"
#include "match/flow/GameManager.h"
#include "match/view/MatchSceneTest.h"

namespace vorlan {
namespace {

class BotsAlone : public MatchSceneTest {
protected:
    BotsAlone() : MatchSceneTest({.Players = {"Spartacus"}, .Bots = {"Thor:easy", "Anubis:easy"}}) {}
};

TEST_F(BotsAlone, HurryToTheEndOnceThePlayerIsOut) {
    auto secondsUntil = [&](float longest, auto condition) {
        float seconds = 0;
        for (; seconds < longest && !condition(); seconds += engine.time.delta) engine.Step();
        return seconds;
    };
    auto isOut = [] { return GameManager::SimRunning() && HudController::Instance()->out->IsActive(); };
    auto hasEnded = [] { return !GameManager::CurrentFrame()->Global().GameState.IsPlaying(); };

    SetKey(SDL_SCANCODE_A, true);  // over the edge, again and again
    ASSERT_LT(secondsUntil(60, isOut), 60);
    EXPECT_LT(secondsUntil(30, hasEnded), 20);
    const int atEnd = GameManager::CurrentFrame()->Number;
    secondsUntil(0.5f, [] { return false; });
    EXPECT_LT(GameManager::CurrentFrame()->Number, atEnd + 40) << "the last blow is seen at its own pace";
}

}  // namespace
}  // namespace vorlan
