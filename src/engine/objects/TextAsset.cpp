/*
 * Registers a loader for ".json" during static initialization; it puts the file's bytes unparsed
 * into a TextAsset.
 */
#include "engine/objects/TextAsset.h"

#include "engine/objects/AssetLibrary.h"

namespace vorlan {

[[maybe_unused]] static const bool readsJson =
    AssetLibrary::AddLoader(".json", [](const AssetFile& file) -> std::unique_ptr<Asset> {
        auto asset = std::make_unique<TextAsset>();
        asset->text = file.bytes;
        return asset;
    });

}  // namespace vorlan
