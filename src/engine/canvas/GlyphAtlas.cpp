/*
 * Draws each glyph once into a shared texture and remembers its place. Find fills rows from left
 * to right, each as high as its tallest glyph. When no row is left it sets isFull and returns an
 * empty glyph; only Clear makes room again, and it makes all places and references handed out
 * before invalid.
 */
#include "engine/canvas/GlyphAtlas.h"

#include "engine/canvas/FontFace.h"

#include <algorithm>

namespace vorlan {

GlyphAtlas::GlyphAtlas() {
    texture.name = "glyphs";
    texture.width = texture.height = Side;
    texture.format = TextureFormat::Coverage;
    Clear();
}

void GlyphAtlas::Clear() {
    glyphs.clear();
    texture.Pixels().assign(size_t(Side) * Side, 0);
    // Two by two white pixels, of which White names the middle of the first. Glyphs begin at x =
    // 4, clear of them.
    for (int row = 0; row < 2; ++row) std::fill_n(texture.Pixels().begin() + row * Side, 2, uint8_t(255));
    ++texture.revision;
    x = 4;
    y = 0;
    rowHeight = 4;
    isFull = false;
    ++generation;
}

const GlyphAtlas::Glyph& GlyphAtlas::Find(const Font& font, const ShapedGlyph& shaped, int pixels, int outline) {
    Key key{font.Number(), shaped.glyph, uint16_t(pixels), shaped.face, uint8_t(outline)};
    auto [entry, isNew] = glyphs.try_emplace(key);
    if (!isNew) return entry->second;

    GlyphBitmap bitmap = font.Face(shaped.face).Draw(shaped.glyph, pixels, outline);
    // Blanks such as the space keep their empty entry, so they aren't drawn again at the next
    // call.
    if (bitmap.width == 0 || bitmap.height == 0) return entry->second;
    if (x + bitmap.width + 1 > Side) {
        x = 0;
        y += rowHeight + 1;  // a free pixel all round keeps neighbours apart
        rowHeight = 0;
    }
    if (y + bitmap.height + 1 > Side) {
        isFull = true;
        // Or the empty entry would pass for a blank the next time.
        glyphs.erase(entry);
        static const Glyph nothing;
        return nothing;
    }
    for (int row = 0; row < bitmap.height; ++row) {
        std::copy_n(
            bitmap.pixels.begin() + row * bitmap.width, bitmap.width, texture.Pixels().begin() + (y + row) * Side + x);
    }
    ++texture.revision;
    glm::vec2 corner(x, y), size(bitmap.width, bitmap.height);
    entry->second = {{bitmap.left, bitmap.top}, size, glm::vec4(corner, corner + size) / float(Side)};
    x += bitmap.width + 1;
    rowHeight = std::max(rowHeight, bitmap.height);
    return entry->second;
}

}  // namespace vorlan
