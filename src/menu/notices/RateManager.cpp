/*
 * Asks players now and then what they think of the game, and leads them to the store or to a
 * review. IsDue decides whether to ask and OpenOnHome shows the panel. From there OnSendImprove
 * remembers the ticked boxes and opens the review panel, and OnSendReview sends them with the text
 * as feedback reports.
 */
#include "menu/notices/RateManager.h"

#include "app/VorlanManager.h"
#include "engine/controls/Toggle.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Preferences.h"
#include "menu/notices/UpdatePopup.h"
#include "player/account/FueFunnelManager.h"
#include "player/account/PlayFabManager.h"

#include <cstdlib>

namespace vorlan {

VORLAN_COMPONENT(RateManager, Component,
    (debug, matchesBefore, daysBetween, ratePanel, improvePanel, improveToggleGroup, reviewPanel, reviewBox,
        toastMessage, sendReviewToTrello, reviewTrelloBoardId, trelloBoardNamePrefix, trelloListSuffix),
    (OnLikeGame, OnSendImprove, OnSendReview))

static constexpr const char* ShownKey = "RatingShown";  // the day when he was asked last

static int Today() {
    // Whole days since 1970 in UTC, so the day changes at midnight UTC and not at the player's
    // own.
    return int(std::chrono::floor<std::chrono::days>(Engine::Current().time.Utc()).time_since_epoch().count());
}

bool RateManager::IsDue() const {
    return VorlanManager::Instance()->showRatingBox && VorlanManager::Platform() == app::Platform::Mobile &&
           FueFunnelManager::MatchCount() >= matchesBefore &&
           std::abs(Today() - Preferences::Current().GetInt(ShownKey)) >= daysBetween;  // the clock may have run ahead
}

void RateManager::OpenOnHome() {
    // IsDue stays false from here on until the flag is set again.
    VorlanManager::Instance()->showRatingBox = false;
    ShowRating();
}

void RateManager::ShowRating() {
    // Noted on showing, so closing the panel without an answer also starts the wait.
    Preferences::Current().SetInt(ShownKey, Today());
    ratePanel->SetActive(true);
}

void RateManager::OnLikeGame() { OpenUrl(UpdatePopup::GetGotoStoreUrl()); }

void RateManager::OnSendImprove() {
    // Otherwise boxes from an earlier visit would be sent again.
    improveCheckedBoxes.clear();
    for (const Toggle* box : improveToggleGroup->GetComponentsInChildren<Toggle>(true))
        if (box->isOn) improveCheckedBoxes.push_back(box->Object().name);
    reviewPanel->SetActive(true);
}

void RateManager::OnSendReview(bool showToast) {
    if (sendReviewToTrello) SendReview();
    // Has to follow SendReview, which reads the text from this box.
    reviewBox->SetText("");
    if (showToast) VorlanManager::Instance()->ShowToast(toastMessage, true, {}, ToastLocation::Top);
}

// Once to the list of all reviews, and to that of each box, if the board has it.
void RateManager::SendReview() const {
    const std::string& player = PlayFabAccount::Instance().PlayFabId;
    FeedbackReport report{{.Title = "Feedback: " + player, .ListId = reviewTrelloBoardId}};
    report.Section("PlayFab Info", 0).Lines.push_back(player);
    // This reference is used up before the next call of Section, which may move the sections and
    // leave it dangling.
    FeedbackSection& review = report.Section("Review", 0);
    review.Lines = improveCheckedBoxes;
    // The boxes "Maps" and "Bots" give three lines: the heading, "Maps" and "Bots".
    review.Lines.insert(review.Lines.begin(), "Checked boxes: ");
    report.Section("Suggestions", 0).Lines.push_back(reviewBox->text);
    report.Send();
    for (const std::string& box : improveCheckedBoxes) {
        // Only the destination changes between the copies. Prefix "Reviews", box "Maps" and suffix
        // "EN" would give "Reviews Maps (EN)", which has to match the list's name.
        report.ListId = Format("{0} {1} ({2})", {trelloBoardNamePrefix, box, trelloListSuffix});
        report.Send();
    }
}

}  // namespace vorlan
