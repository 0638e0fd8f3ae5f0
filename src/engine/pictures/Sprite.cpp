/*
 * Makes sprites of picture files and works out which part of the texture they show. A loaded
 * picture leaves the area unset, so Area() falls back to the whole texture, and Uv() builds on
 * that.
 */
#include "engine/pictures/Sprite.h"

#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_ASSET(Sprite, Asset, (texture, area, border, density))

static std::unique_ptr<Asset> ShowWholeTexture(const AssetFile& file) {
    auto sprite = std::make_unique<Sprite>();
    sprite->texture = AssetLibrary::Current().Load<Texture>(file.name);
    return sprite;
}

[[maybe_unused]] static const bool showsPng = AssetLibrary::AddLoader(".png", ShowWholeTexture);
[[maybe_unused]] static const bool showsJpeg = AssetLibrary::AddLoader(".jpg", ShowWholeTexture);

glm::vec4 Sprite::Area() const {
    // A width of 0 marks the area as unset.
    if (area.z > 0 || !texture) return area;
    return {0, 0, texture->width, texture->height};
}

glm::vec4 Sprite::Uv() const {
    if (!texture) return {0, 0, 1, 1};
    const glm::vec4 used = Area(), whole(texture->width, texture->height, texture->width, texture->height);
    // An area of 10, 20, 30, 40 in a 100 by 200 texture gives 0.1, 0.1, 0.4, 0.3.
    return glm::vec4(used.x, used.y, used.x + used.z, used.y + used.w) / whole;
}

}  // namespace vorlan
