#pragma once

#include "engine/drawing/Gl.h"
#include "engine/pictures/Texture.h"

#include <unordered_map>

namespace vorlan {

// Textures as they lie on the graphics card, brought there when they are first drawn or have changed.
class TextureStore {
public:
    GLuint Bind(const Texture& texture);  // and gives its name
    bool Has(const Texture& texture) const;
    void DropUnused();  // those whose texture is gone

private:
    struct Entry {
        Ref<Texture> texture;
        uint32_t revision = 0;
        gl::TextureName name;
    };
    std::unordered_map<const Texture*, Entry> entries;
};

}  // namespace vorlan
