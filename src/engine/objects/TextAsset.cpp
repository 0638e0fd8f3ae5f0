#include "engine/objects/TextAsset.h"

#include "base/Files.h"
#include "engine/objects/AssetLibrary.h"

#include <stdexcept>

namespace vorlan {

[[maybe_unused]] static const bool readsJson = AssetLibrary::AddLoader(
    ".json", [](const std::filesystem::path& file, const std::string&) -> std::unique_ptr<Asset> {
        std::optional<std::string> text = ReadTextFile(file);
        if (!text) throw std::runtime_error("can't be read");
        auto asset = std::make_unique<TextAsset>();
        asset->text = std::move(*text);
        return asset;
    });

}  // namespace vorlan
