#pragma once

#include "app/InstanceComponent.h"
#include "player/account/PlayerTitleDataRewards.h"
#include "player/ads/AdvertisementService.h"
#include "player/catalogue/CurrencyConfiguration.h"

#include <chrono>
#include <functional>

namespace vorlan {

// Shows a video after some matches, and others that players ask for and are paid for: the first ones of each day with
// Vorlan coins. Without a service for advertisements there are none.
class AdvertisementManager : public InstanceComponent<AdvertisementManager> {
public:
    enum class PlacementType { None, Video, RewardedVideo };
    using OnRewarded = std::function<void(ShowResult result, VorlanCurrencies currency, int amount)>;

    static inline bool IsTest = false;  // the house shows panels of its own

    bool interstatialAdsEnabled = false;
    bool rewardedAdsEnabled = false;
    float loadAdvertisementWaitTime = 0.8f;
    int minMatches = 3;                 // between two videos, by chance
    int maxMatches = 5;                 // always less
    int amountOfAdsForPopup = 3;        // after which the store shows an offer
    int maxMatchesForVorlanCoins = 3;   // a day
    int amountOfVorlanCoinsReward = 5;  // for each of these
    int amountOfSilverCoinsReward = 20;
    std::string normalAdsPlacementId = "video";
    std::string rewardedAdsPlacementId = "rewardedVideo";
    std::string androidGameId, iosGameId;  // at the service
    Ref<SceneObject> houseAdvertisement;

    bool IsWatchingAdvertisement = false;

    // After matches
    bool ShouldShowAdvertisement(int increment) const;  // once so many more matches are played
    bool OnAfterMatchShowVideo(bool hasOnlyWatched);    // shows one when it is due
    void IncrementMatchesPlayed() const;

    // For a reward
    bool RewardedAdvertisementEnabled() const { return rewardedAdsEnabled && !GameId().empty(); }
    bool CanWatchRewardedAds();
    void OnShowRewardedAd(OnRewarded callback);
    static UtcTime TimeOfNextReset();  // the next day of the service

    // Tells at once, too, when there is such a video already.
    [[nodiscard]] Subscription OnAddReadyCallback(
        std::function<void(PlacementType)> callback, PlacementType placementToCheck);

private:
    void OnStart() override;
    AdvertisementService* Service() const;
    std::string GameId() const;  // none where there are no advertisements
    std::string GetPlacementIdFromType(PlacementType type) const;
    PlacementType GetPlacementType(std::string_view placementId) const;
    bool AdvertisementEnabled() const;
    void UpdateCurrentDayAndRewardedCounter() const;
    void OnVideoFinished(const std::string& placementId, ShowResult result);
    void OnInterstitialSeen() const;
    void OnRewardedSeen();
    int DrawAmountOfMatches() const;

    OnRewarded rewardedAdsCallback;
    Listeners<PlacementType> OnAdvertismentReady;
    Subscription ready, finished;
};

}  // namespace vorlan
