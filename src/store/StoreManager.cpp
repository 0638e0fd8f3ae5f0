/*
 * Fetches the stores and the chests' result tables for the player who is logged in, and keeps them
 * in static maps that the rest of the game reads. A login or a change of account starts
 * CRLoadStores, which waits for the catalogue and then goes through LoadStores to LoadStore for
 * the gem store and the others in the list. An answer replaces the store's entry in StoresData,
 * and UpdateSale then draws a new sale if one is due. The lookups return pointers into these
 * containers or null, so check them, and don't hold on to one while a store may be loaded again.
 */
#include "store/StoreManager.h"

#include "backend/PlayFabCloudScriptManager.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Preferences.h"
#include "store/catalogue/SalesRotation.h"
#include "store/screens/AbstractStoreUIManager.h"
#include "ui/SpritePicture.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(StoreManager, Component,
    (loadStoresWaitingTime, storeLoadTimeout, gemStoreId, storesToLoad, resultTableIdsToLoad, chestConfigurations,
        currencyConfig, catalogLevelItems, successfulPurchaseAudio),
    ())

void StoreManager::OnCreate() {
    if (instance) return Destroy(&Object());  // the first one stays
    instance = this;
    KeepAcrossScenes(Object());
}

// Both events lead to the same routine. If they fire for one player, the second run finds his id
// already noted in LoadStores and asks for nothing.
void StoreManager::OnStart() {
    PlayFabManager& backend = *PlayFabManager::Instance();
    loggedIn = backend.AttachOnFullyLoggedIn([this] { StartRoutine(CRLoadStores()); });
    playerChanged = backend.OnAccountChanged.Add([this] { StartRoutine(CRLoadStores()); });
}

Routine StoreManager::CRLoadStores() {
    co_await Seconds(loadStoresWaitingTime);
    // StoreData drops items that the catalogue doesn't know, so a store read before the catalogue
    // would come out empty.
    co_await Until([] { return catalogData.IsLoaded(); });
    LoadStores(false);
}

const CurrencyConfiguration* StoreManager::CurrencyConfig(std::string_view code) {
    if (!instance) return nullptr;
    const auto found = std::ranges::find(instance->currencyConfig, code, &CurrencyConfiguration::code);
    return found == instance->currencyConfig.end() ? nullptr : &*found;
}

const CatalogItemLevelConfig* StoreManager::GetItemLevelConfig(CatalogItemLevel level) {
    if (!instance) return nullptr;
    // The map is keyed by the enum's names, so the level has to be turned into its name first.
    const auto found = instance->catalogLevelItems.find(std::string(EnumName(level)));
    return found == instance->catalogLevelItems.end() ? nullptr : &found->second;
}

// The way back from GetItemLevelConfig: from a loot table to the rarity. An entry whose key isn't
// a name of the enum is passed over, and if two entries share a table, the first in the order of
// their names wins.
std::optional<CatalogItemLevel> StoreManager::LevelOfTable(std::string_view tableId) {
    if (!instance) return std::nullopt;
    for (const auto& [name, config] : instance->catalogLevelItems) {
        CatalogItemLevel level{};
        if (config.lootTableId == tableId && EnumFromName(std::string_view(name), level)) return level;
    }
    return std::nullopt;
}

const ChestStoreConfiguration* StoreManager::GetChestConfiguration(std::string_view chestItemId) const {
    const auto found = std::ranges::find(chestConfigurations, chestItemId, &ChestStoreConfiguration::chestId);
    return found == chestConfigurations.end() ? nullptr : &*found;
}

// Loading

void StoreManager::LoadStores(bool force) {
    const std::string& player = PlayFabAccount::Instance().PlayFabId;
    if (!force && player == playFabIdStoresRetrieved) return;
    // Noted when the requests go out, not when the answers come, so an unforced call in between
    // doesn't send them a second time.
    playFabIdStoresRetrieved = player;
    LoadResultTables({});
    // Forced, because StoresData is static and may still hold the stores of the player before.
    LoadStore(gemStoreId, {}, {}, true);
    for (const std::string& store : storesToLoad) LoadStore(store, {}, {}, true);
}

void StoreManager::LoadResultTables(std::function<void()> callback) {
    PlayFabCloudScriptManager::Instance()->GetRandomResultTables(
        {.CatalogVersion = PlayFabManager::Instance()->catalogVersion, .TableIDs = resultTableIdsToLoad},
        [callback](const accounts::GetRandomResultTablesResult& result) {
            // The tables are replaced as a whole before the callback runs, so it already sees the
            // new ones.
            RandomResultTables = result.Tables;
            if (callback) callback();
        },
        [self = Ref(this), callback](const accounts::Error& error) {
            vorlan::LogError("The chests' tables didn't come: {0}", error.GenerateErrorReport());
            if (!self) return;
            // Asks again after five seconds, and goes on like this for as long as the request
            // fails. The callback is handed along and runs when the tables have come; it hears
            // nothing of the failures.
            self->StartRoutine([self, callback]() -> Routine {
                co_await Seconds(5);
                self->LoadResultTables(callback);
            });
        });
}

