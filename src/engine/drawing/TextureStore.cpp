/*
 * Keeps an OpenGL texture for each picture drawn, keyed by the picture's address. Bind uploads it
 * again when its revision has changed, and Has makes the same test without adding an entry.
 */
#include "engine/drawing/TextureStore.h"

namespace vorlan {

GLuint TextureStore::Bind(const Texture& texture) {
    Entry& entry = entries[&texture];
    // An address may be used again by another picture. The Ref to the old one reads as absent by
    // then, so the new one is uploaded.
    if (entry.texture == &texture && entry.revision == texture.revision) {
        glBindTexture(GL_TEXTURE_2D, entry.name);
        return entry.name;
    }
    const bool isCoverage = texture.format == TextureFormat::Coverage;
    entry.texture = const_cast<Texture*>(&texture);
    entry.revision = texture.revision;
    const std::vector<uint8_t>& pixels = texture.Pixels();
    const bool hasMips = !isCoverage && !pixels.empty();
    entry.name = gl::MakeTexture(texture.width, texture.height, isCoverage ? GL_RED : GL_RGBA, pixels.data(), hasMips);
    if (!isCoverage) return entry.name;
    // Only red is stored. Shaders read it as white, with the coverage as alpha.
    for (GLenum colour : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
        glTexParameteri(GL_TEXTURE_2D, colour, GL_ONE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    return entry.name;
}

bool TextureStore::Has(const Texture& texture) const {
    const auto entry = entries.find(&texture);
    return entry != entries.end() && entry->second.texture == &texture && entry->second.revision == texture.revision;
}

void TextureStore::DropUnused() {
    std::erase_if(entries, [](const auto& entry) { return !entry.second.texture; });
}

}  // namespace vorlan
