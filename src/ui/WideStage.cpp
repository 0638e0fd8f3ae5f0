/*
 * Scales a page with its parent's width each frame and centres what the growth leaves over.
 */
#include "ui/WideStage.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(WideStage, Component, (largest), ())

void WideStage::OnFrame() {
    constexpr float Designed = 1280;
    const float width = Object().Parent()->GetRectangle()->Size().x;
    const float scale = std::clamp(width / Designed, 1.0f, largest);
    const float margin = std::max(width - scale * Designed, 0.0f) / 2;
    Object().transform.SetLocalScale({scale, scale, 1});
    Rectangle& own = *Object().GetRectangle();
    // For a page stretched across its parent: at width 1480 and scale 1 the margin is 100, so it
    // becomes 1380 wide and moves right by 50, from 100 up to the edge.
    own.sizeDelta.x = (width - margin) / scale - width;
    own.anchoredPosition.x += margin / 2 - std::exchange(shift, margin / 2);  // it may be sliding in, too
}

}  // namespace vorlan
