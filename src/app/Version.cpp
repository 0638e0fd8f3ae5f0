/*
 * Parses dotted numbers strictly: an empty part, as in "1." or "1..2", a negative part or one too
 * large for int gives an empty result.
 */
#include "app/Version.h"

#include <charconv>

namespace vorlan {

Version ReadVersion(std::string_view text) {
    Version version;
    const char* end = text.data() + text.size();
    for (const char* at = text.data();; ++at) {
        auto [next, error] = std::from_chars(at, end, version.emplace_back());
        if (error != std::errc() || version.back() < 0) return {};
        if (next == end) return version;
        if (*next != '.') return {};
        at = next;
    }
}

}  // namespace vorlan
