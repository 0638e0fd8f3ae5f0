#pragma once

#include "player/account/LeaderboardData.h"
#include "player/account/PlayFabAccountCharacters.h"
#include "player/account/PlayFabAccountInventory.h"
#include "player/account/PlayerTitleData.h"
#include "player/account/PlayerTitleReadOnlyData.h"
#include "services/accounts/Records.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

enum class PlayFabLoginTypes { None, DeviceId, Facebook, Google, Steam };
VORLAN_DESCRIBE_ENUM(PlayFabLoginTypes, None, DeviceId, Facebook, Google, Steam)

enum class PlayFabPlayerTags { HalvicGames, Moderator, WelcomePackBuyer, Supporter, StoreOpened };
VORLAN_DESCRIBE_ENUM(PlayFabPlayerTags, HalvicGames, Moderator, WelcomePackBuyer, Supporter, StoreOpened)
std::string TagText(PlayFabPlayerTags tag);  // as profiles hold it

// The player who is logged in, as far as the game knows him. Each log-in begins a new record.
class PlayFabAccount {
public:
    static PlayFabAccount& Instance();  // the session's own; an empty one before there is a session

    std::string PlayFabId;
    std::optional<accounts::UserAccountInfo> AccountInfo;
    std::optional<accounts::PlayerProfileModel> PlayerProfile;
    PlayFabLoginTypes LoginType = PlayFabLoginTypes::None;
    vorlan::LeaderboardData LeaderboardData;
    PlayerTitleData TitleData;
    PlayerTitleReadOnlyData ReadOnlyTitleData;
    std::optional<std::map<std::string, int>> Balance;  // by the currency's code; none before they have come
    bool InventoryRetrieved = false;                    // from the service, not from the device
    std::optional<PlayFabAccountCharacters::Characters> CharactersToLoad;  // none before they are listed
    bool ChallengesLoaded = false;
    bool isBanned = false;  // a log-in was refused

    bool CharactersFullyLoaded() const { return CharactersToLoad && CharactersToLoad->empty(); }  // with their levels
    bool HasLoaded(const PlayFabAccountCharacters::Character& character) const;  // with his level and his rating
    bool FacebookLinked() const { return AccountInfo && AccountInfo->FacebookInfo; }
    bool GoogleLinked() const { return AccountInfo && AccountInfo->GoogleInfo; }
    bool UsernameLinked() const { return AccountInfo && !AccountInfo->Username.empty(); }
    bool IsBanned() const { return isBanned || (AccountInfo && AccountInfo->TitleInfo.isBanned); }
    bool HasTag(PlayFabPlayerTags tag) const;
    bool IsSupporter() const { return HasTag(PlayFabPlayerTags::Supporter); }
    uint32_t TotalValueToDateInUSD() const { return PlayerProfile ? PlayerProfile->TotalValueToDateInUSD : 0; }
    bool AdvertisementsDisabled() const;

    int VorlanCoins() const { return BalanceOf(accounts::VorlanCoins); }
    int SilverCoins() const { return BalanceOf(accounts::SilverCoins); }
    int BalanceOf(const std::string& currency) const;
    void UpdateBalance(const std::string& currency, int amount);  // nothing before the balances have come

    // What the device remembers until the service has answered.
    PlayFabAccountInventory& Inventory() const;
    PlayFabAccountCharacters& CharacterInfo() const;
    void StoreInventory() const;
    void StoreCharacters() const;

    // Whose things the device remembers. Those of another player are forgotten with him.
    static std::string LastPlayer();
    static void SetLastPlayer(const std::string& playFabId);

private:
    mutable std::optional<PlayFabAccountInventory> inventory;
    mutable std::optional<PlayFabAccountCharacters> characterInfo;
};

}  // namespace vorlan
