#include "engine/canvas/Image.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(Image, Graphic, (sprite, keepsAspect, fillAmount, fillDirection, isGrey), ())
VORLAN_COMPONENT(RawImage, Graphic, (texture, uv), ())
VORLAN_COMPONENT(Plate, Graphic, (bottomColour, slant, radius, border, borderColour), ())

static glm::vec4 CornersOf(const Graphic& graphic) {
    const Rectangle* rectangle = graphic.Object().GetRectangle();
    if (!rectangle) return glm::vec4(0);
    glm::vec2 min = rectangle->Min();
    return glm::vec4(min, min + rectangle->Size());
}

// Cuts an area and its part of the texture down to the filled share.
static void Fill(glm::vec4& corners, glm::vec4& uv, float amount, FillDirection direction) {
    amount = std::clamp(amount, 0.0f, 1.0f);
    if (direction == FillDirection::Right) {
        corners.z = glm::mix(corners.x, corners.z, amount);
        uv.z = glm::mix(uv.x, uv.z, amount);
    } else {
        corners.w = glm::mix(corners.y, corners.w, amount);
        uv.y = glm::mix(uv.w, uv.y, amount);
    }
}

void Image::Paint(CanvasPainter& painter) const {
    painter.isGrey = isGrey;
    PaintSprite(painter);
    painter.isGrey = false;
}

void Image::PaintSprite(CanvasPainter& painter) const {
    glm::vec4 corners = CornersOf(*this);
    if (fillAmount <= 0) return;
    if (!sprite || !sprite->texture) {
        glm::vec4 white(GlyphAtlas::White, GlyphAtlas::White);
        Fill(corners, white, fillAmount, fillDirection);
        return painter.Area(painter.Glyphs().texture, corners, white, colour);
    }
    const Texture& texture = *sprite->texture;
    const glm::vec4 area = sprite->Area(), border = sprite->border;
    const glm::vec2 pixel(1.0f / float(texture.width), 1.0f / float(texture.height));
    if (keepsAspect && area.z > 0 && area.w > 0) {
        glm::vec2 size(corners.z - corners.x, corners.w - corners.y),
            middle(corners.x + size.x / 2, corners.y + size.y / 2);
        size = glm::vec2(area.z, area.w) * std::min(size.x / area.z, size.y / area.w);
        corners = glm::vec4(middle - size / 2.0f, middle + size / 2.0f);
    }
    if (border == glm::vec4(0)) {
        glm::vec4 uv = glm::vec4(area.x, area.y, area.x + area.z, area.y + area.w) * glm::vec4(pixel, pixel);
        Fill(corners, uv, fillAmount, fillDirection);
        return painter.Area(texture, corners, uv, colour);
    }
    // Nine parts: the corners keep their size, the sides stretch one way, the middle both. Too small a rectangle
    // squeezes the corners.
    const glm::vec4 wanted = border / sprite->density;
    const float squeeze = std::min({1.0f, (corners.z - corners.x) / std::max(wanted.x + wanted.z, 1.0f),
        (corners.w - corners.y) / std::max(wanted.y + wanted.w, 1.0f)});
    const glm::vec4 side = wanted * squeeze;
    const float x[] = {corners.x, corners.x + side.x, corners.z - side.z, corners.z};
    const float y[] = {corners.y, corners.y + side.y, corners.w - side.w, corners.w};
    const float u[] = {area.x, area.x + border.x, area.x + area.z - border.z, area.x + area.z};
    const float v[] = {area.y + area.w, area.y + area.w - border.y, area.y + border.w, area.y};
    // What has less room between two borders than its part of the sprite shows only the middle of that: squeezed, it would
    // blur.
    auto inner = [&](float from, float to, float room, float borders) {
        if (borders <= 0) return glm::vec2(from, to);
        const float middle = (from + to) / 2, half = std::min(std::abs(to - from), room * sprite->density) / 2;
        return from < to ? glm::vec2(middle - half, middle + half) : glm::vec2(middle + half, middle - half);
    };
    const glm::vec2 across = inner(u[1], u[2], x[2] - x[1], border.x + border.z);
    const glm::vec2 up = inner(v[1], v[2], y[2] - y[1], border.y + border.w);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const glm::vec2 sides = column == 1 ? across : glm::vec2(u[column], u[column + 1]);
            const glm::vec2 ends = row == 1 ? up : glm::vec2(v[row], v[row + 1]);
            const glm::vec4 uv(sides.x * pixel.x, ends.y * pixel.y, sides.y * pixel.x, ends.x * pixel.y);
            painter.Area(texture, {x[column], y[row], x[column + 1], y[row + 1]}, uv, colour);
        }
    }
}

void Image::AddLook(Look& look) const {
    look.Add(colour, keepsAspect, fillAmount, fillDirection, isGrey);
    if (sprite) look.Add(sprite.Get(), sprite->texture.Get(), sprite->Area());
}

LayoutSize Image::Wanted(int axis) const { return {0, sprite ? sprite->Size()[axis] : 0, -1}; }

void RawImage::Paint(CanvasPainter& painter) const {
    if (texture) painter.Area(*texture, CornersOf(*this), uv, colour);
}

void RawImage::AddLook(Look& look) const { look.Add(colour, texture.Get(), uv); }

std::vector<glm::vec2> LeaningOutline(glm::vec4 corners, float radius, float slant, float middle) {
    std::vector<glm::vec2> outline;
    radius = std::clamp(radius, 0.0f, std::min(corners.z - corners.x, corners.w - corners.y) / 2);
    const int steps = std::clamp(int(radius / 4), 5, 16);
    const glm::vec2 centres[] = {{corners.x + radius, corners.y + radius}, {corners.z - radius, corners.y + radius},
        {corners.z - radius, corners.w - radius}, {corners.x + radius, corners.w - radius}};
    for (int corner = 0; corner < 4; ++corner) {
        for (int i = 0; i <= (radius > 0 ? steps : 0); ++i) {
            float angle = glm::half_pi<float>() * (float(corner) + 2 + float(i) / float(steps));
            glm::vec2 point = centres[corner] + radius * glm::vec2(std::cos(angle), std::sin(angle));
            outline.emplace_back(point.x + slant * (point.y - middle), point.y);
        }
    }
    return outline;
}

void Plate::Paint(CanvasPainter& painter) const {
    const glm::vec4 corners = CornersOf(*this);
    if (corners.x >= corners.z || corners.y >= corners.w) return;  // its smooth edges would still show
    const std::vector<glm::vec2> outline = LeaningOutline(corners, radius, slant, (corners.y + corners.w) / 2);
    painter.Shape(outline, colour, bottomColour);
    if (border > 0) painter.Line(outline, border, borderColour);
}

void Plate::AddLook(Look& look) const { look.Add(colour, bottomColour, slant, radius, border, borderColour); }

}  // namespace vorlan
