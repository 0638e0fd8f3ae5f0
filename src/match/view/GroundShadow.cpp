/*
 * After each frame's movement, searches the map's static colliders for the highest top below the
 * object and hands it to the renderer, which casts a shadow only if one was found.
 */
#include "match/view/GroundShadow.h"

#include "engine/drawing/ModelRenderer.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/view/SimToView.h"

namespace vorlan {

VORLAN_COMPONENT(GroundShadow, Component, (), ())

void GroundShadow::OnLateFrame() {
    constexpr float DeckDepth = 1.35f, PlatformDepth = 0.72f;  // as the arenas are built
    auto* renderer = Object().GetComponent<ModelRenderer>();
    const sim::SimMapAsset* map = GameManager::SimRunning() ? GameManager::CurrentFrame()->Map() : nullptr;
    if (!renderer || !map) return;
    const glm::vec3 feet = Object().transform.Position();
    // Its height of -100 is also the mark to beat, so a top must lie above that to count.
    const glm::vec4 nothing(-100, 0, 0, 0);
    renderer->floor = nothing;
    for (const sim::SimStaticCollider& collider : map->StaticColliders) {
        const glm::vec2 low = ToView(collider.Min), high = ToView(collider.Max);
        // Feet at 2.0 still accept a top just under 2.3, so sinking in a little doesn't lose the
        // floor.
        const bool isBelow = !collider.IsTrigger && feet.x > low.x && feet.x < high.x && high.y < feet.y + 0.3f;
        if (!isBelow || high.y <= renderer->floor.x) continue;
        const bool isDeck = collider.Layer == sim::SimLayer::Ground;
        renderer->floor = {high.y, low.x, high.x, isDeck ? DeckDepth : PlatformDepth};
    }
    renderer->castsShadow = renderer->floor != nothing;
}

}  // namespace vorlan
