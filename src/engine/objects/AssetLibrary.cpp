#include "engine/objects/AssetLibrary.h"

#include "base/Log.h"
#include "engine/objects/Engine.h"

#include <algorithm>
#include <set>

namespace vorlan {
namespace {

std::multimap<std::string, AssetLibrary::Loader, std::less<>>& Loaders() {
    static std::multimap<std::string, AssetLibrary::Loader, std::less<>> loaders;
    return loaders;
}

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) {
        if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    }
    return lower;
}

// The longest extension that somebody can load, ".template.json" of "ui/Card.template.json", or nothing.
std::string_view ExtensionOf(std::string_view name) {
    size_t fileName = name.rfind('/') + 1;
    for (size_t dot = name.find('.', fileName); dot != std::string_view::npos; dot = name.find('.', dot + 1)) {
        if (Loaders().contains(name.substr(dot))) return name.substr(dot);
    }
    return {};
}

}  // namespace

AssetLibrary::AssetLibrary() { folders.push_back(std::make_unique<Folder>()); }

AssetLibrary& AssetLibrary::Current() { return Engine::Current().assets; }

bool AssetLibrary::AddLoader(std::string extension, Loader loader) {
    Loaders().emplace(std::move(extension), loader);
    return true;
}

void AssetLibrary::Open(const std::filesystem::path& path) {
    auto folder = std::make_unique<Folder>();
    folder->path = path;
    std::error_code error;
    std::filesystem::recursive_directory_iterator files(path, error);
    if (error) LogError("Can't open {0}: {1}", path.string(), error.message());
    std::vector<std::filesystem::path> paths;
    for (const auto& file : files) {
        if (file.is_regular_file(error)) paths.push_back(file.path());
    }
    std::sort(paths.begin(), paths.end());
    for (const auto& file : paths) {
        std::string name = Lower(file.lexically_relative(path).generic_string());
        std::string extension(ExtensionOf(name));
        name.resize(name.size() - extension.size());
        auto [loader, end] = Loaders().equal_range(extension);
        for (; loader != end; ++loader) folder->entries.emplace(name, Entry{file, loader->second, nullptr});
    }
    folders.insert(folders.begin(), std::move(folder));
}

void AssetLibrary::Close(const std::filesystem::path& path) {
    std::erase_if(folders, [&](const auto& folder) { return !path.empty() && folder->path == path; });
}

Asset* AssetLibrary::Load(Entry& entry, const std::string& name) {
    if (entry.asset || entry.isBroken) return entry.asset.get();
    entry.isBroken = true;  // also while it loads: an asset can't need itself
    try {
        entry.asset = entry.loader(entry.file, name);
        entry.asset->name = name;
        entry.isBroken = false;
    } catch (const std::exception& error) { LogError("Can't load {0}: {1}", entry.file.string(), error.what()); }
    return entry.asset.get();
}

Asset* AssetLibrary::Load(std::string_view name, bool (*fits)(const Asset&)) {
    std::string key = Lower(name);
    key.resize(key.size() - ExtensionOf(key).size());
    for (const auto& folder : folders) {
        auto [entry, end] = folder->entries.equal_range(key);
        for (; entry != end; ++entry) {
            Asset* asset = Load(entry->second, key);
            if (asset && fits(*asset)) return asset;
        }
    }
    return nullptr;
}

std::vector<std::string> AssetLibrary::NamesIn(std::string_view folderName) const {
    std::set<std::string> names;
    std::string start = Lower(folderName);
    if (!start.empty() && !start.ends_with('/')) start += '/';
    for (const auto& folder : folders) {
        for (const auto& [name, entry] : folder->entries) {
            if (name.starts_with(start)) names.insert(name);
        }
    }
    return {names.begin(), names.end()};
}

void AssetLibrary::Keep(std::string name, std::unique_ptr<Asset> asset) {
    asset->name = std::move(name);
    std::string key = Lower(asset->name);
    folders.back()->entries.emplace(key, Entry{{}, nullptr, std::move(asset)});
}

}  // namespace vorlan
