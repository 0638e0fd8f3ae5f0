/*
 * Moves the drawn body of a fighter sideways and in depth, while his place in the match stays as
 * the simulation has it. OnLateFrame looks up the character and the map, asks WayToGround for the
 * offset and glides towards it, then sets depth and border on the drawing plane below it. The
 * current offset is kept only in the local position, so the next frame goes on from there.
 */
#include "match/view/Stance.h"

#include "app/DebugConfiguration.h"
#include "engine/drawing/ModelRenderer.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Numbers.h"
#include "match/flow/GameManager.h"
#include "match/view/EntityTemplateRoot.h"
#include "match/view/SimToView.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(Stance, Component, (ownBorder), ())

// How far it is to the ground that holds his body, none when there is some below.
static float WayToGround(const sim::Character& character, const sim::SimMapAsset& map) {
    constexpr float Close = 0.1f;
    const glm::vec2 middle = ToView(character.Transform2D.Position);
    const glm::vec2 extents = ToView(character.DynamicBody.Shape.BoxExtents);
    const float feet = middle.y - extents.y;
    float way = 0;
    for (const sim::SimStaticCollider& collider : map.StaticColliders) {
        const glm::vec2 low = ToView(collider.Min), high = ToView(collider.Max);
        // Feet count as on a collider from its bottom up to 0.1 above its top.
        if (collider.IsTrigger || feet < low.y || feet > high.y + Close) continue;
        if (std::abs(std::clamp(middle.x, low.x, high.x) - middle.x) > extents.x + Close) continue;
        // Signed, towards the collider: with the middle at 5.3, a half width of 0.5 and ground
        // from 0 to 5, the gap of 0.3 is within 0.6 and the way is -0.3. Ground right below ends
        // the search with 0, whatever edges were found before.
        way = std::clamp(middle.x, low.x, high.x) - middle.x;
        if (way == 0) return 0;
    }
    return way;
}

// The player always sees his own fighter whole. All stay before the platforms that they jump through.
static float PlaneOf(const sim::Character& character) {
    constexpr float Apart = 0.06f, Own = 0.15f;
    constexpr int Planes = 8;
    // Others get -0.06 for index 0 down to -0.48 for index 7; index 8 shares the plane of 0 again.
    return GameManager::IsLocalPlayer(&character) ? Own : -Apart * float(1 + character.EntityRef()._index % Planes);
}

void Stance::OnLateFrame() {
    constexpr float SlowestRun = 0.5f, Speed = 2.5f;  // units a second
    const auto* root = Object().GetComponentInParents<EntityTemplateRoot>();
    const sim::Character* character = root ? root->Character() : nullptr;
    const sim::SimMapAsset* map = character ? GameManager::CurrentFrame()->Map() : nullptr;
    if (!map) return;
    const float speed = std::abs(character->CharacterInfo.GeneralInfo.Velocity.X.ToFloat());
    const bool isStanding = character->CollisionInfo.below && speed < SlowestRun;
    const bool isInBox = DebugConfiguration::DebugAttackBoxes.Get();  // which developers see
    // Whoever runs, jumps or falls is drawn back towards his true place.
    const float goal = isStanding && !isInBox ? WayToGround(*character, *map) : 0;
    glm::vec3 place = Object().transform.LocalPosition();
    place.x = MoveTowards(place.x, goal, Speed * Time().delta);
    Object().transform.SetLocalPosition(place);
    auto* plane = Object().GetComponentInChildren<DrawingPlane>();
    if (!plane) return;
    const bool isFighting = GameManager::CurrentFrame()->Global().GameState.IsPlaying();
    plane->nearness = PlaneOf(*character);
    // A border of all zeros takes the line away again, as when the match stops playing.
    plane->border = isFighting && GameManager::IsLocalPlayer(character) ? ownBorder : glm::vec4(0);
}

}  // namespace vorlan
