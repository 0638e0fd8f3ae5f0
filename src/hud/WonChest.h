#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "player/catalogue/CatalogItemWrapper.h"
#include "player/store/ChestSlots.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// A chest that a match has brought. A press begins to unlock it, so that nobody has to think of it on Home.
class WonChest : public Component {
public:
    Ref<Image> picture;
    Ref<Label> chestName;
    Ref<Label> count;  // of those that are alike
    Ref<Label> whatNext;

    void Show(const CatalogData::Item& won, int amount);
    void OnClick();

private:
    void OnFrame() override;
    std::optional<ChestSlot> FindSlot() const;

    CatalogData::Item chest;
    bool isStarting = false;
};

}  // namespace vorlan
