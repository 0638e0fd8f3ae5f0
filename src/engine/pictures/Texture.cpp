#include "engine/pictures/Texture.h"

#include "engine/objects/AssetLibrary.h"

#include <stb_image.h>

#include <stdexcept>

namespace vorlan {

static std::unique_ptr<Asset> ReadTexture(const AssetFile& file) {
    return DecodeTexture({reinterpret_cast<const uint8_t*>(file.bytes.data()), file.bytes.size()});
}

[[maybe_unused]] static const bool loadsPng = AssetLibrary::AddLoader(".png", ReadTexture, AssetLibrary::Thread::Any);
[[maybe_unused]] static const bool loadsJpeg = AssetLibrary::AddLoader(".jpg", ReadTexture, AssetLibrary::Thread::Any);

std::unique_ptr<Texture> DecodeTexture(std::span<const uint8_t> file) {
    constexpr int LongestSide = 8192;
    auto texture = std::make_unique<Texture>();
    int size = int(file.size());
    bool isKnown = stbi_info_from_memory(file.data(), size, &texture->width, &texture->height, nullptr);
    if (isKnown && std::max(texture->width, texture->height) > LongestSide)
        throw std::runtime_error("picture too large");
    uint8_t* pixels = stbi_load_from_memory(file.data(), size, &texture->width, &texture->height, nullptr, 4);
    if (!pixels) throw std::runtime_error(stbi_failure_reason());
    texture->pixels.assign(pixels, pixels + size_t(texture->width) * size_t(texture->height) * 4);
    stbi_image_free(pixels);
    return texture;
}

}  // namespace vorlan
