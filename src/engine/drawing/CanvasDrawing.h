#pragma once

#include "engine/canvas/CanvasPainter.h"
#include "engine/drawing/TextureStore.h"

#include <glm/glm.hpp>

#include <map>

namespace vorlan {

// Draws what canvases have painted, into the bound framebuffer.
class CanvasDrawing {
public:
    CanvasDrawing();
    void Draw(const CanvasPicture& picture, const glm::mat4& toClip, TextureStore& textures);

private:
    struct Buffers {
        Buffers();
        gl::VertexArray vertexArray;
        gl::Buffer vertices;
        gl::Buffer indices;
        uint64_t look = 0;  // of the picture in them
    };
    void Upload(const CanvasPicture& picture);  // only if it has changed, and binds it

    std::map<const CanvasPicture*, Buffers> uploaded;
    gl::Program programs[2];  // 1: for exact batches, whose pixels need no blending with their neighbours
    GLint toClipPlaces[2];
    GLint greynessPlaces[2];
};

}  // namespace vorlan
