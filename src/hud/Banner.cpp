/*
 * Scales a word down from 2.2 to 1 while it enters and to 0 before it leaves, then deactivates its
 * object.
 */
#include "hud/Banner.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Tween.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(Banner, Component, (seconds, slam, leave), ())

void Banner::OnFrame() {
    const float entry = std::clamp(shownFor / slam, 0.0f, 1.0f);
    // With 2 seconds and a leave of 0.25 it shrinks from 1.75 on.
    const float left = seconds > 0 ? std::clamp((seconds - shownFor) / leave, 0.0f, 1.0f) : 1.0f;
    const float size = glm::mix(2.2f, 1.0f, Eased(Ease::OutBack, entry)) * Eased(Ease::OutCubic, left);
    Object().transform.SetLocalScale(glm::vec3(size));
    shownFor += Time().delta;
    if (left == 0) Object().SetActive(false);
}

}  // namespace vorlan
