/*
 * Turns text into placed glyphs with a chain of font files. Shape takes the text run by run in
 * reading order, SplitByFace cuts each run where another file has to take over, and HarfBuzz
 * shapes each piece through its FontFace. Files are opened by Open when first needed and then
 * kept, also when that failed. Faces are shared by all sizes, so the size has to be set before
 * each use.
 */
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

// Counts from 1. Unlike an address, a number isn't taken over by a later font when this one is
// gone.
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
    // The folders are searched once, at the first name that isn't a path. emplace keeps the first
    // file of a name, so the local folder wins over the general one.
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

// An empty optional means not tried yet, a null pointer inside it means that opening failed. The
// reference stays good when Open(0) is called below, as that resizes the list to the size it
// already has.
FontFace* Font::Open(size_t index) const {
    faces.resize(files.size());
    std::optional<std::unique_ptr<FontFace>>& face = faces.at(index);
    if (face) return face->get();
    // Marks the file as tried before anything can throw, so a broken one is reported once and not
    // for every character.
    face.emplace();
    try {
        // Further files are matched to the weight of the first. With 0, as for the first itself or
        // when that can't be opened, nothing is thickened.
        const int weight = index > 0 && Open(0) ? Open(0)->Weight() : 0;
        *face = std::make_unique<FontFace>(FindFontFile(files[index]), slant, weight);
    } catch (const std::exception& error) { LogFault("Font {0}: {1}", name, error.what()); }
    return face->get();
}

// Throws only when no file of the chain can be opened; otherwise a glyph may come from another
// face than the one asked for.
FontFace& Font::Face(size_t index) const {
    if (FontFace* face = Open(index)) return *face;
    for (size_t i = 0; i < files.size(); ++i)
        if (FontFace* face = Open(i)) return *face;
    throw std::runtime_error("the font " + name + " has no usable file");
}

size_t Font::FaceFor(char32_t character) const {
    size_t last = 0;
    for (size_t i = 0; i < files.size(); ++i) {
        const FontFace* face = Open(i);
        if (face && face->Has(character)) return i;
        if (face) last = i;
    }
    return last;  // which draws a box
}

// Joiners, and what chooses between two looks of a character or tells which flag it is.
static bool IsUnseen(char32_t character) {
    return character == 0x200c || character == 0x200d || (character >= 0xfe00 && character <= 0xfe0f) ||
           (character >= 0xe0020 && character <= 0xe007f);
}

// It colours the emoji before it, which has none here. Behind a letter it is seen, or one name would look like another.
static bool IsSkinTone(char32_t character, char32_t before) {
    const bool isAfterEmoji = (before >= 0x2600 && before < 0x2800) || (before >= 0x1f000 && before < 0x20000);
    return isAfterEmoji && character >= 0x1f3fb && character <= 0x1f3ff;
}

struct Font::Stretch {
    size_t start, end, face;
};

// Cuts start to end, in bytes, into pieces of one face each. A skin tone that is left out belongs
// to no piece, so the text after it begins a new one even in the same face.
std::vector<Font::Stretch> Font::SplitByFace(std::string_view text, size_t start, size_t end) const {
    std::vector<Stretch> stretches;
    char32_t character = 0;
    for (size_t at = start, next = start; at < end; at = next) {
        const char32_t before = std::exchange(character, NextCharacter(text, next));
        if (IsSkinTone(character, before)) continue;
        const bool follows = !stretches.empty() && stretches.back().end == at;
        // Spaces and joiners stay with the face before them, whether it has them or not. Otherwise
        // an emoji sequence would be torn apart at its joiner and couldn't become one glyph.
        const bool fitsAll = character == ' ' || IsUnseen(character);
        const size_t face = follows && fitsAll ? stretches.back().face : FaceFor(character);
        if (follows && face == stretches.back().face) stretches.back().end = next;
        else stretches.push_back({at, next, face});
    }
    return stretches;
}

std::vector<ShapedGlyph> Font::Shape(std::string_view text, int pixels, bool isParagraphRightToLeft) const {
    std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(), hb_buffer_destroy);
    std::vector<ShapedGlyph> line;
    float pen = 0;
    constexpr int MostMarks = 3;  // on one letter; a pile of accents would climb over everything above
    uint32_t letter = UINT32_MAX;
    int marks = 0;
    for (const ReadingRun& run : ReadingRuns(text, isParagraphRightToLeft)) {
        std::vector<Stretch> stretches = SplitByFace(text, run.start, run.end);
        // The pen moves from left to right in every run, so the piece that is read last has to be
        // placed first.
        if (run.isRightToLeft) std::reverse(stretches.begin(), stretches.end());
        for (const Stretch& stretch : stretches) {
            FontFace& face = Face(stretch.face);
            face.SetPixels(pixels);
            // This also forgets the direction, which is why it is set again for each piece.
            hb_buffer_reset(buffer.get());
            hb_buffer_set_direction(buffer.get(), run.isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
            face.Shape(text, stretch.start, stretch.end - stretch.start, buffer.get());
            unsigned count = 0;
            const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
            const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer.get(), &count);
            for (unsigned i = 0; i < count; ++i) {
                // Glyphs of one letter share a cluster. A letter with five accents of no advance
                // keeps the first three, and the count starts over at the next cluster.
                if (std::exchange(letter, infos[i].cluster) != infos[i].cluster) marks = 0;
                if (places[i].x_advance == 0 && ++marks > MostMarks) continue;
                // HarfBuzz gives 64ths of a pixel here: an advance of 640 moves the pen by 10.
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
    FontFace& face = Face(0);
    face.SetPixels(pixels);
    return float(face.Metrics().ascender) / 64;
}

float Font::CapitalHeight(int pixels) const { return Face(0).CapitalHeight(pixels); }

float Font::LineHeight(int pixels, size_t index) const {
    FontFace& face = Face(index);
    face.SetPixels(pixels);
    return float(face.Metrics().height) / 64;
}

}  // namespace vorlan
