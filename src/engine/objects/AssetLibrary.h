#pragma once

#include "base/Json.h"
#include "engine/objects/Asset.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

class ContentSource;

// What a loader gets: one file of the content, and the way to those beside it.
struct AssetFile {
    std::string path;  // "models/fighters/thor.glb"
    std::string name;  // of the asset
    std::string bytes;
    const ContentSource& source;
};

// Assets that are being read beside the game, for routines to wait for.
class AssetPreparation {
public:
    bool IsDone() const { return CountDone() == pieces.size(); }
    float Progress() const { return pieces.empty() ? 1 : float(CountDone()) / float(pieces.size()); }

private:
    friend class AssetLibrary;
    size_t CountDone() const {
        return size_t(std::ranges::count_if(pieces, [](const auto& hasCome) { return hasCome->load(); }));
    }

    std::vector<std::shared_ptr<const std::atomic<bool>>> pieces;  // whether each has come
};

// The engine's assets, from one or more content folders or bundles, loaded when somebody first asks for them. A name is
// the path inside without extension, "ui/Card"; letter case doesn't matter, and a full path with extension is understood
// too.
class AssetLibrary {
public:
    AssetLibrary();
    ~AssetLibrary();
    static AssetLibrary& Current();

    // Makes an asset of a file, or throws with the reason. `extension` may have several parts: ".template.json".
    // Several loaders of one extension give one asset each, all of the same name. One that asks nobody but its file, and
    // makes no references, may work on any thread.
    using Loader = std::unique_ptr<Asset> (*)(const AssetFile& file);
    enum class Thread { Main, Any };
    static bool AddLoader(std::string extension, Loader loader, Thread thread = Thread::Main);

    // Its files come before those of folders opened earlier. Throws for a bundle that can't be read.
    void Open(const std::filesystem::path& path);
    void Close(const std::filesystem::path& path);  // all that was loaded from it reads as absent afterwards

    template <class T>
    T* Load(std::string_view name) {  // none when there is no such asset or it is of another type
        return static_cast<T*>(
            Load(name, [](const Asset& asset) { return dynamic_cast<const T*>(&asset) != nullptr; }));
    }
    template <class T>
    std::vector<T*> LoadAll(std::string_view folder = "") {
        std::vector<T*> all;
        for (const std::string& name : NamesIn(folder))
            if (T* asset = Load<T>(name)) all.push_back(asset);
        return all;
    }
    Asset* Load(std::string_view name, bool (*fits)(const Asset&));
    bool Contains(std::string_view name) const;  // without loading it
    void Release(std::string_view name);         // reads as absent until somebody loads it anew
    std::vector<std::string> NamesIn(std::string_view folder) const;

    // Reads pictures, models and sounds that these assets name, and those that they name in turn, on other threads.
    // Whoever loads one of them meanwhile waits for it. Without `worksBeside` nothing happens, so that tests see the same
    // in each frame every time.
    std::shared_ptr<const AssetPreparation> Prepare(const std::vector<std::string>& names);
    bool worksBeside = false;

    // Whoever draws brings loaded pictures and models to the graphics card in here, a few at each call, so that nothing
    // falters when they are first seen. True once none is left.
    std::function<bool()> BringToScreen;
    bool IsReadyToDraw() const { return !BringToScreen || BringToScreen(); }
    std::vector<const Asset*> Loaded() const;

    // Gives an asset that was made by code the same standing as one from a file.
    template <std::derived_from<Asset> T>
    T& Add(std::string name, std::unique_ptr<T> asset) {
        T& added = *asset;
        Keep(std::move(name), std::move(asset));
        return added;
    }

private:
    struct Entry;
    struct Folder;
    class Readers;
    void Keep(std::string name, std::unique_ptr<Asset> asset);
    Asset* Load(Folder& folder, Entry& entry, const std::string& name);
    void Prepare(Folder& folder, Entry& entry, const std::string& name, AssetPreparation& preparation);

    std::vector<std::unique_ptr<Folder>> folders;  // the newest first
    std::unique_ptr<Readers> readers;              // once somebody needs them
};

}  // namespace vorlan
