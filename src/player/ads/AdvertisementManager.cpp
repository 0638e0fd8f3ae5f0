/*
 * Decides when a video may run and settles what follows once it has ended. OnStart connects to the
 * service after a short wait; what Show starts comes back through OnFinished to OnVideoFinished,
 * which passes it on to the part for videos after matches or to the one for rewards. The first
 * keeps its counts in the device's Preferences, the second in the account's title data.
 * IsWatchingAdvertisement is set before Show and cleared a second after the video has ended.
 */
#include "player/ads/AdvertisementManager.h"

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Random.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Preferences.h"
#include "player/account/BinaryDate.h"
#include "player/account/PlayFabManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(AdvertisementManager, Component,
    (debug, dontDestroyOnLoad, interstatialAdsEnabled, rewardedAdsEnabled, loadAdvertisementWaitTime, minMatches,
        maxMatches, amountOfAdsForPopup, maxMatchesForVorlanCoins, amountOfVorlanCoinsReward, amountOfSilverCoinsReward,
        normalAdsPlacementId, rewardedAdsPlacementId, androidGameId, iosGameId, houseAdvertisement),
    ())

static constexpr const char *MatchesPlayedForAd = "MatchesPlayedForAd",
                            *AmountOfMatchesToShowAd = "AmountOfMatchesToShowAd", *AdsShownForPopup = "ASFP";

static PlayerTitleDataRewardedAdvertisement& Watched() { return PlayFabAccount::Instance().TitleData.RewardedAds; }
static UtcTime DayOf(UtcTime time) { return std::chrono::floor<std::chrono::days>(time); }

void AdvertisementManager::OnStart() {
    if (!Service() || (!interstatialAdsEnabled && !rewardedAdsEnabled)) return;
    StartRoutine([this]() -> Routine {
        co_await Seconds(loadAdvertisementWaitTime);
        // Both listeners must be there before Initialise, because a service may report its videos
        // from inside that call, as HouseAdvertisement does.
        ready = Service()->OnReady.Add(
            [this](const std::string& placement) { OnAdvertismentReady.Call(GetPlacementType(placement)); });
        finished = Service()->OnFinished.Add(
            [this](const std::string& placement, ShowResult result) { OnVideoFinished(placement, result); });
        Service()->Initialise(GameId());
    });
}

AdvertisementService* AdvertisementManager::Service() const {
    // Null unless IsTest is set and a house object is assigned.
    return IsTest && houseAdvertisement ? houseAdvertisement->GetComponent<AdvertisementService>() : nullptr;
}

std::string AdvertisementManager::GameId() const {
    if (!Service()) return "";
    const std::string platform = VorlanManager::PlatformName();
    const std::string id = platform == "IOS" ? iosGameId : platform == "Android" ? androidGameId : "";
    // In tests a platform without an id gets this one, since an empty id turns rewarded videos
    // off.
    return id.empty() && IsTest ? "test" : id;
}

// After matches

bool AdvertisementManager::AdvertisementEnabled() const {
    // Service() comes first because the next terms call through it. While no video is ready, none
    // is due and matches aren't counted either.
    return Service() && interstatialAdsEnabled && Service()->IsReady(normalAdsPlacementId) &&
           !PlayFabAccount::Instance().AdvertisementsDisabled();
}

int AdvertisementManager::DrawAmountOfMatches() const {
    const int matches = RandomInt(minMatches, maxMatches);
    // Stored, so that the limit stays the same however often it is asked for, until a video has
    // been seen. With 3 and 5 it is 3 or 4.
    Preferences::Current().SetInt(AmountOfMatchesToShowAd, matches);
    return matches;
}

bool AdvertisementManager::ShouldShowAdvertisement(int increment) const {
    if (!AdvertisementEnabled()) return false;
    const Preferences& preferences = Preferences::Current();
    const int due = preferences.HasKey(AmountOfMatchesToShowAd) ? preferences.GetInt(AmountOfMatchesToShowAd)
                                                                : DrawAmountOfMatches();
    // With a limit of 3 and 2 matches counted, an increment of 1 makes a video due.
    return preferences.GetInt(MatchesPlayedForAd) + increment >= due;
}

void AdvertisementManager::IncrementMatchesPlayed() const {
    Preferences& preferences = Preferences::Current();
    if (AdvertisementEnabled()) preferences.SetInt(MatchesPlayedForAd, preferences.GetInt(MatchesPlayedForAd) + 1);
}

bool AdvertisementManager::OnAfterMatchShowVideo(bool hasOnlyWatched) {
    // Must be asked before the match is counted, as the 1 already stands for it; the other way
    // round it would count twice. Who has only watched gets no video, yet the match is counted.
    const bool isDue = !hasOnlyWatched && ShouldShowAdvertisement(1);
    IncrementMatchesPlayed();
    if (!isDue) return false;
    IsWatchingAdvertisement = true;
    Service()->Show(normalAdsPlacementId);
    return true;
}

void AdvertisementManager::OnInterstitialSeen() const {
    Preferences& preferences = Preferences::Current();
    // Reached only after a finished video. A skipped one leaves limit and count as they are, so
    // the next is due after the next match if one is ready.
    DrawAmountOfMatches();
    preferences.SetInt(MatchesPlayedForAd, 0);
    const int seen = preferences.GetInt(AdsShownForPopup) + 1;
    // With 3 for the popup the count goes 1, 2, 0, and the third video sets the flag for the
    // store.
    preferences.SetInt(AdsShownForPopup, seen == amountOfAdsForPopup ? 0 : seen);
    if (seen == amountOfAdsForPopup) VorlanManager::Instance()->showStorePopup = true;
}

