/*
 * Packs a content folder into bundles, a manifest beside each, and one archive for download.
 * Shelves first reads the names of all files and decides which bundle each belongs to; main then
 * collects the bytes by bundle and joins the texts by language. Only when everything is read does
 * it clear the target and write bundles, loose copies and the list of bundles. The archive comes
 * last, because it packs what lies in the target by then.
 */
#include "base/CommandLine.h"
#include "base/Files.h"
#include "base/JoinJson.h"
#include "base/Json.h"
#include "engine/objects/ContentSource.h"

#include <zip.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <regex>
#include <set>
#include <stdexcept>

using namespace vorlan;

static constexpr const char* Platform = "StandaloneLinux64";
static constexpr const char* Icon = "icon.png";  // desktops want a file of its own

static std::string Lower(std::string text) {
    // Changes ASCII letters only, whatever the locale, and leaves the bytes of other UTF-8
    // characters alone.
    std::ranges::transform(text, text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
    return text;
}

// "thor" of "portraits/Thor_1.png"
static std::string StemOf(const std::string& path) {
    // Without a slash rfind gives npos, and adding 1 wraps it to 0, so the name starts at the
    // beginning. Without a dot or underscore the count is huge and substr takes the rest.
    const size_t start = path.rfind('/') + 1;
    return Lower(path.substr(start, path.find_first_of("._", start) - start));
}

// Files with a single extension are the match's own and lie in its pack already.
static bool IsOfTheMatch(const std::string& path) {
    const std::string name = path.substr(path.rfind('/') + 1);
    // "thor.json" counts, "look.asset.json" doesn't.
    return name.ends_with(".json") && std::ranges::count(name, '.') == 1;
}

namespace {

// Decides in which bundle a file goes. A scene has what bears its name. A fighter has his models and what shows them, since
// nobody needs it until he is seen; menus tell of all fighters at any time. What the first scene names, and all that this
// names in turn, is always with the program, since it is shown before any other bundle opens.
class Shelves {
public:
    explicit Shelves(const ContentSource& content) {
        const std::vector<std::string> files = content.Files();
        // Has to see all files before AddResource runs, which looks names up in the finished map.
        for (const std::string& file : files) {
            if (file.ends_with(".scene.json")) scenes.insert(StemOf(file));
            if (file.starts_with("characters/") && file.ends_with("/look.asset.json"))
                fighters.push_back(Lower(file.substr(11, file.find('/', 11) - 11)));
            named[NameOf(file)].push_back(file);
        }
        AddResource("scenes/splashscreen", content);
        for (const std::string& file : files)  // for what code alone names
            if (file.starts_with("fonts/") || file.starts_with("input/")) AddResource(NameOf(file), content);
        for (const char* name : {"ui/decks", "ui/dots"}) AddResource(name, content);
    }

    std::string BundleOf(const std::string& path) const {
        const std::string folder = path.substr(0, path.find('/')), stem = StemOf(path);
        // The order decides. A file that the first scene needs stays with the program even if it
        // bears a fighter's name, and a sound goes with the sounds even if it is called like a
        // scene.
        if (resources.contains(path)) return "resources";
        if (folder == "sounds" || folder == "music") return "sounds";
        if (scenes.contains(stem)) return stem + "-scene";
        const std::string fighter = FighterOf(folder, Lower(path));
        return fighter.empty() ? "shared" : "characters-" + fighter;
    }

private:
    // Imoogi's is also "models/fighters/imoogidragon.glb".
    std::string FighterOf(const std::string& folder, const std::string& path) const {
        if (folder != "models" && folder != "looks" && folder != "views") return "";
        // Looks for the start of a name after a slash, so "looks/thor_red.png" is Thor's. If
        // several fighters fit, the one listed first gets the file.
        const auto found = std::ranges::find_if(
            fighters, [&](const std::string& fighter) { return path.find("/" + fighter) != path.npos; });
        return found == fighters.end() ? "" : *found;
    }

    static std::string NameOf(const std::string& path) {
        // Cuts at the first dot of the file's own name, so "ui/Decks.asset.json" and
        // "ui/decks.png" both become "ui/decks" and go together.
        return Lower(path.substr(0, path.find('.', path.rfind('/') + 1)));
    }

    // Follows names from file to file, depth first. It is tried with every quoted text of a JSON
    // file, and most of these name nothing, so an unknown name is no error.
    void AddResource(const std::string& name, const ContentSource& content) {
        const auto found = named.find(name);
        if (found == named.end()) return;
        for (const std::string& file : found->second) {
            // A file that is already in the set is not read again; this ends the recursion when
            // two files name each other. Other formats are added but not searched.
            if (IsOfTheMatch(file) || !resources.insert(file).second || !file.ends_with(".json")) continue;
            // Kept in a variable because the regex iterators point into it.
            const std::string text = content.Read(file).value();
            static const std::regex Quoted("\"([^\"]*)\"");
            for (std::sregex_iterator each(text.begin(), text.end(), Quoted), end; each != end; ++each)
                AddResource(Lower((*each)[1]), content);
        }
    }

    std::set<std::string> scenes, resources;
    std::vector<std::string> fighters;
    std::map<std::string, std::vector<std::string>> named;  // files by the name of their assets
};

}  // namespace

// All texts of a language become one file.
static void AddTexts(std::map<std::string, boost::json::object>& languages, const std::string& path, std::string text) {
    const std::string language = path.substr(path.find('.') + 1);  // "english.json" of "texts/store.english.json"
    // The first file of a language creates its empty object, and later ones are joined into it:
    // "texts/store.english.json" ends up in "texts/english.json".
    JoinJson(JsonPlace(ParseJson(path, std::move(text))).Object(), languages["texts/" + language]);
}

static std::string ManifestOf(const std::vector<BundledFile>& files) {
    std::string manifest = "Assets:\n";
    for (const BundledFile& file : files) manifest += "- " + file.path + "\n";
    return manifest + "Dependencies: []\n";
}

static void Check(bool isGood, zip_t* archive) {
    if (!isGood) throw std::runtime_error(zip_strerror(archive));
}

// What players download: all files of a folder but those that they have with the program, packed tight.
static void WriteArchive(const std::filesystem::path& folder, const std::filesystem::path& file) {
    std::filesystem::remove(file);
    int code = 0;
    // The error code is needed here because without an archive there is nothing to ask for a
    // message.
    zip_t* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &code);
    if (!archive) throw std::runtime_error(file.string() + " can't be written");
    for (const std::string& name : OpenContent(folder)->Files()) {
        // "resources" also covers its manifest. The slash after "characters" matters: bundles such
        // as "characters-thor" have none and do go into the archive.
        if (name.starts_with("resources") || name.starts_with("services/") || name.starts_with("characters/") ||
            name == Icon)
            continue;
        // Only notes where the bytes are; libzip reads them when the archive is closed, so the
        // files must stay until then.
        zip_source_t* source = zip_source_file(archive, (folder / name).c_str(), 0, -1);
        Check(zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8) >= 0, archive);
    }
    Check(zip_close(archive) == 0, archive);
}

