/*
 * Draws effect sprites as instanced quads, with one program and at most one draw call for each
 * shape. Draw gathers the sprites of a shape into a list, uploads it over the last one and draws
 * it, so shapes cover each other by their number and not by their order in the list. It sets the
 * blend function but leaves switching blending on to its caller.
 */
#include "engine/drawing/EffectDrawing.h"

#include "engine/drawing/SceneFrame.h"
#include "engine/drawing/Shaders.h"

namespace vorlan {

EffectDrawing::EffectDrawing() {
    for (size_t shape = 0; shape < std::size(programs); ++shape)
        programs[shape] = MakeSceneProgram(
            "#define SHAPE " + std::to_string(shape) + "\n", shaders::EffectVertex, shaders::EffectFragment);
    vertexArray = gl::MakeVertexArray();
    buffer = gl::MakeBuffer(GL_ARRAY_BUFFER, 0, nullptr, GL_STREAM_DRAW);
    // A sprite is read as three vec4 in a row, at offsets 0, 16 and 32. Divisor 1 moves on once
    // per sprite, so the four corners of its strip share them.
    for (GLuint i = 0; i < 3; ++i)
        gl::DescribeVertices({{i, 4, GL_FLOAT, sizeof(EffectSprite), i * sizeof(glm::vec4), gl::Attribute::Plain, 1}});
}

void EffectDrawing::Draw(const std::vector<EffectSprite>& sprites) {
    constexpr size_t MostOfShape = 800;
    if (sprites.empty()) return;
    // The shader's colour is added whole, so its opacity must already be multiplied in; with alpha
    // 0 it purely adds light.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindVertexArray(vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    std::vector<EffectSprite> some;
    for (size_t shape = 0; shape < std::size(programs); ++shape) {
        some.clear();
        for (const EffectSprite& sprite : sprites) {
            // Sprites of a shape beyond its first 800 are left out.
            if (size_t(sprite.shape) != shape || some.size() == MostOfShape) continue;
            some.push_back(sprite);
            // Changes the copy, so the caller's sprites stay where they are.
            some.back().position *= TowardsViewer;
        }
        if (some.empty()) continue;
        glUseProgram(programs[shape]);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(some.size() * sizeof(EffectSprite)), some.data(), GL_STREAM_DRAW);
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(some.size()));
    }
}

}  // namespace vorlan
