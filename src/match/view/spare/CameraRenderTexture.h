#pragma once

#include "engine/canvas/Image.h"
#include "engine/drawing/Camera.h"

#include <memory>

namespace vorlan {

// Shows in an image what a camera sees, always as large as the screen.
class CameraRenderTexture : public Component {
public:
    Ref<Camera> sourceCamera;
    Ref<RawImage> targetImage;
    glm::vec4 targetColor{1};

    void CreateRenderTextureAndAssign(int width, int height);

private:
    void OnStart() override;
    void OnFrame() override;

    std::unique_ptr<RenderTexture> texture;
};

}  // namespace vorlan
