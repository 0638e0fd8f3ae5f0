/*
 * Scales the object by comparing its preferred width with the parent's width less a margin on both
 * sides.
 */
#include "hud/ShrinkToFit.h"

#include "engine/canvas/Layout.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Platform.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ShrinkToFit, Component, (margin, marginOnPhones), ())

void ShrinkToFit::OnLateFrame() {
    const SceneObject* parent = Object().Parent();
    if (!parent || !parent->GetRectangle()) return;
    const float space = parent->GetRectangle()->Size().x - 2 * (Platform::Current().isMobile ? marginOnPhones : margin);
    const float wanted = WantedSize(Object(), 0).preferred;
    // In a parent 400 wide with margins of 16, a row that wants 460 gets 368 / 460 = 0.8. It never
    // grows beyond 1.
    Object().transform.SetLocalScale(glm::vec3(wanted > 0 ? std::clamp(space / wanted, 0.1f, 1.0f) : 1));
}

}  // namespace vorlan
