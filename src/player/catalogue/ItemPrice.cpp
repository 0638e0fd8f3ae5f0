/*
 * Reads prices back out of their display texts to compare them and work out the discount.
 */
#include "player/catalogue/ItemPrice.h"

#include <charconv>
#include <cmath>

namespace vorlan {

// Shops write "1,250" or "€ 4": only the digits count.
static uint32_t ReadPrice(const std::string& text) {
    std::string digits;
    for (char letter : text)
        if (letter >= '0' && letter <= '9') digits += letter;
    uint32_t price = 0;
    const auto end = digits.data() + digits.size();
    // No digits at all, or a number too large for 32 bits, gives 0.
    return std::from_chars(digits.data(), end, price).ec == std::errc() ? price : 0;
}

uint32_t ItemPrice::Price() const { return ReadPrice(price); }
uint32_t ItemPrice::OriginalPrice() const { return ReadPrice(originalPrice); }

int ItemPrice::DiscountPercentage() const {
    // A discount implies an original price above 0, so the division is sound. Halves go to the
    // even number by default: 7 instead of 8 is 12.5, shown as 12.
    return HasDiscount() ? int(std::nearbyint((1 - double(Price()) / OriginalPrice()) * 100)) : 0;
}

}  // namespace vorlan