static constexpr const char* Help =
    R"(bundles CONTENT_FOLDER SIMULATION_PACK TARGET_FOLDER   packs the content as the game opens it

That is bundles with lists of what they hold, and an archive of them all.
)";

int main(int count, char** arguments) try {
    const std::vector<std::string> words = CommandLine(Help).Read(count, arguments, 3, 3);
    const std::filesystem::path authored = words[0], pack = words[1], target = words[2];
    const std::unique_ptr<ContentSource> content = OpenContent(authored);
    const Shelves shelves(*content);

    std::map<std::string, std::vector<BundledFile>> bundles;
    std::map<std::string, boost::json::object> languages;
    for (const std::string& file : content->Files()) {
        // These don't go into bundles: the services and the icon are copied as they are further
        // down, and the match's files come with the simulation pack.
        if (IsOfTheMatch(file) || file.starts_with("services/") || file == Icon) continue;
        std::string bytes = content->Read(file).value();
        if (file.starts_with("texts/")) AddTexts(languages, file, std::move(bytes));
        else bundles[shelves.BundleOf(file)].push_back({file, std::move(bytes)});
    }
    for (const auto& [path, texts] : languages) bundles["texts"].push_back({path, boost::json::serialize(texts)});

    // Deletes all that the target held. By now the whole content is in memory, so an error while
    // reading it leaves the old target as it was.
    std::filesystem::remove_all(target);
    boost::json::array names;
    for (const auto& [name, bundled] : bundles) {
        WriteBundle(target / name, bundled);
        if (!WriteFile(target / (name + ".manifest"), ManifestOf(bundled)))
            throw std::runtime_error("the disk is full");
        // The list names what has to be opened besides the resources, which are always with the
        // program.
        if (name != "resources") names.emplace_back(name);
    }
    std::filesystem::copy(pack, target / "simulation.pack");
    // Without options copy takes the files directly in the folder, but not those in folders below
    // it.
    std::filesystem::copy(authored / "services", target / "services");  // for a player alone
    std::filesystem::copy(authored / Icon, target);
    std::filesystem::create_directories(target / "characters");
    std::filesystem::copy(authored / "characters/talents.asset.json", target / "characters");
    WriteBundle(target / Platform, {{"assetbundlemanifest.json", boost::json::serialize(names)}});
    // Lies beside the target and not in it, so the archive doesn't come across itself among the
    // files.
    WriteArchive(target, target.parent_path() / (std::string(Platform) + ".zip"));
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
