/*
 * Builds one growth asset per fighter folder by joining three JSON files: the fighter's own, the
 * look inside his folder, and the talent tree that this look names. CompileGrowth walks the
 * folders, reads the first two into plain records, and hands the look on to ReadTalents, which
 * needs its perks. An unreadable file throws and ends the whole run.
 */
#include "sim/content/GrowthCompiler.h"

#include "base/Files.h"
#include "sim/frame/FighterGrowth.h"
#include "sim/kernel/KernelJson.h"

#include <algorithm>
#include <map>

namespace vorlan::sim {
namespace {

// Keys absent from the file leave these defaults in place, so a fighter without increments of his
// own grows as FighterGrowth sets out.
struct CharacterEntry {
    std::string itemId, characterName;
    PlayerAttributes baseAttributes{};
    PlayerAttributes levelingIncreasementAttributes = FighterGrowth().EachLevel;
    PlayerAttributes starIncreasementAttributes = FighterGrowth().EachStar;
};
VORLAN_DESCRIBE(CharacterEntry, (),
    (itemId, characterName, baseAttributes, levelingIncreasementAttributes, starIncreasementAttributes))

struct CharacterLook {
    std::string talentTree;  // the path of its file
    std::map<std::string, std::vector<PlayerModifierConfigurationLink>> perks;
};
VORLAN_DESCRIBE(CharacterLook, (), (talentTree, perks))

constexpr const char* Extension = ".asset.json";

}  // namespace

static JsonDocument ReadAuthored(const std::filesystem::path& file) {
    auto text = ReadTextFile(file);
    if (!text) throw JsonError(file.string() + ": cannot be read");
    JsonDocument document = ParseJson(file.string(), std::move(*text));
    document.RefuseUnknownKeys = true;
    return document;
}

// Others read these files too, and know more keys. What stands under ours is nobody else's.
template <class Record>
static void ReadOwnKeys(const JsonPlace& place, Record& record) {
    // Goes through our fields, not the file's keys, so a foreign key at this level is never asked
    // for. Values below are left to ReadJson, where the document's refusal of unknown keys
    // applies.
    ForEachField(record, [&](std::string_view name, auto& field) {
        if (place.Has(name)) ReadJson(place.At(name), field);
    });
}

template <class Record>
static Record ReadAs(const std::filesystem::path& file) {
    const JsonDocument document = ReadAuthored(file);
    Record record;
    ReadOwnKeys(JsonPlace(document), record);
    return record;
}

static std::vector<Talent> ReadTalents(const std::filesystem::path& file, const CharacterLook& look) {
    const JsonDocument document = ReadAuthored(file);
    std::vector<Talent> talents;
    for (const char* group : {"Attack", "Defence", "Agility"}) {
        const JsonPlace root(document), place = root.At(group), nodes = place.At("Nodes");  // each knows the one before
        for (size_t i = 0; i < nodes.Array().size(); ++i) {
            const JsonPlace node = nodes.At(i);
            Talent& talent = talents.emplace_back();
            // Reads only the fields of TalentSteps; Power and Perks are filled in separately
            // below.
            ReadOwnKeys<TalentSteps>(node, talent);
            // Perks hang on the fighter's look, not on the tree, and are found by Guid, so the
            // node's keys must be read first.
            if (node.Has("Empowerment")) ReadJson(node.At("Empowerment").At("Level"), talent.Power);
            if (const auto perks = look.perks.find(talent.Guid); perks != look.perks.end())
                talent.Perks = perks->second;
        }
    }
    return talents;
}

void CompileGrowth(const std::filesystem::path& content, AssetList& assets) {
    const std::filesystem::path folder = content / "characters";
    std::vector<std::filesystem::path> fighters;  // each has a folder beside his file
    if (std::filesystem::is_directory(folder))
        for (const auto& entry : std::filesystem::directory_iterator(folder))
            if (entry.is_directory()) fighters.push_back(entry.path());
    // A directory is listed in no particular order; sorting keeps the order of the assets the same
    // everywhere.
    std::ranges::sort(fighters);
    for (const std::filesystem::path& fighter : fighters) {
        // For characters/thor this is characters/thor.asset.json, beside the folder.
        const auto entry = ReadAs<CharacterEntry>(fighter.string() + Extension);
        const auto look = ReadAs<CharacterLook>(fighter / (std::string("look") + Extension));
        auto growth = std::make_unique<FighterGrowth>();
        growth->Guid = entry.characterName + "Growth";
        growth->Character = entry.characterName;
        growth->ItemId = entry.itemId;
        growth->Base = entry.baseAttributes;
        growth->EachLevel = entry.levelingIncreasementAttributes;
        growth->EachStar = entry.starIncreasementAttributes;
        // The tree's path starts at the content root: "characters/talents" becomes
        // characters/talents.asset.json.
        growth->Talents = ReadTalents(content / (look.talentTree + Extension), look);
        // Added only once complete, but fighters added before a later one throws stay in the list.
        assets.push_back(std::move(growth));
    }
}

}  // namespace vorlan::sim
