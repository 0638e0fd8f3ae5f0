#pragma once

#include "menu/fighters/CharacterLevelElement.h"
#include "menu/store/GearStoreMainManager.h"

namespace vorlan {

// Tells also, of a sculpture, how far its fighter is.
class RoulationStoreCatalogItemPopup : public GearStoreCatalogItemPopup {
public:
    Ref<SceneObject> sculptureWrapper;
    Ref<CharacterLevelElement> characterLevelElement;
    Ref<Label> sculptureAmount;  // held, and needed for the next star

    void UpdatePopup(const StoreItemWrapper& storeItem) override;
};

}  // namespace vorlan
