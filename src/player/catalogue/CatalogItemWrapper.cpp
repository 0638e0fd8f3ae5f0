/*
 * Turns the service's catalogue into shared wrappers and answers what a shop or inventory screen
 * asks of an item. CreateCatalog builds a wrapper for each item, and its constructor parses the
 * designers' text once. Names and texts then come from the localization, ownership from the
 * player's account, and chest contents, keys and draw tables from StoreManager by id. The
 * catalogue must therefore stand in StoreManager::catalogData before a chest is asked what it
 * holds.
 */
#include "player/catalogue/CatalogItemWrapper.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "base/JsonText.h"
#include "engine/objects/AssetLibrary.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/store/StoreManager.h"
#include "services/accounts/Rules.h"

#include <algorithm>
#include <limits>

namespace vorlan {

int CatalogItemContainerResultTable::Order() const {
    // A level's enum value is its place, so a table without a level gets the largest int and sorts
    // behind them all.
    const auto level = StoreManager::LevelOfTable(ResultTable.TableId);
    return level ? int(*level) : std::numeric_limits<int>::max();
}

static std::optional<CatalogItemCustomData> ReadCustomData(const accounts::CatalogItem& item) {
    if (item.CustomData.empty()) return std::nullopt;
    return ParseRecord<CatalogItemCustomData>(item.ItemId, item.CustomData);
}

// CustomData is read from the member, since the parameter has been moved from by then. This relies
// on catalogItem being declared before CustomData in the class.
CatalogItemWrapper::CatalogItemWrapper(accounts::CatalogItem item)
    : catalogItem(std::move(item)), CustomData(ReadCustomData(catalogItem)) {}

// Dots in the id become underscores before the lookup, so "hat.red" is sought as "hat_red". An
// empty fallback gives an empty text without any lookup: what the service leaves blank stays
// blank, even if a translation exists.
static std::string Translated(std::string key, const std::string& otherwise, std::string_view section = "catalogue") {
    std::ranges::replace(key, '.', '_');
    return otherwise.empty() ? "" : LocalizationManager::GetLocalizedValueWithPrefix(section, key, otherwise);
}

std::string CatalogItemWrapper::DisplayName() const { return Translated(ItemId(), catalogItem.DisplayName); }

// Of nothing but sculptures and chests can there be more than one.
std::string CatalogItemWrapper::NameFor(int amount) const {
    // Any amount but 1 takes the plural, 0 too. A sculpture whose fighter is known is named after
    // him; the rest look in "store.several" and fall back on the single name.
    if (amount == 1) return DisplayName();
    const CharacterConfig* whose = CustomData && CustomData->IsSculpture() ? CustomData->CharacterConfig() : nullptr;
    if (!whose) return Translated(ItemId(), DisplayName(), "store.several");
    return LocalizationManager::FormatLocalizedValue("store.sculptures_of", {whose->CharacterDisplayName()});
}

std::string CatalogItemWrapper::Description() const { return Translated(ItemId() + "_text", catalogItem.Description); }

std::string CatalogItemWrapper::Information() const {
    return CustomData ? Translated(ItemId() + "_information_text", CustomData->ItemInformation) : "";
}

// Goes by the id alone, so it also answers for items without CustomData, unlike
// CustomData->IsCharacter().
bool CatalogItemWrapper::IsCharacter() const { return PlayFabManager::IsCharacter(ItemId()); }

bool CatalogItemWrapper::ItemPurchable() const {
    const PlayFabAccountInventory& inventory = PlayFabAccount::Instance().Inventory();
    // The rule itself lies in accounts::IsPurchasable; the lambda only tells it which ids the
    // player owns.
    return accounts::IsPurchasable(catalogItem, [&](const std::string& id) { return inventory.ContainsItem(id); });
}

bool CatalogItemWrapper::IsSculptureTooMany() const {
    const CharacterConfig* character =
        CustomData && CustomData->IsSculpture() ? CustomData->CharacterConfig() : nullptr;
    return character && character->HasMaxStarsUnlocked();
}

bool CatalogItemWrapper::AlreadyBought() const {
    const PlayFabManager* backend = PlayFabManager::Instance();
    // Owning the item that stands for all characters counts as owning each character, though the
    // character's own id isn't in the inventory. Without a backend its id is unknown and this
    // reason drops out.
    const bool isWithAllCharacters = backend && CustomData && CustomData->IsCharacter() &&
                                     PlayFabAccount::Instance().Inventory().ContainsItem(backend->allCharactersItemId);
    return !ItemPurchable() || isWithAllCharacters || IsSculptureTooMany();
}

std::shared_ptr<const CatalogItemInventoryWrapper> CatalogItemWrapper::InventoryItem() const {
    return PlayFabAccount::Instance().Inventory().GetInventoryItem(ItemId());
}

int CatalogItemWrapper::InventoryAmount() const {
    const auto owned = InventoryItem();
    return owned ? owned->Amount : 0;
}

const CatalogItemLevelConfig* CatalogItemWrapper::LevelConfig() const {
    // An item without CustomData looks like a Common one.
    return StoreManager::GetItemLevelConfig(CustomData ? CustomData->ItemLevel() : CatalogItemLevel::Common);
}

Ref<Sprite> CatalogItemWrapper::ItemImage() const {
    return AssetLibrary::Current().Load<Sprite>(catalogItem.ItemImageUrl);
}

Ref<Template> CatalogItemWrapper::GetTemplate() const {
    if (!catalogItem.ItemClass.empty()) return AssetLibrary::Current().Load<Template>(catalogItem.ItemClass);
    LogWarning("Trying to retrieve linked SceneObject while ItemClass is null of item: {0}", ItemId());
    return nullptr;
}

std::vector<CatalogData::Item> CatalogItemWrapper::ItemContents() const {
    std::vector<CatalogData::Item> items;
    if (!catalogItem.Container) return items;
    // Ids that the catalogue doesn't know are skipped, while repeated ones stay: a chest listing a
    // hat twice gives two hats.
    for (const std::string& id : catalogItem.Container->ItemContents)
        if (CatalogData::Item item = StoreManager::catalogData.Find(id)) items.push_back(std::move(item));
    return items;
}

CatalogData::Item CatalogItemWrapper::KeyItem() const {
    return catalogItem.Container ? StoreManager::catalogData.Find(catalogItem.Container->KeyItemId) : nullptr;
}

std::vector<CatalogItemContainerResultTable> CatalogItemWrapper::ResultTables() const {
    std::vector<CatalogItemContainerResultTable> tables;
    if (!catalogItem.Container) return tables;
    // Repeats of a table are counted in one entry: "a", "b", "a" gives a with 2 and b with 1. Ids
    // missing from RandomResultTables are left out.
    for (const std::string& id : catalogItem.Container->ResultTableContents) {
        auto known = std::ranges::find(tables, id, [](const auto& table) { return table.ResultTable.TableId; });
        if (known != tables.end()) ++known->TimesInsideContainer;
        else if (const auto found = StoreManager::RandomResultTables.find(id);
            found != StoreManager::RandomResultTables.end())
            tables.push_back({1, found->second});
    }
    return tables;
}

vorlan::CharacterConfig* CatalogItemInventoryWrapper::CharacterConfig() const {
    // Asks by the id of the owned instance, not of the catalogue item, so ItemInstance must be
    // filled in first.
    return VorlanManager::GetCharacterConfigUsingItemId(ItemInstance.ItemId);
}

CatalogData::Item CatalogData::Find(std::string_view itemId) const {
    const auto found = Catalog.find(itemId);
    return found == Catalog.end() ? nullptr : found->second;
}

CatalogData CatalogData::CreateCatalog(const std::vector<accounts::CatalogItem>& catalogItems) {
    CatalogData data;
    for (const accounts::CatalogItem& item : catalogItems) {
        try {
            // The wrapper is built before anything is stored, so an item whose text can't be
            // parsed leaves no trace in the three collections, which share one wrapper per item.
            const Item wrapper = std::make_shared<CatalogItemWrapper>(item);
            // The first item with an id wins; a later duplicate enters neither the list nor the
            // types.
            if (!data.Catalog.emplace(item.ItemId, wrapper).second) continue;
            data.Items.push_back(wrapper);
            if (wrapper->CustomData) data.CatalogByItemType[wrapper->CustomData->ItemType()].push_back(wrapper);
        } catch (const JsonError& error) {  // one bad item takes nothing from the others
            LogError("An item of the catalogue is left out: {0}", error.what());
        }
    }
    return data;
}

}  // namespace vorlan
