#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"

#include <algorithm>

namespace vorlan {

// Whether a corner of something in this colour is painted over a place of the match.
inline bool HasInk(const CanvasPictures& pictures, glm::vec4 colour, glm::vec2 place) {
    const glm::vec3 there = Camera::Main()->WorldToScreen({place, 0});
    return std::ranges::any_of(pictures.screen.vertices, [&](const CanvasPicture::Vertex& vertex) {
        return vertex.colour == glm::packUnorm4x8(colour) &&
               glm::distance(glm::vec2(vertex.position), glm::vec2(there)) < 4;
    });
}

}  // namespace vorlan
