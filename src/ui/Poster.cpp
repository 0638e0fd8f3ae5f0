/*
 * Paints a ground whose colours run outwards from a centre, with pale rays on it and, if wanted,
 * dots over its lower part. OnEnable takes the colours of the look at once; after that OnFrame
 * moves the shown ones towards a look that has changed, and Paint draws whatever is shown at the
 * moment. PaintRays and PaintDots keep no state, so they can be called without a Poster too.
 */
#include "ui/Poster.h"

#include "engine/canvas/Image.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(Poster, Graphic, (look, light, radius, slant, hasDots), ())

static constexpr float FadeSeconds = 0.2f;

void Poster::OnEnable() {
    // As target equals look from here on, the next OnFrame sees no change and starts no fade.
    target = look;
    shown = Deck::ColoursOf(look);
    fading = 0;
}

void Poster::OnFrame() {
    // A change in the middle of a fade starts the time again from the colours shown just then, so
    // nothing jumps.
    if (target != look) fading = FadeSeconds;
    target = look;
    if (fading <= 0) return;
    const DeckColours& wanted = Deck::ColoursOf(look);
    // The share is one of the time still left, which keeps the fade even: with 0.2 s left a frame
    // of 0.05 s goes 1/4 of the way, the next one 1/3 of the remaining 3/4. The last frame has a
    // share of 1 and lands exactly on the wanted colours.
    const float passed = std::min(Time().unscaledDelta, fading), part = passed / fading;
    shown.top = glm::mix(shown.top, wanted.top, part);
    shown.bottom = glm::mix(shown.bottom, wanted.bottom, part);
    shown.corner = glm::mix(shown.corner, wanted.corner, part);
    fading -= passed;
}

// Without a light this needs a rectangle, so callers check for one first.
glm::vec2 Poster::Centre() const {
    if (light) return Object().transform.ToLocal(light->transform.Position());
    const Rectangle& rectangle = *Object().GetRectangle();
    return rectangle.Min() + rectangle.Size() * glm::vec2(0.5f, 0.4f);
}

void Poster::Paint(CanvasPainter& painter) const {
    const Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle) return;
    const glm::vec4 corners(rectangle->Min(), rectangle->Min() + rectangle->Size());
    const auto outline = LeaningOutline(corners, radius, slant, (corners.y + corners.w) / 2);
    PaintRays(painter, outline, Centre(), {shown.top * colour, shown.bottom * colour, shown.corner * colour});
    if (!hasDots) return;
    // The outline leans about its middle height, so its ends shift by slant times half the height:
    // 0.1 at a height of 400 gives 20. The dots start that much wider, and the mask trims them.
    const float leaning = std::abs(slant) * rectangle->Size().y / 2;
    painter.PushMask(outline);
    PaintDots(painter, {corners.x - leaning, corners.y, corners.z + leaning, glm::mix(corners.y, corners.w, 0.55f)},
        0.22f, 0);
    painter.PopMask();
}

void Poster::AddLook(Look& look) const {
    look.Add(colour, shown.top, shown.bottom, shown.corner, radius, slant, hasDots);
    // The light may move while the Poster stays as it is, so the centre counts too.
    if (Object().GetRectangle()) look.Add(Centre());
}

// White of some opacity over another colour.
static glm::vec4 Whitened(glm::vec4 ground, float white) {
    // White of 0.075 over a ground of opacity 0.5 leaves 0.4625 of the ground, 0.5375 in all. The
    // colour is divided by that sum because it is kept apart from its opacity; a sum of 0 can't be
    // divided by.
    const float rest = ground.a * (1 - white), opacity = white + rest;
    return opacity > 0 ? glm::vec4((glm::vec3(white) + glm::vec3(ground) * rest) / opacity, opacity)
                       : glm::vec4(1, 1, 1, 0);
}

