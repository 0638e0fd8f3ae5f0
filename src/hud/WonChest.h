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
    Ref<Label> count;
    Ref<Label> whatNext;

    void Show(const CatalogData::Item& won, std::vector<std::string> alike);  // by their instances
    void OnClick();

private:
    void OnFrame() override;
    const ChestSlot* FindSlot() const;
    std::string TellWhatNext(const ChestSlot& slot, ChestSlotState state) const;

    CatalogData::Item chest;
    std::vector<std::string> instances;
    bool isStarting = false;
};

}  // namespace vorlan
