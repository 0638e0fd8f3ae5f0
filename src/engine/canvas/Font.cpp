#include "engine/canvas/Font.h"

#include "base/Log.h"
#include "engine/canvas/FontFace.h"
#include "engine/canvas/Utf8.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"

#include <memory>

namespace vorlan {

VORLAN_ASSET(Font, Asset, (files, slant))

static uint32_t count = 0;

Font::Font() : number(++count) {}
Font::~Font() = default;

const Font& Font::Default() {
    if (const Font* authored = AssetLibrary::Current().Load<Font>("fonts/default")) return *authored;
    static Font plain;
    if (plain.files.empty()) plain.files = {"DejaVuSans.ttf"};
    return plain;
}

static std::filesystem::path FindFontFile(const std::string& name) {
    if (std::filesystem::exists(name)) return name;
    std::error_code error;
    for (const char* folder : {"/usr/share/fonts", "/usr/local/share/fonts"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder, error)) {
            if (file.path().filename() == name) return file.path();
        }
    }
    throw std::runtime_error("there is no font file " + name);
}

void Font::Load() const {
    if (!faces.empty()) return;
    for (const std::string& file : files) {
        try {
            faces.push_back(std::make_unique<FontFace>(FindFontFile(file), slant));
        } catch (const std::exception& error) { LogError("Font {0}: {1}", name, error.what()); }
    }
    if (faces.empty()) throw std::runtime_error("the font " + name + " has no usable file");
}

std::vector<ShapedGlyph> Font::Shape(std::string_view text, int pixels) const {
    Load();
    std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(), hb_buffer_destroy);
    std::vector<ShapedGlyph> line;
    float pen = 0;
    for (size_t start = 0; start < text.size();) {
        // A stretch of text that one face can write as a whole; blanks stay with what stands before them.
        size_t end = start, face = faces.size();
        while (end < text.size()) {
            size_t next = end;
            char32_t character = NextCharacter(text, next);
            size_t able = 0;
            while (able < faces.size() && !faces[able]->Has(character)) ++able;
            if (able == faces.size()) able = faces.size() - 1;  // nobody has it: the last one draws a box
            if (face == faces.size()) face = able;
            if (able != face && character != ' ') break;
            end = next;
        }
        faces[face]->SetPixels(pixels);
        hb_buffer_reset(buffer.get());
        faces[face]->Shape(text, start, end - start, buffer.get());
        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer.get(), &count);
        for (unsigned i = 0; i < count; ++i) {
            line.push_back({infos[i].codepoint, uint8_t(face), infos[i].cluster, pen + float(places[i].x_offset) / 64,
                float(places[i].y_offset) / 64, float(places[i].x_advance) / 64});
            pen += line.back().advance;
        }
        start = end;
    }
    return line;
}

float Font::Ascent(int pixels) const {
    Load();
    faces[0]->SetPixels(pixels);
    return float(faces[0]->Metrics().ascender) / 64;
}

float Font::CapitalHeight(int pixels) const {
    Load();
    return faces[0]->CapitalHeight(pixels);
}

float Font::LineHeight(int pixels) const {
    Load();
    faces[0]->SetPixels(pixels);
    return float(faces[0]->Metrics().height) / 64;
}

}  // namespace vorlan
