/*
 * Picks at most one offer to open over Home and remembers the day on which it did so. A routine
 * begun at the start waits for the account and the stores, then compares the stored day with
 * today's. IsDue reads that result; OpenOnHome uses it up, stores today's day and opens the popup.
 * From then on OnFrame checks that the screen it was opened over is still the current one.
 */
#include "menu/store/PromotionsManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Preferences.h"
#include "player/account/BinaryDate.h"
#include "player/account/PlayFabManager.h"
#include "player/store/StoreManager.h"

#include <ctime>

namespace vorlan {

VORLAN_COMPONENT(PromotionsManager, Component,
    (debug, welcomePackItemIdx5, welcomePackItemIdx4, welcomePackx5Popup, welcomePackx4Popup, supporterPacksPopup), ())

static constexpr const char* PopupShownDate = "PM-LSD";

// The day that players see on their own calendar.
static std::string NameOfDay(UtcTime now) {
    const std::time_t seconds = std::chrono::system_clock::to_time_t(now);
    std::tm local{};
    localtime_r(&seconds, &local);
    // Shifts by the local offset before cutting to whole days: 23:30 UTC at an offset of 3600
    // seconds becomes 00:30, and so the next day.
    return ToBinaryDate(std::chrono::floor<std::chrono::days>(now + std::chrono::seconds(local.tm_gmtoff)));
}

SceneObject* PromotionsManager::ChoosePopup() const {
    const StoreManager& stores = *StoreManager::Instance();
    if (stores.FindInStores(welcomePackItemIdx5)) return welcomePackx5Popup.Get();
    if (stores.FindInStores(welcomePackItemIdx4)) return welcomePackx4Popup.Get();
    return PlayFabAccount::Instance().IsSupporter() ? nullptr : supporterPacksPopup.Get();
}

Routine PromotionsManager::CRCheckForPopup() {
    // ChoosePopup needs both, the stores for the packs and the account for supporters. Until then
    // isNewDay stays false.
    co_await Until(
        [] { return PlayFabManager::Instance()->FullyLoggedIn() && StoreManager::Instance()->AllStoresLoaded(); });
    isNewDay = Preferences::Current().GetString(PopupShownDate) != NameOfDay(Time().Utc());
}

// Whoever has only just begun is sold nothing yet.
bool PromotionsManager::IsDue() const {
    const VorlanManager& root = *VorlanManager::Instance();
    // After videos neither the day nor the first session counts, but the stores must still be
    // loaded.
    const bool hasSeenVideos = root.showStorePopup && StoreManager::Instance()->AllStoresLoaded();
    return hasSeenVideos || (isNewDay && !popupChecked && !root.FirstSession);
}

// The day counts even if there is nothing to offer.
void PromotionsManager::OpenOnHome() {
    popupChecked = true;
    VorlanManager::Instance()->showStorePopup = false;
    Preferences::Current().SetString(PopupShownDate, NameOfDay(Time().Utc()));
    openPopup = ChoosePopup();
    openedOver = MenuScreen::Current();
    if (openPopup) openPopup->SetActive(true);
}

// Offers don't follow whoever has been led to a fight, or accepts an invitation.
void PromotionsManager::OnFrame() {
    // The reference is emptied as the popup is hidden, so this happens once for each opening.
    if (openPopup && openedOver != MenuScreen::Current()) std::exchange(openPopup, nullptr)->SetActive(false);
}

}  // namespace vorlan
