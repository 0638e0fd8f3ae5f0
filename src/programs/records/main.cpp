/*
 * Writes a set of player configurations as JSON, each of which adds one thing to the same fighter
 * at level 1 without stars. WriteRecords gets them from SetRpgValues, once for each group of
 * talents, then for each perk and for the highest level used here. main has to fill the
 * simulation's database and open the engine's assets first, since fighter and perks are looked up
 * there.
 */
#include "base/CommandLine.h"
#include "base/Files.h"
#include "engine/objects/Engine.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/CharacterTitleDataLevel.h"
#include "player/fighters/FighterInMatch.h"
#include "player/talents/CharacterTitleDataTalentTree.h"
#include "sim/content/Content.h"
#include "sim/kernel/KernelJson.h"
#include "sim/tuning/PlayerModifierConfiguration.h"

#include <cstdio>
#include <filesystem>
#include <stdexcept>

using namespace vorlan;

static constexpr const char* Help =
    R"(records FIGHTER FOLDER   writes what he can learn, one file for each thing by itself and one for all together

`match --records` takes them, and tools/duels finds out what each is worth.
)";

static CharacterTitleDataLevel LevelOf(int level, int stars) {
    CharacterTitleDataLevel reached;
    reached.Level = level;
    reached.Stars = stars;
    return reached;
}

static void Claim(CharacterTitleDataTalentTree& tree, const std::vector<TalentTreeNodeDrawer>& nodes) {
    for (const TalentTreeNodeDrawer& node : nodes) {
        // A node is claimed again and again until ClaimNode returns true, and only then comes the
        // next, in the order of the list.
        while (!tree.ClaimNode(node)) {}
    }
}

static void WriteRecords(const std::string& fighter, const std::filesystem::path& folder) {
    const CharacterConfig* character = AssetLibrary::Current().Load<CharacterConfig>("characters/" + fighter);
    if (!character) throw std::invalid_argument("There is no fighter " + fighter + ".");
    // The configuration is taken by value, so the name set here stays out of the caller's. It is
    // also the name of the file.
    auto write = [&](const std::string& name, sim::PlayerConfig config) {
        config.UserName = name;
        const boost::json::value json = WriteJson(config);
        if (!WriteFile(folder / (name + ".json"), boost::json::serialize(json)))
            throw std::runtime_error("Can't write into " + folder.string() + ".");
    };
    // Starts from an empty configuration each time, so nothing carries over from one file to the
    // next.
    auto learned = [&](const CharacterTitleDataLevel& level, const CharacterTitleDataTalentTree& tree) {
        return SetRpgValues({}, *character, level, tree);
    };

    using enum sim::TalentTreeGroupType;
    const TalentTreeCharacterNodeManager& talents = *character->CharacterAssetConfig()->talentTree;
    const CharacterTitleDataLevel first = LevelOf(1, 0), last = LevelOf(50, 5);
    // Gathers the talents of all three groups across the loop, while `tree` there begins empty for
    // each.
    CharacterTitleDataTalentTree all;
    for (sim::TalentTreeGroupType group : {Attack, Defence, Agility}) {
        CharacterTitleDataTalentTree tree;
        Claim(tree, talents.GetNodesByType(group)->Nodes);
        Claim(all, talents.GetNodesByType(group)->Nodes);
        write("talents_" + std::string(EnumName(group)), learned(first, tree));
        // Takes only the empowerments from the learned talents and leaves the rest as at level 1.
        // Compared with the "talents_" file, it shows what they are worth alone.
        sim::PlayerConfig power = learned(first, {});
        power.Empowerments = learned(first, tree).Empowerments;
        write("power_" + std::string(EnumName(group)), power);
    }
    for (const sim::PlayerModifierConfiguration* perk : sim::SimAssetDB::FindAll<sim::PlayerModifierConfiguration>()) {
        sim::PlayerConfig config = learned(first, {});
        // Replaces the whole list, so this perk is the only one.
        config.Modifiers = {perk->Guid};
        write("perk_" + perk->Guid, config);
    }
    write("levels", learned(last, {}));
    // Joins the highest level and all claimed talents, but no perks.
    write("all", learned(last, all));
}

int main(int count, char** arguments) try {
    const std::vector<std::string> words = CommandLine(Help).Read(count, arguments, 2, 2);
    sim::SimAssetDB::Init(sim::LoadContent(VORLAN_CONTENT));
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    std::filesystem::create_directories(words[1]);
    WriteRecords(words[0], words[1]);
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
