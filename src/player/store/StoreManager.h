#pragma once

#include "app/DebuggableComponent.h"
#include "base/Listeners.h"
#include "engine/canvas/Image.h"
#include "player/account/PlayFabAccount.h"
#include "player/catalogue/CatalogItemWrapper.h"
#include "player/catalogue/CurrencyConfiguration.h"
#include "player/catalogue/StoreData.h"
#include "services/accounts/Error.h"

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace vorlan {

class AbstractStoreUIManager;
class CharacterConfig;

// How a chest looks where it is explained.
struct ChestStoreConfiguration {
    std::string chestId;
    glm::vec4 headerColor{1};
    glm::vec4 textColor{1};
    Ref<Sprite> headerSpriteLong;
};
VORLAN_DESCRIBE(ChestStoreConfiguration, (), (chestId, headerColor, textColor, headerSpriteLong))

struct StorePurchaseItem {
    StoreItemWrapper storeItem;
    std::string currency;
    Ref<SceneObject> processingPurchaseOverlay{};  // shown as long as it takes
    bool showSuccessPopup = false;
    std::function<void(const accounts::PurchaseItemResult&)> success{};
    std::function<void(bool)> onPurchaseComplete{};
};

// What can be bought, and with what. It loads the stores once for each player and does all buying.
class StoreManager : public DebuggableComponent {
public:
    static constexpr const char* STORE_CONFIG = "StoreConfig";  // which messages of stores the player has seen

    static StoreManager* Instance() { return instance.Get(); }

    float loadStoresWaitingTime = 0.7f;
    float storeLoadTimeout = 10;
    std::string gemStoreId = "store.coins.vorlancoin";
    bool loadCoinsStore = true;             // that one
    std::vector<std::string> storesToLoad;  // beside it
    std::vector<std::string> resultTableIdsToLoad;
    std::vector<ChestStoreConfiguration> chestConfigurations;
    std::vector<CurrencyConfiguration> currencyConfig;
    std::map<std::string, CatalogItemLevelConfig> catalogLevelItems;  // by the rarity's name
    std::map<std::string, std::vector<PlayFabPlayerTags>> buyerTags;  // that players get with an item, by its id
    std::string successfulPurchaseAudio;

    static inline CatalogData catalogData;
    static inline std::map<std::string, RandomResultTableListing> RandomResultTables;  // by their ids
    static inline std::map<std::string, StoreData> StoresData;                         // by theirs
    static inline Ref<AbstractStoreUIManager> ActiveStore;                             // the one that is open

    static const StoreData& KnownStore(const std::string& storeId);             // an empty one while it isn't loaded
    static const CurrencyConfiguration* CurrencyConfig(std::string_view code);  // none for an unknown code
    static const CatalogItemLevelConfig* GetItemLevelConfig(CatalogItemLevel level);
    static std::optional<CatalogItemLevel> LevelOfTable(std::string_view tableId);  // whose items that table draws
    const ChestStoreConfiguration* GetChestConfiguration(std::string_view chestItemId) const;

    // Loading
    void LoadStores(bool force);
    void LoadResultTables(std::function<void()> callback);  // called once they are there, however long that takes
    static inline Listeners<> OnStoreLoaded;                // one has come, or come again
    void LoadStore(const std::string& storeId, std::function<void(const StoreData&)> onSuccess,
        std::function<void(const accounts::Error&)> onError, bool force);
    bool AllStoresLoaded() const { return StoresData.size() >= storesToLoad.size() + loadCoinsStore; }
    const StoreItemWrapper* FindInStores(std::string_view itemId) const;  // of the first store that sells it now

    // Buying, in StorePurchases.cpp. What the price on the button says is what is taken.
    static inline Listeners<const StorePurchaseItem&, const accounts::PurchaseItemResult&> OnPurchased;
    void PurchaseItem(const StorePurchaseItem& item);
    Listeners<CharacterConfig&> SculpturesBought;  // once they are among the player's things
    // Offers Vorlan coins for silver where the player has enough of them. `conversionCallback` hears of the change.
    void ShowInsufficientFundsPopup(const Ref<SceneObject>& processingPurchaseOverlay,
        const CurrencyConfiguration& currency, int balance, int price, std::function<void(bool)> conversionCallback,
        int priceInSilver = 0);
    static int CalculateConversionPrice(int coinsMissing);  // in premium coins
    static int CoinsForConversion(int premiumCoins);        // which may be a few more than were missing
    void ConvertCurrencies(int convertAmountPremiumCurrency, const Ref<SceneObject>& processingPurchaseOverlay,
        std::function<void(bool)> callback);

    // Messages that the player hasn't seen
    bool HasUnreadMessage(const std::string& storeId) const;
    void SetStoreConfig(const std::string& storeId, const StoreData& storeData);  // he has now

    // From the content, or from the web. Without a picture the image is invisible.
    static void LoadImagesprite(const CatalogItemWrapper& catalogItem, Image* imageToSet);

private:
    void OnCreate() override;
    void OnStart() override;
    void ForgetStores();
    void LoadAgainLater(const std::string& storeId);
    Routine CRLoadStores();

    enum class PurchaseState { IsAsked, HasNoAnswer };
    bool BeginPurchase(const std::string& what, const Ref<SceneObject>& processingPurchaseOverlay);
    void EndPurchase(const std::string& what, const Ref<SceneObject>& processingPurchaseOverlay);
    void OnNoAnswer(const std::string& what, const Ref<SceneObject>& processingPurchaseOverlay);
    void SendPurchase(const StorePurchaseItem& item, int price, const std::string& requestId);
    void SendConversion(int amount, const Ref<SceneObject>& processingPurchaseOverlay,
        std::function<void(bool)> callback, const std::string& requestId);
    void OnSuccessfulPurchase(const StorePurchaseItem& item, const accounts::PurchaseItemResult& result);
    void OnAccountRefreshed(const StorePurchaseItem& item);
    void OnErrorPurchase(const StorePurchaseItem& item, const accounts::Error& error);
    void TellWhyNotBought(const StorePurchaseItem& item);
    void OfferConversion(const StorePurchaseItem& item);

    static inline Ref<StoreManager> instance;
    std::string playFabIdStoresRetrieved;
    std::set<std::string> storesToLoadAgain;
    std::map<std::string, PurchaseState> purchases;  // by the item, or by the coins that others are changed into
    Subscription loggedIn, playerChanged;
};

}  // namespace vorlan
