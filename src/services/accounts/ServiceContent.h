#pragma once

#include "services/accounts/Records.h"
#include "services/accounts/Talents.h"

#include <filesystem>

namespace vorlan::accounts {

// What only the service knows of its own rules, from rules.service.json.
struct WeightedItem {
    std::string ItemId;
    int32_t Weight = 0;
};
VORLAN_DESCRIBE(WeightedItem, (), (ItemId, Weight))

struct MatchRewardRules {
    float SilverCoinsBase = 0;
    int32_t RandomMinAppender = 0;  // both ends are possible
    int32_t RandomMaxAppender = 0;
    float RankedMultiplier = 1;
    float LossMultiplier = 1;
    int32_t SecondsBetween = 0;  // two payments
    // An operator's own folder may be older than these: it goes on as if he had taken ours. Who writes 0 means it.
    int32_t SecondsForFullPay = 120;  // who has fought for less gets less silver, or losing on purpose would pay best
    static constexpr int64_t MatchesAtOnce = 20;  // that a device may tell of after it couldn't for a while
    int32_t RankedMatchesPerDay = 200;
    int32_t UnrankedMatchesPerDay = 120;
    int32_t UnseenMatchesPerDay = 40;  // of those, that no room service has told of
    int32_t ChestSlots = 0;
    float ChestChanceAfterLoss = 0;
    std::vector<WeightedItem> Chests;
    std::string FirstChest;  // in place of them all, in so many of a player's first matches
    int32_t FirstMatches = 0;
};
VORLAN_DESCRIBE(MatchRewardRules, (),
    (SilverCoinsBase, RandomMinAppender, RandomMaxAppender, RankedMultiplier, LossMultiplier, SecondsBetween,
        SecondsForFullPay, RankedMatchesPerDay, UnrankedMatchesPerDay, UnseenMatchesPerDay, ChestSlots,
        ChestChanceAfterLoss, Chests, FirstChest, FirstMatches))

struct CoinLimit {  // of what a client may add by itself
    int32_t PerCall = 0;
    int32_t PerDay = 0;
};
VORLAN_DESCRIBE(CoinLimit, (), (PerCall, PerDay))

struct ServiceRules {
    std::string TitleId;
    std::map<std::string, int32_t> StartingBalances;  // names every currency
    std::map<std::string, CoinLimit> CoinLimits;
    MatchRewardRules MatchReward;
    int32_t HighestMatchExperience = 0;
    int32_t TalentTreeResetPrice = 0;           // in silver coins
    std::string DefaultCharacter;               // everybody has it
    std::vector<std::string> LessonCharacters;  // the lessons give one of them
    std::vector<std::string> TutorialChests;
    std::string AllCharactersItemId;
    std::string EmptyStoreItemId;
    std::vector<std::string> SoldOnce;  // items that leave their store once bought
    std::string GlobalStatistic;
    std::vector<std::string> RegionStatistics;
    int32_t Season = 0;
    std::string ReferenceAccount;  // always last in the global ranking, so that its place tells how many are ranked
    std::vector<std::string> ChatChannels;  // in which everybody may talk to everybody
};
VORLAN_DESCRIBE(ServiceRules, (),
    (TitleId, StartingBalances, CoinLimits, MatchReward, HighestMatchExperience, TalentTreeResetPrice, DefaultCharacter,
        LessonCharacters, TutorialChests, AllCharactersItemId, EmptyStoreItemId, SoldOnce, GlobalStatistic,
        RegionStatistics, Season, ReferenceAccount, ChatChannels))

// The parts of title data that the service itself goes by.
struct Configuration {
    CharacterLevelUpConfiguration Levels;
    CharacterSculpturesConfiguration Sculptures;
    accounts::UnlockableContent UnlockableContent;
    TitleDataStoreConfig Store;
    RankedConfig Ranked;
};

// Everything authored in content/services, and the fighters' talents beside it. A wrong entry is refused with its file, key
// and reason.
class ServiceContent {
public:
    // `moreTitleData` is what only the running server knows.
    explicit ServiceContent(
        const std::filesystem::path& folder, const std::map<std::string, std::string>& moreTitleData = {});
    ServiceContent(const ServiceContent&) = delete;

    std::string CatalogVersion;
    std::vector<CatalogItem> Catalog;
    std::map<std::string, GetStoreItemsResult> Stores;
    std::map<std::string, RandomResultTableListing> Tables;
    std::map<std::string, std::string> TitleData;
    std::vector<TitleNewsItem> News;  // the newest first
    ServiceRules Rules;
    TalentTree Talents;

    const CatalogItem* FindItem(const std::string& id) const;
    const CatalogItemCustomData& CustomData(const std::string& id) const;  // empty for an unknown item
    CatalogItemLevel Rarity(const std::string& id) const;
    bool IsChest(const CatalogItem& item) const { return item.Container.has_value(); }
    bool IsCharacter(const std::string& id) const;
    bool IsCurrency(const std::string& code) const { return Rules.StartingBalances.contains(code); }

    bool Has(BuildEnvironment environment) const { return configurations.contains(environment); }
    const Configuration& For(BuildEnvironment environment) const { return configurations.at(environment); }

private:
    void ReadTitleData(const std::filesystem::path& folder);

    std::map<std::string, const CatalogItem*> items;
    std::map<std::string, CatalogItemCustomData> customData;
    std::map<BuildEnvironment, Configuration> configurations;
};

}  // namespace vorlan::accounts
