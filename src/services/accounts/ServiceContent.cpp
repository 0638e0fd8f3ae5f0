#include "services/accounts/ServiceContent.h"

#include "base/Files.h"
#include "base/JsonText.h"
#include "services/accounts/Rules.h"

#include <algorithm>
#include <set>

namespace vorlan::accounts {
namespace {

constexpr int DeepestTable = 8;

JsonDocument ReadFile(const std::filesystem::path& folder, const char* name) {
    const auto path = folder / name;
    const auto text = ReadTextFile(path);
    if (!text) throw JsonError(path.string() + " can't be read");
    JsonDocument document = ParseJson(path.string(), *text);
    document.RefuseUnknownKeys = true;
    return document;
}

template <class Record>
Record ReadRecord(const std::string& name, const std::string& text) {
    Record record;
    if (text.empty()) return record;
    JsonDocument document = ParseJson(name, text);
    document.RefuseUnknownKeys = true;
    ReadJson(JsonPlace(document), record);
    return record;
}

// Stops the start with the file, the key and the reason.
void Require(bool isGood, const char* file, const std::string& key, const std::string& reason) {
    if (!isGood) throw JsonError(std::string(file) + ": " + key + ": " + reason);
}

template <class E>
bool IsName(const std::string& name) {
    E value{};
    return EnumFromName(std::string_view(name), value);
}

// Title data have an entry for each build environment. Authors write one alone when it serves all.
boost::json::value ForAllEnvironments(const boost::json::object& record) {
    const boost::json::value* config = record.if_contains("Config");
    const bool namesThem = config && config->is_array() && !config->get_array().empty() &&
                           config->get_array().front().is_object() &&
                           config->get_array().front().get_object().contains("Env");
    if (namesThem) return record;
    boost::json::array entries;
    for (const char* environment : {"Development", "Production"}) {
        boost::json::object entry{{"Env", environment}};
        entry.insert(record.begin(), record.end());
        entries.push_back(std::move(entry));
    }
    return boost::json::object{{"Config", std::move(entries)}};
}

constexpr const char *CatalogueFile = "catalogue.service.json", *StoresFile = "stores.service.json",
                     *TablesFile = "tables.service.json", *TitleFile = "title.service.json",
                     *RulesFile = "rules.service.json", *NewsFile = "news.service.json";

struct AuthoredCatalog {
    std::string CatalogVersion;
    std::vector<CatalogItem> Items;
};
VORLAN_DESCRIBE(AuthoredCatalog, (), (CatalogVersion, Items))

}  // namespace

ServiceContent::ServiceContent(
    const std::filesystem::path& folder, const std::map<std::string, std::string>& moreTitleData) {
    ReadJson(JsonPlace(ReadFile(folder, RulesFile)), Rules);
    ReadJson(JsonPlace(ReadFile(folder, NewsFile)), News);
    Talents = TalentTree::Read(folder.parent_path() / "characters/talents.asset.json");
    ReadTitleData(folder);
    TitleData["STARTING_BALANCES"] = ToJsonText(Rules.StartingBalances);
    for (const auto& [key, text] : moreTitleData) TitleData[key] = text;

    AuthoredCatalog catalog;
    ReadJson(JsonPlace(ReadFile(folder, CatalogueFile)), catalog);
    CatalogVersion = catalog.CatalogVersion;
    Catalog = std::move(catalog.Items);
    for (const CatalogItem& item : Catalog) {
        Require(items.emplace(item.ItemId, &item).second, CatalogueFile, item.ItemId, "there are two of it");
        customData[item.ItemId] =
            ReadRecord<CatalogItemCustomData>(std::string(CatalogueFile) + ": " + item.ItemId, item.CustomData);
    }

    std::vector<GetStoreItemsResult> stores;
    ReadJson(JsonPlace(ReadFile(folder, StoresFile)), stores);
    for (GetStoreItemsResult& store : stores) {
        store.CatalogVersion = CatalogVersion;
        Stores[store.StoreId] = std::move(store);
    }
    std::vector<RandomResultTableListing> tables;
    ReadJson(JsonPlace(ReadFile(folder, TablesFile)), tables);
    for (RandomResultTableListing& table : tables) {
        table.CatalogVersion = CatalogVersion;
        Tables[table.TableId] = std::move(table);
    }
    CheckCatalog();
    CheckStores();
    CheckTables();
    CheckRules();
}

const CatalogItem* ServiceContent::FindItem(const std::string& id) const {
    const auto found = items.find(id);
    return found == items.end() ? nullptr : found->second;
}

const CatalogItemCustomData& ServiceContent::CustomData(const std::string& id) const {
    static const CatalogItemCustomData none;
    const auto found = customData.find(id);
    return found == customData.end() ? none : found->second;
}

CatalogItemLevel ServiceContent::Rarity(const std::string& id) const {
    return RarityOf(CustomData(id), [this](const std::string& other) -> const CatalogItemCustomData* {
        const auto found = customData.find(other);
        return found == customData.end() ? nullptr : &found->second;
    });
}

bool ServiceContent::IsCharacter(const std::string& id) const {
    return CustomData(id).Type == EnumName(CatalogItemType::Character);
}

void ServiceContent::ReadTitleData(const std::filesystem::path& folder) {
    const JsonDocument document = ReadFile(folder, TitleFile);
    for (const auto& [key, value] : JsonPlace(document).Object()) {
        Require(value.is_string() || value.is_object(), TitleFile, key, "expected a text or a record");
        TitleData[key] = value.is_string() ? std::string(value.get_string())
                                           : boost::json::serialize(ForAllEnvironments(value.get_object()));
    }
    const auto read = [&]<class Record>(const char* key, BuildEnvironment environment, Record& record) {
        const std::string name = std::string(TitleFile) + ": " + key;
        const auto holder = ReadRecord<EnvironmentConfigHolder<Record>>(name, TitleData[key]);
        const Record* found = holder.GetEnvironmentConfig(environment);
        Require(found, TitleFile, key, "there is no entry for " + std::string(EnumName(environment)));
        record = *found;
    };
    for (const auto environment : {BuildEnvironment::Development, BuildEnvironment::Production}) {
        Configuration& configuration = configurations[environment];
        read("CHARACTER_LEVEL_CONFIG", environment, configuration.Levels);
        read("CHARACTER_SCULPTURE_CONFIG", environment, configuration.Sculptures);
        read("UNLOCKABLE_CONTENT", environment, configuration.UnlockableContent);
        read("STORE_CONFIG", environment, configuration.Store);
        read("RANKED_CONFIG", environment, configuration.Ranked);
    }
}

void ServiceContent::CheckCatalog() const {
    for (const CatalogItem& item : Catalog) {
        const CatalogItemCustomData& data = CustomData(item.ItemId);
        const auto require = [&](bool isGood, const std::string& reason) {
            Require(isGood, CatalogueFile, item.ItemId, reason);
        };
        require(data.Type.empty() || IsName<CatalogItemType>(data.Type), "there is no type " + data.Type);
        require(data.Level.empty() || IsName<CatalogItemLevel>(data.Level), "there is no rarity " + data.Level);
        require(data.SculptureItemId.empty() || FindItem(data.SculptureItemId), "its sculpture isn't in the catalogue");
        require(!IsCharacter(item.ItemId) || FindItem("sculpture." + item.ItemId), "it has no sculpture");
        for (const auto& [code, price] : item.VirtualCurrencyPrices)
            require(IsCurrency(code), "there is no currency " + code);

        if (item.Bundle) {
            for (const std::string& id : item.Bundle->BundledItems)
                require(FindItem(id) && !FindItem(id)->Bundle, id + " can't be in a bundle");
            for (const auto& [code, amount] : item.Bundle->BundledVirtualCurrencies)
                require(IsCurrency(code), "there is no currency " + code);
            const auto& coins = item.Bundle->BundledVirtualCurrencies;
            require(
                data.Amount == 0 || (coins.size() == 1 && int64_t(coins.begin()->second) == data.Amount + data.Bonus),
                "Amount and Bonus show something else than arrives");
        }
        if (!item.Container) continue;
        require(item.IsStackable, "a chest that doesn't stack can be bought only once");
        for (const std::string& id : item.Container->ItemContents) require(FindItem(id), "there is no item " + id);
        for (const std::string& id : item.Container->ResultTableContents)
            require(Tables.contains(id), "there is no table " + id);
        for (const auto& stack : data.Container.Currencies)
            require(IsCurrency(stack.Currency) && 0 <= stack.From && stack.From <= stack.To,
                "it holds an impossible amount of coins");
        for (const auto& stack : data.Container.Rarities)
            require(IsName<CatalogItemLevel>(stack.Rarity) && 0 < stack.From && stack.From <= stack.To,
                "it holds an impossible amount of items");
    }
}

void ServiceContent::CheckStores() const {
    for (const auto& [id, store] : Stores) {
        ReadRecord<StoreCustomData>(std::string(StoresFile) + ": " + id, store.MarketingData.Metadata);
        std::set<std::string> sold;
        for (const StoreItem& entry : store.Store) {
            const std::string key = id + ": " + entry.ItemId;
            Require(FindItem(entry.ItemId), StoresFile, key, "it isn't in the catalogue");
            Require(sold.insert(entry.ItemId).second, StoresFile, key, "it is sold twice");
            Require(!entry.VirtualCurrencyPrices.empty(), StoresFile, key, "it has no price");
            for (const auto& [code, price] : entry.VirtualCurrencyPrices)
                Require(IsCurrency(code) && price < 1'000'000'000, StoresFile, key, "nobody can pay that price");
            const auto data = ReadRecord<StoreItemCustomData>(std::string(StoresFile) + ": " + key, entry.CustomData);
            Require(data.SpecialOfferInfo.StartTime.empty() || ParseTime(data.SpecialOfferInfo.StartTime), StoresFile,
                key, "its offer never begins");
            Require(data.LinkedSaleItemId.empty() ||
                        std::ranges::count(store.Store, data.LinkedSaleItemId, &StoreItem::ItemId),
                StoresFile, key, "the store doesn't sell what it becomes while on sale");
        }
    }
}

void ServiceContent::CheckTables() const {
    const auto require = [](bool isGood, const std::string& id, const std::string& reason) {
        Require(isGood, TablesFile, id, reason);
    };
    const std::function<void(const std::string&, int)> check = [&](const std::string& id, int depth) {
        require(depth < DeepestTable, id, "the tables lead in a circle, or too deep");
        const auto table = Tables.find(id);
        require(table != Tables.end() && !table->second.Nodes.empty(), id, "there is no such table, or nothing in it");
        for (const ResultTableNode& node : table->second.Nodes) {
            require(node.Weight > 0, id, node.ResultItem + " is never drawn");
            if (node.ResultItemType == ResultTableNodeType::TableId) check(node.ResultItem, depth + 1);
            else require(FindItem(node.ResultItem), id, "there is no item " + node.ResultItem);
        }
    };
    for (const auto& [id, table] : Tables) check(id, 0);
}

void ServiceContent::CheckRules() const {
    const auto require = [](bool isGood, const std::string& key, const std::string& reason) {
        Require(isGood, RulesFile, key, reason);
    };
    for (const char* code : {SilverCoins, VorlanCoins}) {
        require(Rules.StartingBalances.contains(code), "StartingBalances", std::string(code) + " is missing");
        require(Rules.CoinLimits.contains(code), "CoinLimits", std::string(code) + " is missing");
    }
    require(IsCharacter(Rules.DefaultCharacter), "DefaultCharacter", "there is no such character");
    for (const std::string& id : Rules.LessonCharacters)
        require(IsCharacter(id), "LessonCharacters", id + " is no character");
    for (const std::string& id : Rules.TutorialChests)
        require(FindItem(id) && IsChest(*FindItem(id)), "TutorialChests", id + " is no chest");
    require(!Rules.MatchReward.Chests.empty(), "MatchReward.Chests", "there is none");
    for (const WeightedItem& chest : Rules.MatchReward.Chests)
        require(FindItem(chest.ItemId) && IsChest(*FindItem(chest.ItemId)) && chest.Weight > 0, "MatchReward.Chests",
            chest.ItemId + " can't be won");
    require(FindItem(Rules.AllCharactersItemId), "AllCharactersItemId", "there is no such item");
    require(FindItem(Rules.EmptyStoreItemId), "EmptyStoreItemId", "there is no such item");
    require(!Rules.GlobalStatistic.empty(), "GlobalStatistic", "it needs a name");
    require(
        Rules.ReferenceAccount.size() == 16, "ReferenceAccount", "it has 16 digits, so that no player gets the same");

    for (const auto& [environment, configuration] : configurations) {
        const auto& levels = configuration.Levels;
        Require(levels.LevelsPerStar > 0, TitleFile, "CHARACTER_LEVEL_CONFIG.LevelsPerStar", "it must be above 0");
        int32_t mostStars = 0;
        for (const auto rarity :
            {CatalogItemLevel::Common, CatalogItemLevel::Rare, CatalogItemLevel::Epic, CatalogItemLevel::Legendary}) {
            const auto* steps = GetSculptureConfig(configuration.Sculptures, rarity);
            const std::string key = "CHARACTER_SCULPTURE_CONFIG." + std::string(EnumName(rarity));
            Require(steps && !steps->Prices.empty(), TitleFile, key, "it is missing");
            for (int32_t star = 1; star <= int32_t(steps->Prices.size()); ++star) {
                const auto* price = GetSculpturePrice(*steps, star);
                Require(price && price->SculpturesRequired > 0, TitleFile, key,
                    "star " + std::to_string(star) + " has no price");
            }
            mostStars = std::max(mostStars, int32_t(steps->Prices.size()));
        }
        for (int32_t level = 2; level <= mostStars * levels.LevelsPerStar; ++level) {
            const auto* step = GetLevelUpConfig(levels, level);
            Require(step && IsCurrency(step->Currency) && step->Price >= 0, TitleFile, "CHARACTER_LEVEL_CONFIG.Prices",
                "level " + std::to_string(level) + " has no price");
        }
        Require(
            configuration.Store.CoinsPerGemRatio > 0, TitleFile, "STORE_CONFIG.CoinsPerGemRatio", "it must be above 0");
        for (const UnlockableItem& goal : configuration.UnlockableContent.Content) {
            Require(FindItem(goal.ItemId) && goal.Value > 0, TitleFile, "UNLOCKABLE_CONTENT",
                goal.ItemId + " can't be earned");
            Require(goal.UnlockType != UnlockableItemType::Silver, TitleFile, "UNLOCKABLE_CONTENT",
                goal.ItemId + " can't be earned with silver: only matches are counted");
        }
    }
}

}  // namespace vorlan::accounts
