#include "hud/MatchEnding.h"
#include "match/view/MatchSceneTest.h"
#include "ui/VorlanButton.h"

namespace vorlan {
namespace {

// Whoever leaves a match, or goes on to the next one, stays in its arena for a moment when it is gone. What lies over it was
// opened so many seconds after the end, or in the fight.
class MatchGone : public MatchSceneTest, public testing::WithParamInterface<std::optional<float>> {
protected:
    MatchGone() : MatchSceneTest({.Players = {"Spartacus"}, .Bots = {"Thor:easy"}}, 300) {}

    void Lose() {
        const SceneObject& end = FindFirst<MatchEnding>()->endGameController->Object();
        SetKey(SDL_SCANCODE_A, true);  // over the edge, again and again
        for (int i = 0; i < 60 * 90 && !end.IsActive(); ++i) Step(1);
        SetKey(SDL_SCANCODE_A, false);
        ASSERT_TRUE(end.IsActive());
    }
};

TEST_P(MatchGone, IsMissedByNothingThatLiesOverItsArena) {
    if (GetParam()) Lose();
    else Press(SDL_SCANCODE_ESCAPE);
    Step(int(GetParam().value_or(0) * 60));
    SimRunner::ShutdownAll(true);
    Step(60 * 8);
    for (VorlanButton* button : FindAll<VorlanButton>()) {
        if (button->Object().IsActiveInHierarchy()) button->Click();
        Step(5);
    }
}

INSTANTIATE_TEST_SUITE_P(, MatchGone, testing::Values(std::nullopt, 0.5f, 8));

}  // namespace
}  // namespace vorlan
