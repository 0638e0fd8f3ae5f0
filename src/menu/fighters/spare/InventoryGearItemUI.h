#pragma once

#include "engine/canvas/Image.h"
#include "player/catalogue/CatalogItemCustomData.h"

#include <string>

namespace vorlan {

// Puts something of the player's on his fighter at once, or takes off what he wears there.
class InventoryGearItemUI : public Component {
public:
    std::string linkedCatalogItem;  // by its id; none to take something off
    CatalogItemType gearType{};     // of what is taken off
    Ref<Image> gearImage;
    Ref<SceneObject> disableGearImage;  // stands for nothing at all

    void OnSelectGear();

private:
    void OnEnable() override;
};

}  // namespace vorlan
