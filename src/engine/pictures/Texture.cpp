/*
 * Turns PNG and JPEG files into textures in two steps: the constructor keeps the encoded file and
 * reads just its size, and the first call of Pixels decodes it. ReadTexture serves the asset
 * library and decodes straight away when pictures are shown, so that drawing doesn't have to.
 */
#include "engine/pictures/Texture.h"

#include "engine/objects/AssetLibrary.h"

#include <stb_image.h>

#include <stdexcept>
#include <utility>

namespace vorlan {

static std::unique_ptr<Asset> ReadTexture(const AssetFile& file) {
    const std::span bytes(reinterpret_cast<const uint8_t*>(file.bytes.data()), file.bytes.size());
    return Texture::AreSeen ? DecodeTexture(bytes) : std::make_unique<Texture>(bytes);
}

[[maybe_unused]] static const bool loadsPng = AssetLibrary::AddLoader(".png", ReadTexture, AssetLibrary::Thread::Any);
[[maybe_unused]] static const bool loadsJpeg = AssetLibrary::AddLoader(".jpg", ReadTexture, AssetLibrary::Thread::Any);

Texture::Texture(std::span<const uint8_t> itsFile) : file(itsFile.begin(), itsFile.end()) {
    constexpr int LongestSide = 8192;
    if (!stbi_info_from_memory(file.data(), int(file.size()), &width, &height, nullptr))
        throw std::runtime_error(stbi_failure_reason());
    // Comes before decoding, so the pixels of a file can take no more than 8192 × 8192 × 4 bytes,
    // or 256 MiB.
    if (std::max(width, height) > LongestSide) throw std::runtime_error("picture too large");
}

std::vector<uint8_t>& Texture::Pixels() {
    if (file.empty()) return pixels;
    // Emptied first: a damaged file throws once, and later calls return no pixels.
    const std::vector<uint8_t> encoded = std::exchange(file, {});
    // Four channels are asked for whatever the file has, to fit TextureFormat::Colour.
    const std::unique_ptr<uint8_t, decltype(&stbi_image_free)> decoded(
        stbi_load_from_memory(encoded.data(), int(encoded.size()), &width, &height, nullptr, 4), &stbi_image_free);
    if (!decoded) throw std::runtime_error(stbi_failure_reason());
    pixels.assign(decoded.get(), decoded.get() + size_t(width) * size_t(height) * 4);
    return pixels;
}

std::unique_ptr<Texture> DecodeTexture(std::span<const uint8_t> file) {
    auto texture = std::make_unique<Texture>(file);
    texture->Pixels();
    return texture;
}

}  // namespace vorlan
