/*
 * Keeps an icon on the HUD for an object in the arena and places it anew each frame while the
 * object is out of view. The object's viewport position is clamped to the screen's margins, then
 * lowered past the parts of the HUD that are in the way. The icon is a child of the HUD and not of
 * the object, so this component has to hide and destroy it itself. The second component only fills
 * in colour and sprite, which the next visible frame copies to the image.
 */
#include "hud/TargetIndicator.h"

#include "app/OptionalParts.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Numbers.h"
#include "engine/objects/Rectangle.h"
#include "hud/HudController.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TargetIndicator, Component,
    (edgeBuffer, lowerEdgeBuffer, iconSize, iconBaseRotation, PointTarget, TargetIconOffScreen, playerColor, face), ())
VORLAN_COMPONENT(EntityTargetIndicator, Component, (initialiseOnStart, targetIndicatorColor, targetIndicatorSprite), ())

void TargetIndicator::CreateIcon() {
    // Without a HUD no icon is made, and the next frame tries again.
    HudController* hud = HudController::Instance();
    if (!hud) return;
    icon = NewObject(Object().name + " - Offscreen Icon", &hud->Object());
    icon->SetSiblingIndex(0);  // below the cards
    icon->AddComponent<Rectangle>().SetSize({iconSize, iconSize});
    auto& image = icon->AddComponent<Image>();
    image.catchesPointer = false;
    if (face) spawnedFace = Instantiate(*face, icon.Get());
}

// Upright, however the arrow is turned.
void TargetIndicator::ShowFace() {
    if (!spawnedFace) return;
    spawnedFace->Object().GetComponentInChildren<Image>()->sprite = portrait;
    // The face hangs below the icon and turns with it, so it gets the opposite angle. This has to
    // follow the turning of the icon.
    spawnedFace->Object().transform.SetLocalEuler(-icon->transform.LocalEuler());
}

// How far down it has to go until no clock, card or button at the upper edge is before it.
static float WayBelowHud(glm::vec2 place, float size) {
    const HudController& hud = *HudController::Instance();
    std::vector<Ref<SceneObject>> parts = hud.atUpperEdge;
    for (const Ref<PortraitView>& card : hud.portraits) parts.emplace_back(card->Object());
    float height = place.y;
    for (const Ref<SceneObject>& part : parts) {
        if (!part || !part->IsActiveInHierarchy()) continue;
        const auto corners = part->GetRectangle()->WorldCorners();
        const bool isBeside = place.x + size / 2 < corners[0].x || place.x - size / 2 > corners[2].x;
        const bool isOver = height - size / 2 > corners[2].y || height + size / 2 < corners[0].y;
        // Corner 0 is the lower left and corner 2 the upper right. An icon of size 54 at 1000 that
        // meets a part reaching from 960 to 1080 goes to 960 - 27 = 933, so the result is 67.
        // Later parts are tested against the new height. A part with no more than the icon's size
        // below it is ignored.
        if (!isBeside && !isOver && corners[0].y > size) height = corners[0].y - size / 2;
    }
    return place.y - height;
}

void TargetIndicator::OnFrame() {
    if (!icon) CreateIcon();
    const Camera* camera = Camera::Main();
    if (!icon || !camera) return;
    const glm::vec3 position = Object().transform.Position();
    glm::vec3 view = camera->WorldToViewport(position);
    const bool isOutside = view.x > 1 || view.x < 0 || view.y > 1 || view.y < 0;
    // A negative value marks a fresh appearance: the icon then starts at its full way down instead
    // of sliding there.
    if (isOutside && !hide && !icon->IsActive()) lowered = -1;
    icon->SetActive(isOutside && !hide);
    if (!icon->IsActive()) return;

    if (view.z < 0) {  // behind the camera everything is the other way round
        view = glm::vec3(1 - view.x, 1 - view.y, 0);
        // Pushes the larger coordinate to the edge: (-0.2, 0.4) is mirrored to (1.2, 0.6) and
        // becomes (1, 0.5). The minimum keeps the divisor above zero.
        view /= std::max({0.001f, view.x, view.y});
    }
    const Screen& screen = Engine::Current().screen;
    const glm::vec2 size(screen.width, screen.height);
    const float pixels = Canvas::Of(*icon)->Scale();
    // Limiting both bounds to half the screen keeps low from passing high on a small screen, as
    // the clamp requires.
    const glm::vec2 low = glm::min(glm::vec2(edgeBuffer, lowerEdgeBuffer) * pixels, size / 2.0f);
    const glm::vec2 high = glm::max(size - edgeBuffer * pixels, size / 2.0f);
    const glm::vec2 place = glm::clamp(glm::vec2(view) * size, low, high);
    constexpr float Speed = 500;  // units of the canvas a second
    const float way = WayBelowHud(place, iconSize * pixels);
    lowered = lowered < 0 ? way : MoveTowards(lowered, way, Speed * pixels * Time().delta);
    icon->transform.SetPosition(glm::vec3(place.x, place.y - lowered, 0));

    auto& image = *icon->GetComponent<Image>();
    image.sprite = TargetIconOffScreen;
    image.colour = playerColor;
    // Measured in the camera's own space, so the angle fits the screen even if the camera is
    // turned.
    const glm::vec3 seen = camera->Object().transform.ToLocal(position);
    if (PointTarget)
        icon->transform.SetLocalEuler({0, 0, glm::degrees(-std::atan2(seen.x, seen.y)) - 90 + iconBaseRotation});
    ShowFace();
}

void TargetIndicator::OnDisable() { SetShown(icon, false); }

void TargetIndicator::OnDestroy() {
    if (icon) Destroy(icon.Get());
}

void EntityTargetIndicator::OnCreate() { targetIndicator = Object().GetComponent<TargetIndicator>(); }

void EntityTargetIndicator::OnStart() {
    if (!initialiseOnStart || !targetIndicator) return;
    InitialiseTargetIndicator(targetIndicatorColor, targetIndicatorSprite.Get());
    targetIndicator->Show();
}

void EntityTargetIndicator::InitialiseTargetIndicator(glm::vec4 colour, Sprite* sprite) {
    if (!targetIndicator) return;
    targetIndicator->playerColor = colour;
    targetIndicator->TargetIconOffScreen = sprite;
}

}  // namespace vorlan
