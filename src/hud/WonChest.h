#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "player/catalogue/CatalogItemWrapper.h"

namespace vorlan {

// A chest that a match has brought, or several of a kind.
class WonChest : public Component {
public:
    Ref<Image> picture;
    Ref<Label> chestName;
    Ref<Label> count;

    void Show(const CatalogData::Item& chest, int alike);
};

}  // namespace vorlan
