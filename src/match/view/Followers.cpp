/*
 * Small components that set their own transform anew every frame, from another object, from the
 * main camera or from a wave over time. Whatever else writes the same values is overwritten at the
 * next OnFrame.
 */
#include "match/view/Followers.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"

#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(TransformSync, Component, (other, syncPosition, syncRotation, syncScale), ())
VORLAN_COMPONENT(RectTransformSync, Component, (other, syncPosition, syncRotation, syncScale, syncSize), ())
VORLAN_COMPONENT(LookTowardsCamera, Component, (), ())
VORLAN_COMPONENT(SpriteBounce, Component, (floatSpan, speed), ())

void TransformSync::OnFrame() {
    if (!other) return;
    Transform& mine = Object().transform;
    // Position and rotation are copied as they are in the world, but scale is the local one, so
    // parents of different scale still make the two differ in size.
    if (syncPosition) mine.SetPosition(other->transform.Position());
    if (syncRotation) mine.SetRotation(other->transform.Rotation());
    if (syncScale) mine.SetLocalScale(other->transform.LocalScale());
}

void RectTransformSync::OnFrame() {
    if (!other) return;
    Transform &mine = Object().transform, &others = other->Object().transform;
    if (Rectangle* area = Object().GetRectangle(); syncSize && area) area->sizeDelta = other->sizeDelta;
    if (syncScale) mine.SetLocalScale(others.LocalScale());
    if (syncPosition) mine.SetPosition(others.Position());
    if (syncRotation) mine.SetRotation(others.Rotation());
}

void LookTowardsCamera::OnFrame() {
    const Camera* camera = Camera::Main();
    // Without a main camera the last rotation stays.
    if (camera) Object().transform.LookAt(camera->Object().transform.Position(), {0, -1, 0});
}

// The middle of the wave is taken once, so a later change of the height doesn't move it.
void SpriteBounce::OnStart() { startY = Object().transform.LocalPosition().y; }

void SpriteBounce::OnFrame() {
    glm::vec3 place = Object().transform.LocalPosition();
    // floatSpan is the whole way from lowest to highest: with startY 1 and a span of 0.4 the
    // height runs from 0.8 to 1.2. x and z are kept.
    place.y = startY + float(std::sin(Time().elapsed * speed)) * floatSpan / 2;
    Object().transform.SetLocalPosition(place);
}

}  // namespace vorlan
