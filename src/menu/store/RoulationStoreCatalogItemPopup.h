#pragma once

#include "menu/fighters/CharacterLevelElement.h"
#include "menu/store/GearStoreMainManager.h"

namespace vorlan {

// Tells also, of sculptures, how many there are and how far their fighter is.
class RoulationStoreCatalogItemPopup : public GearStoreCatalogItemPopup {
public:
    Ref<SceneObject> sculptureWrapper;
    Ref<CharacterLevelElement> characterLevelElement;
    Ref<Label> sculptureAmount;  // held, and needed for the next star
    Ref<Image> itemImageWhenAlone;
    Ref<SceneObject> itemImagesWrapper;
    Ref<Image> itemImage;  // copied for each when there are several
    std::vector<Ref<Image>> itemImages;
    Ref<Label> amountInBundleText;

    void UpdatePopup(const StoreItemWrapper& storeItem) override;

private:
    void ShowRow(const CatalogItemWrapper& sculptures, int amount);
};

}  // namespace vorlan
