/*
 * Turns marked-up text into plain text with a list of colour changes, and breaks plain text into
 * lines of shaped glyphs that fit a width. BreakText goes paragraph by paragraph: it shapes the
 * whole, lets FindEvenLines choose the breaks from the advances, and shapes the parts anew if
 * there are several. Places are byte offsets throughout, so a glyph's cluster can be handed to
 * ColourAt when the text was the `plain` of ReadMarkup.
 */
#include "engine/canvas/TextBlock.h"

#include "engine/canvas/ReadingOrder.h"
#include "engine/canvas/Utf8.h"
#include "engine/objects/Authored.h"

#include <algorithm>
#include <iterator>
#include <optional>

namespace vorlan {

static std::optional<glm::vec4> ReadColourName(std::string_view name) {
    static constexpr std::pair<std::string_view, std::string_view> Names[] = {{"white", "#FFFFFF"},
        {"black", "#000000"}, {"red", "#FF0000"}, {"green", "#008000"}, {"blue", "#0000FF"}, {"yellow", "#FFEB04"},
        {"orange", "#FFA500"}, {"purple", "#800080"}, {"grey", "#808080"}};
    const auto known = std::ranges::find(Names, name, &std::pair<std::string_view, std::string_view>::first);
    // What isn't in the table goes to ParseColour as written, which is how "#FFD65A" gets there.
    return ParseColour(known == std::end(Names) ? name : known->second);
}

// Chinese, Japanese and Korean may break after every character, but never put the end of something on the next line.
static bool IsBreakable(char32_t character) {
    return (character >= 0x2e80 && character < 0xfff0) || (character >= 0x20000 && character < 0x40000);
}
static bool MayBeginLine(char32_t character) {
    return std::u32string_view(U"、。，．・：；！？）」』】〉》〕…ーぁぃぅぇぉっゃゅょァィゥェォッャュョ")
               .find(character) == std::u32string_view::npos;
}

namespace {

struct Paragraph {
    std::vector<std::pair<size_t, size_t>> lines;  // start and end, in bytes
    bool cutsWords = false;
};

}  // namespace

// Fills each line greedily. `width` counts from the start of the line and `widthAtBreak` up to the
// last place where it may end, so after a break their difference is what has already moved to the
// next line. With advances of 10 and a width of 55, "ab cd ef" becomes "ab cd " and "ef".
static Paragraph FindLines(std::string_view text, const std::vector<float>& advances, float maxWidth) {
    Paragraph found;
    size_t start = 0, lastBreak = 0, next = 0;
    float width = 0, widthAtBreak = 0;
    for (size_t at = 0; at < text.size(); at = next) {
        next = at;
        char32_t character = NextCharacter(text, next);
        float advance = 0;
        for (size_t i = at; i < next; ++i) advance += advances[i];
        // A blank may hang over the edge, as BreakText cuts it off. Without `at > start` a
        // character wider than the line would leave an empty line before it.
        if (width + advance > maxWidth && character != ' ' && at > start) {
            if (lastBreak <= start) {  // a word wider than the line is cut
                lastBreak = at, widthAtBreak = width;
                found.cutsWords = true;
            }
            found.lines.emplace_back(start, lastBreak);
            start = lastBreak;
            width -= widthAtBreak;
        }
        width += advance;
        // A copy, because NextCharacter moves the place it is given. At the end of the text it
        // reads 0, which may begin a line.
        size_t afterNext = next;
        const bool mayBreak = character == ' ' || character == '-' ||
                              (IsBreakable(character) && MayBeginLine(NextCharacter(text, afterNext)));
        if (mayBreak) lastBreak = next, widthAtBreak = width;
    }
    found.lines.emplace_back(start, text.size());
    return found;
}

// No more lines than are needed, and about equally long, so that none ends a text with a single word.
static Paragraph FindEvenLines(std::string_view text, const std::vector<ShapedGlyph>& glyphs, float maxWidth) {
    // By byte and not by glyph, since glyphs of right-to-left text don't come in reading order.
    std::vector<float> advances(text.size() + 1);
    for (const ShapedGlyph& glyph : glyphs) advances[glyph.cluster] += glyph.advance;

    Paragraph best = FindLines(text, advances, maxWidth);
    if (best.lines.size() == 1 || best.cutsWords) return best;
    float tooNarrow = 0;
    // Halves the range between a width that is too narrow and one that is good, to within 4
    // pixels. From 400 it tries 200, then 100 if that needed no more lines and cut no word, else
    // 300.
    while (maxWidth - tooNarrow > 4) {
        const float width = (tooNarrow + maxWidth) / 2;
        Paragraph narrower = FindLines(text, advances, width);
        const bool isGood = narrower.lines.size() == best.lines.size() && !narrower.cutsWords;
        (isGood ? maxWidth : tooNarrow) = width;
        if (isGood) best = std::move(narrower);
    }
    return best;
}

// Relies on `colours` being sorted by start. Of several that start at the same place the last one
// counts.
const MarkedText::Colour* MarkedText::ColourAt(size_t place) const {
    const Colour* last = nullptr;
    for (const Colour& colour : colours)
        if (colour.start <= place) last = &colour;
    return last && last->isOwn ? last : nullptr;
}

MarkedText ReadMarkup(std::string_view text) {
    constexpr std::string_view Open = "<color=", Close = "</color>";
    MarkedText result;
    // What was in force before each open tag, to be restored when it closes.
    // "a<color=red>b</color>c" gives "abc" with red from 1 and the label's colour from 2.
    std::vector<MarkedText::Colour> outer;
    while (!text.empty()) {
        size_t end = text.find('>');
        if (text.starts_with(Open) && end != std::string_view::npos) {
            if (auto colour = ReadColourName(text.substr(Open.size(), end - Open.size()))) {
                outer.push_back(result.colours.empty() ? MarkedText::Colour{} : result.colours.back());
                result.colours.push_back({result.plain.size(), true, *colour});
                text.remove_prefix(end + 1);
                continue;
            }
        } else if (text.starts_with(Close) && !outer.empty()) {
            result.colours.push_back({result.plain.size(), outer.back().isOwn, outer.back().colour});
            outer.pop_back();
            text.remove_prefix(Close.size());
            continue;
        }
        // Also reached by a tag with an unknown colour and by a closing tag that nothing opened:
        // they stay in the text.
        result.plain += text[0];
        text.remove_prefix(1);
    }
    return result;
}

TextBlock BreakText(const Font& font, std::string_view text, int pixels, float maxWidth) {
    TextBlock block;
    block.lineHeight = font.LineHeight(pixels);
    // With `<=` an empty text still has one line, and a line break at the end is followed by an
    // empty one.
    for (size_t start = 0; start <= text.size();) {
        size_t end = std::min(text.find('\n', start), text.size());
        std::string_view paragraph = text.substr(start, end - start);
        const bool isRightToLeft = StartsRightToLeft(paragraph);
        std::vector<ShapedGlyph> glyphs = font.Shape(paragraph, pixels, isRightToLeft);
        for (const ShapedGlyph& glyph : glyphs)
            if (glyph.face > 0) block.lineHeight = std::max(block.lineHeight, font.LineHeight(pixels, glyph.face));
        const auto lines = FindEvenLines(paragraph, glyphs, maxWidth).lines;
        for (auto [from, to] : lines) {
            TextBlock::Line& line = block.lines.emplace_back();
            std::string_view part = paragraph.substr(from, to - from);
            // A paragraph that fits on one line keeps its blanks at the end. A part of nothing but
            // blanks becomes empty, as npos + 1 is 0.
            if (lines.size() > 1) part = part.substr(0, part.find_last_not_of(' ') + 1);
            line.glyphs = lines.size() > 1 ? font.Shape(part, pixels, isRightToLeft) : glyphs;
            for (ShapedGlyph& glyph : line.glyphs) {
                // Shape counts from the start of the part it was given.
                glyph.cluster += uint32_t(start + from);
                line.width += glyph.advance;
            }
            block.width = std::max(block.width, line.width);
        }
        start = end + 1;
    }
    return block;
}

}  // namespace vorlan
