/*
 * Breaks a label's text into lines, looks for a size that fits, places the lines in the label's
 * rectangle and paints them. Paint, Fits and Carets share one path: Place takes a size from
 * FittingSize, breaks the text through Break and, if it is still too long, turns to Shorten. The
 * broken texts stay in three mutable caches, so const methods write to them, and a returned Block
 * changes with the next Break into the same cache. Lines are measured in pixels, rectangles and
 * font sizes in canvas units, with the scale between them.
 */
#include "engine/canvas/Label.h"

#include "engine/canvas/ReadingOrder.h"
#include "engine/canvas/Utf8.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>

namespace vorlan {

VORLAN_COMPONENT(Label, Graphic,
    (text, font, size, minSize, alignment, verticalAlignment, wraps, hasMarkup, lineSpacing, outline, outlineColour),
    ())

static constexpr float NoLimit = std::numeric_limits<float>::infinity();

// Rounds to whole pixels from 1 to 1000: size 24 at scale 1.3 is 31.2 and gives 31.
static int PixelsOf(float size, float scale) { return std::clamp(int(std::lround(size * scale)), 1, 1000); }

Listeners<Label&>& Label::TextChanged() {
    static Listeners<Label&> listeners;
    return listeners;
}

// Compares once a frame, so several changes within a frame are told once, and a text that was
// changed and put back is not told. toldText is set before the call: a listener that changes the
// text again is told of that in a later frame.
void Label::OnLateFrame() {
    if (toldText == text) return;
    toldText = text;
    TextChanged().Call(*this);
}

// Whatever the result depends on is compared here and stored below; a new dependence has to join
// both, or a stale block is returned. Glyph clusters count bytes of marked.plain, not of the text
// with its tags.
const Label::Block& Label::Break(Block& cache, const std::string& text, int pixels, float maxWidth) const {
    const Font& used = UsedFont();
    bool isSame = cache.pixels == pixels && cache.maxWidth == maxWidth && cache.font == used.Number() &&
                  cache.hasMarkup == hasMarkup && cache.text == text;
    if (isSame) return cache;
    cache = {text, hasMarkup, used.Number(), pixels, maxWidth, {text, {}}, {}};
    if (hasMarkup) cache.marked = ReadMarkup(text);
    cache.lines = BreakText(used, cache.marked.plain, pixels, maxWidth);
    return cache;
}

// A single line may be higher than its rectangle: that shows less than a cut.
bool Label::IsCutOff(const TextBlock& lines, float scale, glm::vec2 space) const {
    // `lines` is in pixels and `space` in canvas units, hence the scale. Half a pixel of excess is
    // forgiven as rounding.
    const float height = float(lines.lines.size()) * lines.lineHeight * lineSpacing;
    return lines.width > space.x * scale + 0.5f || (lines.lines.size() > 1 && height > space.y * scale + 0.5f);
}

// Whether a line begins in the middle of a word, since that is wider than the label.
template <class Block>
static bool CutsWords(const Block& block) {
    const std::string& text = block.marked.plain;
    for (const TextBlock::Line& line : block.lines.lines) {
        // The smallest cluster is where the line begins in the text, since the first glyph of a
        // line read from right to left need not be its first character. "Hello" broken into "Hel"
        // and "lo" gives 3 for the second line; the "l" before it is no break, so a word is cut. A
        // line without glyphs keeps text.size() and is skipped.
        size_t start = text.size();
        for (const ShapedGlyph& glyph : line.glyphs) start = std::min(start, size_t(glyph.cluster));
        if (start == 0 || start == text.size()) continue;
        constexpr char32_t FirstWithoutBlanks = 0x2e80;  // scripts that may break anywhere
        size_t after = start;
        const bool isAfterBreak = std::string_view(" -\n").find(text[start - 1]) != std::string_view::npos;
        if (!isAfterBreak && NextCharacter(text, after) < FirstWithoutBlanks) return true;
    }
    return false;
}

// Tries sizes downwards, 7% at a time, until the text fits in width and height without a cut word:
// 24, 22.32, 20.76 and so on. The smallest size is returned without a test, so the text may still
// be too long there, which Place then handles. A size already at or below the smallest stays as it
// is.
float Label::FittingSize() const {
    const Rectangle* rectangle = Object().GetRectangle();
    if (minSize <= 0 || !rectangle || text.empty()) return size;
    const float scale = Scale();
    const glm::vec2 space = rectangle->Size();
    const glm::vec3 inPixels = glm::vec3(size, space) * scale;  // letters grow by whole ones, not with the screen
    if (fit.text == text && fit.sizeAndSpace == inPixels) return fit.size;
    fit = {text, inPixels, size};
    // With minSize 10 and scale 1.25 the limit is 12.5 pixels, which becomes 12 and so size 9.6.
    const float smallest = std::max(std::floor(minSize * scale), 1.0f) / scale;  // the next whole pixel may be too much
    while (fit.size > smallest) {
        const int pixels = PixelsOf(fit.size, scale);
        // Uses the same cache and width limit as Place, which finds its lines ready when it asks
        // for the same pixels.
        const TextBlock& lines = Break(shown, text, pixels, wraps ? space.x * scale + 0.5f : NoLimit).lines;
        const float height = float(lines.lines.size()) * lines.lineHeight * lineSpacing;
        if (lines.width <= space.x * scale + 0.5f && height <= space.y * scale + 0.5f && !CutsWords(shown)) break;
        fit.size = std::max(fit.size * 0.93f, smallest);
    }
    return fit.size;
}

// As much of the text as there is room for.
const Label::Block& Label::Shorten(int pixels, float scale, glm::vec2 space) const {
    const float width = wraps ? space.x * scale + 0.5f : NoLimit;
    // shortened.text holds the cut text with its ellipsis, so the text it was made from is kept
    // apart for this comparison.
    if (shortenedFrom == text && shortened.pixels == pixels && shortened.maxWidth == width) return shortened;
    shortenedFrom = text;
    // Byte offsets between characters, from 0 to the end of the text, so that no cut falls inside
    // a UTF-8 sequence.
    std::vector<size_t> ends{0};
    for (size_t place = 0; place < text.size(); ends.push_back(place)) NextCharacter(text, place);
    auto upTo = [&](size_t end) -> const Block& {
        const std::string part = text.substr(0, end);
        // Blanks before the ellipsis go. If nothing but blanks is left, npos + 1 wraps to 0 and
        // the ellipsis stands alone.
        return Break(shortened, part.substr(0, part.find_last_not_of(' ') + 1) + "…", pixels, width);
    };
    // A binary search, which relies on a longer beginning not fitting where a shorter one is
    // already cut off.
    const auto tooLong =
        std::ranges::partition_point(ends, [&](size_t end) { return !IsCutOff(upTo(end).lines, scale, space); });
    // Has to break once more, since the cache holds whichever length the search tried last. If not
    // even the ellipsis fits, it is still returned alone.
    return upTo(tooLong == ends.begin() ? 0 : *std::prev(tooLong));
}

float Label::Scale() const {
    const Canvas* canvas = Canvas::Of(Object());
    return canvas ? canvas->Scale() : 1;
}

// Asks for room at the full size, not the shrunken one. The height depends on the rectangle's
// present width, so widths have to be laid out first. The extra half pixel keeps a text from
// wrapping in a rectangle of just its preferred width, after dividing and multiplying by the
// scale.
LayoutSize Label::Wanted(int axis) const {
    const float scale = Scale();
    const int pixels = PixelsOf(size, scale);
    if (axis == 0) return {0, Break(unlimited, text, pixels, NoLimit).lines.width / scale, -1};
    const Rectangle* rectangle = Object().GetRectangle();
    float width = wraps && rectangle ? rectangle->Size().x * scale + 0.5f : NoLimit;
    const TextBlock& lines = Break(shown, text, pixels, width).lines;
    return {0, float(lines.lines.size()) * lines.lineHeight * lineSpacing / scale, -1};
}

// The result points into `shown` or `shortened`, so it holds until the next Break into that cache.
// Without a minSize nothing is shortened and a long text runs over its rectangle.
Label::Placement Label::Place(const Rectangle& rectangle, float scale) const {
    const Font& used = UsedFont();
    const glm::vec2 space = rectangle.Size(), corner = rectangle.Min() * scale;
    const int pixels = PixelsOf(std::min(FittingSize(), sharedSize), scale);
    const Block& whole = Break(shown, text, pixels, wraps ? space.x * scale + 0.5f : NoLimit);
    const bool isTooLong = minSize > 0 && IsCutOff(whole.lines, scale, space);
    const Block& block = isTooLong ? Shorten(pixels, scale, space) : whole;

    // In the middle of its rectangle a text looks right when its capitals are.
    const float lineHeight = block.lines.lineHeight * lineSpacing;
    const float capitals = used.CapitalHeight(pixels), room = space.y * scale;
    const float laterLines = lineHeight * float(block.lines.lines.size() - 1);
    float firstBaseLine = corner.y + (room + laterLines - capitals) / 2;
    if (verticalAlignment == VerticalAlignment::Top) firstBaseLine = corner.y + room - used.Ascent(pixels);
    if (verticalAlignment == VerticalAlignment::Bottom)
        firstBaseLine = corner.y + laterLines + lineHeight - used.Ascent(pixels);
    return {&block, pixels, firstBaseLine, lineHeight, corner.x, space.x * scale};
}

bool Label::Fits() const {
    const Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle || text.empty()) return true;
    const float scale = Scale();
    const Block& block = *Place(*rectangle, scale).block;
    // Place returns the `shortened` cache itself when it had to cut, so comparing addresses tells
    // whether an ellipsis was put in.
    return &block != &shortened && !CutsWords(block) && !IsCutOff(block.lines, scale, rectangle->Size());
}

