/*
 * Checks that feedback reaches the board a single time even when the answers to it get lost on the
 * way. The board is a callback that notes the first line of each report's last section, which is
 * where the form puts the player's words.
 */
#include "menu/notices/FeedbackForm.h"

#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

using FeedbackFormTest = accounts::AccountsFixture;

TEST_F(FeedbackFormTest, WhatAPlayerWritesArrivesOnceThoughHisLineIsDead) {
    std::vector<std::string> read;
    settings.Board = [&](const accounts::SendFeedbackRequest& report) {
        read.push_back(report.Sections.back().Lines.front());
        return true;
    };
    Restart();
    accounts::LossyLine line{.service = accounts};
    GameFixture game(line, folder);
    SceneObject& unknownError = NewObject("Error");
    VorlanManager::Instance()->unknownErrorPopup = unknownError;
    game.WaitUntilQuiet();
    SceneObject& popup = Instantiate(*game.engine.assets.Load<Template>("menu/Feedback")->object);
    FeedbackForm& form = *popup.GetComponent<FeedbackForm>();
    popup.SetActive(true);
    form.text->SetText("More hats!");
    line.losesAnswers = true;
    for (int minutes = 0; minutes < 3; ++minutes) {
        // Sending closes the form, so a further round sends again only if a refusal has reopened
        // it. A second report would show up as a second entry in `read`.
        if (popup.IsActive()) form.OnSend();  // as long as he is asked to
        game.Step(60 * 60);
    }
    line.losesAnswers = false;
    game.WaitUntilQuiet();
    accounts->DoChores();
    EXPECT_THAT(read, testing::ElementsAre("More hats!"));
}

}  // namespace
}  // namespace vorlan
