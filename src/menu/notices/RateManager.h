#pragma once

#include "engine/controls/InputField.h"
#include "menu/notices/FeedbackForm.h"
#include "ui/HomePopups.h"

namespace vorlan {

// Asks on phones whether the player likes the game, after a match that he has won. Who does is led to the store's page, who
// doesn't may say what to improve.
class RateManager : public DebuggableComponent, public HomePopup {
public:
    int matchesBefore = 5;  // that he has played until he is asked
    int daysBetween = 30;   // two questions
    Ref<SceneObject> ratePanel;
    Ref<SceneObject> improvePanel;
    Ref<SceneObject> improveToggleGroup;  // around the boxes to tick, named after what they stand for
    Ref<SceneObject> reviewPanel;
    Ref<InputField> reviewBox;
    std::string toastMessage;  // the text's key
    bool sendReviewToTrello = true;
    std::string reviewTrelloBoardId;    // the list that gets every review
    std::string trelloBoardNamePrefix;  // of the lists for what is to improve
    std::string trelloListSuffix;       // of the same; two letters

    void ShowRating();
    void OnLikeGame();
    void OnSendImprove();
    void OnSendReview(bool showToast);

private:
    bool IsDue() const override;
    void OpenOnHome() override;
    bool ComesUnasked() const override { return true; }
    void SendReview() const;

    std::vector<std::string> improveCheckedBoxes;
};

}  // namespace vorlan
