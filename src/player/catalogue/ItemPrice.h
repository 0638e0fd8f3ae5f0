#pragma once

#include "engine/pictures/Sprite.h"

#include <string>

namespace vorlan {

// A price as a button shows it, with the one it was before.
struct ItemPrice {
    Ref<Sprite> texture;  // of the currency
    std::string price;
    std::string originalPrice;

    uint32_t Price() const;
    uint32_t OriginalPrice() const;
    bool HasDiscount() const { return Price() < OriginalPrice(); }
    int DiscountPercentage() const;
};

}  // namespace vorlan
