#include "sim/content/GrowthCompiler.h"

#include "base/Files.h"
#include "base/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace vorlan::sim {
namespace {

// Menus read these files too, and know more keys. Points that nobody knows would be missing in every match.
TEST(GrowthCompiler, RefusesMisspeltPointsByNameAndFile) {
    const TemporaryFolder content;
    const std::filesystem::path folder = content.Path / "characters";
    WriteFile(folder / "talents.asset.json", R"({"Attack": {"Nodes": [
        {"Guid": "a", "Name": "Wings", "AttackUpgrades": [{"DamageAirr": 6}]}]}, "Defence": {}, "Agility": {}})");
    WriteFile(folder / "thor/look.asset.json", R"({"characterPreview": "x", "talentTree": "characters/talents"})");
    WriteFile(folder / "thor.asset.json", R"({"characterName": "Thor", "characterRegion": "Nordic"})");
    AssetList assets;
    try {
        CompileGrowth(content.Path, assets);
        ADD_FAILURE() << "they were taken";
    } catch (const JsonError& error) {
        EXPECT_THAT(
            error.what(), testing::HasSubstr("talents.asset.json:2: Attack.Nodes[0].AttackUpgrades[0].DamageAirr"));
    }
}

}  // namespace
}  // namespace vorlan::sim
