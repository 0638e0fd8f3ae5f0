/*
 * Finds assets by name in a list of folders and loads them when they are first asked for. Open
 * makes an entry for each file and loader that match, without reading the file. Load goes through
 * the folders from the newest to the oldest and reads what it needs on the calling thread, or
 * takes what a reader thread has begun. Prepare starts such readings ahead of time and follows the
 * names in JSON files to find more. Entries are only touched by the caller's thread; readers work
 * on copies and shared pointers.
 */
#include "engine/objects/AssetLibrary.h"

#include "base/Log.h"
#include "engine/objects/ContentSource.h"
#include "engine/objects/Engine.h"

#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>

#include <algorithm>
#include <future>
#include <map>
#include <set>
#include <utility>

namespace vorlan {

namespace {

struct LoaderEntry {
    AssetLibrary::Loader load = nullptr;
    AssetLibrary::Thread thread = AssetLibrary::Thread::Main;
};

}  // namespace

// Built at the first call, so AddLoader also works from initialisers of static variables in other
// files, whatever their order.
static std::multimap<std::string, LoaderEntry, std::less<>>& Loaders() {
    static std::multimap<std::string, LoaderEntry, std::less<>> loaders;
    return loaders;
}

// Changes ASCII letters only; the bytes of other UTF-8 characters stay as they are.
static std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    return lower;
}

// The longest extension that somebody can load, ".template.json" of "ui/Card.template.json", or nothing.
static std::string_view ExtensionOf(std::string_view name) {
    // Without a slash rfind gives npos, and adding 1 wraps it to 0, the start of the name.
    size_t fileName = name.rfind('/') + 1;
    for (size_t dot = name.find('.', fileName); dot != std::string_view::npos; dot = name.find('.', dot + 1))
        if (Loaders().contains(name.substr(dot))) return name.substr(dot);
    return {};
}

// "UI/Card.template.json" and "ui/card" both give "ui/card" if ".template.json" has a loader. An
// ending that has none stays part of the key.
static std::string KeyOf(std::string_view name) {
    std::string key = Lower(name);
    key.resize(key.size() - ExtensionOf(key).size());
    return key;
}

// Runs on the main thread or a reader. What it throws there is kept in the future and comes out in
// Load.
static std::unique_ptr<Asset> Read(
    const ContentSource& source, const std::string& file, const std::string& name, AssetLibrary::Loader load) {
    std::optional<std::string> bytes = source.Read(file);
    if (!bytes) throw std::runtime_error("can't be read");
    return load({file, name, std::move(*bytes), source});
}

// Calls `visit` with every text of a JSON file: names of assets among others.
static void VisitTexts(std::string_view json, const auto& visit) {
    for (size_t start = json.find('"'); start != json.npos; start = json.find('"', start + 1)) {
        const size_t end = json.find('"', start + 1);
        if (end == json.npos) return;
        visit(json.substr(start + 1, end - start - 1));
        start = end;
    }
}

// One file for one loader. It begins with neither asset nor future, may be `coming` for a while,
// and ends with an asset or broken.
struct AssetLibrary::Entry {
    std::string file;
    LoaderEntry loader;
    std::unique_ptr<Asset> asset;
    std::future<std::unique_ptr<Asset>> coming;  // from another thread
    std::shared_ptr<std::atomic<bool>> hasCome;
    bool isBroken = false;
};

struct AssetLibrary::Folder {
    std::filesystem::path path;             // empty for assets made by code
    std::shared_ptr<ContentSource> source;  // shared with those who are still reading from it
    std::multimap<std::string, Entry> entries;
};

class AssetLibrary::Readers : public boost::asio::thread_pool {
public:
    Readers() : thread_pool(3) {}
};

// This folder has no path or source and holds assets made by code. Open inserts at the front, so
// it stays last, where Keep expects it.
AssetLibrary::AssetLibrary() { folders.push_back(std::make_unique<Folder>()); }
// `readers` is the last member and is destroyed first, which joins its threads.
AssetLibrary::~AssetLibrary() = default;

AssetLibrary& AssetLibrary::Current() { return Engine::Current().assets; }

// The extension has to be in lower case, as it is compared with lowered names, and added before
// Open, which chooses the loaders for each file.
bool AssetLibrary::AddLoader(std::string extension, Loader loader, Thread thread) {
    Loaders().emplace(std::move(extension), LoaderEntry{loader, thread});
    return true;
}

void AssetLibrary::Open(const std::filesystem::path& path) {
    auto folder = std::make_unique<Folder>();
    folder->path = path;
    folder->source = OpenContent(path);
    for (const std::string& file : folder->source->Files()) {
        std::string name = Lower(file);
        std::string extension(ExtensionOf(name));
        name.resize(name.size() - extension.size());
        auto [loader, end] = Loaders().equal_range(extension);
        for (; loader != end; ++loader) folder->entries.emplace(name, Entry{.file = file, .loader = loader->second});
    }
    folders.insert(folders.begin(), std::move(folder));
}

// An empty path closes nothing, which protects the folder of assets made by code. Readers still at
// work share the source and can finish.
void AssetLibrary::Close(const std::filesystem::path& path) {
    std::erase_if(folders, [&](const auto& folder) { return !path.empty() && folder->path == path; });
}

