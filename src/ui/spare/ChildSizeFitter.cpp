/*
 * Sizes an object's rectangle around the rectangles below it. Each fit widens low and high, which
 * are kept between calls, so an extent once reached stays, and CheckForChanges carries the new
 * size up to the fitters above.
 */
#include "ui/spare/ChildSizeFitter.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"

namespace vorlan {

VORLAN_COMPONENT(ChildSizeFitter, Component, (resetToOriginalPosition, paddingHorizontal, paddingVertical),
    (FitToChildren, CheckForChanges))

void ChildSizeFitter::FitToChildren() {
    Rectangle* own = Object().GetRectangle();
    if (!own) return;
    const glm::vec3 originalPosition = own->LocalPosition();
    for (const Rectangle* child : Object().GetComponentsInChildren<Rectangle>(true)) {
        if (child == own) continue;
        // A child's position is taken as its centre: one at 50 with width 200 spans -50 to 150.
        const glm::vec2 middle = child->anchoredPosition, half = child->Size() / 2.0f;
        low = glm::min(low, middle - half);
        high = glm::max(high, middle + half);
    }
    const glm::vec2 upper = high + glm::vec2(paddingHorizontal.x, paddingVertical.x);
    const glm::vec2 lower = low + glm::vec2(paddingHorizontal.y, paddingVertical.y);
    if (resetToOriginalPosition) {
        // The farther edge counts for both sides: -50 to 150 gives 300 without padding.
        own->sizeDelta = 2.0f * glm::max(glm::abs(upper), glm::abs(lower));
        own->SetLocalPosition(originalPosition);
    } else {
        own->sizeDelta = upper - lower;
        own->anchoredPosition = glm::vec3(GetTopLeftCornerPosition(), own->anchoredPosition.z);
    }
}

void ChildSizeFitter::CheckForChanges() {
    // This one fits first, because the fitter above reads its size.
    FitToChildren();
    const SceneObject* parent = Object().Parent();
    if (auto* above = parent ? parent->GetComponentInParents<ChildSizeFitter>() : nullptr) above->CheckForChanges();
}

}  // namespace vorlan
