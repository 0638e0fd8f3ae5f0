#include "engine/objects/AssetLibrary.h"

#include "base/Log.h"

#include <algorithm>
#include <set>

namespace vorlan {
namespace {

AssetLibrary* current = nullptr;

std::map<std::string, AssetLibrary::Loader, std::less<>>& Loaders() {
    static std::map<std::string, AssetLibrary::Loader, std::less<>> loaders;
    return loaders;
}

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) {
        if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    }
    return lower;
}

// "Card.template.json" has the longest of its extensions that somebody can load.
auto FindLoader(std::string_view fileName) {
    auto& loaders = Loaders();
    for (size_t dot = fileName.find('.'); dot != std::string_view::npos; dot = fileName.find('.', dot + 1)) {
        if (auto found = loaders.find(fileName.substr(dot)); found != loaders.end()) return found;
    }
    return loaders.end();
}

}  // namespace

AssetLibrary::AssetLibrary() {
    if (!current) current = this;
    folders.push_back(std::make_unique<Folder>());
}

AssetLibrary::~AssetLibrary() {
    if (current == this) current = nullptr;
}

AssetLibrary& AssetLibrary::Current() {
    if (!current) throw std::logic_error("there is no asset library");
    return *current;
}

bool AssetLibrary::AddLoader(std::string extension, Loader loader) {
    return Loaders().emplace(std::move(extension), std::move(loader)).second;
}

void AssetLibrary::Open(const std::filesystem::path& path) {
    auto folder = std::make_unique<Folder>();
    folder->path = path;
    std::error_code error;
    std::filesystem::recursive_directory_iterator files(path, error);
    if (error) LogError("Can't open {0}: {1}", path.string(), error.message());
    for (const auto& file : files) {
        if (!file.is_regular_file(error)) continue;
        std::string name = Lower(file.path().lexically_relative(path).generic_string());
        auto loader = FindLoader(std::string_view(name).substr(name.rfind('/') + 1));
        if (loader == Loaders().end()) continue;
        name.resize(name.size() - loader->first.size());
        folder->entries.emplace(name, Entry{file.path(), &loader->second, nullptr});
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
        entry.asset = (*entry.loader)(entry.file);
        entry.asset->name = name;
        entry.isBroken = false;
    } catch (const std::exception& error) { LogError("Can't load {0}: {1}", entry.file.string(), error.what()); }
    return entry.asset.get();
}

Asset* AssetLibrary::Load(std::string_view name, bool (*fits)(const Asset&)) {
    std::string key = Lower(name);
    auto loader = FindLoader(std::string_view(key).substr(key.rfind('/') + 1));
    if (loader != Loaders().end()) key.resize(key.size() - loader->first.size());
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
