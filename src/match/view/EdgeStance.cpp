/*
 * Moves a fighter's model sideways onto the ground when he stands with his middle beyond an edge,
 * and back when he runs or leaves the ground. Only the local x of this object changes, never the
 * simulation.
 */
#include "match/view/EdgeStance.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Numbers.h"
#include "match/flow/GameManager.h"
#include "match/view/EntityTemplateRoot.h"
#include "match/view/SimToView.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(EdgeStance, Component, (), ())

// How far it is to the ground that holds him from beside, none when there is some below his middle.
static float WayToGround(const sim::Character& character, const sim::SimMapAsset& map) {
    constexpr float Close = 0.1f;
    const glm::vec2 middle = ToView(character.Transform2D.Position);
    const glm::vec2 extents = ToView(character.DynamicBody.Shape.BoxExtents);
    const float feet = middle.y - extents.y;
    float way = 0;
    for (const sim::SimStaticCollider& collider : map.StaticColliders) {
        const glm::vec2 low = ToView(collider.Min), high = ToView(collider.Max);
        // His feet may be up to 0.1 above the top and still count as standing there.
        if (collider.IsTrigger || feet < low.y || feet > high.y + Close) continue;
        // With ground from 0 to 10 and his middle at 10.3 this is -0.3, the way back to the edge;
        // over the ground it is 0, which settles the search.
        const float beside = std::clamp(middle.x, low.x, high.x) - middle.x;
        if (beside == 0) return 0;
        if (std::abs(beside) <= extents.x + Close) way = beside;
    }
    return way;
}

void EdgeStance::OnLateFrame() {
    constexpr float SlowestRun = 0.5f, Speed = 2.5f;  // units a second
    const auto* root = Object().GetComponentInParents<EntityTemplateRoot>();
    const sim::Character* character = root ? root->Character() : nullptr;
    const sim::SimMapAsset* map = character ? GameManager::CurrentFrame()->Map() : nullptr;
    if (!map) return;
    const float speed = std::abs(character->CharacterInfo.GeneralInfo.Velocity.X.ToFloat());
    const bool isStanding = character->CollisionInfo.below && speed < SlowestRun;
    glm::vec3 place = Object().transform.LocalPosition();
    // At 2.5 units a second a shift of 0.3 takes 0.12 seconds, so he glides rather than jumps.
    place.x = MoveTowards(place.x, isStanding ? WayToGround(*character, *map) : 0, Speed * Time().delta);
    Object().transform.SetLocalPosition(place);
}

}  // namespace vorlan
