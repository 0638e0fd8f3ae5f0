/*
 * Opens one font file for FreeType and HarfBuzz together and turns its glyphs into coverage
 * bitmaps. Both work on the same FT_Face, so SetPixels has to tell HarfBuzz about each new size.
 * Slant and thickening are settled in the constructor; the slant then acts whenever FreeType loads
 * a glyph, the thickening only in Draw, so it leaves the advances as they are.
 */
#include "engine/canvas/FontFace.h"

#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ft.h>

#include <stdexcept>

namespace vorlan {

static FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) throw std::runtime_error("FreeType doesn't start");
        return made;
    }();
    return library;
}

FontFace::FontFace(const std::filesystem::path& file, float slant, int weight) {
    if (FT_New_Face(Library(), file.c_str(), 0, &face)) throw std::runtime_error("no font in " + file.string());
    FT_Set_Pixel_Sizes(face, 0, 16);
    font = hb_ft_font_create_referenced(face);
    if (slant != 0) {
        FT_Matrix matrix{0x10000, FT_Fixed(slant * 0x10000), 0, 0x10000};
        FT_Set_Transform(face, &matrix, nullptr);
    }
    // For a wanted 700 beside a face of 400 this is 300 / 12000 = 0.025, which adds one pixel at
    // size 40.
    if (weight > Weight()) thickening = float(weight - Weight()) / 12000;
}

FontFace::~FontFace() {
    hb_font_destroy(font);
    FT_Done_Face(face);
}

void FontFace::SetPixels(int size) {
    if (pixels == size) return;
    pixels = size;
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(size));
    // Without this HarfBuzz would go on with the advances of the size before.
    hb_ft_font_changed(font);
}

void FontFace::Shape(std::string_view text, size_t start, size_t length, hb_buffer_t* buffer) const {
    // HarfBuzz gets the whole text and shapes only a part: it sees the neighbours, which matter
    // for joined scripts, and its clusters count bytes from the start of the whole text.
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), unsigned(start), int(length));
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(font, buffer, nullptr, 0);
}

float FontFace::CapitalHeight(int size) {
    SetPixels(size);
    if (FT_Load_Char(face, 'H', FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING)) return float(size) * 0.7f;
    return float(face->glyph->metrics.horiBearingY) / 64;
}

int FontFace::Weight() const {
    auto* table = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2));
    return table ? table->usWeightClass : 400;
}

GlyphBitmap FontFace::Draw(uint32_t index, int size, int outline) {
    SetPixels(size);
    GlyphBitmap result;
    FT_Glyph glyph = nullptr;
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING)) return result;
    if (thickening > 0) {
        const auto extra = FT_Pos(thickening * float(size) * 64);
        FT_Outline_Embolden(&face->glyph->outline, extra);
        FT_Outline_Translate(&face->glyph->outline, -extra / 2, -extra / 2);  // on both sides alike
    }
    // This copy belongs to Draw and is freed at the end. The stroker and the bitmap step each
    // replace it and destroy the one before.
    if (FT_Get_Glyph(face->glyph, &glyph)) return result;
    if (outline > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(Library(), &stroker);
        FT_Stroker_Set(stroker, outline * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_MITER_FIXED, 2 * 0x10000);
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = drawn->bitmap;
        result = {drawn->left, drawn->top, int(bitmap.width), int(bitmap.rows), {}};
        for (unsigned row = 0; row < bitmap.rows; ++row) {
            // Rows may be padded, so they are found by pitch and packed to exactly `width` bytes.
            const uint8_t* line = bitmap.buffer + ptrdiff_t(row) * bitmap.pitch;
            result.pixels.insert(result.pixels.end(), line, line + bitmap.width);
        }
    }
    FT_Done_Glyph(glyph);
    return result;
}

}  // namespace vorlan
