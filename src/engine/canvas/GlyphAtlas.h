#pragma once

#include "engine/canvas/Font.h"
#include "engine/pictures/Texture.h"

#include <glm/glm.hpp>

#include <unordered_map>

namespace vorlan {

// All glyphs in use, drawn side by side into one texture. Its upper left corner is solid white, so that plain areas and
// text are drawn together.
class GlyphAtlas {
public:
    struct Glyph {
        glm::vec2 offset{0};  // of its upper left corner from the pen, in pixels, y up
        glm::vec2 size{0};    // none for blanks
        glm::vec4 area{0};    // left, top, right, bottom in the texture, 0..1
    };

    GlyphAtlas();
    const Glyph& Find(const Font& font, const ShapedGlyph& glyph, int pixels, int outline);

    // When it ran out of space while a picture was put together, everything is thrown away and the picture begun anew.
    bool IsFull() const { return isFull; }
    void Clear();
    // Another one each time: nothing that was painted before is good any more.
    uint32_t Generation() const { return generation; }

    Texture texture;
    static constexpr glm::vec2 White{0.5f / 2048};  // a place in the texture

private:
    static constexpr int Side = 2048;
    struct Key {
        uint32_t font, glyph;
        uint16_t pixels;
        uint8_t face, outline;
        friend bool operator==(const Key&, const Key&) = default;
    };
    struct Hash {
        size_t operator()(const Key& key) const {
            return (size_t(key.font) << 32 | key.glyph) * 0x9e3779b97f4a7c15u +
                   (size_t(key.pixels) << 32 | size_t(key.face) << 8 | key.outline) * 0xff51afd7ed558ccdu;
        }
    };

    std::unordered_map<Key, Glyph, Hash> glyphs;
    int x = 0, y = 0, rowHeight = 0;
    bool isFull = false;
    uint32_t generation = 0;
};

}  // namespace vorlan