void StoreManager::LoadStore(const std::string& storeId, std::function<void(const StoreData&)> onSuccess,
    std::function<void(const accounts::Error&)> onError, bool force) {
    // A store that is already known is answered from memory, unless the caller forces a request or
    // its Roulation is enabled. Such a store is asked for again on each call.
    const auto known = StoresData.find(storeId);
    if (!force && known != StoresData.end() && !known->second.CustomData.Roulation.Enabled) {
        // Time has passed since this copy was loaded, so its sale may be due even though the store
        // itself isn't fetched.
        UpdateSale(known->second);
        if (onSuccess) onSuccess(known->second);
        return;
    }
    PlayFabManager::Client().Call(
        accounts::GetStoreItemsRequest{PlayFabManager::Instance()->catalogVersion, storeId},
        [self = Ref(this), storeId, onSuccess](const accounts::GetStoreItemsResult& result) {
            if (!self) return;
            // Items of the old copy end here, and with them the pointers that Find gave out. On an
            // error the old copy stays as it was.
            StoreData& store = StoresData[storeId] = StoreData(result);
            self->UpdateSale(store);
            if (onSuccess) onSuccess(store);
        },
        [storeId, onError](const accounts::Error& error) {
            vorlan::LogError("Error while retrieving store: {0}", storeId);
            if (onError) onError(error);
        });
}

const StoreItemWrapper* StoreManager::FindInStores(std::string_view itemId) const {
    for (const auto& [id, store] : StoresData)
        if (const StoreItemWrapper* item = store.Find(itemId)) return item;
    return nullptr;
}

// Draws what is on sale now, if that is due, and remembers it with the player.
void StoreManager::UpdateSale(StoreData& store) const {
    PlayerTitleData& player = PlayFabAccount::Instance().TitleData;
    const auto type = ToEnum<PlayerTitleDataStoreTypes>(store.CustomData.StoreType);
    const auto& schedules = PlayFabManager::Instance()->StoreConfig().Config;
    const auto schedule =
        std::ranges::find(schedules, store.CustomData.StoreType, &accounts::TitleDataStoreConfigDetails::StoreType);
    // Without the player's own data the date of the next draw isn't known, and without a schedule
    // there is no rule to draw by.
    if (!type || !player.dataRetrieved || schedule == schedules.end()) return;
    // The server's time, so the clock of the device has no say in when a sale changes.
    const UtcTime now = PlayFabManager::Instance()->ServerTime();
    // This is a copy, and the reference below points into it. The change reaches the player's
    // record through SetDetails.
    auto details = player.StoreInformation.GetDetails(*type);
    PlayerTitleDataStoreSalesInfoDetails& sale = details.SalesDetails;
    if (!NeedToCalculateAgain(schedule->SaleDetails, DateTimeToGenerateNew(sale), now)) return;

    std::vector<std::string> itemsWithSale;
    // Candidates are the items whose linked sale item is sold in this same store.
    for (const StoreItemWrapper& item : store.StoreItems)
        if (item.GetLinkedSaleItem(store)) itemsWithSale.push_back(item.StoreItem.ItemId);
    sale = {.DateToGenerateNew = FormatTime(CalculateNewDate(schedule->SaleDetails, now)),
        .CurrentSaleItemIds = GetNewSaleItemIds(schedule->SaleDetails, itemsWithSale, now)};
    player.StoreInformation.SetDetails(details);
    player.UpdateUserData();
}

// Unread messages. What the player has seen is kept on the device, one number for each store.

static std::string SeenKey(const std::string& storeId) { return "StoreConfig." + storeId; }

// A message is unread while the number kept on the device is lower than the store's. With 3 kept
// and 4 in the store it is unread; SetStoreConfig then keeps 4, and 4 < 4 is false. Until
// AllStoresLoaded holds, nothing counts as unread.
bool StoreManager::HasUnreadMessage(const std::string& storeId) const {
    const auto store = StoresData.find(storeId);
    return store != StoresData.end() && AllStoresLoaded() &&
           Preferences::Current().GetInt(SeenKey(storeId)) < store->second.CustomData.UnreadMessageId;
}

void StoreManager::SetStoreConfig(const std::string& storeId, const StoreData& storeData) {
    Preferences::Current().SetInt(SeenKey(storeId), storeData.CustomData.UnreadMessageId);
}

void StoreManager::LoadImagesprite(const CatalogItemWrapper& catalogItem, Image* imageToSet, Component& source) {
    const std::string& address = catalogItem.catalogItem.ItemImageUrl;
    // Without an address the image keeps whatever it showed before.
    if (!imageToSet || address.empty()) return;
    if (address.starts_with("http")) {
        SpritePicture picture;
        picture.URL = address;
        return picture.GetSprite(source, *imageToSet);
    }
    imageToSet->sprite = catalogItem.ItemImage();
    // An image without a sprite is made fully transparent, and visible again as soon as it gets
    // one.
    imageToSet->colour.a = imageToSet->sprite ? 1 : 0;
}

}  // namespace vorlan
