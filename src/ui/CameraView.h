#pragma once

#include "engine/drawing/Camera.h"

#include <memory>

namespace vorlan {

// Shows in the image of its object what a camera sees, as sharp as the screen: a fighter on his page, a chest that opens.
// The camera rests while nobody sees it.
class CameraView : public Component {
public:
    Ref<Camera> camera;
    bool showsMoreWhenTall = false;  // on a high screen, and nothing larger

private:
    void OnLateFrame() override;
    void OnDisable() override;

    std::unique_ptr<RenderTexture> texture;
    float wideView = 0;
};

}  // namespace vorlan
