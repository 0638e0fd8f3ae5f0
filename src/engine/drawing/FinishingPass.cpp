/*
 * Brings a finished drawing to the screen or to the camera's texture by one triangle through a
 * finishing shader. The constructor compiles a program for each pairing of smooth or not and cut
 * out or not, and Draw picks one by the drawing's samples and the camera's target. BindOutput
 * chooses the framebuffer and sets the viewport to the camera's pixels.
 */
#include "engine/drawing/FinishingPass.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/SceneFrame.h"
#include "engine/drawing/SceneLight.h"
#include "engine/drawing/Shaders.h"

namespace vorlan {

FinishingPass::FinishingPass() : nothing(gl::MakeVertexArray()) {
    for (bool isSmooth : {false, true})
        for (bool isCutOut : {false, true}) {
            const std::string defines =
                std::string(isSmooth ? "#define SMOOTH\n" : "") + (isCutOut ? "#define CUTOUT\n" : "");
            programs[isSmooth][isCutOut] = MakeSceneProgram(defines, shaders::FullVertex, shaders::FinishFragment);
        }
}

void FinishingPass::BindOutput(const Camera& camera, TextureStore& textures) {
    const glm::ivec2 size(camera.PixelSize());
    if (camera.target) {
        // Made at the first camera with a target and used again for later ones; the texture is
        // attached anew each time, as it may be another camera's.
        if (!output) output = MakeFramebuffer();
        glActiveTexture(GL_TEXTURE0);
        const GLuint texture = textures.Bind(*camera.target);
        glBindFramebuffer(GL_FRAMEBUFFER, output);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    } else {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }
    glViewport(0, 0, size.x, size.y);
}

void FinishingPass::Draw(
    const DrawingTarget& drawn, const Camera& camera, const SceneLight& light, TextureStore& textures) {
    // Must come before BindOutput, since resolving the samples reads from the framebuffer that the
    // drawing left bound.
    const GLuint picture = drawn.TakePicture();
    BindOutput(camera, textures);
    const gl::Program& program = programs[drawn.IsSmooth()][bool(camera.target)];
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glActiveTexture(GL_TEXTURE0);
    // Comes after BindOutput, which uses the same texture unit for the camera's target.
    glBindTexture(GL_TEXTURE_2D, picture);
    glUseProgram(program);
    // Pixels drawn for each pixel shown: a drawing 2160 high for an output of 1080 gives 2.
    glUniform1f(glGetUniformLocation(program, "scale"), float(drawn.Size().y) / camera.PixelSize().y);
    glUniform4f(glGetUniformLocation(program, "grade"), light.warmth, light.contrast, light.vignette, light.saturation);
    // The triangle has no vertex data, but the core profile still wants a vertex array bound to
    // draw.
    glBindVertexArray(nothing);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace vorlan
