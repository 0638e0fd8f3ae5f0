#include "menu/store/RoulationStoreCatalogItemPopup.h"

#include "app/Numbers.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/fighters/CharacterConfig.h"

namespace vorlan {

VORLAN_COMPONENT(RoulationStoreCatalogItemPopup, GearStoreCatalogItemPopup,
    (sculptureWrapper, characterLevelElement, sculptureAmount), ())

void RoulationStoreCatalogItemPopup::UpdatePopup(const StoreItemWrapper& storeItem) {
    GearStoreCatalogItemPopup::UpdatePopup(storeItem);
    const CharacterConfig* fighter = SculptedIn(*storeItem.CatalogItem);
    sculptureWrapper->SetActive(fighter);
    if (!fighter) return;
    const auto owned = fighter->CharacterInstance();
    const int stars = owned->CharacterResult ? owned->TitleData.CharacterLevel.Stars : 0;
    characterLevelElement->UpdateStars(*fighter, stars, false);
    const CharacterSculpturePriceConfig* next = fighter->SculptureLevelUpPriceConfig();
    sculptureAmount->Object().SetActive(next);
    if (next)
        sculptureAmount->text =
            InThousands(fighter->SculptureItem()->InventoryAmount()) + " / " + InThousands(next->SculpturesRequired);
}

}  // namespace vorlan
