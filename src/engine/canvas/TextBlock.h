#pragma once

#include "engine/canvas/Font.h"

#include <glm/glm.hpp>

#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

// A text without its markup, and where colours begin in it.
struct MarkedText {
    struct Colour {
        size_t start;  // in bytes
        bool isOwn;    // else the label's
        glm::vec4 colour;
    };
    std::string plain;
    std::vector<Colour> colours;

    const Colour* ColourAt(size_t place) const;  // none for the label's colour
};

// Understands "<color=green>...</color>" and "<color=#FFD65A>...</color>". Anything else stays as it stands.
MarkedText ReadMarkup(std::string_view text);

// Text broken into lines at blanks, and between the characters of scripts without blanks. In pixels.
struct TextBlock {
    struct Line {
        std::vector<ShapedGlyph> glyphs;  // clusters count from the start of the whole text
        float width = 0;
    };
    std::vector<Line> lines;
    float width = 0;
    float lineHeight = 0;  // of the tallest font in it
};

TextBlock BreakText(const Font& font, std::string_view text, int pixels, float maxWidth);

}  // namespace vorlan
