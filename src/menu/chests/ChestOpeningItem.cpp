#include "menu/chests/ChestOpeningItem.h"

#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "player/store/StoreManager.h"

namespace vorlan {

VORLAN_COMPONENT(ChestOpeningItem, Component,
    (rarityText, rewardAmountText, rewardImage, rewardBackground, onOpenParticleWrapper, star), ())

void ChestOpeningItem::ShowUsingCurrency(const accounts::OpenContainerGrantedCurrencies& coins) {
    rewardAmountText->text = std::to_string(coins.Amount) + "x";
    rarityText->Object().SetActive(false);
    const CurrencyConfiguration* currency = StoreManager::CurrencyConfig(coins.Currency);
    if (!currency) return;
    rewardImage->sprite = currency->PictureOf(coins.Amount);
    rewardBackground->look = currency->premium ? "epic" : "common";
}

void ChestOpeningItem::ShowUsingItem(const accounts::OpenContainerGrantedItems& item) {
    rewardAmountText->text = std::to_string(item.Amount) + "x";
    const CatalogData::Item granted = StoreManager::catalogData.Find(item.ItemId);
    if (!granted || !granted->CustomData) return;
    StoreManager::LoadImagesprite(*granted, rewardImage.Get());
    const CatalogItemLevelConfig* level = granted->LevelConfig();
    if (!level) return;
    rewardBackground->look = ToLower(EnumName(granted->CustomData->ItemLevel()));
    rarityText->Object().SetActive(true);
    rarityText->text = RarityName(granted->CustomData->ItemLevel());
    rarityText->colour = level->textColor;
    if (level->particleOnChestOpening && onOpenParticleWrapper)
        Instantiate(*level->particleOnChestOpening->object, onOpenParticleWrapper.Get());
    level->PlayUnlockAudio(this);
}

}  // namespace vorlan