Asset* AssetLibrary::Load(Folder& folder, Entry& entry, const std::string& name) {
    if (entry.asset || entry.isBroken) return entry.asset.get();
    entry.isBroken = true;  // also while it loads: an asset can't need itself
    try {
        // Waits for a reader that isn't done and throws again what it threw. The future is empty
        // afterwards.
        entry.asset =
            entry.coming.valid() ? entry.coming.get() : Read(*folder.source, entry.file, name, entry.loader.load);
        entry.asset->name = name;
        entry.isBroken = false;
    } catch (const std::exception& error) { LogFault("Can't load {0}: {1}", entry.file, error.what()); }
    return entry.asset.get();
}

// Entries of the same name are loaded one after another until one fits, so those of another type
// on the way get loaded too.
Asset* AssetLibrary::Load(std::string_view name, bool (*fits)(const Asset&)) {
    const std::string key = KeyOf(name);
    for (const auto& folder : folders) {
        auto [entry, end] = folder->entries.equal_range(key);
        for (; entry != end; ++entry) {
            Asset* asset = Load(*folder, entry->second, key);
            if (asset && fits(*asset)) return asset;
        }
    }
    return nullptr;
}

bool AssetLibrary::Contains(std::string_view name) const {
    return std::ranges::any_of(folders, [&](const auto& folder) { return folder->entries.contains(KeyOf(name)); });
}

void AssetLibrary::Release(std::string_view name) {
    for (const auto& folder : folders) {
        if (!folder->source) continue;  // nobody could make it again
        auto [entry, end] = folder->entries.equal_range(KeyOf(name));
        for (; entry != end; ++entry) {
            entry->second.asset = nullptr;
            // A reader at work goes on, but its result is thrown away.
            entry->second.coming = {};
        }
    }
}

std::vector<std::string> AssetLibrary::NamesIn(std::string_view folderName) const {
    // The same name may come from several folders or loaders; it is listed once.
    std::set<std::string> names;
    std::string start = Lower(folderName);
    // With the slash "ui" finds "ui/card" but not "uikit/card". An empty name finds everything.
    if (!start.empty() && !start.ends_with('/')) start += '/';
    for (const auto& folder : folders) {
        for (const auto& [name, entry] : folder->entries)
            if (name.starts_with(start)) names.insert(name);
    }
    return {names.begin(), names.end()};
}

std::vector<const Asset*> AssetLibrary::Loaded() const {
    std::vector<const Asset*> loaded;
    for (const auto& folder : folders) {
        for (const auto& [name, entry] : folder->entries)
            if (entry.asset) loaded.push_back(entry.asset.get());
    }
    return loaded;
}

void AssetLibrary::Keep(std::string name, std::unique_ptr<Asset> asset) {
    asset->name = std::move(name);
    std::string key = KeyOf(asset->name);
    // Files of the same name in opened folders come first. A second asset under one key doesn't
    // replace the first but stands behind it.
    folders.back()->entries.emplace(key, Entry{.asset = std::move(asset)});
}

std::shared_ptr<const AssetPreparation> AssetLibrary::Prepare(const std::vector<std::string>& names) {
    auto preparation = std::make_shared<AssetPreparation>();
    // With no pieces it counts as done at once, with a progress of 1.
    if (!worksBeside) return preparation;
    std::set<std::string> known;
    std::vector<std::string> toVisit;
    auto add = [&](std::string_view name) {
        std::string key = KeyOf(name);
        // Each key is visited once, so files that name each other don't keep the loop going.
        if (known.insert(key).second) toVisit.push_back(std::move(key));
    };
    std::ranges::for_each(names, add);
    while (!toVisit.empty()) {
        const std::string name = std::move(toVisit.back());
        toVisit.pop_back();
        for (const auto& folder : folders) {
            auto [entry, end] = folder->entries.equal_range(name);
            for (; entry != end; ++entry) {
                const bool isText = entry->second.file.ends_with(".json") && !entry->second.asset;
                // Read here, on the calling thread. Texts that name no asset find no entry and do
                // no harm.
                if (isText) VisitTexts(folder->source->Read(entry->second.file).value_or(""), add);
                else Prepare(*folder, entry->second, name, *preparation);
            }
        }
    }
    return preparation;
}

void AssetLibrary::Prepare(Folder& folder, Entry& entry, const std::string& name, AssetPreparation& preparation) {
    if (entry.asset || entry.isBroken || entry.loader.thread == Thread::Main) return;
    if (!entry.coming.valid()) {  // otherwise somebody else has asked for it before
        if (!readers) readers = std::make_unique<Readers>();
        std::packaged_task<std::unique_ptr<Asset>()> task(
            [source = folder.source, file = entry.file, name, load = entry.loader.load] {
                return Read(*source, file, name, load);
            });
        entry.coming = task.get_future();
        // Set after a failed reading too, since the task catches the error; a preparation can be
        // done although an asset is broken.
        entry.hasCome = std::make_shared<std::atomic<bool>>(false);
        boost::asio::post(*readers, [task = std::move(task), hasCome = entry.hasCome]() mutable {
            std::exchange(task, {})();  // from here on the asset is the library's alone
            *hasCome = true;
        });
    }
    preparation.pieces.push_back(entry.hasCome);
}

}  // namespace vorlan
