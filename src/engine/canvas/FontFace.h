#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include <hb.h>

#include <cstdint>
#include <filesystem>
#include <string_view>
#include <vector>

namespace vorlan {

struct GlyphBitmap {
    int left = 0, top = 0;  // of its upper left corner, from the pen on the base line; y up
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;
};

// One font file with FreeType, which draws, and HarfBuzz, which shapes.
class FontFace {
public:
    // A face that is lighter than `weight` is drawn with thicker strokes, to stand beside others. 400 is regular, 900
    // black.
    FontFace(const std::filesystem::path& file, float slant, int weight = 0);
    ~FontFace();
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    bool Has(char32_t character) const { return FT_Get_Char_Index(face, character) != 0; }
    void SetPixels(int size);
    void Shape(std::string_view text, size_t start, size_t length, hb_buffer_t* buffer) const;
    GlyphBitmap Draw(uint32_t glyph, int pixels, int outline);
    float CapitalHeight(int size);
    int Weight() const;
    const FT_Size_Metrics& Metrics() const { return face->size->metrics; }

private:
    FT_Face face = nullptr;
    hb_font_t* font = nullptr;
    int pixels = 0;
    float thickening = 0;  // of all strokes, as a part of the size
};

}  // namespace vorlan
