/*
 * Fills an account panel with the player's name, ID, rating and division. OnFrame compares the
 * current rating with shownRating, and a difference leads to UpdatePlayerInformation. Whatever
 * else should refresh the panel only sets shownRating to -1 and leaves the work to the next frame.
 * The division is shown at first by rating alone and may be replaced when FindTopDivision answers.
 */
#include "menu/account/AccountInfoController.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/account/FillSlider.h"
#include "menu/account/TopDivision.h"

namespace vorlan {

VORLAN_COMPONENT(AccountInfoController, Component,
    (debug, playerNameText, accountIDText, eloRatingProgress, eloRatingText, nextEloRating, divisionImage, divisionName,
        nextDivisionImage),
    ())

void AccountInfoController::OnStart() {
    // Nothing is drawn here, so several changes within one frame cost a single update.
    loggedIn = PlayFabManager::Instance()->OnAccountChanged.Add([this] { shownRating = -1; });
    nameChanged = VorlanManager::Instance()->OnPlayerNameChanged.Add([this] { shownRating = -1; });
}

// The rating also changes behind this screen's back: by a match, or with another account.
void AccountInfoController::OnFrame() {
    const int rating = PlayFabAccount::Instance().LeaderboardData.RankedElo();
    // The new rating is stored before the call, because UpdatePlayerInformation reads it from
    // shownRating.
    if (std::exchange(shownRating, rating) != rating) UpdatePlayerInformation();
}

void AccountInfoController::UpdatePlayerInformation() {
    const PlayFabAccount& account = PlayFabAccount::Instance();
    if (accountIDText) accountIDText->text = InFours(account.PlayFabId);
    if (playerNameText) {
        // A name is shown as it is written, even if it holds characters that would count as
        // markup.
        playerNameText->hasMarkup = false;
        const std::string name = VorlanManager::PlayerName();
        const bool isOnItsWay = name.empty() && !account.PlayFabId.empty();  // of an account that is new on this device
        playerNameText->text = ToUpper(isOnItsWay ? LocalizationManager::GetLocalizedValue("store.loading") : name);
    }
    if (eloRatingText) eloRatingText->text = InThousands(shownRating);
    const LeaderboardDivision* division = PlayFabManager::Instance()->GetDivision(shownRating, -1);
    // Without a division for this rating, the images, the next threshold and the slider stay as
    // they were.
    if (!division) return;
    ShowDivision(*division);
    // The answer may come after this panel has gone or the rating has moved on. The reference and
    // the copied rating let such an answer be dropped.
    FindTopDivision(account.PlayFabId, shownRating, [self = Ref(this), rating = shownRating](const auto& top) {
        if (self && self->shownRating == rating) self->ShowDivision(top);
    });
    const auto [next, threshold] = PlayFabManager::Instance()->GetNextDivision(*division);
    if (nextEloRating) nextEloRating->text = InThousands(threshold);
    if (nextDivisionImage) nextDivisionImage->sprite = next->icon;
    // An older fill that still runs would write to the same slider in turn with the new one.
    StopRoutine(filling);
    filling = StartRoutine(CRFillSlider(eloRatingProgress, division->GetDivisionProgression(float(shownRating)), 1));
}

void AccountInfoController::ShowDivision(const LeaderboardDivision& division) {
    if (divisionImage) divisionImage->sprite = division.icon;
    if (divisionName) {
        divisionName->text = LocalizationManager::FormatLocalizedValue(
            "menu.leaderboards.rating", {LocalizationManager::GetLocalizedValue(division.name)});
    }
}

}  // namespace vorlan
