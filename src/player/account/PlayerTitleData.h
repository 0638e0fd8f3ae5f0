#pragma once

#include "player/account/PlayerTitleDataRewards.h"
#include "player/account/PlayerTitleDataStatistics.h"
#include "player/catalogue/UnlockableContent.h"
#include "services/accounts/Error.h"
#include "services/accounts/Records.h"

#include <functional>
#include <map>
#include <string>

namespace vorlan {

class CharacterConfig;

struct PlayerTitleDataProfile {
    std::string PrimaryLegend;  // a name of `Characters`: whom the player fights with most

    CharacterConfig* PrimaryLegendConfig() const;  // the default fighter where none is named
};
VORLAN_DESCRIBE(PlayerTitleDataProfile, (), (PrimaryLegend))

struct PlayerTitleDataTutorialInfo {
    bool Initialised = false;
    bool Enabled = false;
    bool Started = false;
    bool Completed = false;
};
VORLAN_DESCRIBE(PlayerTitleDataTutorialInfo, (), (Initialised, Enabled, Started, Completed))

struct PlayerTitleDataGeneral {
    bool FueFunnelEnabled = false;
};
VORLAN_DESCRIBE(PlayerTitleDataGeneral, (), (FueFunnelEnabled))

// What the game itself keeps for a player. Everybody may read it; all keys are uploaded together. Until the service has
// told them it is what the device remembers, and what is changed by then counts as well.
class PlayerTitleData {
public:
    static constexpr const char* RANKED_STATISTICS = "RS";
    static constexpr const char* UNLOCKABLE_CONTENT = "PAUC";
    static constexpr const char* LATEST_VERSION = "GameVersion";
    static constexpr const char* REWARDED_ADS = "RewardedAds";
    static constexpr const char* REWARDS = "Rewards";
    static constexpr const char* PLAYER_PROFILE_INFO = "PlayerProfile";
    static constexpr const char* TUTORIAL_INFO = "Tutorial";
    static constexpr const char* GENERAL = "General";

    using StatisticsValues = MatchStatistics;

    bool dataRetrieved = false;  // from the service
    PlayerTitleDataStatistics RankedStatistics;
    PlayerActiveUnlockableContent ActiveUnlockableContent;
    PlayerTitleDataRewardedAdvertisement RewardedAds;
    PlayerTitleDataRewards Rewards;
    PlayerTitleDataProfile PlayerProfile;
    PlayerTitleDataTutorialInfo TutorialInformation;
    PlayerTitleDataGeneral General;
    std::string GameVersion = "1.0.0";  // the highest that has written this

    using RawData = std::map<std::string, std::optional<std::string>>;

    void Update(const accounts::UserData& data);
    void ReadDeviceCopy();
    static void ForgetCopy();
    RawData ToRawData() const;
    void UpdateUserData();

    bool IsGiftWaiting() const;  // of the day, once it is known what was taken and what day it is

    void IncrementStatistic(const MatchOutcome& outcome, const MatchStatistics& values);
    // How a match has ended can turn out later.
    void CorrectResult(const MatchOutcome& counted, const MatchOutcome& real, const MatchStatistics& values);
    void ResetRejoinStatistics(const MatchStatistics& counted, bool isRanked);  // who came back hasn't lost yet
    void UpdatePlayFabChallenges();  // uploads, and asks for what completed challenges bring

private:
    void Read(const accounts::UserData& data);
    void IncrementChallenges(UnlockableItemType type);

    RawData uploaded;  // what the service knows, or will before it answers anything else
};

}  // namespace vorlan
