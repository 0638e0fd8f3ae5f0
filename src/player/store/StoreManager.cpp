/*
 * Fetches the stores and the chests' tables once a player is logged in and the catalogue is there,
 * and keeps them in static maps that the lookups here read. A change of account empties the stores
 * and starts the same routine again. Requests that fail are repeated after a pause, and answers
 * that come for an earlier player are dropped. Which store messages have been read is kept in a
 * stored record and compared with the number that each loaded store carries.
 */
#include "player/store/StoreManager.h"

#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/StoredRecord.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/catalogue/StoreCustomDataHolder.h"
#include "player/store/StoreMenu.h"
#include "ui/MenuManager.h"
#include "ui/SpritePicture.h"
#include "ui/UnreadRoutineChecker.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(StoreManager, Component,
    (loadStoresWaitingTime, storeLoadTimeout, gemStoreId, loadCoinsStore, storesToLoad, resultTableIdsToLoad,
        chestConfigurations, currencyConfig, catalogLevelItems, buyerTags, successfulPurchaseAudio),
    ())

static constexpr float LoadAgainAfter = 5;  // seconds

// It is looked up anew on each call and may be null, so callers test it each time.
StoreMenu* StoreMenu::Instance() {
    MenuManager* menu = MenuManager::Instance();
    return menu ? menu->Object().GetComponentInChildren<StoreMenu>(true) : nullptr;
}

void StoreManager::OnCreate() {
    if (instance) return Destroy(&Object());  // the first one stays
    instance = this;
    KeepAcrossScenes(Object());
    // Of a store, or the gift that lies in one.
    UnreadRoutineChecker::HasUnreadMessage[UnreadMessageType::Store] = [](const std::string& id) {
        // This id is no store's. It is answered from the title data, even while there is no
        // StoreManager.
        if (id == "gift") return PlayFabAccount::Instance().TitleData.IsGiftWaiting();
        return instance && instance->HasUnreadMessage(id);
    };
}

void StoreManager::OnStart() {
    PlayFabManager& backend = *PlayFabManager::Instance();
    loggedIn = backend.AttachOnFullyLoggedIn([this] { StartRoutine(CRLoadStores()); });
    playerChanged = backend.OnAccountChanged.Add([this] {
        // The old stores have to go first, or AllStoresLoaded would count them for the new player.
        ForgetStores();
        StartRoutine(CRLoadStores());
    });
}

// What the last player could buy, and what he had to read.
void StoreManager::ForgetStores() {
    StoresData.clear();
    playFabIdStoresRetrieved.clear();
    purchases.clear();
}

// Login and a change of account can both start this. The second run finds the player's id already
// noted in LoadStores and asks for nothing.
Routine StoreManager::CRLoadStores() {
    co_await Seconds(loadStoresWaitingTime);
    co_await Until([] { return catalogData.IsLoaded(); });
    LoadStores(false);
}

// The reference points into StoresData. A reload writes to the same entry, so it then shows the
// new content, but it dangles once ForgetStores has cleared the map.
const StoreData& StoreManager::KnownStore(const std::string& storeId) {
    static const StoreData none;
    const auto known = StoresData.find(storeId);
    return known == StoresData.end() ? none : known->second;
}

const CurrencyConfiguration* StoreManager::CurrencyConfig(std::string_view code) {
    if (!instance) return nullptr;
    const auto found = std::ranges::find(instance->currencyConfig, code, &CurrencyConfiguration::code);
    return found == instance->currencyConfig.end() ? nullptr : &*found;
}

const CatalogItemLevelConfig* StoreManager::GetItemLevelConfig(CatalogItemLevel level) {
    if (!instance) return nullptr;
    const auto found = instance->catalogLevelItems.find(std::string(EnumName(level)));
    return found == instance->catalogLevelItems.end() ? nullptr : &found->second;
}

// Goes through the rarities in the order of their names. An entry whose key is no name of a
// CatalogItemLevel is passed over, even if its table fits.
std::optional<CatalogItemLevel> StoreManager::LevelOfTable(std::string_view tableId) {
    if (!instance) return std::nullopt;
    for (const auto& [name, config] : instance->catalogLevelItems) {
        CatalogItemLevel level{};
        if (EqualsIgnoreCase(config.lootTableId, tableId) && EnumFromName(std::string_view(name), level)) return level;
    }
    return std::nullopt;
}

const ChestStoreConfiguration* StoreManager::GetChestConfiguration(std::string_view chestItemId) const {
    const auto found = std::ranges::find_if(
        chestConfigurations, [=](const auto& config) { return EqualsIgnoreCase(config.chestId, chestItemId); });
    return found == chestConfigurations.end() ? nullptr : &*found;
}

// Loading

void StoreManager::LoadStores(bool force) {
    const std::string& player = PlayFabAccount::Instance().PlayFabId;
    if (!force && player == playFabIdStoresRetrieved) return;
    // Noted before any answer is there, so that a second call doesn't send everything again while
    // the first is under way. Stores that fail are asked for again one by one, not through here.
    playFabIdStoresRetrieved = player;
    LoadResultTables({});
    if (loadCoinsStore) LoadStore(gemStoreId, {}, {}, true);
    for (const std::string& store : storesToLoad) LoadStore(store, {}, {}, true);
}

