#include "engine/drawing/SkyDrawing.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/SceneFrame.h"
#include "engine/drawing/SceneLight.h"
#include "engine/drawing/Shaders.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {
namespace {

struct Part {  // of the painting, in shares of its sides
    glm::vec2 corner, size;
};

}  // namespace

// Where the camera looks, on the plane in which the fight takes place.
static glm::vec2 Centre(const Transform& camera) {
    const glm::vec3 eye = camera.Position(), ahead = camera.Forward();
    const float reach = std::abs(ahead.z) > 1e-3f ? std::abs(eye.z / ahead.z) : 0;
    return glm::vec2(eye) + glm::vec2(ahead) * reach;
}

// The painting follows the camera slowly, so that it seems far away.
static Part PartInView(const Camera& camera, const Texture& painting) {
    constexpr float Pace = 0.012f, Horizon = 1.5f, Widest = 0.98f;
    const Transform& place = camera.Object().transform;
    const float height = glm::clamp(0.62f + 0.034f * camera.HeightInView(place.Position().z), 0.70f, Widest);
    const glm::vec2 screen = camera.PixelSize();
    glm::vec2 size(height * screen.x / screen.y * float(painting.height) / float(painting.width), height);
    size *= std::min(1.0f, Widest / size.x);  // screens may be wider than the painting
    const glm::vec2 centre = Centre(place);
    const glm::vec2 wanted(0.5f + centre.x * Pace, 0.5f + (centre.y - Horizon) * Pace);
    return {glm::clamp(wanted, size / 2.0f, 1.0f - size / 2.0f) - size / 2.0f, size};
}

SkyDrawing::SkyDrawing()
    : sharp(MakeSceneProgram("", shaders::FullVertex, shaders::SkyFragment)),
      smooth(MakeSceneProgram("#define SMOOTH\n", shaders::FullVertex, shaders::SkyFragment)),
      nothing(gl::MakeVertexArray()) {}

void SkyDrawing::Draw(const Camera& camera, const SceneLight& light, bool isSmooth, TextureStore& textures) {
    const Texture& painting = light.lightning > 0.2f && light.struckSky ? *light.struckSky : *light.sky;
    const Part window = PartInView(camera, painting);
    const gl::Program& program = isSmooth ? smooth : sharp;
    glActiveTexture(GL_TEXTURE0);
    textures.Bind(painting);
    glUseProgram(program);
    glUniform4f(
        glGetUniformLocation(program, "window"), window.corner.x, window.corner.y, window.size.x, window.size.y);
    glBindVertexArray(nothing);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace vorlan