// For a reward

UtcTime AdvertisementManager::TimeOfNextReset() {
    return DayOf(PlayFabManager::Instance()->ServerTime()) + std::chrono::days(1);
}

bool AdvertisementManager::CanWatchRewardedAds() {
    // Service() can't be null here: without one GameId is empty, and rewarded videos aren't
    // enabled.
    if (!RewardedAdvertisementEnabled() || !Service()->IsReady(rewardedAdsPlacementId)) return false;
    const bool isDayKnown = PlayFabManager::Instance()->ServerTimeRetrieved();  // the device's own may be another one
    if (!isDayKnown || !PlayFabAccount::Instance().TitleData.dataRetrieved) return false;
    // Has to come before the comparison, or yesterday's 3 videos would still use up today's.
    UpdateCurrentDayAndRewardedCounter();
    return Watched().MatchesPlayed < maxMatchesForVorlanCoins;
}

void AdvertisementManager::UpdateCurrentDayAndRewardedCounter() const {
    PlayerTitleDataRewardedAdvertisement& watched = Watched();
    const UtcTime now = PlayFabManager::Instance()->ServerTime();
    const bool isFirst = watched.Date.empty();
    // Compares calendar days in UTC, not a span of 24 hours: 23:50 and 00:10 shortly after it are
    // two days.
    if (!isFirst && DayOf(now) == DayOf(FromBinaryDate(watched.Date))) return;
    watched.Date = ToBinaryDate(now);
    if (!isFirst) watched.MatchesPlayed = 0;
    PlayFabAccount::Instance().TitleData.UpdateUserData();
}

void AdvertisementManager::OnShowRewardedAd(OnRewarded callback) {
    // One video at a time; a request during another is dropped and doesn't replace the callback
    // that waits.
    if (!Service() || IsWatchingAdvertisement) return;
    IsWatchingAdvertisement = true;
    rewardedAdsCallback = std::move(callback);
    Service()->Show(rewardedAdsPlacementId);
}

void AdvertisementManager::OnRewardedSeen() {
    // Settled before the count goes up: with a maximum of 3, counts of 0, 1 and 2 pay Vorlan
    // coins, and from 3 on it is silver.
    const bool isPaidWell = Watched().MatchesPlayed < maxMatchesForVorlanCoins;
    const int amount = isPaidWell ? amountOfVorlanCoinsReward : amountOfSilverCoinsReward;
    if (isPaidWell) PlayFabManager::Instance()->IncrementVorlanCoins(amount);
    else PlayFabManager::Instance()->IncrementSilverCoins(amount);
    ++Watched().MatchesPlayed;
    ++Watched().TotalRewardedAdsShown;
    PlayFabAccount::Instance().TitleData.UpdateUserData();
    // The callback is taken out before it is called, so one that asks for another video from
    // inside can store a new callback without losing it.
    if (rewardedAdsCallback)
        std::exchange(rewardedAdsCallback, {})(
            ShowResult::Finished, isPaidWell ? VorlanCurrencies::QC : VorlanCurrencies::SC, amount);
}

// Whoever skips a video isn't paid, and it doesn't count.
void AdvertisementManager::OnVideoFinished(const std::string& placementId, ShowResult result) {
    // The placement is captured by value, because the routine goes on after the caller's reference
    // may be gone. The watching flag falls before the rewards are handled, and a video that wasn't
    // finished drops its callback uncalled.
    StartRoutine([this, placementId, result]() -> Routine {
        co_await RealSeconds(1);
        IsWatchingAdvertisement = false;
        if (result != ShowResult::Finished) rewardedAdsCallback = {};
        else if (placementId == normalAdsPlacementId) OnInterstitialSeen();
        else if (placementId == rewardedAdsPlacementId) OnRewardedSeen();
        else vorlan::LogWarning("Placement {0} is not supported!", placementId);
    });
}

// Which places have a video

std::string AdvertisementManager::GetPlacementIdFromType(PlacementType type) const {
    return type == PlacementType::Video           ? normalAdsPlacementId
           : type == PlacementType::RewardedVideo ? rewardedAdsPlacementId
                                                  : "";
}

AdvertisementManager::PlacementType AdvertisementManager::GetPlacementType(std::string_view placementId) const {
    for (const PlacementType type : {PlacementType::RewardedVideo, PlacementType::Video}) {
        const std::string known = GetPlacementIdFromType(type);
        // Skips empty ids, so that an empty placement matches nothing.
        if (!known.empty() && EqualsIgnoreCase(known, placementId)) return type;
    }
    return PlacementType::None;
}

Subscription AdvertisementManager::OnAddReadyCallback(
    std::function<void(PlacementType)> callback, PlacementType placementToCheck) {
    const std::string placement = GetPlacementIdFromType(placementToCheck);
    // Only this first call looks at placementToCheck; later the callback hears of every type and
    // has to tell them apart. It must run before the move empties it.
    if (Service() && !placement.empty() && Service()->IsReady(placement)) callback(placementToCheck);
    return OnAdvertismentReady.Add(std::move(callback));
}

}  // namespace vorlan
