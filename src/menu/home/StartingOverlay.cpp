/*
 * Covers the menu while others are searched for, and gives up when that takes too long. Both ways
 * in pass through Begin, which checks the conditions, shows the overlay and starts the search.
 * Showing it triggers OnEnable and so the routine that watches the time.
 */
#include "menu/home/StartingOverlay.h"

#include "app/AssetBundleManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "ui/MenuManager.h"

namespace vorlan {

VORLAN_COMPONENT(StartingOverlay, Component, (debug, cancel, timeToSeeCancel), (OnCancel))

// If not, the player has been told why.
static bool CanMeetOthers() {
    const ScreenConfiguration needs{.internetRequired = true, .accountRequired = true, .newestVersionRequired = true};
    if (!needs.IsOpenToPlayer()) return false;
    const AssetBundleManager& content = *AssetBundleManager::Instance();
    if (content.IsOnNewestVersion() || content.LoadFromStreamingAssets()) return true;
    // Reached when the content is neither the newest nor loaded from the streaming assets.
    content.updatePopup->SetActive(true);
    return false;
}

void StartingOverlay::Begin(void (MatchManager::*search)()) {
    if (!CanMeetOthers()) return;
    Object().SetActive(true);
    (MatchManager::Instance()->*search)();
}

void StartingOverlay::JoinQuickMatch() { Begin(&MatchManager::JoinOrCreateQuickMatch); }

void StartingOverlay::JoinRankedMatch() {
    const RankedConfig* rules = PlayFabManager::Instance()->RankedConfig();
    // Rules that haven't arrived don't block him; just a config that says so does.
    if (rules && !rules->Enabled) MenuManager::Instance()->rankedDisabledPopup->SetActive(true);
    else Begin(&MatchManager::JoinOrCreateRankedMatch);
}

void StartingOverlay::OnCancel() { MatchManager::Instance()->OnCancelSearching(); }

// Each try has its own clock: the routine ends whenever the overlay is hidden.
void StartingOverlay::OnEnable() { StartRoutine(CRGiveUp()); }

Routine StartingOverlay::CRGiveUp() {
    MatchManager& match = *MatchManager::Instance();
    const auto isOver = [&match] { return !match.IsMatchMaking(); };
    SetShown(cancel, false);
    co_await UntilOrAfter(timeToSeeCancel, isOver);
    SetShown(cancel, true);
    // The first wait is part of the whole: of 30 seconds with 5 before the button, 25 remain.
    co_await UntilOrAfter(match.matchBeginsWaitTime - timeToSeeCancel, isOver);
    // Still searching means that the time ran out. A search that ended otherwise needs no message,
    // just the hiding below.
    if (match.IsMatchMaking()) {
        VorlanManager::Instance()->ShowToast(match.unableToConnectToRoom, true, {}, ToastLocation::Top);
        match.OnCancelSearching();
    }
    Object().SetActive(false);
}

}  // namespace vorlan
