#pragma once

#include "base/Json.h"
#include "engine/objects/Asset.h"

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

// The engine's assets, from one or more content folders, loaded when somebody first asks for them. A name is the path in its folder
// without extension, "ui/Card"; letter case doesn't matter, and a full path with extension is understood too.
class AssetLibrary {
public:
    AssetLibrary();
    static AssetLibrary& Current();

    // Reads a file into an asset, or throws with the reason. `extension` may have several parts: ".template.json".
    // Several loaders of one extension give one asset each, all of the same name.
    using Loader = std::unique_ptr<Asset> (*)(const std::filesystem::path& file, const std::string& name);
    static bool AddLoader(std::string extension, Loader loader);

    void Open(const std::filesystem::path& folder);   // its files come before those of folders opened earlier
    void Close(const std::filesystem::path& folder);  // all that was loaded from it reads as absent afterwards

    template <class T>
    T* Load(std::string_view name) {  // none when there is no such asset or it is of another type
        return static_cast<T*>(
            Load(name, [](const Asset& asset) { return dynamic_cast<const T*>(&asset) != nullptr; }));
    }
    template <class T>
    std::vector<T*> LoadAll(std::string_view folder = "") {
        std::vector<T*> all;
        for (const std::string& name : NamesIn(folder)) {
            if (T* asset = Load<T>(name)) all.push_back(asset);
        }
        return all;
    }
    Asset* Load(std::string_view name, bool (*fits)(const Asset&));
    std::vector<std::string> NamesIn(std::string_view folder) const;

    // Gives an asset that was made by code the same standing as one from a file.
    template <std::derived_from<Asset> T>
    T& Add(std::string name, std::unique_ptr<T> asset) {
        T& added = *asset;
        Keep(std::move(name), std::move(asset));
        return added;
    }

private:
    struct Entry {
        std::filesystem::path file;
        Loader loader = nullptr;
        std::unique_ptr<Asset> asset;
        bool isBroken = false;
    };
    struct Folder {
        std::filesystem::path path;  // empty for assets made by code
        std::multimap<std::string, Entry> entries;
    };
    void Keep(std::string name, std::unique_ptr<Asset> asset);
    Asset* Load(Entry& entry, const std::string& name);

    std::vector<std::unique_ptr<Folder>> folders;  // the newest first
};

}  // namespace vorlan
