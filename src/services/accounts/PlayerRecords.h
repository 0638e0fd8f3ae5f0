#pragma once

#include "services/accounts/TitleData.h"

// What the service keeps of a player.
namespace vorlan::accounts {

// Under these codes every player has a balance.
inline constexpr const char* SilverCoins = "SC";
inline constexpr const char* VorlanCoins = "QC";

struct ItemInstance {
    std::string ItemId;
    std::string ItemInstanceId;
    std::optional<int32_t> RemainingUses;     // how many there are, of items that stack
    std::vector<std::string> BundleContents;  // the items that came with a bundle
};
VORLAN_DESCRIBE(ItemInstance, (), (ItemId, ItemInstanceId, RemainingUses, BundleContents))

// Texts of a player or of a character, by key.

enum class UserDataPermission : int32_t { Private, Public };
VORLAN_DESCRIBE_ENUM(UserDataPermission, Private, Public)

struct UserDataRecord {
    std::string Value;
    UtcTime LastUpdated{};
    std::optional<UserDataPermission> Permission;
};
VORLAN_DESCRIBE(UserDataRecord, (), (Value, LastUpdated, Permission))

using UserData = std::map<std::string, UserDataRecord>;

struct CharacterResult {
    std::string CharacterId;
    std::string CharacterName;
    std::string CharacterType;  // its item in the catalogue
};
VORLAN_DESCRIBE(CharacterResult, (), (CharacterId, CharacterName, CharacterType))

struct GetCharacterDataResult {
    std::string CharacterId;
    UserData Data;
    uint32_t DataVersion = 0;
};
VORLAN_DESCRIBE(GetCharacterDataResult, (), (CharacterId, Data, DataVersion))

struct GrantCharacterToUserResult {
    std::string CharacterId;
    std::string CharacterType;
    bool Result = false;
};
VORLAN_DESCRIBE(GrantCharacterToUserResult, (), (CharacterId, CharacterType, Result))

// A character's data "CharacterLevel".
struct CharacterTitleDataLevel {
    int32_t Level = 0;
    int32_t Stars = 0;
    int32_t CurrentExperience = 0;  // towards the next level
    int32_t TotalExperience = 0;
};
VORLAN_DESCRIBE(CharacterTitleDataLevel, (), (Level, Stars, CurrentExperience, TotalExperience))

inline constexpr CharacterTitleDataLevel DefaultCharacterLevel{.Level = 1, .Stars = 1};

// A character's data "TalentTree".
struct CharacterTitleDataTalentTreeNode {
    std::string Guid;
    int32_t TotalUnlockedCount = 0;
};
VORLAN_DESCRIBE(CharacterTitleDataTalentTreeNode, (), (Guid, TotalUnlockedCount))

struct CharacterTitleDataTalentTree {
    std::optional<std::vector<CharacterTitleDataTalentTreeNode>> ClaimedNodes;  // uploaded without, the old ones stay
};
VORLAN_DESCRIBE(CharacterTitleDataTalentTree, (), (ClaimedNodes))

// A player's read-only data "General".
struct PlayerTitleReadOnlyDataGeneralChestSlot {
    std::string ItemInstanceId;
    int32_t SlotIndex = 0;
    std::string EndTime;  // empty until the timer is started
};
VORLAN_DESCRIBE(PlayerTitleReadOnlyDataGeneralChestSlot, (), (ItemInstanceId, SlotIndex, EndTime))

struct PlayerTitleReadOnlyDataGeneral {
    std::vector<PlayerTitleReadOnlyDataGeneralChestSlot> ChestSlots;
};
VORLAN_DESCRIBE(PlayerTitleReadOnlyDataGeneral, (), (ChestSlots))

// A player's read-only data "StoreInformation".
struct PlayerTitleReadOnlyDataStoreDetailedInfo {
    std::string StoreId;
    std::string BoughtAtDay;
    std::vector<std::string> ItemIds;
};
VORLAN_DESCRIBE(PlayerTitleReadOnlyDataStoreDetailedInfo, (), (StoreId, BoughtAtDay, ItemIds))

struct PlayerTitleReadOnlyDataStoreInfo {
    std::vector<PlayerTitleReadOnlyDataStoreDetailedInfo> StoreInfo;
};
VORLAN_DESCRIBE(PlayerTitleReadOnlyDataStoreInfo, (), (StoreInfo))

// Who a player is.

struct EntityKey {
    std::string Id;
    std::string Type;
};
VORLAN_DESCRIBE(EntityKey, (), (Id, Type))

struct UserTitleInfo {
    std::string DisplayName;
    bool isBanned = false;
    EntityKey TitlePlayerAccount;
};
VORLAN_DESCRIBE(UserTitleInfo, (), (DisplayName, isBanned, TitlePlayerAccount))

struct UserFacebookInfo {
    std::string FacebookId;
};
VORLAN_DESCRIBE(UserFacebookInfo, (), (FacebookId))

struct UserGoogleInfo {
    std::string GoogleId;
};
VORLAN_DESCRIBE(UserGoogleInfo, (), (GoogleId))

struct UserSteamInfo {
    std::string SteamId;
};
VORLAN_DESCRIBE(UserSteamInfo, (), (SteamId))

struct UserPrivateAccountInfo {
    std::string Email;
};
VORLAN_DESCRIBE(UserPrivateAccountInfo, (), (Email))

struct UserAccountInfo {
    std::string PlayFabId;
    std::string Username;
    UtcTime Created{};
    UserTitleInfo TitleInfo;
    std::optional<UserFacebookInfo> FacebookInfo;
    std::optional<UserGoogleInfo> GoogleInfo;
    std::optional<UserSteamInfo> SteamInfo;
    std::optional<UserPrivateAccountInfo> PrivateInfo;  // for nobody but the player
};
VORLAN_DESCRIBE(
    UserAccountInfo, (), (PlayFabId, Username, Created, TitleInfo, FacebookInfo, GoogleInfo, SteamInfo, PrivateInfo))

struct TagModel {
    std::string TagValue;
};
VORLAN_DESCRIBE(TagModel, (), (TagValue))

struct StatisticModel {
    std::string Name;
    int32_t Version = 0;  // the season, counted from 0
    int32_t Value = 0;
};
VORLAN_DESCRIBE(StatisticModel, (), (Name, Version, Value))

struct PlayerProfileModel {
    std::string PlayerId;
    std::string DisplayName;
    UtcTime Created{};
    std::string AvatarUrl;
    uint32_t TotalValueToDateInUSD = 0;
    std::vector<TagModel> Tags;
    std::vector<StatisticModel> Statistics;  // of every season
};
VORLAN_DESCRIBE(
    PlayerProfileModel, (), (PlayerId, DisplayName, Created, AvatarUrl, TotalValueToDateInUSD, Tags, Statistics))

}  // namespace vorlan::accounts
