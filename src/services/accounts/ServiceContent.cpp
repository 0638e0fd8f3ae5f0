/*
 * Reads the authored files of one folder into records when a ServiceContent is built, then answers
 * lookups by item id from maps kept in memory. The constructor goes from rules, news, talents and
 * title data to the catalogue, stores and tables, and hands itself to CheckContent last. The
 * lookup methods afterwards only read what was filled there.
 */
#include "services/accounts/ServiceContent.h"

#include "base/Files.h"
#include "services/accounts/Rules.h"
#include "services/accounts/ServiceContentChecks.h"

namespace vorlan::accounts {
namespace {

struct AuthoredCatalog {
    std::string CatalogVersion;
    std::vector<CatalogItem> Items;
};
VORLAN_DESCRIBE(AuthoredCatalog, (), (CatalogVersion, Items))

}  // namespace

static JsonDocument ReadFile(const std::filesystem::path& folder, const char* name) {
    const auto path = folder / name;
    const auto text = ReadTextFile(path);
    if (!text) throw JsonError(path.string() + " can't be read");
    JsonDocument document = ParseJson(path.string(), *text);
    document.RefuseUnknownKeys = true;
    return document;
}

// Title data have an entry for each build environment. Authors write one alone when it serves all.
static boost::json::value ForAllEnvironments(const boost::json::object& record) {
    const boost::json::value* config = record.if_contains("Config");
    // Only the first entry decides. A record with an empty Config, or one whose first entry lacks
    // Env, counts as written once and is wrapped whole.
    const bool namesThem = config && config->is_array() && !config->get_array().empty() &&
                           config->get_array().front().is_object() &&
                           config->get_array().front().get_object().contains("Env");
    if (namesThem) return record;
    boost::json::array entries;
    for (const char* environment : {"Development", "Production"}) {
        boost::json::object entry{{"Env", environment}};
        // insert leaves keys that are already there alone, so Env keeps the name from the loop.
        // {"A": 1} ends as a Config of two entries, each with its own Env and A = 1.
        entry.insert(record.begin(), record.end());
        entries.push_back(std::move(entry));
    }
    return boost::json::object{{"Config", std::move(entries)}};
}

ServiceContent::ServiceContent(
    const std::filesystem::path& folder, const std::map<std::string, std::string>& moreTitleData) {
    ReadJson(JsonPlace(ReadFile(folder, RulesFile)), Rules);
    ReadJson(JsonPlace(ReadFile(folder, NewsFile)), News);
    // The talents lie beside the folder: content/services leads to content/characters. A trailing
    // slash in `folder` would make parent_path return content/services itself.
    Talents = TalentTree::Read(folder.parent_path() / "characters/talents.asset.json");
    ReadTitleData(folder);
    // Follows ReadTitleData, so the balances from the rules replace an authored text under this
    // key. The caller's entries come after both and win over them.
    TitleData["STARTING_BALANCES"] = ToJsonText(Rules.StartingBalances);
    for (const auto& [key, text] : moreTitleData) TitleData[key] = text;

    AuthoredCatalog catalog;
    ReadJson(JsonPlace(ReadFile(folder, CatalogueFile)), catalog);
    CatalogVersion = catalog.CatalogVersion;
    Catalog = std::move(catalog.Items);
    // `items` points into Catalog, so the vector must not grow or be replaced from here on. A
    // copied object would point into the old one's vector, hence the deleted copy constructor.
    for (const CatalogItem& item : Catalog) {
        Require(items.emplace(item.ItemId, &item).second, CatalogueFile, item.ItemId, "there are two of it");
        customData[item.ItemId] = ReadAuthoredText<CatalogItemCustomData>(CatalogueFile, item.ItemId, item.CustomData);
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
    CheckContent(*this);
}

const CatalogItem* ServiceContent::FindItem(const std::string& id) const {
    const auto found = items.find(id);
    return found == items.end() ? nullptr : found->second;
}

const CatalogItemCustomData& ServiceContent::CustomData(const std::string& id) const {
    // One shared empty record lets an unknown id return a reference, so callers need no null test.
    static const CatalogItemCustomData none;
    const auto found = customData.find(id);
    return found == customData.end() ? none : found->second;
}

CatalogItemLevel ServiceContent::Rarity(const std::string& id) const {
    // Unlike CustomData, this lookup gives null for an unknown id, which keeps it apart from an
    // item with empty data.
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
        const auto holder = ReadAuthoredText<EnvironmentConfigHolder<Record>>(TitleFile, key, TitleData[key]);
        const Record* found = holder.GetEnvironmentConfig(environment);
        Require(found, TitleFile, key, "there is no entry for " + std::string(EnumName(environment)));
        // Copied, because `found` points into `holder`, which ends with this call.
        record = *found;
    };
    for (const auto environment : {BuildEnvironment::Development, BuildEnvironment::Production}) {
        // Creates the entry, so that Has and For find both environments once loading is done.
        Configuration& configuration = configurations[environment];
        read("CHARACTER_LEVEL_CONFIG", environment, configuration.Levels);
        read("CHARACTER_SCULPTURE_CONFIG", environment, configuration.Sculptures);
        read("UNLOCKABLE_CONTENT", environment, configuration.UnlockableContent);
        read("STORE_CONFIG", environment, configuration.Store);
        read("RANKED_CONFIG", environment, configuration.Ranked);
    }
}

}  // namespace vorlan::accounts
