/*
 * Shows gifts that come back each day, as available, as taken with a countdown, or not at all. The
 * base class does the drawing in UpdateElements, and the two kinds of tile answer whether they are
 * offered, whether they can be had now and how much they give. UpdateElements runs when a tile is
 * enabled, when the account data and server time arrive, when an advertisement is ready, after a
 * gift is taken and when the countdown ends.
 */
#include "menu/store/RewardTiles.h"

#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "menu/notices/GameNotificationManager.h"
#include "player/account/BinaryDate.h"
#include "player/account/PlayFabManager.h"
#include "player/ads/AdvertisementManager.h"

namespace vorlan {

VORLAN_COMPONENT(DailyRewardTile, Component,
    (availableWrapper, alreadyUsedWrapper, amountText, amountFormat, timeLeftText), (OnClick))
VORLAN_COMPONENT(StoreItemRewardedVideo, DailyRewardTile, (), ())
VORLAN_COMPONENT(StoreItemFreeReward, DailyRewardTile, (amountOfGemsAsReward), ())

// What was taken when, and what day it is.
static bool IsKnownWhatWasTaken() {
    return PlayFabAccount::Instance().TitleData.dataRetrieved && PlayFabManager::Instance()->ServerTimeRetrieved();
}

void DailyRewardTile::OnEnable() {
    UpdateElements();
    // UpdateElements may just have switched off a tile that isn't offered, and then nothing is
    // left to wait for.
    if (IsActiveAndEnabled() && !IsKnownWhatWasTaken()) StartRoutine(CRUpdateOnceKnown());
}

Routine DailyRewardTile::CRUpdateOnceKnown() {
    co_await Until(IsKnownWhatWasTaken);
    UpdateElements();
}

// From what has been taken to what stands beside it.
static void LeadKeysOn(const Selectable& taken) {
    EventSystem& events = EventSystem::Current();
    Selectable* next = events.Selected() == &taken ? EventSystem::Neighbour(taken, {1, 0}) : nullptr;
    if (next) events.Select(next);
}

void DailyRewardTile::UpdateElements() {
    if (!IsOffered()) return Object().SetActive(false);
    const bool canGet = CanGet();
    // Not being able to get it means "used" only once the data is there. Before that the tile
    // shows no such mark and starts no countdown.
    const bool isUsed = IsKnownWhatWasTaken() && !canGet;
    if (amountText) amountText->text = Format(amountFormat, {InThousands(Amount())});
    SetShown(availableWrapper, canGet);
    SetShown(alreadyUsedWrapper, isUsed);
    if (auto* button = Object().GetComponent<VorlanButton>()) {
        // Must come before the button is disabled, so that the selection moves on while this
        // button can still hold it. If the keys are elsewhere they stay there.
        if (!canGet) LeadKeysOn(*button);
        button->interactable = canGet;
    }
    // Several events lead here, so the old countdown ends first; otherwise two would write to the
    // same label.
    StopRoutine(counting);
    if (isUsed && timeLeftText) counting = StartRoutine(CRCountDown());
}

Routine DailyRewardTile::CRCountDown() {
    // Read once, so that the loop runs towards one fixed moment and ends. With 2.5 seconds left it
    // writes at 2.5, 1.5 and 0.5, then leaves.
    const UtcTime end = AdvertisementManager::TimeOfNextReset();
    for (auto left = end - PlayFabManager::Instance()->ServerTime(); left.count() > 0;
        left = end - PlayFabManager::Instance()->ServerTime()) {
        timeLeftText->text = ToUserString(left);
        co_await RealSeconds(1);
    }
    // One more second lets the reset pass for certain before CanGet is asked again.
    co_await RealSeconds(1);
    UpdateElements();
}

void StoreItemRewardedVideo::OnCreate() {
    AdvertisementManager* manager = AdvertisementManager::Instance();
    if (manager && IsOffered())
        ready = manager->OnAddReadyCallback(
            [this](auto) {
                // A tile that is hidden now is brought up to date by OnEnable later.
                if (IsActiveAndEnabled()) UpdateElements();
            },
            AdvertisementManager::PlacementType::None);
}

// UpdateElements asks this first, which is why CanGet and Amount can use the manager without a
// check.
bool StoreItemRewardedVideo::IsOffered() const {
    const AdvertisementManager* manager = AdvertisementManager::Instance();
    return manager && manager->RewardedAdvertisementEnabled();
}

bool StoreItemRewardedVideo::CanGet() const { return AdvertisementManager::Instance()->CanWatchRewardedAds(); }
int StoreItemRewardedVideo::Amount() const { return AdvertisementManager::Instance()->amountOfVorlanCoinsReward; }

void StoreItemRewardedVideo::OnClick() {
    // The tile may be gone when the video ends, so it is held by a Ref and checked. The reminder
    // is set in either case.
    AdvertisementManager::Instance()->OnShowRewardedAd([self = Ref(this)](ShowResult, VorlanCurrencies, int) {
        GameNotificationManager& reminders = *GameNotificationManager::Instance();
        reminders.SendNotification(reminders.canWatchRewardedVideoNotification,
            AdvertisementManager::TimeOfNextReset() - PlayFabManager::Instance()->ServerTime());
        if (self && self->IsActiveAndEnabled()) self->UpdateElements();
    });
}

bool StoreItemFreeReward::CanGet() const { return PlayFabAccount::Instance().TitleData.IsGiftWaiting(); }

// The coins come later if they can't now, and a second press finds nothing. They are asked for first: they come once a
// day, so that whoever has them without the day, since his game died, may ask again.
void StoreItemFreeReward::OnClick() {
    if (!CanGet()) return;
    PlayerTitleData& data = PlayFabAccount::Instance().TitleData;
    PlayFabManager::Instance()->TakeGiftOfTheDay(amountOfGemsAsReward);
    // Only the day is kept, by the server's clock: 17:45 is stored as 00:00 of the same date.
    data.Rewards.FreeGemsDate =
        ToBinaryDate(std::chrono::floor<std::chrono::days>(PlayFabManager::Instance()->ServerTime()));
    data.UpdateUserData();
    UpdateElements();
}

}  // namespace vorlan
