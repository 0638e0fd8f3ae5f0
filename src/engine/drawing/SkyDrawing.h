#pragma once

#include "engine/drawing/TextureStore.h"

namespace vorlan {

class Camera;
class SceneLight;

// Fills what nothing else has covered with the painting behind the scene.
class SkyDrawing {
public:
    SkyDrawing();
    void Draw(const Camera& camera, const SceneLight& light, bool isSmooth, TextureStore& textures);

private:
    gl::Program sharp, smooth;  // the last pass makes sharp pictures smooth, so they do without filtered look-ups
    gl::VertexArray nothing;
};

}  // namespace vorlan
