/*
 * Works out where a rectangle lies from its anchors, its pivot and its parent's rectangle. Nothing
 * is cached: sizes are computed up the chain of parents at each call, so a change to a parent
 * shows at once. Without a parent rectangle, the anchors count for nothing.
 */
#include "engine/objects/Rectangle.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"

namespace vorlan {

VORLAN_COMPONENT(Rectangle, Component, (anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta), ())

static const Rectangle* ParentOf(const Rectangle& rectangle) {
    const SceneObject* parent = rectangle.Object().Parent();
    return parent ? parent->GetRectangle() : nullptr;
}

glm::vec2 Rectangle::Size() const {
    // Equal anchors take no share of the parent, which spares the climb. Otherwise, with a parent
    // 800 wide, anchors 0 to 1 and a `sizeDelta` of -20, the width is 780.
    const Rectangle* parent = anchorMin == anchorMax ? nullptr : ParentOf(*this);
    return sizeDelta + (parent ? parent->Size() * (anchorMax - anchorMin) : glm::vec2(0));
}

// The parent's share stays the same, so only the difference goes into `sizeDelta`.
void Rectangle::SetSize(glm::vec2 size) { sizeDelta += size - Size(); }

// The point of the parent's rectangle that the pivot hangs on, seen from the parent's own pivot.
static glm::vec3 Anchor(const Rectangle& rectangle) {
    const Rectangle* parent = ParentOf(rectangle);
    if (!parent) return glm::vec3(0);
    glm::vec2 part = glm::mix(rectangle.anchorMin, rectangle.anchorMax, rectangle.pivot);
    // Anchors at 1 in a parent 200 wide with its pivot at 0.5 give 100.
    return glm::vec3((part - parent->pivot) * parent->Size(), 0);
}

glm::vec3 Rectangle::LocalPosition() const { return Anchor(*this) + anchoredPosition; }

void Rectangle::SetLocalPosition(glm::vec3 position) { anchoredPosition = position - Anchor(*this); }

std::array<glm::vec3, 4> Rectangle::WorldCorners() const {
    glm::vec2 min = Min(), max = min + Size();
    glm::mat4 matrix = Object().transform.WorldMatrix();
    auto toWorld = [&](float x, float y) { return glm::vec3(matrix * glm::vec4(x, y, 0, 1)); };
    return {toWorld(min.x, min.y), toWorld(min.x, max.y), toWorld(max.x, max.y), toWorld(max.x, min.y)};
}

bool Rectangle::Contains(glm::vec2 worldPoint) const {
    glm::vec3 point = Object().transform.ToLocal(glm::vec3(worldPoint, Object().transform.Position().z));
    glm::vec2 min = Min(), max = min + Size();
    // Upper and right edges are left out, so neighbours that touch don't both claim a point.
    return point.x >= min.x && point.y >= min.y && point.x < max.x && point.y < max.y;
}

void Rectangle::Stretch() {
    anchorMin = {0, 0};
    anchorMax = {1, 1};
    anchoredPosition = {0, 0, 0};
    sizeDelta = {0, 0};
}

}  // namespace vorlan
