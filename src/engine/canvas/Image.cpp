/*
 * Paints a rectangle as a sprite, a bare texture or a coloured plate with round, leaning corners.
 * Each Paint takes its corners from the object's Rectangle, works out which part of the texture
 * belongs to them and hands both to the painter. Corners are left, bottom, right, top with y up;
 * texture areas are left, top, right, bottom, so their second and fourth values change places
 * against the corners. AddLook gathers values that Paint depends on.
 */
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
    // Without a rectangle the area is empty, at which Plate stops early.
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
        // Fills from below. With 0.25, corners from 0 to 100 end at 25, and a texture part from
        // 0.2 at the top to 0.6 at the bottom starts at 0.5, so the lowest quarter shows
        // unstretched.
        corners.w = glm::mix(corners.y, corners.w, amount);
        uv.y = glm::mix(uv.w, uv.y, amount);
    }
}

// As much of the corners as a picture of that size fills without being stretched.
static glm::vec4 KeepAspect(glm::vec4 corners, glm::vec2 picture) {
    if (picture.x <= 0 || picture.y <= 0) return corners;
    const glm::vec2 low(corners), high(corners.z, corners.w), room = high - low;
    // The tighter side decides. A picture of 50 x 50 in a room of 200 x 100 grows by min(4, 2) = 2
    // to 100 x 100, in the middle.
    const glm::vec2 half = picture * std::min(room.x / picture.x, room.y / picture.y) / 2.0f;
    return glm::vec4((low + high) / 2.0f - half, (low + high) / 2.0f + half);
}

void Image::Paint(CanvasPainter& painter) const {
    if (fillAmount <= 0) return;
    glm::vec4 corners = CornersOf(*this);
    painter.isGrey = isGrey;
    if (!sprite || !sprite->texture) {
        // All corners of the area take the same white spot, which leaves the plain colour.
        PaintWhole(painter, painter.Glyphs().texture, corners, {GlyphAtlas::White, GlyphAtlas::White});
    } else {
        if (keepsAspect) corners = KeepAspect(corners, sprite->Size());
        if (sprite->border == glm::vec4(0)) PaintWhole(painter, *sprite->texture, corners, sprite->Uv());
        else PaintNineParts(painter, corners);
    }
    // The painter goes on to other graphics, which would turn grey too.
    painter.isGrey = false;
}

void Image::PaintWhole(CanvasPainter& painter, const Texture& texture, glm::vec4 corners, glm::vec4 uv) const {
    Fill(corners, uv, fillAmount, fillDirection);
    painter.Area(texture, corners, uv, colour);
}

// What has less room between two borders than its part of the sprite shows only the middle of that: squeezed, it would
// blur.
static glm::vec2 MiddlePart(float from, float to, float room, bool hasBorders) {
    if (!hasBorders) return {from, to};
    // From 10 to 50 with room for 20 gives 20 to 40. The part may also run backwards, as it does
    // for v, and keeps its direction.
    const float middle = (from + to) / 2, half = std::min(std::abs(to - from), room) / 2;
    return from < to ? glm::vec2(middle - half, middle + half) : glm::vec2(middle + half, middle - half);
}

// The corners keep their size, the sides stretch one way, the middle both. Too small a rectangle squeezes the corners.
void Image::PaintNineParts(CanvasPainter& painter, glm::vec4 corners) const {
    const glm::vec4 area = sprite->Area(), border = sprite->border, wanted = border / sprite->density;
    // One factor for both axes keeps the corners in proportion. Borders of 30 and 30 in a width of
    // 40 shrink by 40 / 60 to 20 each, which leaves nothing for the middle. The lower limit of 1
    // avoids a division by zero without borders.
    const float squeeze = std::min({1.0f, (corners.z - corners.x) / std::max(wanted.x + wanted.z, 1.0f),
        (corners.w - corners.y) / std::max(wanted.y + wanted.w, 1.0f)});
    const glm::vec4 side = wanted * squeeze;
    const float x[] = {corners.x, corners.x + side.x, corners.z - side.z, corners.z};
    const float y[] = {corners.y, corners.y + side.y, corners.w - side.w, corners.w};
    const float u[] = {area.x, area.x + border.x, area.x + area.z - border.z, area.x + area.z};
    // Runs against y, as the texture counts its rows from the top: v[0] is the lower edge of the
    // sprite.
    const float v[] = {area.y + area.w, area.y + area.w - border.y, area.y + border.w, area.y};
    // Density turns the room into pixels of the sprite, the unit of u and v.
    const glm::vec2 across = MiddlePart(u[1], u[2], (x[2] - x[1]) * sprite->density, border.x + border.z > 0);
    const glm::vec2 up = MiddlePart(v[1], v[2], (y[2] - y[1]) * sprite->density, border.y + border.w > 0);
    const glm::vec2 texture(sprite->texture->width, sprite->texture->height);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const glm::vec2 sides = column == 1 ? across : glm::vec2(u[column], u[column + 1]);
            const glm::vec2 ends = row == 1 ? up : glm::vec2(v[row], v[row + 1]);
            const glm::vec4 uv = glm::vec4(sides.x, ends.y, sides.y, ends.x) / glm::vec4(texture, texture);
            painter.Area(*sprite->texture, {x[column], y[row], x[column + 1], y[row + 1]}, uv, colour);
        }
    }
}

void Image::AddLook(Look& look) const {
    look.Add(colour, keepsAspect, fillAmount, fillDirection, isGrey);
    // Texture and area go in beside the address of the sprite, as they can change while that stays
    // the same.
    if (sprite) look.Add(sprite.Get(), sprite->texture.Get(), sprite->Area());
}

LayoutSize Image::Wanted(int axis) const { return {0, sprite ? sprite->Size()[axis] : 0, -1}; }

void RawImage::Paint(CanvasPainter& painter) const {
    if (texture) painter.Area(*texture, CornersOf(*this), uv, colour);
}

void RawImage::AddLook(Look& look) const { look.Add(colour, texture.Get(), uv); }

// Goes round counterclockwise from the lower left corner, with y up. The corners must not be
// turned inside out, since clamp needs an upper limit that isn't below 0.
std::vector<glm::vec2> LeaningOutline(glm::vec4 corners, float radius, float slant, float middle) {
    std::vector<glm::vec2> outline;
    radius = std::clamp(radius, 0.0f, std::min(corners.z - corners.x, corners.w - corners.y) / 2);
    // A radius of 40 gives 10 steps and so 11 points a corner; small ones still get 5 steps.
    // Without a radius each corner is a single point.
    const int steps = std::clamp(int(radius / 4), 5, 16);
    const glm::vec2 centres[] = {{corners.x + radius, corners.y + radius}, {corners.z - radius, corners.y + radius},
        {corners.z - radius, corners.w - radius}, {corners.x + radius, corners.w - radius}};
    for (int corner = 0; corner < 4; ++corner) {
        for (int i = 0; i <= (radius > 0 ? steps : 0); ++i) {
            // Corner 0 sweeps from 180 to 270 degrees, from its left end to its lower one, and
            // each further corner starts where the last one stopped.
            float angle = glm::half_pi<float>() * (float(corner) + 2 + float(i) / float(steps));
            glm::vec2 point = centres[corner] + radius * glm::vec2(std::cos(angle), std::sin(angle));
            // Height above `middle` moves a point to the right: with a slant of 0.5, 20 above it
            // gives 10, and 20 below gives -10.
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
