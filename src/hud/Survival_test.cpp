/*
 * Plays survival with a helper that fells creatures and protects the player, and checks the
 * counter of remaining creatures from one wave to the next.
 */
#include "hud/HudController.h"
#include "match/flow/GameManager.h"
#include "match/view/MatchSceneTest.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

class Survival : public MatchSceneTest {
protected:
    Survival() : MatchSceneTest({.Mode = "survival", .Players = {"Spartacus"}}) {}

    // Creatures fall as soon as they come, and the player never.
    static void HelpPlayer() {
        if (!GameManager::SimRunning()) return;
        // Verified and predicted frames are both changed, so the help is there whichever of them
        // is looked at.
        for (sim::SimFrameBase* state : {&GameManager::Game()->Verified(), &GameManager::Game()->Predicted()})
            for (sim::Character& character : static_cast<sim::Frame*>(state)->GetAllCharacters()) {
                sim::CharacterGeneralInfo& info = character.CharacterInfo.GeneralInfo;
                if (character.CreatureInfo.IsCreature) info.TotalDamage = 1000;
                else info.InvurnableFrames = 2;
            }
    }
};

TEST_F(Survival, TellsHowManyCreaturesOfTheWaveAreLeft) {
    std::vector<std::string> shown;
    // Gives up after 3600 steps. Only changes of the text are recorded, with a hidden counter as
    // an empty one.
    for (int i = 0; i < 60 * 60 && (shown.empty() || shown.back() != "6"); ++i) {
        Step(1);
        HelpPlayer();
        const HudController* hud = HudController::Instance();
        const std::string now = hud && hud->remainingCount->IsActive() ? hud->remainingCountText->text : "";
        if (shown.empty() || shown.back() != now) shown.push_back(now);
    }
    ASSERT_GE(shown.size(), 4u);
    // Joining the first two entries accepts the counter whether it was hidden at first or not.
    EXPECT_EQ(shown[0] + shown[1], "5") << "from the first wave on";
    EXPECT_EQ(shown.back(), "6");
    EXPECT_EQ(shown[shown.size() - 2], "") << "between waves";
}

}  // namespace
}  // namespace vorlan
