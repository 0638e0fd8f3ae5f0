/*
 * Checks which lists a review reaches when boxes are ticked. The service's board is replaced by a
 * function that notes the list's id and accepts the report, so the lists can be compared at the
 * end.
 */
#include "menu/notices/RateManager.h"

#include "engine/controls/Toggle.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

using RateManagerTest = accounts::AccountsFixture;

TEST_F(RateManagerTest, AReviewGoesToAllReviewsAndToWhateverWasTicked) {
    std::vector<std::string> lists;
    settings.Board = [&](const accounts::SendFeedbackRequest& report) {
        lists.push_back(report.ListId);
        return true;
    };
    Restart();
    accounts::LossyLine line{.service = accounts};
    GameFixture game(line, folder);
    game.WaitUntilQuiet();
    RateManager& rating =
        *Instantiate(*game.engine.assets.Load<Template>("menu/Rating")->object).GetComponent<RateManager>();
    for (const char* box : {"Fights", "Online"})
        rating.improveToggleGroup->Find(box)->GetComponent<Toggle>()->SetIsOn(true);
    rating.OnSendImprove();
    rating.OnSendReview(false);
    game.WaitUntilQuiet();
    // The notes are compared only after the service has done its chores.
    accounts->DoChores();
    // Two ticked boxes and the list for all reviews make three entries. Their order doesn't matter
    // here.
    EXPECT_THAT(lists, testing::UnorderedElementsAre("Reviews", "Review Fights (FB)", "Review Online (FB)"));
}

}  // namespace
}  // namespace vorlan
