/*
 * Loads the assets of the simulation, either from a folder of JSON files or from a finished pack.
 * The files are told apart by their shape: plain assets and state groups are taken in while
 * reading, bot graphs and fighters wait until all files are read. Everything ends up in one list,
 * to which the compilers add and in which they look up what was loaded earlier.
 */
#include "sim/content/Content.h"

#include "base/Files.h"
#include "sim/content/BotGraphCompiler.h"
#include "sim/content/ContentChecks.h"
#include "sim/content/FighterCompiler.h"
#include "sim/content/FighterGraph.h"
#include "sim/content/GrowthCompiler.h"
#include "sim/content/MatchmakingCompiler.h"
#include "sim/content/SimulationAssets.h"
#include "sim/kernel/AssetPack.h"
#include "sim/kernel/SimAssetTypes.h"

#include <algorithm>
#include <cmath>

namespace vorlan::sim {

// Ticks, units and chances are far smaller. One digit too many would let a match hang.
static void RefuseHugeNumbers(const JsonPlace& place) {
    const auto& value = place.Value();
    // The limit itself is allowed and the sign doesn't matter: 1000000 and -1000000 pass, 1000001
    // fails. Arrays and objects are searched to the bottom.
    if (value.is_number() && std::abs(place.Number()) > 1'000'000) place.Fail("nothing in the game is that large");
    if (value.is_array())
        for (size_t i = 0; i < place.Array().size(); ++i) RefuseHugeNumbers(place.At(i));
    if (value.is_object())
        for (const auto& entry : place.Object()) RefuseHugeNumbers(place.At(entry.key()));
}

static JsonDocument ReadDocument(const std::filesystem::path& path) {
    auto text = ReadTextFile(path);
    if (!text) throw JsonError(path.string() + ": cannot be read");
    JsonDocument document = ParseJson(path.string(), std::move(*text));
    document.RefuseUnknownKeys = true;
    RefuseHugeNumbers(JsonPlace(document));
    return document;
}

// The others belong to the game around the match.
static bool IsOfSimulation(const std::filesystem::path& path) {
    // A second extension rules a file out: "some.json" is read, "some.other.json" isn't, as its
    // stem "some.other" still has one.
    return path.extension() == ".json" && path.stem().extension().empty();
}

// The document is taken by value because keys are erased from it on the way.
void ReadPlainAssets(JsonDocument document, AssetList& assets) {
    JsonPlace list(document);
    for (size_t i = 0; i < list.Array().size(); ++i) {
        JsonPlace place = list.At(i);
        JsonPlace typeName = place.At("type");
        const SimAssetType* type = SimAssetTypes::Find(std::string_view(typeName.Text()));
        if (!type) typeName.Fail("unknown type");
        auto asset = type->Create();
        asset->Guid = std::string_view(place.At("guid").Text());
        // The list also holds what earlier files brought, so a name must be unique across all
        // files and not just within this one.
        if (std::ranges::any_of(assets, [&](const auto& other) { return other->Guid == asset->Guid; }))
            place.At("guid").Fail("there is another asset of this name");

        // What is left are the fields of the type.
        auto& object = document.Root.get_array()[i].get_object();
        // Erased only after their last use. Left in, they would be taken for fields in a document
        // that refuses unknown keys.
        object.erase("type");
        object.erase("guid");
        type->ReadFields(place, *asset);
        // Comes before the check, so that faults are sought in the completed graph.
        if (auto* graph = dynamic_cast<CustomAnimatorGraph*>(asset.get())) CompleteGraph(*graph);
        if (std::string fault = FindFault(*asset); !fault.empty()) place.Fail(fault);
        assets.push_back(std::move(asset));
    }
}

// The given files are read in addition to those in the folder and are sorted in among them.
AssetList LoadContent(const std::filesystem::path& folder, std::vector<std::filesystem::path> files) {
    // Types are looked up by name while reading, so they have to be registered first.
    RegisterSimulationAssets();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (IsOfSimulation(entry.path())) files.push_back(entry.path());
    std::ranges::sort(files);  // the same assets in the same order on every machine

    AssetList assets;
    FighterCompiler fighters(assets);
    std::vector<JsonDocument> characters, graphs;
    for (const auto& file : files) {
        JsonDocument document = ReadDocument(file);
        JsonPlace root(document);
        // An array holds plain assets, an object with "group" a group of states, one with "name" a
        // fighter. Any other object is taken for a bot graph, so a misspelt key gets its complaint
        // from the graph's compiler.
        if (root.Value().is_array()) ReadPlainAssets(std::move(document), assets);
        else if (root.Has("group")) fighters.AddStateGroup(root);
        else if (root.Has("name")) characters.push_back(std::move(document));
        else graphs.push_back(std::move(document));
    }
    // A graph needs the GameData and blackboards, and a fighter the state groups, which may stand
    // in files that sort after its own.
    for (const JsonDocument& document : graphs) CompileBotGraph(JsonPlace(document), assets);
    for (const JsonDocument& document : characters) fighters.AddFighter(JsonPlace(document));
    CompileGrowth(folder, assets);
    CompileMatchmaking(folder, assets);
    return assets;
}

AssetList LoadPack(const std::filesystem::path& file) {
    RegisterSimulationAssets();
    const auto pack = ReadBinaryFile(file);
    if (!pack) throw std::runtime_error("The simulation's assets are missing: " + file.string());
    return ReadAssetPack(*pack);
}

}  // namespace vorlan::sim
