#include "engine/canvas/DeveloperGui.h"

#include "engine/canvas/TextBlock.h"
#include "engine/devices/Devices.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

static constexpr float TitleHeight = 18, TextSize = 13;

static const Font& PlainFont() {
    const Font* plain = AssetLibrary::Current().Load<Font>("fonts/plain");
    return plain ? *plain : Font::Default();
}

static glm::vec4 Corners(glm::vec4 area) {  // y points up from here on
    return {area.x, -area.y - area.w, area.x + area.z, -area.y};
}

void DeveloperGui::Draw(CanvasPicture& picture, GlyphAtlas& glyphs) {
    const float height = float(engine.screen.height), scale = height / 720;
    glm::mat4 fromUpperLeft(scale);
    fromUpperLeft[3] = {0, height, 0, 1};
    CanvasPainter own(picture, glyphs, fromUpperLeft, scale);
    painter = &own;
    engine.CallForAll([this](Component& component) { component.OnGui(*this); }, "OnGui");
    painter = nullptr;
}

glm::vec2 DeveloperGui::Mouse() const {
    const glm::vec2 place = Devices::Current().MousePosition();
    return glm::vec2(place.x, float(engine.screen.height) - place.y) / (float(engine.screen.height) / 720);
}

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
    if (dragged == title && !title.empty()) {
        area.x = Mouse().x - grip.x;
        area.y = Mouse().y - grip.y;
    }

    corner = glm::vec2(area);
    const glm::vec4 white(GlyphAtlas::White, GlyphAtlas::White);
    painter->Area(painter->Glyphs().texture, Corners(area), white, {0.05f, 0.05f, 0.08f, 0.8f});
    painter->Area(painter->Glyphs().texture, Corners({area.x, area.y, area.z, TitleHeight}), white, {0, 0, 0, 0.6f});
    Text(corner + glm::vec2(6, 1), area.z, title);
}

void DeveloperGui::Label(glm::vec4 area, std::string_view text) { Text(corner + glm::vec2(area), area.z, text); }

void DeveloperGui::Text(glm::vec2 upperLeft, float width, std::string_view text) {
    std::string plain(text);
    std::replace(plain.begin(), plain.end(), '\t', ' ');  // fonts have no picture of it
    const Font& font = PlainFont();
    const float scale = painter->Scale();
    const int pixels = int(std::lround(TextSize * scale));
    glm::vec2 pen = glm::round(glm::vec2(upperLeft.x, -upperLeft.y) * scale - glm::vec2(0, font.Ascent(pixels)));
    const TextBlock block = BreakText(font, plain, pixels, width * scale);
    for (const TextBlock::Line& line : block.lines) {
        for (const ShapedGlyph& glyph : line.glyphs)
            painter->Glyph(font, glyph, pen + glm::vec2(std::round(glyph.x), glyph.y), pixels, 0, glm::vec4(1));
        pen.y -= block.lineHeight;
    }
}

}  // namespace vorlan
