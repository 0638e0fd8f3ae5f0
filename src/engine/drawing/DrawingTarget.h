#pragma once

#include "engine/drawing/Gl.h"

#include <glm/glm.hpp>

namespace vorlan {

// What a camera draws into before the picture is finished: colour, depth and stencil, with several samples of each pixel
// or one.
class DrawingTarget {
public:
    DrawingTarget(glm::ivec2 size, int samples);

    void Begin() const;          // from now on everything is drawn into it
    GLuint TakePicture() const;  // a texture with all that was drawn
    glm::ivec2 Size() const { return size; }
    int Samples() const { return samples; }
    bool IsSmooth() const { return samples > 0; }

private:
    glm::ivec2 size;
    int samples;
    gl::Renderbuffer colour, depth;
    gl::TextureName picture;
    gl::Framebuffer drawn, seen;  // the same without several samples
};

gl::Framebuffer MakeFramebuffer();  // and binds it

}  // namespace vorlan
