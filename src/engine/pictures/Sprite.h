#pragma once

#include "engine/objects/Ref.h"
#include "engine/pictures/Texture.h"

#include <glm/glm.hpp>

namespace vorlan {

// A part of a texture as the canvas shows it. Every picture file is also a sprite of the same name; a file
// "button.asset.json" beside "button.png" comes first and can add a border:
//
//     {"type": "Sprite", "texture": "ui/button", "border": [12, 12, 12, 12]}
class Sprite : public Asset {
public:
    Ref<Texture> texture;
    glm::vec4 area{0};    // left, top, width, height in pixels; none stands for the whole texture
    glm::vec4 border{0};  // left, bottom, right, top: parts that keep their size when the sprite is stretched
    float density = 1;    // pixels in one unit of the canvas

    glm::vec4 Area() const;
    glm::vec4 Uv() const;  // the same as left, top, right and bottom of the texture, 0..1
    glm::vec2 Size() const { return glm::vec2(Area().z, Area().w) / density; }  // in units
};

}  // namespace vorlan
