#pragma once

#include "base/Describe.h"

#include <string>

namespace vorlan {

// How many rewarded videos a player has seen on a day.
struct PlayerTitleDataRewardedAdvertisement {
    std::string Date;
    int MatchesPlayed = 0;
    int TotalRewardedAdsShown = 0;
};
VORLAN_DESCRIBE(PlayerTitleDataRewardedAdvertisement, (), (Date, MatchesPlayed, TotalRewardedAdsShown))

struct PlayerTitleDataRewards {
    std::string FreeGemsDate;  // when the player last took his free coins
};
VORLAN_DESCRIBE(PlayerTitleDataRewards, (), (FreeGemsDate))

}  // namespace vorlan
