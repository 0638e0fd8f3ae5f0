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
    static inline bool AreSeen = false;  // then files are decoded as they are loaded, beside the game

    Texture() = default;
    explicit Texture(std::span<const uint8_t> file);  // a PNG or JPEG; throws with the reason when it can't be read

    int width = 0;
    int height = 0;
    TextureFormat format = TextureFormat::Colour;
    uint32_t revision = 1;

    std::vector<uint8_t>& Pixels();  // throws when the file is damaged
    const std::vector<uint8_t>& Pixels() const { return const_cast<Texture*>(this)->Pixels(); }

private:
    std::vector<uint8_t> file;  // until somebody wants its pixels
    std::vector<uint8_t> pixels;
};

// For files from outside the game's content, which may be damaged: throws the reason at once.
std::unique_ptr<Texture> DecodeTexture(std::span<const uint8_t> file);

}  // namespace vorlan
