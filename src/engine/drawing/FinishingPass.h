#pragma once

#include "engine/drawing/DrawingTarget.h"
#include "engine/drawing/TextureStore.h"

namespace vorlan {

class Camera;
class SceneLight;

// The last pass over a camera's picture smooths its edges, grades its colours and puts it where it is seen.
class FinishingPass {
public:
    FinishingPass();
    void Draw(const DrawingTarget& drawn, const Camera& camera, const SceneLight& light, TextureStore& textures);

private:
    void BindOutput(const Camera& camera, TextureStore& textures);

    gl::Program programs[2][2];  // for pictures that are smooth already, and those that keep a transparent ground
    gl::Framebuffer output;      // of cameras that draw into a texture
    gl::VertexArray nothing;
};

}  // namespace vorlan
