/*
 * Adds to the gear popup what matters for sculptures: the fighter's stars, how many sculptures are
 * held against how many the next star needs, and a row of pictures for a pack. The base popup is
 * filled first, then the item decides whether the sculpture part is shown. The pictures are copies
 * that this class makes and destroys itself.
 */
#include "menu/store/RoulationStoreCatalogItemPopup.h"

#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/fighters/CharacterConfig.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(RoulationStoreCatalogItemPopup, GearStoreCatalogItemPopup,
    (sculptureWrapper, characterLevelElement, sculptureAmount, itemImageWhenAlone, itemImagesWrapper, itemImage,
        amountInBundleText),
    ())

void RoulationStoreCatalogItemPopup::UpdatePopup(const StoreItemWrapper& storeItem) {
    GearStoreCatalogItemPopup::UpdatePopup(storeItem);
    const CharacterConfig* fighter = SculptedIn(*storeItem.CatalogItem);
    sculptureWrapper->SetActive(fighter);
    // Called for other items too, with 0, so that the row and number of the item shown before
    // disappear.
    ShowRow(*storeItem.CatalogItem, fighter ? CountInBundle(*storeItem.CatalogItem) : 0);
    if (!fighter) return;
    const auto owned = fighter->CharacterInstance();
    // A fighter without a result is shown with no stars.
    const int stars = owned->CharacterResult ? owned->TitleData.CharacterLevel.Stars : 0;
    characterLevelElement->UpdateStars(*fighter, stars, false);
    const CharacterSculpturePriceConfig* next = fighter->SculptureLevelUpPriceConfig();
    // Without a further level there is no number to reach, and the label is hidden.
    sculptureAmount->Object().SetActive(next);
    if (next)
        sculptureAmount->text =
            InThousands(fighter->SculptureItem()->InventoryAmount()) + " / " + InThousands(next->SculpturesRequired);
}

// The more there are, the smaller they are and the closer they stand.
void RoulationStoreCatalogItemPopup::ShowRow(const CatalogItemWrapper& sculptures, int amount) {
    for (const Ref<Image>& old : std::exchange(itemImages, {})) Destroy(&old->Object());
    SetShown(amountInBundleText, amount > 0);
    SetText(amountInBundleText, std::to_string(amount) + "x");
    // Also keeps amount - 1 below from being 0.
    if (amount < 2) return;
    SetShown(itemImageWhenAlone, false);
    constexpr float Closeness = 3;
    const glm::vec2 room = itemImagesWrapper->GetRectangle()->Size();
    // In a room of 600 by 200, 5 pictures are min(200, 360) = 200 wide and stand at -200, -100, 0,
    // 100 and 200. With 10 they shrink to 180 and overlap, the outer ones at -210 and 210, still
    // flush with the sides.
    const float size = std::min(room.y, Closeness * room.x / float(amount));
    for (int i = 0; i < amount; ++i) {
        Image& image = Instantiate(*itemImage, itemImagesWrapper.Get());
        StoreManager::LoadImagesprite(sculptures, &image);
        Rectangle& place = *image.Object().GetRectangle();
        place.sizeDelta = glm::vec2(size);
        place.anchoredPosition = {(room.x - size) * (float(i) / float(amount - 1) - 0.5f), 0, 0};
        image.Object().SetActive(true);
        itemImages.emplace_back(image);
    }
}

}  // namespace vorlan
