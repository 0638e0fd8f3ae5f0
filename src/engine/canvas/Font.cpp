#include "engine/canvas/Font.h"

#include "base/Log.h"
#include "engine/canvas/FontFace.h"
#include "engine/canvas/ReadingOrder.h"
#include "engine/canvas/Utf8.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"

#include <algorithm>
#include <map>
#include <memory>
#include <utility>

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

// All fonts of the system by their file names.
static const std::map<std::string, std::filesystem::path>& SystemFonts() {
    static const auto fonts = [] {
        std::map<std::string, std::filesystem::path> found;
        std::error_code error;
        for (const char* folder : {"/usr/local/share/fonts", "/usr/share/fonts"})
            for (const auto& file : std::filesystem::recursive_directory_iterator(folder, error))
                found.emplace(file.path().filename(), file.path());
        return found;
    }();
    return fonts;
}

static std::filesystem::path FindFontFile(const std::string& name) {
    if (std::filesystem::exists(name)) return name;
    const auto found = SystemFonts().find(name);
    if (found == SystemFonts().end()) throw std::runtime_error("there is no font file " + name);
    return found->second;
}

void Font::Load() const {
    if (!faces.empty()) return;
    for (const std::string& file : files) {
        try {
            const int weight = faces.empty() ? 0 : faces.front()->Weight();
            faces.push_back(std::make_unique<FontFace>(FindFontFile(file), slant, weight));
        } catch (const std::exception& error) { LogFault("Font {0}: {1}", name, error.what()); }
    }
    if (faces.empty()) throw std::runtime_error("the font " + name + " has no usable file");
}

struct Font::Stretch {
    size_t start, end, face;
};

std::vector<Font::Stretch> Font::SplitByFace(std::string_view text, size_t start, size_t end) const {
    std::vector<Stretch> stretches;
    for (size_t at = start; at < end;) {
        size_t next = at, able = 0;
        const char32_t character = NextCharacter(text, next);
        while (able < faces.size() && !faces[able]->Has(character)) ++able;
        if (able == faces.size()) able = faces.size() - 1;  // nobody has it: the last one draws a box
        const bool continues = !stretches.empty() && (able == stretches.back().face || character == ' ');
        if (continues) stretches.back().end = next;
        else stretches.push_back({at, next, able});
        at = next;
    }
    return stretches;
}

std::vector<ShapedGlyph> Font::Shape(std::string_view text, int pixels, bool isParagraphRightToLeft) const {
    Load();
    std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(), hb_buffer_destroy);
    std::vector<ShapedGlyph> line;
    float pen = 0;
    constexpr int MostMarks = 3;  // on one letter; a pile of accents would climb over everything above
    uint32_t letter = UINT32_MAX;
    int marks = 0;
    for (const ReadingRun& run : ReadingRuns(text, isParagraphRightToLeft)) {
        std::vector<Stretch> stretches = SplitByFace(text, run.start, run.end);
        if (run.isRightToLeft) std::reverse(stretches.begin(), stretches.end());
        for (const Stretch& stretch : stretches) {
            FontFace& face = *faces[stretch.face];
            face.SetPixels(pixels);
            hb_buffer_reset(buffer.get());
            hb_buffer_set_direction(buffer.get(), run.isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
            face.Shape(text, stretch.start, stretch.end - stretch.start, buffer.get());
            unsigned count = 0;
            const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
            const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer.get(), &count);
            for (unsigned i = 0; i < count; ++i) {
                if (std::exchange(letter, infos[i].cluster) != infos[i].cluster) marks = 0;
                if (places[i].x_advance == 0 && ++marks > MostMarks) continue;
                line.push_back(
                    {infos[i].codepoint, uint8_t(stretch.face), infos[i].cluster, pen + float(places[i].x_offset) / 64,
                        float(places[i].y_offset) / 64, float(places[i].x_advance) / 64});
                pen += line.back().advance;
            }
        }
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

float Font::LineHeight(int pixels, size_t face) const {
    Load();
    faces[face]->SetPixels(pixels);
    return float(faces[face]->Metrics().height) / 64;
}

}  // namespace vorlan
