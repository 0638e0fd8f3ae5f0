#pragma once

#include <string_view>

namespace vorlan {

// The character at `place`, which moves on to the next one. Broken bytes read as one U+FFFD each.
inline char32_t NextCharacter(std::string_view text, size_t& place) {
    auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0u; };
    uint32_t first = byte(place++);
    if (first < 0x80) return first;
    int more = first >= 0xf0 && first < 0xf8 ? 3 : first >= 0xe0 ? 2 : first >= 0xc2 ? 1 : 0;
    if (more == 0 || first >= 0xf8) return 0xfffd;
    char32_t character = first & (0x3f >> more);
    for (int i = 0; i < more; ++i) {
        if ((byte(place + size_t(i)) & 0xc0) != 0x80) return 0xfffd;
        character = character << 6 | (byte(place + size_t(i)) & 0x3f);
    }
    constexpr char32_t Least[] = {0, 0x80, 0x800, 0x10000};  // fewer bytes do for what is smaller
    const bool isHalf = character >= 0xd800 && character < 0xe000;
    if (character < Least[more] || isHalf || character > 0x10ffff) return 0xfffd;
    place += size_t(more);
    return character;
}

}  // namespace vorlan
