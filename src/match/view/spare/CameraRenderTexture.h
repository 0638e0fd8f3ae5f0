#pragma once

#include "base/Listeners.h"
#include "engine/canvas/Image.h"
#include "engine/drawing/Camera.h"

#include <memory>

namespace vorlan {

// Shows in an image what a camera sees, as large as the screen. It follows that with a ScreenResolutionManager in its scene.
class CameraRenderTexture : public Component {
public:
    Ref<Camera> sourceCamera;
    Ref<RawImage> targetImage;
    glm::vec4 targetColor{1};

    void CreateRenderTextureAndAssign(int width, int height);

private:
    void OnStart() override;

    Subscription resized;
    std::unique_ptr<RenderTexture> texture;
};

}  // namespace vorlan
