#pragma once

#include "base/Time.h"
#include "services/accounts/EnvironmentConfig.h"
#include "services/accounts/RankedConfig.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

// What the game is sold and levelled by: the same for every player, authored in content/services. Records whose texts
// name a rarity, a kind of item or an environment keep them as text; Rules.h and their readers parse them.
namespace vorlan::accounts {

// A record that travels as text. Authors may write it as the record itself.
struct JsonText : std::string {
    using std::string::string;
    JsonText() = default;
    JsonText(std::string text) : std::string(std::move(text)) {}
};

// The catalogue.

enum class CatalogItemType : int32_t {
    None,
    Utility,
    Character,
    Head,
    Weapon,
    Skin,
    ColorPalette,
    ParticleEffect,
    Audio,
    Emote,
    Back,
    Sculpture,
    Book,
};
VORLAN_DESCRIBE_ENUM(CatalogItemType, None, Utility, Character, Head, Weapon, Skin, ColorPalette, ParticleEffect, Audio,
    Emote, Back, Sculpture, Book)

enum class CatalogItemLevel : int32_t { Common, Rare, Epic, Legendary };  // rarity
VORLAN_DESCRIBE_ENUM(CatalogItemLevel, Common, Rare, Epic, Legendary)

struct SpecialOfferInfo {
    std::optional<int32_t> ValueAmount;
    std::string HexColor;               // of the offer's banner
    bool StartTimeFromCreated = false;  // the offer begins when the account is made
    int32_t HoursLife = 0;
};
VORLAN_DESCRIBE(SpecialOfferInfo, (), (ValueAmount, HexColor, StartTimeFromCreated, HoursLife))

struct CatalogItemContainerCurrencyStack {
    int32_t From = 0;  // both ends belong to the range
    int32_t To = 0;
    std::string Currency;
};
VORLAN_DESCRIBE(CatalogItemContainerCurrencyStack, (), (From, To, Currency))

struct CatalogItemContainerRarityStack {
    int32_t From = 0;
    int32_t To = 0;
    std::string Rarity;
};
VORLAN_DESCRIBE(CatalogItemContainerRarityStack, (), (From, To, Rarity))

struct CatalogItemContainerCustomData {
    int32_t WaitTimeToUnlockInMinutes = 0;
    std::vector<CatalogItemContainerCurrencyStack> Currencies;
    std::vector<CatalogItemContainerRarityStack> Rarities;
};
VORLAN_DESCRIBE(CatalogItemContainerCustomData, (), (WaitTimeToUnlockInMinutes, Currencies, Rarities))

struct CatalogItemBookCustomData {
    bool CanApplyOnAllLevels = false;
    bool CanApplyOnLowerLevels = false;
    int32_t Experience = 0;
};
VORLAN_DESCRIBE(CatalogItemBookCustomData, (), (CanApplyOnAllLevels, CanApplyOnLowerLevels, Experience))

struct CatalogItemCustomData {
    std::string Type;             // a CatalogItemType
    std::string Level;            // a CatalogItemLevel
    std::string SculptureItemId;  // of a character
    std::string Characters;       // "All", or names with commas between them
    int32_t SkinIndex = 0;
    int32_t ColorPaletteIndex = 0;
    std::vector<std::string> Platforms;
    std::string Version;  // the lowest of the game that offers the item
    bool AllPlatforms = false;
    std::string ItemInformation;
    bool IsBundlePack = false;
    SpecialOfferInfo SpecialOfferInformation;
    CatalogItemContainerCustomData Container;
    CatalogItemBookCustomData BookConfig;
    int32_t Amount = 0;  // of coins in a pack
    int32_t Bonus = 0;   // on top of them
};
VORLAN_DESCRIBE(CatalogItemCustomData, (),
    (Type, Level, SculptureItemId, Characters, SkinIndex, ColorPaletteIndex, Platforms, Version, AllPlatforms,
        ItemInformation, IsBundlePack, SpecialOfferInformation, Container, BookConfig, Amount, Bonus))

using Prices = std::map<std::string, uint32_t>;  // by currency

struct CatalogItemBundleInfo {
    std::vector<std::string> BundledItems;
    Prices BundledVirtualCurrencies;
};
VORLAN_DESCRIBE(CatalogItemBundleInfo, (), (BundledItems, BundledVirtualCurrencies))

struct CatalogItemContainerInfo {
    std::vector<std::string> ItemContents;
    std::string KeyItemId;
    std::vector<std::string> ResultTableContents;  // one draw for each entry
};
VORLAN_DESCRIBE(CatalogItemContainerInfo, (), (ItemContents, KeyItemId, ResultTableContents))

struct CatalogItem {
    std::string ItemId;
    std::string DisplayName;
    std::string Description;
    std::string ItemClass;
    std::string ItemImageUrl;
    JsonText CustomData;  // a CatalogItemCustomData as JSON
    Prices VirtualCurrencyPrices;
    bool IsStackable = false;
    std::optional<CatalogItemBundleInfo> Bundle;
    std::optional<CatalogItemContainerInfo> Container;
};
VORLAN_DESCRIBE(CatalogItem, (),
    (ItemId, DisplayName, Description, ItemClass, ItemImageUrl, CustomData, VirtualCurrencyPrices, IsStackable, Bundle,
        Container))

// Stores.

struct StoreItemSpecialOfferInfo {
    int32_t HoursLife = 0;
    std::string StartTime;
};
VORLAN_DESCRIBE(StoreItemSpecialOfferInfo, (), (HoursLife, StartTime))

struct StoreItemCustomData {
    bool Visible = true;
    std::vector<std::string> Env;  // shown in all when empty
    std::string LinkedSaleItemId;
    StoreItemSpecialOfferInfo SpecialOfferInfo;
};
VORLAN_DESCRIBE(StoreItemCustomData, (), (Visible, Env, LinkedSaleItemId, SpecialOfferInfo))

struct StoreItem {
    std::string ItemId;
    Prices VirtualCurrencyPrices;
    JsonText CustomData;  // a StoreItemCustomData as JSON, or empty
};
VORLAN_DESCRIBE(StoreItem, (), (ItemId, VirtualCurrencyPrices, CustomData))

struct RoulateItemPositionInfo {
    std::vector<std::string> Types;
    std::vector<std::string> Rarities;
};
VORLAN_DESCRIBE(RoulateItemPositionInfo, (), (Types, Rarities))

struct StoreRoulateData {
    bool Enabled = false;
    std::vector<RoulateItemPositionInfo> ItemPositions;
};
VORLAN_DESCRIBE(StoreRoulateData, (), (Enabled, ItemPositions))

struct StoreCustomData {
    int32_t SalePercentage = 0;
    int32_t UnreadMessageId = 0;
    std::string StoreType;  // Coins or Sales, or empty
    StoreRoulateData Roulation;
};
VORLAN_DESCRIBE(StoreCustomData, (), (SalePercentage, UnreadMessageId, StoreType, Roulation))

struct StoreMarketingModel {
    std::string DisplayName;
    std::string Description;
    JsonText Metadata;  // a StoreCustomData as JSON, or empty
};
VORLAN_DESCRIBE(StoreMarketingModel, (), (DisplayName, Description, Metadata))

// Random draws.

enum class ResultTableNodeType : int32_t { ItemId, TableId };
VORLAN_DESCRIBE_ENUM(ResultTableNodeType, ItemId, TableId)

struct ResultTableNode {
    std::string ResultItem;
    ResultTableNodeType ResultItemType = ResultTableNodeType::ItemId;
    int32_t Weight = 0;
};
VORLAN_DESCRIBE(ResultTableNode, (), (ResultItem, ResultItemType, Weight))

struct RandomResultTableListing {
    std::string CatalogVersion;
    std::string TableId;
    std::vector<ResultTableNode> Nodes;
};
VORLAN_DESCRIBE(RandomResultTableListing, (), (CatalogVersion, TableId, Nodes))

// Title data: texts by key. These hold one record for each build environment, and RANKED_CONFIG a RankedConfig.

// CHARACTER_LEVEL_CONFIG

struct CharacterLevelUpConfig {
    int32_t Level = 0;  // the one that is reached
    int32_t Price = 0;
    std::string Currency;
    int32_t ExperienceRequired = 0;
    int32_t TalentTreeTokensRewarded = 0;
};
VORLAN_DESCRIBE(CharacterLevelUpConfig, (), (Level, Price, Currency, ExperienceRequired, TalentTreeTokensRewarded))

struct CharacterLevelUpConfiguration : EnvironmentConfig {
    int32_t LevelsPerStar = 0;
    std::vector<CharacterLevelUpConfig> Prices;
};
VORLAN_DESCRIBE(CharacterLevelUpConfiguration, (EnvironmentConfig), (LevelsPerStar, Prices))

// CHARACTER_SCULPTURE_CONFIG

struct CharacterSculpturePriceConfig {
    int32_t Level = 0;  // the star that is reached; 1 unlocks the character
    int32_t SculpturesRequired = 0;
    int32_t TalentPointsOnUnlock = 0;
};
VORLAN_DESCRIBE(CharacterSculpturePriceConfig, (), (Level, SculpturesRequired, TalentPointsOnUnlock))

struct CharacterSculpturesConfig {
    std::string Type;  // a CatalogItemLevel
    std::vector<CharacterSculpturePriceConfig> Prices;
};
VORLAN_DESCRIBE(CharacterSculpturesConfig, (), (Type, Prices))

struct CharacterSculpturesConfiguration : EnvironmentConfig {
    std::vector<CharacterSculpturesConfig> Sculptures;
};
VORLAN_DESCRIBE(CharacterSculpturesConfiguration, (EnvironmentConfig), (Sculptures))

// UNLOCKABLE_CONTENT

enum class UnlockableItemType : int32_t { MatchesPlayed, MatchesWon, Silver };
VORLAN_DESCRIBE_ENUM(UnlockableItemType, MatchesPlayed, MatchesWon, Silver)

struct UnlockableItem {
    std::string ItemId;
    std::vector<std::string> Requires;  // items that must be owned before anything counts
    UnlockableItemType UnlockType = UnlockableItemType::MatchesPlayed;
    int32_t Value = 0;
};
VORLAN_DESCRIBE(UnlockableItem, (), (ItemId, Requires, UnlockType, Value))

struct UnlockableContent : EnvironmentConfig {
    std::vector<UnlockableItem> Content;
};
VORLAN_DESCRIBE(UnlockableContent, (EnvironmentConfig), (Content))

// STORE_CONFIG

struct TitleDataStoreSalesConfigDayDetails {
    std::string DayOfWeek;
    int32_t HourOfDay = 0;
    int32_t NumberOfItems = 0;
    int32_t MaxAmount = 0;  // of one item that a player may buy
};
VORLAN_DESCRIBE(TitleDataStoreSalesConfigDayDetails, (), (DayOfWeek, HourOfDay, NumberOfItems, MaxAmount))

struct TitleDataStoreSalesConfigDetails {
    std::string Frequency;  // Daily or Weekly
    std::vector<TitleDataStoreSalesConfigDayDetails> Details;
};
VORLAN_DESCRIBE(TitleDataStoreSalesConfigDetails, (), (Frequency, Details))

struct TitleDataStoreConfigDetails {
    std::string StoreType;
    TitleDataStoreSalesConfigDetails SaleDetails;
};
VORLAN_DESCRIBE(TitleDataStoreConfigDetails, (), (StoreType, SaleDetails))

struct TitleDataStoreConfig : EnvironmentConfig {
    int32_t CoinsPerGemRatio = 0;
    std::vector<TitleDataStoreConfigDetails> Config;
};
VORLAN_DESCRIBE(TitleDataStoreConfig, (EnvironmentConfig), (CoinsPerGemRatio, Config))

}  // namespace vorlan::accounts

template <>
struct vorlan::JsonFormat<vorlan::accounts::JsonText> {
    static void Read(const JsonPlace& place, accounts::JsonText& text) {
        text = place.Value().is_string() ? std::string(place.Text()) : boost::json::serialize(place.Value());
    }
    static boost::json::value Write(const accounts::JsonText& text) {
        return boost::json::value(static_cast<const std::string&>(text));
    }
};
