/*
 * Fills one reward card, from coins or from a catalogue item, and folds its words away. The amount
 * is set first in both cases, so a reward without a known configuration still tells how many there
 * are. The rarity line is switched off for coins and switched on for items with a level
 * configuration.
 */
#include "menu/chests/ChestOpeningItem.h"

#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"
#include "player/store/StoreManager.h"

namespace vorlan {

VORLAN_COMPONENT(ChestOpeningItem, Component,
    (rarityText, rewardAmountText, rewardName, rewardImage, rewardBackground, about, onOpenParticleWrapper, star), ())

void ChestOpeningItem::ShowUsingCurrency(const accounts::OpenContainerGrantedCurrencies& coins) {
    rewardAmountText->text = InThousands(coins.Amount) + "x";
    rarityText->Object().SetActive(false);
    const CurrencyConfiguration* currency = StoreManager::CurrencyConfig(coins.Currency);
    if (!currency) return;
    SetText(rewardName, InitCap(currency->NameFor(coins.Amount)));
    rewardImage->sprite = currency->PictureOf(coins.Amount);
    rewardBackground->look = currency->premium ? "epic" : "common";
}

void ChestOpeningItem::ShowUsingItem(const accounts::OpenContainerGrantedItems& item) {
    rewardAmountText->text = InThousands(item.Amount) + "x";
    const CatalogData::Item granted = StoreManager::catalogData.Find(item.ItemId);
    if (!granted || !granted->CustomData) return;
    SetText(rewardName, granted->NameFor(item.Amount));
    StoreManager::LoadImagesprite(*granted, rewardImage.Get());
    const CatalogItemLevelConfig* level = granted->LevelConfig();
    // Without a level the card keeps the look it has, and neither particles nor sound follow.
    if (!level) return;
    rewardBackground->look = ToLower(EnumName(granted->CustomData->ItemLevel()));
    rarityText->Object().SetActive(true);
    rarityText->text = RarityName(granted->CustomData->ItemLevel());
    rarityText->colour = level->textColor;
    if (level->particleOnChestOpening && onOpenParticleWrapper)
        Instantiate(*level->particleOnChestOpening->object, onOpenParticleWrapper.Get());
    level->PlayUnlockAudio(this);
}

void ChestOpeningItem::ShowWords(bool areShown) {
    // A second call with the same value must not change the height again.
    if (about->IsActive() == areShown) return;
    about->SetActive(areShown);
    const float height = about->GetRectangle()->Size().y;
    // With words 80 high, a card of 300 shrinks to 220 and grows back to 300.
    Object().GetRectangle()->sizeDelta.y += areShown ? height : -height;
}

}  // namespace vorlan