// On an error the same callback is handed on to the next try, so it is called once, after the
// first success.
void StoreManager::LoadResultTables(std::function<void()> callback) {
    PlayFabCloudScriptManager::Instance()->GetRandomResultTables(
        {.CatalogVersion = PlayFabManager::Instance()->catalogVersion, .TableIDs = resultTableIdsToLoad},
        [callback](const accounts::GetRandomResultTablesResult& result) {
            RandomResultTables = result.Tables;
            if (callback) callback();
        },
        [self = Ref(this), callback](const accounts::Error& error) {
            vorlan::LogError("The chests' tables didn't come: {0}", error.GenerateErrorReport());
            if (!self) return;
            self->StartRoutine([self, callback]() -> Routine {
                co_await Seconds(LoadAgainAfter);
                self->LoadResultTables(callback);
            });
        });
}

void StoreManager::LoadStore(const std::string& storeId, std::function<void(const StoreData&)> onSuccess,
    std::function<void(const accounts::Error&)> onError, bool force) {
    const auto known = StoresData.find(storeId);
    // A known store is answered from memory, and then onSuccess runs before this method returns.
    // Stores with Roulation enabled are asked for each time.
    if (!force && known != StoresData.end() && !known->second.CustomData.Roulation.Enabled) {
        if (onSuccess) onSuccess(known->second);
        return;
    }
    PlayFabManager::Client().Call(
        accounts::GetStoreItemsRequest{PlayFabManager::Instance()->catalogVersion, storeId},
        [storeId, onSuccess, player = PlayFabAccount::Instance().PlayFabId](
            const accounts::GetStoreItemsResult& result) {
            if (player != PlayFabAccount::Instance().PlayFabId) return;  // his stores are asked for on their own
            StoreData& store = StoresData[storeId] = StoreData(result);
            if (onSuccess) onSuccess(store);
            OnStoreLoaded.Call();
        },
        [self = Ref(this), storeId, onError](const accounts::Error& error) {
            vorlan::LogError("Error while retrieving store: {0}", storeId);
            // The later try has a callback of its own. The onSuccess given here isn't called by
            // it, while onError hears of this failure at once.
            if (self) self->LoadAgainLater(storeId);
            if (onError) onError(error);
        });
}

// Much waits until all stores are there, so that one which didn't come is asked for until it does.
void StoreManager::LoadAgainLater(const std::string& storeId) {
    // A store that is already known keeps its old content when a reload fails. The set holds the
    // ids that are waiting, so that several failures of one store start only one routine.
    if (StoresData.contains(storeId) || !storesToLoadAgain.insert(storeId).second) return;
    StartRoutine([this, storeId]() -> Routine {
        co_await Seconds(LoadAgainAfter);
        // This has to happen before LoadStore: if that fails too, it comes back to LoadAgainLater,
        // which would find the id still waiting and give up.
        storesToLoadAgain.erase(storeId);
        // Another request may have brought the store during the pause.
        if (StoresData.contains(storeId)) co_return;
        const auto show = [](const StoreData&) {
            if (StoreMenu* menu = StoreMenu::Instance()) menu->OnStoreRefreshed();
        };
        LoadStore(storeId, show, {}, true);
    });
}

// Stores are searched in the order of their ids. An item hidden in one store can still be found in
// a later one.
const StoreItemWrapper* StoreManager::FindInStores(std::string_view itemId) const {
    for (const auto& [id, store] : StoresData) {
        const StoreItemWrapper* item = store.Find(itemId);
        if (item && item->IsVisible()) return item;
    }
    return nullptr;
}

// Unread messages

static StoreCustomDataHolder ReadMessages() {
    return ReadCopy<StoreCustomDataHolder>(StoreManager::STORE_CONFIG).value_or(StoreCustomDataHolder());
}

// Message numbers rise: with 3 noted as read and 4 in the store there is something unread, and
// once 4 is noted there isn't. Until all stores are loaded the answer is no.
bool StoreManager::HasUnreadMessage(const std::string& storeId) const {
    const auto store = StoresData.find(storeId);
    return AllStoresLoaded() && store != StoresData.end() &&
           ReadMessages().GetConfig(storeId).UnreadMessageId < store->second.CustomData.UnreadMessageId;
}

void StoreManager::SetStoreConfig(const std::string& storeId, const StoreData& storeData) {
    // Without this the record would be written at each visit, and a lower number could replace a
    // higher one.
    if (!HasUnreadMessage(storeId)) return;
    StoreCustomDataHolder messages = ReadMessages();
    messages.SetConfig({storeId, storeData.CustomData.UnreadMessageId});
    WriteCopy(STORE_CONFIG, messages);
}

void StoreManager::LoadImagesprite(const CatalogItemWrapper& catalogItem, Image* imageToSet) {
    const std::string& address = catalogItem.catalogItem.ItemImageUrl;
    if (imageToSet && !address.empty()) SpritePicture::Show(*imageToSet, address);
}

}  // namespace vorlan
