#include "hud/EmpowermentHudElement.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Tween.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(EmpowermentHudElement, Component, (background, icon, firingScale, firingColour), ())

void EmpowermentHudElement::OnFrame() {
    firing = std::clamp(firing + (isFiring ? 1 : -1) * Time().delta * 5, 0.0f, 1.0f);
    Object().transform.SetLocalScale(glm::vec3(glm::mix(1.0f, firingScale, Eased(Ease::OutBack, firing))));
    if (background) background->tint = glm::mix(glm::vec4(1), firingColour, firing);
}

}  // namespace vorlan