void PaintRays(CanvasPainter& painter, std::span<const glm::vec2> outline, glm::vec2 centre,
    const std::array<glm::vec4, 3>& colours) {
    constexpr uint32_t Sides = 40, PointsOfSide = 6;  // every second side is a ray
    constexpr float Strength = 0.15f, Turned = glm::radians(4.0f), Angle = glm::two_pi<float>() / Sides;
    const float pixel = 1 / painter.Scale();
    float reach = 0;
    for (glm::vec2 point : outline) reach = std::max(reach, glm::distance(point, centre));
    // From where sides are a pixel wide to a little behind the farthest corner, since they end straight.
    const float distances[] = {pixel / Angle, 0.62f * reach, 1.01f * reach};

    // Rays fade with their ground. Without any they lie on what is there already.
    const bool hasGround = std::ranges::any_of(colours, [](glm::vec4 colour) { return colour.a > 0; });
    std::array<glm::vec4, 3> grounds, rays;
    for (size_t i = 0; i < colours.size(); ++i) {
        grounds[i] = Whitened(colours[i], 0);
        rays[i] = Whitened(colours[i], hasGround ? Strength * colours[i].a : Strength);
    }

    // Between two sides there are two points at each distance, half a pixel to the left and to the right.
    std::vector<PaintVertex> vertices{{centre, GlyphAtlas::White, glm::mix(grounds[0], rays[0], 0.5f)}};
    std::vector<uint32_t> indices;
    // Fills the wedge between two edges: a triangle from the centre to the innermost points, then
    // two quads, each from one distance to the next. The same edge one distance farther out has an
    // index higher by 2.
    auto fill = [&](uint32_t left, uint32_t right) {
        indices.insert(indices.end(), {0, left, right});
        for (uint32_t inner : {0, 2})
            for (uint32_t point : {left, left + 2, right, right, left + 2, right + 2}) indices.push_back(point + inner);
    };
    for (uint32_t side = 0; side < Sides; ++side) {
        const bool isRay = side % 2 == 0;
        // Counts clockwise from straight up in steps of 9 degrees: side 0 lies at 4, side 1 at 13.
        const float angle = Turned + Angle * float(side);
        const glm::vec2 outwards(std::sin(angle), std::cos(angle)), right(outwards.y, -outwards.x);
        for (size_t i = 0; i < colours.size(); ++i) {
            const glm::vec2 point = centre + outwards * distances[i], halfPixel = right * pixel / 2.0f;
            // A ray begins at an even side and ends at the next, so the colours swap there.
            // Blending across the pixel between the two points softens the edge.
            vertices.push_back({point - halfPixel, GlyphAtlas::White, isRay ? grounds[i] : rays[i]});
            vertices.push_back({point + halfPixel, GlyphAtlas::White, isRay ? rays[i] : grounds[i]});
        }
        // Index 0 is the centre, so side 3 starts at 19. The remainder leads side 39 back to index
        // 1, which closes the circle.
        const uint32_t left = 1 + side * PointsOfSide, next = 1 + (side + 1) % Sides * PointsOfSide;
        fill(left, left + 1);
        if (isRay || hasGround) fill(left + 1, next);
    }
    painter.PushMask(outline);
    painter.Triangles(painter.Glyphs().texture, vertices, indices);
    painter.PopMask();
}

void PaintDots(CanvasPainter& painter, glm::vec4 corners, float below, float above) {
    const auto* tile = Engine::Current().assets.Load<Sprite>("ui/dots");
    if (!tile || !tile->texture) return;
    const glm::vec2 size = tile->Size();
    auto dark = [&](float y) {
        return glm::vec4(Deck::Ink, glm::mix(below, above, (y - corners.y) / (corners.w - corners.y)));
    };
    std::vector<PaintVertex> vertices;
    std::vector<uint32_t> indices;
    for (float y = corners.y; y < corners.w; y += size.y) {
        // The top row may have to be cropped. If 16 of a tile's 64 units fit, cut is 0.75, and the
        // texture runs from 1 to there instead of being squeezed.
        const float upper = std::min(y + size.y, corners.w), cut = 1 - (upper - y) / size.y;
        // The last column isn't cropped and may stick out to the right, so a caller that minds
        // needs a mask.
        for (float x = corners.x; x < corners.z; x += size.x) {
            const auto first = uint32_t(vertices.size());
            vertices.push_back({{x, y}, {0, 1}, dark(y)});
            vertices.push_back({{x + size.x, y}, {1, 1}, dark(y)});
            vertices.push_back({{x + size.x, upper}, {1, cut}, dark(upper)});
            vertices.push_back({{x, upper}, {0, cut}, dark(upper)});
            for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
        }
    }
    painter.Triangles(*tile->texture, vertices, indices);
}

}  // namespace vorlan
