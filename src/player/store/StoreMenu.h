#pragma once

#include "engine/objects/SceneObject.h"

#include <functional>
#include <string>

namespace vorlan {

struct CurrencyConfiguration;
struct StorePurchaseItem;

// What the menu shows of a purchase. The rooms below know it only by this, and outside the menu there is none.
class StoreMenu {
public:
    static StoreMenu* Instance();
    virtual ~StoreMenu() = default;

    virtual void OnStoreRefreshed() = 0;  // there is something new to know about one
    virtual void OnItemBought(const StorePurchaseItem& item) = 0;
    virtual void ShowStoreError(const std::string& key) = 0;      // nothing was taken
    virtual void TakeBackStoreError(const std::string& key) = 0;  // if the player still reads it
    // `priceInSilver` is what the same thing costs there, or 0.
    virtual void ShowInsufficientFundsPopup(
        const CurrencyConfiguration& currency, int coinsMissing, int priceInSilver) = 0;
    // Offers to change Vorlan coins. `callback` hears when that is done.
    virtual void ShowInsufficientFundsConvertPopup(const Ref<SceneObject>& processingPurchaseOverlay,
        const CurrencyConfiguration& currency, int coinsMissing, std::function<void(bool)> callback) = 0;
};

}  // namespace vorlan
