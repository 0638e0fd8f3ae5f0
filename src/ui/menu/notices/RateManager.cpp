/*
 * Leads from the question whether the player likes the game either to the store or through two
 * panels to a written review. OnSendImprove must come before OnSendReview, since it gathers the
 * names of the checked boxes that SendReview puts into the report and uses for further lists.
 * Liking the game and sending a review both end in OnClosedRating, which stores the time.
 */
#include "ui/menu/notices/RateManager.h"

#include "app/VorlanManager.h"
#include "backend/PlayFabManager.h"
#include "engine/controls/Toggle.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Preferences.h"
#include "ui/menu/notices/UpdatePopup.h"

namespace vorlan {

VORLAN_COMPONENT(RateManager, Component,
    (debug, ratePanel, improvePanel, improveToggleGroup, reviewPanel, reviewBox, toastMessage, sendReviewToTrello,
        reviewTrelloBoardId, trelloBoardNamePrefix),
    (ShowRating, OnLikeGame, OnDislikeGame, OnSendImprove, OnSendReview, OnClosedRating))

void RateManager::ShowRating() { ratePanel->SetActive(true); }

void RateManager::OnLikeGame() {
    OnClosedRating();
    OpenUrl(UpdatePopup::GetGotoStoreUrl());
}

void RateManager::OnDislikeGame() { improvePanel->SetActive(true); }

void RateManager::OnSendImprove() {
    // Without this, boxes from an earlier round would be reported again.
    improveCheckedBoxes.clear();
    for (const Toggle* box : improveToggleGroup->GetComponentsInChildren<Toggle>())
        if (box->isOn) improveCheckedBoxes.push_back(box->Object().name);
    reviewPanel->SetActive(true);
}

void RateManager::OnSendReview(bool showToast) {
    // Has to happen before the box is emptied, because SendReview reads its text.
    if (sendReviewToTrello) SendReview();
    reviewBox->SetText("");
    if (showToast) VorlanManager::Instance()->ShowToast(toastMessage, true, {}, ToastLocation::Top);
    OnClosedRating();
}

// Once to the list of all reviews, and to that of each box.
void RateManager::SendReview() const {
    const std::string& player = PlayFabAccount::Instance().PlayFabId;
    FeedbackReport report{{.Title = "Feedback: " + player, .ListId = reviewTrelloBoardId}};
    report.Section("PlayFab Info", 0).Lines.push_back(player);
    // The reference is used up before the next Section call, which may move the sections.
    FeedbackSection& review = report.Section("Review", 0);
    review.Lines = improveCheckedBoxes;
    review.Lines.insert(review.Lines.begin(), "Checked boxes: ");
    report.Section("Suggestions", 0).Lines.push_back(reviewBox->text);
    report.Send();
    for (const std::string& box : improveCheckedBoxes) {
        // The same report goes out again with only the list changed: two checked boxes make three
        // events.
        report.ListId = trelloBoardNamePrefix + " " + box;
        report.Send();
    }
}

// The next question is asked some time after this.
void RateManager::OnClosedRating() {
    const auto now = Time().Utc().time_since_epoch();
    // Whole hours since the epoch fit into an int: 1,700,000,000 seconds become 472,222.
    Preferences::Current().SetInt("RatingShown", int(std::chrono::duration_cast<std::chrono::hours>(now).count()));
}

}  // namespace vorlan
