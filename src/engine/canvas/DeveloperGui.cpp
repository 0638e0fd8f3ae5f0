/*
 * Lays windows, labels, lines and notes for developers over the picture. Draw makes a painter, has
 * the engine call OnGui and drops the painter again; what components call in between breaks its
 * text with Lines and paints through Plate and Write. Window leaves its corner behind for the
 * Label calls after it, so it has to come first. Callers count y downwards in a picture 720 high,
 * while the painter counts it upwards.
 */
#include "engine/canvas/DeveloperGui.h"

#include "engine/devices/Devices.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace vorlan {

static constexpr float TitleHeight = 18, TextSize = 13;
static constexpr glm::vec4 Dark{0.05f, 0.05f, 0.08f, 0.8f};

static const Font& PlainFont() {
    const Font* plain = AssetLibrary::Current().Load<Font>("fonts/plain");
    return plain ? *plain : Font::Default();
}

// A top of 20 with a height of 100 becomes -120 to -20: the upper edge of the screen is 0 and what
// lies below it is negative.
static glm::vec4 Corners(glm::vec4 area) {  // y points up from here on
    return {area.x, -area.y - area.w, area.x + area.z, -area.y};
}

void DeveloperGui::Draw(CanvasPicture& picture, GlyphAtlas& glyphs) {
    const float height = float(engine.screen.height), scale = height / 720;
    glm::mat4 fromUpperLeft(scale);
    // Lifts 0 to the upper edge of the screen. At a height of 1440 the scale is 2, so y = -20
    // lands on 1440 - 40 = 1400.
    fromUpperLeft[3] = {0, height, 0, 1};
    CanvasPainter own(picture, glyphs, fromUpperLeft, scale);
    // Whatever draws goes through this pointer, so it may only be called from within OnGui.
    painter = &own;
    engine.CallForAll([this](Component& component) { component.OnGui(*this); }, "OnGui");
    painter = nullptr;
}

glm::vec2 DeveloperGui::FromScreen(glm::vec2 pixels) const {
    return glm::vec2(pixels.x, float(engine.screen.height) - pixels.y) / (float(engine.screen.height) / 720);
}

glm::vec2 DeveloperGui::Mouse() const { return FromScreen(Devices::Current().MousePosition()); }

void DeveloperGui::Window(glm::vec4& area, std::string_view title) {
    const ButtonState& button = Devices::Current().MouseButton(0);
    const glm::vec2 fromCorner = Mouse() - glm::vec2(area);
    const bool isOnTitle =
        fromCorner.x >= 0 && fromCorner.x < area.z && fromCorner.y >= 0 && fromCorner.y < TitleHeight;
    if (button.wentDown && isOnTitle) {
        dragged = title;
        grip = fromCorner;
    }
    if (!button.isHeld) dragged.clear();
    // Windows are told apart by title alone. One without a title must stay out, as it would equal
    // the empty `dragged` that stands for no window.
    if (dragged == title && !title.empty()) {
        area.x = Mouse().x - grip.x;
        area.y = Mouse().y - grip.y;
    }

    corner = glm::vec2(area);
    Plate(area, Dark);
    Plate({area.x, area.y, area.z, TitleHeight}, {0, 0, 0, 0.6f});
    Write(corner + glm::vec2(6, 1), Lines(title, area.z));
}

void DeveloperGui::Label(glm::vec4 area, std::string_view text) {
    Write(corner + glm::vec2(area), Lines(text, area.z));
}

void DeveloperGui::Line(glm::vec2 from, glm::vec2 to, glm::vec4 colour) {
    // Normalizing a way of no length would divide by zero.
    if (from == to) return;
    constexpr float Thickness = 2;
    const glm::vec2 start(from.x, -from.y), end(to.x, -to.y), way = glm::normalize(end - start);
    const glm::vec2 side = glm::vec2(-way.y, way.x) * Thickness / 2.0f;
    painter->Shape(std::array{start - side, end - side, end + side, start + side}, colour, colour);
}

void DeveloperGui::Note(glm::vec2 place, std::string_view text) {
    constexpr float Widest = 400, Margin = 3;
    const TextBlock lines = Lines(text, Widest);
    float width = 0;
    for (const TextBlock::Line& line : lines.lines) width = std::max(width, line.width);
    // Lines measures in screen pixels, Plate takes units of the 720 high picture.
    const glm::vec2 size = glm::vec2(width, lines.lineHeight * float(lines.lines.size())) / painter->Scale();
    Plate({place, size + 2 * Margin}, Dark);
    Write(place + Margin, lines);
}

void DeveloperGui::Plate(glm::vec4 area, glm::vec4 colour) {
    const glm::vec4 white(GlyphAtlas::White, GlyphAtlas::White);
    painter->Area(painter->Glyphs().texture, Corners(area), white, colour);
}

static int TextPixels(float scale) { return int(std::lround(TextSize * scale)); }

TextBlock DeveloperGui::Lines(std::string_view text, float width) const {
    std::string plain(text);
    std::replace(plain.begin(), plain.end(), '\t', ' ');  // fonts have no picture of it
    return BreakText(PlainFont(), plain, TextPixels(painter->Scale()), width * painter->Scale());
}

void DeveloperGui::Write(glm::vec2 upperLeft, const TextBlock& block) {
    const Font& font = PlainFont();
    const float scale = painter->Scale();
    const int pixels = TextPixels(scale);
    // In screen pixels from here on. The pen stands on the base line, one ascent below the upper
    // edge.
    glm::vec2 pen = glm::round(glm::vec2(upperLeft.x, -upperLeft.y) * scale - glm::vec2(0, font.Ascent(pixels)));
    for (const TextBlock::Line& line : block.lines) {
        for (const ShapedGlyph& glyph : line.glyphs)
            painter->Glyph(font, glyph, pen + glm::vec2(std::round(glyph.x), glyph.y), pixels, 0, glm::vec4(1));
        pen.y -= block.lineHeight;
    }
}

}  // namespace vorlan
