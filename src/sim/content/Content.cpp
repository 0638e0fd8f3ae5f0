#include "sim/content/Content.h"

#include "base/Files.h"
#include "sim/kernel/SimAssetTypes.h"

#include <algorithm>

namespace vorlan::sim {
namespace {

JsonDocument ReadDocument(const std::filesystem::path& path) {
    auto text = ReadTextFile(path);
    if (!text) throw JsonError(path.string() + ": cannot be read");
    JsonDocument document = ParseJson(path.string(), std::move(*text));
    document.RefuseUnknownKeys = true;
    return document;
}

}  // namespace

void ReadPlainAssets(JsonDocument document, AssetList& assets) {
    JsonPlace list(document);
    for (size_t i = 0; i < list.Array().size(); ++i) {
        JsonPlace place = list.At(i);
        JsonPlace typeName = place.At("type");
        const SimAssetType* type = SimAssetTypes::Find(std::string_view(typeName.Text()));
        if (!type) typeName.Fail("unknown type");
        auto asset = type->Create();
        asset->Guid = std::string_view(place.At("guid").Text());

        // What is left are the fields of the type.
        auto& object = document.Root.get_array()[i].get_object();
        object.erase("type");
        object.erase("guid");
        type->ReadFields(place, *asset);
        assets.push_back(std::move(asset));
    }
}

AssetList LoadContent(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".json") files.push_back(entry.path());
    std::ranges::sort(files);  // the same assets in the same order on every machine

    AssetList assets;
    for (const auto& file : files) ReadPlainAssets(ReadDocument(file), assets);
    return assets;
}

std::string FindBrokenLinks() {
    std::string broken;
    for (int32_t id = 1; id <= SimAssetDB::Count(); ++id) {
        const SimAsset& asset = *SimAssetDB::FindAsset(id);
        if (const SimAssetType* type = SimAssetTypes::Of(asset))
            type->ForEachBrokenLink(asset,
                [&](const std::string& guid) { broken += asset.Guid + " names " + guid + ", which there is not.\n"; });
    }
    return broken;
}

}  // namespace vorlan::sim
