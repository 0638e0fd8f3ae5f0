#pragma once

#include "engine/controls/ScrollView.h"
#include "engine/objects/SceneObject.h"

namespace vorlan {

// Hints at both ends of a scroll view that there is more.
class ScrollRectExtended : public Component {
public:
    bool resetScrollRectPosOnEnable = false;
    glm::vec2 resetPosition{1, 1};
    bool alwaysShowOverlays = false;
    Ref<SceneObject> topOverlay;
    Ref<SceneObject> bottomOverlay;

    void ScrollToY(float normalizedPositionY);

private:
    void OnCreate() override { scrollRect = Object().GetComponent<ScrollView>(); }
    void OnEnable() override;
    void CheckForOverlays();

    Ref<ScrollView> scrollRect;
};

}  // namespace vorlan
