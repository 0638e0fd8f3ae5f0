/*
 * Draws, over the running match, the rays with which the simulation feels for walls, floors and
 * ceilings. OnGui reads the current frame and keeps nothing between calls. DrawFans gives a body
 * its sideways and its upright rays, for fighters and attacks alike; DrawRayBehind adds one more
 * for a walking fighter.
 */
#include "match/view/CollisionRays.h"

#include "engine/objects/AuthoredType.h"
#include "engine/platform/Platform.h"
#include "match/flow/GameManager.h"
#include "match/view/DebugLines.h"
#include "match/view/SimToView.h"
#include "sim/frame/SimMethods.h"
#include "sim/tuning/SystemLogger.h"

namespace vorlan {

VORLAN_COMPONENT(CollisionRays, Component, (), ())

static constexpr glm::vec4 Magenta{1, 0, 1, 1}, RayYellow{1, 0.92f, 0.016f, 1}, Blue{0, 0, 1, 1};

void CollisionRays::OnCreate() {
    if (!Platform::Current().isDevelopmentBuild) Destroy(this);
}

// The frame keeps where the rays of the last step began. The body has moved since by what they allowed.
static glm::vec2 WayOf(const sim::Entity& entity, const sim::BoxCorners& corners) {
    // The middle of the old corners is where the body stood: corners (1, 0) and (2, 2) give (1.5,
    // 1), so a body now at (1.7, 1) has gone (0.2, 0).
    return ToView(entity.Transform2D.Position) - (ToView(corners.BottomLeft) + ToView(corners.TopRight)) / 2.0f;
}

static void DrawFans(
    DeveloperGui& gui, const sim::Entity& entity, const sim::ControllerInfo& rays, const sim::CollisionInfo& contacts) {
    const sim::BoxCorners& corners = rays.RaycastOrigins;
    const glm::vec2 way = WayOf(entity, corners);
    // Sideways rays leave from the side he faces in his movement: -1 takes the left, anything else
    // the right.
    const glm::vec2 side = ToView(contacts.moveDir == -1 ? corners.BottomLeft : corners.BottomRight);
    for (int i = 0; i < rays.Horizontal.RayCount; ++i) {
        const glm::vec2 origin = side + glm::vec2(0, ToView(rays.Horizontal.RaySpacing).y * float(i));
        DrawLine(gui, origin, origin + glm::vec2(contacts.moveDir, 0), Magenta);
    }
    // A ceiling can stop a body before it rises at all, so contact above counts as upward too.
    const bool movesUp = contacts.above || way.y > 0;
    // The upright fan starts where the sideways move has ended, hence the shift by way.x.
    const glm::vec2 end = ToView(movesUp ? corners.TopLeft : corners.BottomLeft) + glm::vec2(way.x, 0);
    for (int i = 0; i < rays.Vertical.RayCount; ++i) {
        const glm::vec2 origin = end + glm::vec2(ToView(rays.Vertical.RaySpacing).x * float(i), 0);
        DrawLine(gui, origin, origin + glm::vec2(0, movesUp ? 1 : -1), RayYellow);
    }
}

// With which a walker looks for ground that falls away.
static void DrawRayBehind(DeveloperGui& gui, const sim::Character& character) {
    const sim::CollisionInfo& contacts = character.CollisionInfo;
    const sim::FixedVector2 wanted = contacts.moveAmountOld;
    // He had ground under him, wanted to go sideways and did not want to rise.
    const bool isWalking = contacts.belowOld && wanted.X != 0 && wanted.Y <= 0;
    if (!isWalking || character.CharacterInfo.IsInKnockback()) return;
    const sim::BoxCorners& corners = character.CharacterInfo.ControllerInfo.RaycastOrigins;
    // The trailing corner: for one who goes left it is the bottom right.
    const glm::vec2 heel = ToView(contacts.moveDir == -1 ? corners.BottomRight : corners.BottomLeft);
    const glm::vec2 origin = heel + glm::vec2(ToView(wanted).x, 0);
    DrawLine(gui, origin, origin - glm::vec2(0, 1), Blue);
}

void CollisionRays::OnGui(DeveloperGui& gui) {
    if (!GameManager::SimRunning()) return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    if (!sim::LogEnabled(frame, &sim::SystemLogger::CharacterSystem)) return;
    for (const sim::Character& character : frame.GetAllCharacters()) {
        if (character.CharacterInfo.GeneralInfo.IsDead) continue;
        DrawFans(gui, character, character.CharacterInfo.ControllerInfo, character.CollisionInfo);
        DrawRayBehind(gui, character);
    }
    for (const sim::Attack& attack : frame.GetAllAttacks())
        DrawFans(gui, attack, attack.ControllerInfo, attack.CollisionInfo);
}

}  // namespace vorlan
