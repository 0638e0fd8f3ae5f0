/*
 * Paints the icon without any drawing library: ColourAt gives the colour of a single point from
 * its distances to a few shapes, and PaintIcon averages 36 such points for each pixel and writes a
 * PNG. Shapes are layered by the order of the tests in ColourAt.
 */
#include "programs/art/Icon.h"

#include <stb_image_write.h>
#include <glm/glm.hpp>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <vector>

namespace vorlan::art {

// Distances to shapes are negative inside. The picture reaches from -1 to 1, upwards.
static float ToBox(glm::vec2 p, glm::vec2 middle, glm::vec2 half, float radius) {
    // The box is shrunk by the radius and the distance then reduced by it, which rounds the
    // corners. For half .97 and radius .3, the point (.97, 0) gives q = (.3, -.67) and so .3 + 0 -
    // .3 = 0, just on the edge.
    const glm::vec2 q = glm::abs(p - middle) - half + radius;
    return glm::length(glm::max(q, 0.0f)) + std::min(std::max(q.x, q.y), 0.0f) - radius;
}

static float ToPolygon(glm::vec2 p, std::span<const glm::vec2> corners) {
    float nearest = 1e9f;
    bool isInside = false;
    for (size_t i = 0, before = corners.size() - 1; i < corners.size(); before = i++) {
        const glm::vec2 a = corners[i], side = corners[before] - a, way = p - a;
        nearest = std::min(
            nearest, glm::length(way - side * std::clamp(glm::dot(way, side) / glm::dot(side, side), 0.0f, 1.0f)));
        // True only if the side crosses the height of p, so side.y can't be 0 in the division
        // below. An odd number of crossings to the right means inside.
        const bool isBetween = (a.y > p.y) != (corners[before].y > p.y);
        if (isBetween && way.x < side.x * way.y / side.y) isInside = !isInside;
    }
    return isInside ? -nearest : nearest;
}

static glm::vec3 Colour(uint32_t rgb) { return glm::vec3(rgb >> 16, rgb >> 8 & 255, rgb & 255) / 255.0f; }

static glm::vec4 ColourAt(glm::vec2 p) {
    static const glm::vec3 Ink = Colour(0x130E26);
    constexpr float Border = 0.07f, Outline = 0.1f;
    // It leans like every title.
    constexpr std::array<glm::vec2, 7> Letter = {{{-0.62f, 0.62f}, {-0.2f, 0.62f}, {0.01f, -0.06f}, {0.22f, 0.62f},
        {0.64f, 0.62f}, {0.23f, -0.5f}, {-0.21f, -0.5f}}};
    // From here on the first test that holds wins, from the outside inwards; another order would
    // hide layers.
    const float deck = ToBox(p, {0, 0}, {0.97f, 0.97f}, 0.3f);
    if (deck > 0) return {0, 0, 0, 0};
    if (deck > -Border) return {Ink, 1};
    if (ToBox(p, {0, 0.12f}, {0.9f, 0.78f}, 0.23f) > 0)  // the edge to stand on
        return {glm::mix(Colour(0xFFA820), Colour(0xFFDF5E), glm::smoothstep(-0.9f, -0.66f, p.y)), 1};
    // Points further up are looked up further left, which makes the letter lean to the right.
    const glm::vec2 leaning(p.x - 0.18f * (p.y - 0.1f), p.y - 0.02f);
    const float letter = ToPolygon(leaning, Letter);
    if (letter < 0) return {glm::mix(Colour(0xFFE9B8), glm::vec3(1), glm::smoothstep(-0.4f, 0.2f, p.y)), 1};
    // The second distance is to the same letter .08 lower, so the dark rim is thicker below.
    if (letter < Outline || ToPolygon(leaning + glm::vec2(0, 0.08f), Letter) < Outline) return {Ink, 1};
    const glm::vec2 fromBelow = p + glm::vec2(0, 0.75f);
    // The angle times 3.2 stays within about 10.1 of 0, so adding 20.5 keeps fmod away from
    // negative values.
    const bool isRay = std::fmod(std::atan2(fromBelow.x, fromBelow.y) * 3.2f + 20.5f, 1.0f) < 0.5f;
    const glm::vec3 ground = glm::mix(Colour(0x5240BC), Colour(0xA48BFF), glm::smoothstep(-0.7f, 0.9f, p.y));
    return {glm::mix(ground, glm::vec3(1), isRay ? 0.16f : 0.0f), 1};
}

void PaintIcon(const std::filesystem::path& png) {
    constexpr int Size = 128, Samples = 6;  // in each direction
    std::vector<uint8_t> pixels;
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x) {
            glm::vec4 sum(0);  // colours weigh as much as they cover
            for (int sample = 0; sample < Samples * Samples; ++sample) {
                const glm::vec2 at(x + (sample % Samples + 0.5f) / Samples, y + (sample / Samples + 0.5f) / Samples);
                const glm::vec4 colour = ColourAt({at.x / Size * 2 - 1, 1 - at.y / Size * 2});
                sum += glm::vec4(glm::vec3(colour) * colour.a, colour.a);
            }
            // Each sample has an alpha of 0 or 1, so the limit of 1 matters only where nothing is
            // covered, and there prevents a division by 0.
            const glm::vec3 colour = glm::vec3(sum) / std::max(sum.a, 1.0f);
            for (int i = 0; i < 3; ++i) pixels.push_back(uint8_t(std::lround(colour[i] * 255)));
            pixels.push_back(uint8_t(std::lround(sum.a / (Samples * Samples) * 255)));
        }
    stbi_flip_vertically_on_write(0);
    if (!stbi_write_png(png.c_str(), Size, Size, 4, pixels.data(), Size * 4))
        throw std::runtime_error("can't write " + png.string());
}

}  // namespace vorlan::art
