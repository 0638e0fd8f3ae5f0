/*
 * Turns a text into a binary sort key of ICU's root collator, so that comparing the results byte
 * by byte gives dictionary order whatever the device's language is.
 */
#include "app/Alphabet.h"

#include <unicode/coll.h>
#include <unicode/unistr.h>

#include <memory>

namespace vorlan {

std::string PlaceInAlphabet(std::string_view text) {
    static const std::unique_ptr<const icu::Collator> Order = [] {
        UErrorCode error = U_ZERO_ERROR;
        return std::unique_ptr<const icu::Collator>(icu::Collator::createInstance(icu::Locale::getRoot(), error));
    }();
    // Without a collator, texts sort by their raw bytes.
    if (!Order) return std::string(text);
    const auto read = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), int32_t(text.size())));
    // The first call, without a buffer, only measures the key.
    std::string place(size_t(Order->getSortKey(read, nullptr, 0)), '\0');
    Order->getSortKey(read, reinterpret_cast<uint8_t*>(place.data()), int32_t(place.size()));
    return place;
}

}  // namespace vorlan
