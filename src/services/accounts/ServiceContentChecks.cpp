/*
 * Goes through loaded content and refuses it at the first entry that contradicts the rest, such as
 * an id that leads nowhere or a price in an unknown currency. CheckContent is the way in: it takes
 * catalogue items, stores, tables and rules, then the configuration of each environment. The
 * checkers change nothing and share no state but the content they are given, which must be
 * completely filled beforehand. Most wrap Require in a small lambda that fixes the file, and often
 * the key, that a refusal names.
 */
#include "services/accounts/ServiceContentChecks.h"

#include "base/ToEnum.h"
#include "services/accounts/Rules.h"
#include "services/accounts/SalesRotation.h"

#include <algorithm>
#include <set>

namespace vorlan::accounts {

// The parsed value is dropped: only whether the text names a member of Enum counts.
template <class Enum>
static bool IsName(const std::string& name) {
    Enum value{};
    return EnumFromName(std::string_view(name), value);
}

// Reads item.Bundle without a test, so it may only be called for an item that has one.
static void CheckBundle(const ServiceContent& content, const CatalogItem& item) {
    const auto require = [&](bool isGood, const std::string& reason) {
        Require(isGood, CatalogueFile, item.ItemId, reason);
    };
    for (const std::string& id : item.Bundle->BundledItems)
        require(content.FindItem(id) && !content.FindItem(id)->Bundle, id + " can't be in a bundle");
    const auto& coins = item.Bundle->BundledVirtualCurrencies;
    for (const auto& [code, amount] : coins) require(content.IsCurrency(code), "there is no currency " + code);
    const CatalogItemCustomData& shown = content.CustomData(item.ItemId);
    // An Amount of 0 shows nothing and passes. Otherwise one number has to describe the whole
    // gain, so there must be exactly one currency: Amount 500 with Bonus 50 needs 550 coins of it.
    // The size test also keeps begin() off an empty map.
    require(shown.Amount == 0 || (coins.size() == 1 && int64_t(coins.begin()->second) == shown.Amount + shown.Bonus),
        "Amount and Bonus show something else than arrives");
}

static void CheckChest(const ServiceContent& content, const CatalogItem& item) {
    const auto require = [&](bool isGood, const std::string& reason) {
        Require(isGood, CatalogueFile, item.ItemId, reason);
    };
    const CatalogItemContainerCustomData& inside = content.CustomData(item.ItemId).Container;
    require(item.IsStackable, "a chest that doesn't stack can be bought only once");
    for (const std::string& id : item.Container->ItemContents) require(content.FindItem(id), "there is no item " + id);
    // Only the table's presence matters here. What it holds is looked at when CheckContent reaches
    // the tables.
    for (const std::string& id : item.Container->ResultTableContents)
        require(content.Tables.contains(id), "there is no table " + id);
    // A range of coins may begin at 0, but one of items, below, must begin at 1 or more. So 0 to
    // 50 coins pass, while 0 to 2 items are refused.
    for (const auto& stack : inside.Currencies)
        require(content.IsCurrency(stack.Currency) && 0 <= stack.From && stack.From <= stack.To,
            "it holds an impossible amount of coins");
    for (const auto& stack : inside.Rarities)
        require(IsName<CatalogItemLevel>(stack.Rarity) && 0 < stack.From && stack.From <= stack.To,
            "it holds an impossible amount of items");
}

static void CheckItem(const ServiceContent& content, const CatalogItem& item) {
    const auto require = [&](bool isGood, const std::string& reason) {
        Require(isGood, CatalogueFile, item.ItemId, reason);
    };
    const CatalogItemCustomData& data = content.CustomData(item.ItemId);
    const bool needsSculpture = content.IsCharacter(item.ItemId);
    // Type and rarity may be left out; only a text that is there has to name a known one.
    require(data.Type.empty() || IsName<CatalogItemType>(data.Type), "there is no type " + data.Type);
    require(data.Level.empty() || IsName<CatalogItemLevel>(data.Level), "there is no rarity " + data.Level);
    require(
        data.SculptureItemId.empty() || content.FindItem(data.SculptureItemId), "its sculpture isn't in the catalogue");
    // The sculpture is found by its id, not through SculptureItemId: a character "x" needs a
    // catalogue item "sculpture.x", even if its custom data name another one.
    require(!needsSculpture || content.FindItem("sculpture." + item.ItemId), "it has no sculpture");
    for (const auto& [code, price] : item.VirtualCurrencyPrices)
        require(content.IsCurrency(code), "there is no currency " + code);
    // Both tests are made independently, so an item that is a bundle and a container has to
    // satisfy both checkers.
    if (item.Bundle) CheckBundle(content, item);
    if (item.Container) CheckChest(content, item);
}

static void CheckOffer(const ServiceContent& content, const GetStoreItemsResult& store, const StoreItem& offer) {
    const std::string key = store.StoreId + ": " + offer.ItemId;
    const auto require = [&](bool isGood, const std::string& reason) { Require(isGood, StoresFile, key, reason); };
    require(content.FindItem(offer.ItemId), "it isn't in the catalogue");
    // The count includes the offer itself, so 1 means that no other offer in this store has the
    // same item. Another store may still sell it.
    require(std::ranges::count(store.Store, offer.ItemId, &StoreItem::ItemId) == 1, "it is sold twice");
    require(!offer.VirtualCurrencyPrices.empty(), "it has no price");
    // The limit itself is refused: 999,999,999 is the highest price that passes.
    for (const auto& [code, price] : offer.VirtualCurrencyPrices)
        require(content.IsCurrency(code) && price < 1'000'000'000, "nobody can pay that price");
    const auto data = ReadAuthoredText<StoreItemCustomData>(StoresFile, key, offer.CustomData);
    const std::string& start = data.SpecialOfferInfo.StartTime;
    require(start.empty() || ParseTime(start), "its offer never begins");
    // The linked item has to be in this same store; being in the catalogue isn't enough. Any count
    // above 0 turns into true.
    require(data.LinkedSaleItemId.empty() || std::ranges::count(store.Store, data.LinkedSaleItemId, &StoreItem::ItemId),
        "the store doesn't sell what it becomes while on sale");
}

// Follows nested tables depth first. A refusal names the table where the walk stopped, which may
// lie deeper than the one it began with.
static void CheckTable(const ServiceContent& content, const std::string& id, int depth = 0) {
    constexpr int DeepestTable = 8;
    const auto require = [&](bool isGood, const std::string& reason) { Require(isGood, TablesFile, id, reason); };
    // Must come before the recursion below, as nothing remembers which tables were visited. Depths
    // 0 to 7 pass, so eight tables may hang in a chain and a ninth is refused. Two tables that
    // name each other reach depth 8 and end here instead of recursing forever.
    require(depth < DeepestTable, "the tables lead in a circle, or too deep");
    const auto table = content.Tables.find(id);
    require(table != content.Tables.end() && !table->second.Nodes.empty(), "there is no such table, or nothing in it");
    for (const ResultTableNode& node : table->second.Nodes) {
        // With at least one node and no weight of 0 or less, a draw by weight has something to
        // pick from.
        require(node.Weight > 0, node.ResultItem + " is never drawn");
        // A node that isn't marked as a table is taken for an item, whatever its type.
        if (node.ResultItemType == ResultTableNodeType::TableId) CheckTable(content, node.ResultItem, depth + 1);
        else require(content.FindItem(node.ResultItem), "there is no item " + node.ResultItem);
    }
}

static void CheckRules(const ServiceContent& content) {
    const ServiceRules& rules = content.Rules;
    const auto require = [](bool isGood, const std::string& key, const std::string& reason) {
        Require(isGood, RulesFile, key, reason);
    };
    // False for an unknown id as well, so the checks below need no separate test that the item
    // exists.
    const auto isChest = [&](const std::string& id) {
        const CatalogItem* item = content.FindItem(id);
        return item && content.IsChest(*item);
    };
    // StartingBalances is also what IsCurrency goes by, so a code missing there would be no
    // currency anywhere else.
    for (const char* code : {SilverCoins, VorlanCoins}) {
        require(rules.StartingBalances.contains(code), "StartingBalances", std::string(code) + " is missing");
        require(rules.CoinLimits.contains(code), "CoinLimits", std::string(code) + " is missing");
    }
    require(content.IsCharacter(rules.DefaultCharacter), "DefaultCharacter", "there is no such character");
    for (const std::string& id : rules.LessonCharacters)
        require(content.IsCharacter(id), "LessonCharacters", id + " is no character");
    for (const std::string& id : rules.TutorialChests) require(isChest(id), "TutorialChests", id + " is no chest");
    const MatchRewardRules& reward = rules.MatchReward;
    // Testing the lower end is enough, since the upper one isn't below it. With a base of 10, an
    // appender of -10 pays 0 and passes, while -11 is refused.
    require(reward.RandomMinAppender <= reward.RandomMaxAppender &&
                reward.SilverCoinsBase + float(reward.RandomMinAppender) >= 0,
        "MatchReward.RandomMinAppender", "a match would pay an impossible amount of coins");
    require(!reward.Chests.empty(), "MatchReward.Chests", "there is none");
    for (const WeightedItem& chest : reward.Chests)
        require(isChest(chest.ItemId) && chest.Weight > 0, "MatchReward.Chests", chest.ItemId + " can't be won");
    // Needed even when FirstMatches is 0.
    require(isChest(reward.FirstChest), "MatchReward.FirstChest", "that is no chest");
    require(rules.TalentTreeResetPrice >= 0, "TalentTreeResetPrice", "it would pay whoever resets his talents");
    require(content.FindItem(rules.AllCharactersItemId), "AllCharactersItemId", "there is no such item");
    require(content.FindItem(rules.EmptyStoreItemId), "EmptyStoreItemId", "there is no such item");
    require(!rules.GlobalStatistic.empty(), "GlobalStatistic", "it needs a name");
    require(
        rules.ReferenceAccount.size() == 16, "ReferenceAccount", "it has 16 digits, so that no player gets the same");
}

// Every star and every level that a fighter can reach has its price.
static void CheckGrowth(const ServiceContent& content, const Configuration& configuration) {
    const auto require = [](bool isGood, const std::string& key, const std::string& reason) {
        Require(isGood, TitleFile, key, reason);
    };
    const auto& levels = configuration.Levels;
    // The last loop multiplies by this number. At 0 it would have no level to look at and would
    // let missing prices through.
    require(levels.LevelsPerStar > 0, "CHARACTER_LEVEL_CONFIG.LevelsPerStar", "it must be above 0");
    int32_t mostStars = 0;
    // The rarities are listed by hand, so a further one is left unchecked until it is added here.
    for (const auto rarity :
        {CatalogItemLevel::Common, CatalogItemLevel::Rare, CatalogItemLevel::Epic, CatalogItemLevel::Legendary}) {
        const auto* steps = GetSculptureConfig(configuration.Sculptures, rarity);
        const std::string key = "CHARACTER_SCULPTURE_CONFIG." + std::string(EnumName(rarity));
        require(steps && !steps->Prices.empty(), key, "it is missing");
        const auto stars = int32_t(steps->Prices.size());
        // The number of prices tells how many stars there are, and they must run from 1 without a
        // gap. Three prices mean that stars 1, 2 and 3 are each looked up.
        for (int32_t star = 1; star <= stars; ++star) {
            const auto* price = GetSculpturePrice(*steps, star);
            require(price && price->SculpturesRequired > 0, key, "star " + std::to_string(star) + " has no price");
        }
        mostStars = std::max(mostStars, stars);
    }
    // The rarity with the most stars sets the limit, as the level prices are shared by them all.
    // With 5 stars and 10 levels per star, levels 2 to 50 need a price. A level may cost 0,
    // whereas a star needs at least one sculpture.
    for (int32_t level = 2; level <= mostStars * levels.LevelsPerStar; ++level) {
        const auto* step = GetLevelUpConfig(levels, level);
        require(step && content.IsCurrency(step->Currency) && step->Price >= 0, "CHARACTER_LEVEL_CONFIG.Prices",
            "level " + std::to_string(level) + " has no price");
    }
}

static void CheckSales(const TitleDataStoreConfigDetails& sales) {
    const auto require = [](bool isKnown, const std::string& key, const std::string& name) {
        Require(isKnown, TitleFile, "STORE_CONFIG." + key, "there is no " + name);
    };
    const std::string &type = sales.StoreType, &frequency = sales.SaleDetails.Frequency;
    // The last argument is the text as authored, so the refusal quotes the name that wasn't
    // recognised.
    require(ToEnum<PlayerTitleDataStoreTypes>(type).has_value(), "StoreType", type);
    require(ToEnum<TitleDataStoreSalesFrequency>(frequency).has_value(), "Frequency", frequency);
    // No details at all pass, as there is then no day to look at.
    for (const TitleDataStoreSalesConfigDayDetails& entry : sales.SaleDetails.Details)
        require(ToEnum<DayOfWeek>(entry.DayOfWeek).has_value(), "DayOfWeek", entry.DayOfWeek);
}

static void CheckConfiguration(const ServiceContent& content, const Configuration& configuration) {
    CheckGrowth(content, configuration);
    Require(configuration.Store.CoinsPerGemRatio > 0, TitleFile, "STORE_CONFIG.CoinsPerGemRatio", "it must be above 0");
    for (const TitleDataStoreConfigDetails& sales : configuration.Store.Config) CheckSales(sales);
    for (const UnlockableItem& goal : configuration.UnlockableContent.Content) {
        // A goal of 0 or less would be reached before the first match, so it is refused along with
        // unknown items.
        Require(content.FindItem(goal.ItemId) && goal.Value > 0, TitleFile, "UNLOCKABLE_CONTENT",
            goal.ItemId + " can't be earned");
        Require(goal.UnlockType != UnlockableItemType::Silver, TitleFile, "UNLOCKABLE_CONTENT",
            goal.ItemId + " can't be earned with silver: only matches are counted");
    }
}

void CheckContent(const ServiceContent& content) {
    for (const CatalogItem& item : content.Catalog) CheckItem(content, item);
    for (const auto& [id, store] : content.Stores) {
        // The result is dropped: reading the text is itself the check. It stands outside the inner
        // loop, so a store without offers is read too.
        ReadAuthoredText<StoreCustomData>(StoresFile, id, store.MarketingData.Metadata);
        for (const StoreItem& offer : store.Store) CheckOffer(content, store, offer);
    }
    for (const auto& [id, table] : content.Tables) CheckTable(content, id);
    CheckRules(content);
    // For throws if an environment has no configuration, so ReadTitleData must have run before.
    // Both are checked whichever one is in use, so a mistake in Production already shows during
    // development.
    for (const auto environment : {BuildEnvironment::Development, BuildEnvironment::Production})
        CheckConfiguration(content, content.For(environment));
}

}  // namespace vorlan::accounts
