#pragma once

#include "engine/objects/Asset.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace vorlan {

enum class TextureFormat {
    Colour,    // red, green, blue and opacity, a byte each; opacity isn't multiplied in
    Coverage,  // one byte: opacity of white
};

// A picture in memory, rows from top to bottom. The renderer brings it to the graphics card when it first draws it, and
// again when `revision` has changed.
class Texture : public Asset {
public:
    int width = 0;
    int height = 0;
    TextureFormat format = TextureFormat::Colour;
    std::vector<uint8_t> pixels;
    uint32_t revision = 1;
};

// Reads a PNG or JPEG file's content, from the content folder or a download. Throws with the reason when it can't.
std::unique_ptr<Texture> DecodeTexture(std::span<const uint8_t> file);

}  // namespace vorlan