void Label::Paint(CanvasPainter& painter) const {
    const Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle || text.empty()) return;
    const Font& used = UsedFont();
    const float scale = painter.Scale();
    const Placement placement = Place(*rectangle, scale);
    const Block& block = *placement.block;

    // An upright text stands on whole pixels, or its letters blur.
    const bool isUpright = painter.IsUpright();
    // Rounding happens after adding the canvas offset, which is then taken off again: start 10.3
    // with shift 0.5 becomes 11 and then 10.5, which lands on pixel 11.
    const glm::vec2 shift = glm::vec2(painter.toCanvas[3]) * scale;

    auto paint = [&](int outlinePixels) {
        float baseLine = placement.firstBaseLine;
        for (const TextBlock::Line& line : block.lines.lines) {
            glm::vec2 start(placement.StartOf(line, alignment), baseLine);
            if (isUpright) start = glm::round(start + shift) - shift;
            for (const ShapedGlyph& shaped : line.glyphs) {
                const MarkedText::Colour* marked = block.marked.ColourAt(shaped.cluster);
                glm::vec4 ink = outlinePixels > 0 ? outlineColour
                                : marked          ? marked->colour
                                                  : glm::vec4(glm::vec3(colour), 1);
                // The label's alpha also fades the outline and marked colours, so the whole text
                // fades together.
                ink.a *= colour.a;
                const glm::vec2 way(isUpright ? std::round(shaped.x) : shaped.x, shaped.y);
                painter.Glyph(used, shaped, start + way, placement.size, outlinePixels, ink);
            }
            baseLine -= placement.lineHeight;
        }
    };
    // The outline shrinks with the letters: 2 pixels become 1 when the text goes from 24 to 12
    // pixels. All outlines are painted before any letter, so that none covers its neighbour's ink.
    const float shrunk = float(placement.size) / float(PixelsOf(size, scale));
    if (outline > 0) paint(std::max(int(std::lround(outline * scale * shrunk)), 1));
    paint(0);
}

