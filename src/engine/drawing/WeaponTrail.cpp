/*
 * Records where a blade was in each late frame and turns those edges into a fading ribbon.
 * OnLateFrame ages and drops edges before it adds one, so AddTo finds none older than `life`.
 */
#include "engine/drawing/WeaponTrail.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"

#include <glm/gtc/packing.hpp>

namespace vorlan {

VORLAN_COMPONENT(WeaponTrail, Component, (tip, colour, life), (Activate, Deactivate, StopSmoothly))

void WeaponTrail::Deactivate() {
    isActive = false;
    edges.clear();
}

void WeaponTrail::OnLateFrame() {
    const float seconds = Time().delta;
    for (Edge& edge : edges) edge.age += seconds;
    while (!edges.empty() && edges.back().age > life) edges.pop_back();
    // Below zero no stop is pending. Once the time runs out no edges are added, while the old ones
    // still fade; Deactivate removes them at once.
    if (stopsIn >= 0 && (stopsIn -= seconds) < 0) isActive = false;
    if (isActive) edges.push_front({Object().transform.Position(), Object().transform.ToWorld(tip), 0});
}

void WeaponTrail::AddTo(CanvasPicture& picture, const Texture& plain) const {
    if (edges.size() < 2) return;
    const auto first = uint32_t(picture.vertices.size()), firstIndex = uint32_t(picture.indices.size());
    for (const Edge& edge : edges) {
        float left = 1 - edge.age / life;
        glm::vec4 bright = colour * glm::vec4(1, 1, 1, left), faint = colour * glm::vec4(1, 1, 1, left * 0.15f);
        picture.vertices.push_back({edge.hilt, GlyphAtlas::White, glm::packUnorm4x8(glm::clamp(faint, 0.0f, 1.0f))});
        picture.vertices.push_back({edge.tip, GlyphAtlas::White, glm::packUnorm4x8(glm::clamp(bright, 0.0f, 1.0f))});
    }
    // Two vertices per edge: the first two edges make the triangles 0 1 2 and 2 1 3.
    for (uint32_t i = 0; i + 1 < edges.size(); ++i) {
        uint32_t a = first + 2 * i;
        picture.indices.insert(picture.indices.end(), {a, a + 1, a + 2, a + 2, a + 1, a + 3});
    }
    picture.batches.push_back({&plain, firstIndex, uint32_t(picture.indices.size()) - firstIndex, false});
}

}  // namespace vorlan
