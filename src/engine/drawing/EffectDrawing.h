#pragma once

#include "engine/drawing/Gl.h"
#include "engine/drawing/Particles.h"

#include <vector>

namespace vorlan {

// Draws the flat shapes that effects are made of, shape by shape.
class EffectDrawing {
public:
    EffectDrawing();
    void Draw(const std::vector<EffectSprite>& sprites);

private:
    gl::Program programs[size_t(EffectShape::Count)];
    gl::VertexArray vertexArray;
    gl::Buffer buffer;
};

}  // namespace vorlan
