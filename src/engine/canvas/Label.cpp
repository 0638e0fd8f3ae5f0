#include "engine/canvas/Label.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace vorlan {

VORLAN_COMPONENT(Label, Graphic,
    (text, font, size, minSize, alignment, verticalAlignment, wraps, hasMarkup, lineSpacing, outline, outlineColour),
    ())

static constexpr float NoLimit = std::numeric_limits<float>::infinity();

static int PixelsOf(float size, float scale) { return std::clamp(int(std::lround(size * scale)), 1, 1000); }

Listeners<Label&>& Label::TextChanged() {
    static Listeners<Label&> listeners;
    return listeners;
}

void Label::OnLateFrame() {
    if (toldText == text) return;
    toldText = text;
    TextChanged().Call(*this);
}

const Label::Block& Label::Break(Block& cache, int pixels, float maxWidth) const {
    const Font& used = UsedFont();
    bool isSame = cache.pixels == pixels && cache.maxWidth == maxWidth && cache.font == used.Number() &&
                  cache.hasMarkup == hasMarkup && cache.text == text;
    if (isSame) return cache;
    cache = {text, hasMarkup, used.Number(), pixels, maxWidth, {text, {}}, {}};
    if (hasMarkup) cache.marked = ReadMarkup(text);
    cache.lines = BreakText(used, cache.marked.plain, pixels, maxWidth);
    return cache;
}

float Label::FittingSize(float scale, glm::vec2 space) const {
    if (minSize <= 0) return size;
    if (fit.text == text && fit.sizeAndSpace == glm::vec3(size, space)) return fit.size;
    fit = {text, glm::vec3(size, space), size};
    while (fit.size > minSize) {
        int pixels = PixelsOf(fit.size, scale);
        const TextBlock& lines = Break(shown, pixels, wraps ? space.x * scale + 0.5f : NoLimit).lines;
        float height = float(lines.lines.size()) * lines.lineHeight * lineSpacing;
        if (lines.width <= space.x * scale + 0.5f && height <= space.y * scale + 0.5f) break;
        fit.size = std::max(fit.size * 0.93f, minSize);
    }
    return fit.size;
}

LayoutSize Label::Wanted(int axis) const {
    const Canvas* canvas = Canvas::Of(Object());
    const float scale = canvas ? canvas->Scale() : 1;
    const int pixels = PixelsOf(size, scale);
    if (axis == 0) return {0, Break(unlimited, pixels, NoLimit).lines.width / scale, -1};
    const Rectangle* rectangle = Object().GetRectangle();
    float width = wraps && rectangle ? rectangle->Size().x * scale + 0.5f : NoLimit;
    const TextBlock& lines = Break(shown, pixels, width).lines;
    return {0, float(lines.lines.size()) * lines.lineHeight * lineSpacing / scale, -1};
}

void Label::Paint(CanvasPainter& painter) const {
    const Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle || text.empty()) return;
    const Font& used = UsedFont();
    const float scale = painter.Scale();
    const glm::vec2 space = rectangle->Size(), corner = rectangle->Min() * scale;
    const int pixels = PixelsOf(FittingSize(scale, space), scale);
    const Block& block = Break(shown, pixels, wraps ? space.x * scale + 0.5f : NoLimit);

    // In the middle of its rectangle a text looks right when its capitals are.
    const float lineHeight = block.lines.lineHeight * lineSpacing;
    const float capitals = used.CapitalHeight(pixels), room = space.y * scale;
    const float laterLines = lineHeight * float(block.lines.lines.size() - 1);
    float firstBaseLine = corner.y + (room + laterLines - capitals) / 2;
    if (verticalAlignment == VerticalAlignment::Top) firstBaseLine = corner.y + room - used.Ascent(pixels);
    if (verticalAlignment == VerticalAlignment::Bottom) {
        firstBaseLine = corner.y + laterLines + lineHeight - used.Ascent(pixels);
    }

    // An upright text stands on whole pixels, or its letters blur.
    const bool isUpright = painter.IsUpright();
    const glm::vec2 shift = glm::vec2(painter.toCanvas[3]) * scale;

    auto paint = [&](int outlinePixels) {
        float baseLine = firstBaseLine;
        for (const TextBlock::Line& line : block.lines.lines) {
            glm::vec2 start(corner.x + (space.x * scale - line.width) * 0.5f * float(alignment), baseLine);
            if (isUpright) start = glm::round(start + shift) - shift;
            for (const ShapedGlyph& shaped : line.glyphs) {
                const MarkedText::Colour* marked = block.marked.ColourAt(shaped.cluster);
                glm::vec4 ink = outlinePixels > 0 ? outlineColour
                                : marked          ? marked->colour
                                                  : glm::vec4(glm::vec3(colour), 1);
                ink.a *= colour.a;
                const glm::vec2 way(isUpright ? std::round(shaped.x) : shaped.x, shaped.y);
                painter.Glyph(used, shaped, start + way, pixels, outlinePixels, ink);
            }
            baseLine -= lineHeight;
        }
    };
    if (outline > 0) paint(std::max(int(std::lround(outline * scale)), 1));
    paint(0);
}

}  // namespace vorlan
