#pragma once

#include "engine/objects/Asset.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

class FontFace;

// One glyph of a shaped text. Lengths are in pixels, y points up, places are relative to the start of the line.
struct ShapedGlyph {
    uint32_t glyph;    // its number in the face
    uint8_t face;      // of the font
    uint32_t cluster;  // where its characters begin in the text, in bytes
    float x, y;
    float advance;
};

// A chain of font files: the first one writes what it can, each further one whatever those before it lack.
class Font : public Asset {
public:
    std::vector<std::string> files;  // full paths, or names that are looked up in the system's font folders
    float slant = 0;                 // leans the letters to the right, by this part of their height

    Font();
    ~Font() override;
    static const Font& Default();  // the asset "fonts/default"

    // Places the glyphs of one line from left to right, with ligatures, marks and kerning.
    std::vector<ShapedGlyph> Shape(std::string_view utf8, int pixels, bool isParagraphRightToLeft = false) const;
    float Ascent(int pixels) const;  // from the base line to the top of high letters
    float CapitalHeight(int pixels) const;
    float LineHeight(int pixels, size_t index = 0) const;  // from one base line to the next
    FontFace& Face(size_t index) const;                    // or the first that can be used
    uint32_t Number() const { return number; }             // no other font ever has the same

private:
    FontFace* Open(size_t index) const;  // none when its file is missing or damaged
    size_t FaceFor(char32_t character) const;
    struct Stretch;  // of a text that one face can write as a whole
    std::vector<Stretch> SplitByFace(std::string_view text, size_t start, size_t end) const;
    const uint32_t number;
    mutable std::vector<std::optional<std::unique_ptr<FontFace>>> faces;  // opened when a character needs them
};

}  // namespace vorlan