// A new field that changes the picture has to be added here, or a change to it alone leaves the
// old picture standing. The font goes in by its number.
void Label::AddLook(Look& look) const {
    look.Add(colour, text, UsedFont().Number(), size, minSize, sharedSize, alignment, verticalAlignment, wraps,
        hasMarkup, lineSpacing, outline, outlineColour);
}

std::vector<Label::Caret> Label::Carets() const {
    const Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle) return {};
    const float scale = Scale();
    const Placement placement = Place(*rectangle, scale);
    const bool isRightToLeft = StartsRightToLeft(text);
    // Sorted by byte. Where several glyphs share a cluster, emplace keeps the place of the first.
    std::map<size_t, glm::vec2> places;
    float baseLine = placement.firstBaseLine, end = placement.left;
    for (const TextBlock::Line& line : placement.block->lines.lines) {
        const float start = placement.StartOf(line, alignment);
        for (const ShapedGlyph& glyph : line.glyphs) {
            // Before a character means its right edge when the text reads from right to left, so
            // the advance is added; the end of the text is then at the left of the last line.
            const float x = start + glyph.x + (isRightToLeft ? glyph.advance : 0);
            places.emplace(glyph.cluster, glm::vec2(x, baseLine) / scale);
        }
        end = start + (isRightToLeft ? 0 : line.width);
        baseLine -= placement.lineHeight;
    }
    // The loop has gone one line too far down, so one line height is added back.
    places.emplace(text.size(), glm::vec2(end, baseLine + placement.lineHeight) / scale);
    std::vector<Caret> carets;
    for (auto [byte, place] : places) carets.push_back({byte, place});
    return carets;
}

}  // namespace vorlan
