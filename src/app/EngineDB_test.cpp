/*
 * Checks which assets are dropped, how holders are found by GUID, number and type, and what
 * listeners and recorded assets change. The database is shared by all tests in the process, so
 * those that load it do so with force, and changes to it or to the platform are undone at the end.
 */
#include "app/EngineDB.h"

#include "app/AbstractGameTypeAsset.h"
#include "base/Log.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"
#include "sim/content/Content.h"
#include "sim/kernel/SimCollider.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace vorlan {
namespace {

TEST(EngineDBTest, AssetsWithoutAGuidOfTheirOwnAreDropped) {
    EngineDB::AssetList assets;
    for (const char* guid :
        {"Thor", "Ruin", " \t", "Thor", "R\xc3\xbcstung", "", "00000000-0000-0000-0000-000000000000", "thor", "Thor"}) {
        assets.emplace_back(std::make_unique<sim::SimAsset>())->Guid = guid;
    }
    LogCapture log;
    EngineDB::DropUnusable(assets);
    ASSERT_EQ(assets.size(), 2u);
    EXPECT_EQ(assets[0]->Guid, "Ruin");
    EXPECT_EQ(assets[1]->Guid, "thor");
    // One message for each of the four invalid GUIDs and one for the three "Thor" together. "thor"
    // stays, as case counts.
    EXPECT_EQ(std::ranges::count(log.text, '\n'), 5) << log.text;
    EXPECT_NE(log.text.find("share the same guid 'Thor'"), std::string::npos);
}

TEST(EngineDBTest, HoldsEachAssetWithWhatPlayersSeeOfIt) {
    Engine engine;
    EngineDB::Init(true);
    const auto* type = EngineDB::FindAsset<AbstractGameTypeAsset>("Lifes");
    ASSERT_TRUE(type);
    EXPECT_EQ(type->LocalizedName(), "menu.room.gamemodes.Lifes.name") << "as long as there are no texts";
    EXPECT_EQ(EngineDB::FindAsset<AbstractGameTypeAsset>(type->SimAsset().Id), type);
    // The bot is loaded, but its holder is of another type, so only the search for the base type
    // finds it.
    EXPECT_FALSE(EngineDB::FindAsset<AbstractGameTypeAsset>("NormalBot"));
    EXPECT_TRUE(EngineDB::FindAsset<SimAssetHolder>("NormalBot"));
    EXPECT_FALSE(EngineDB::FindAsset<SimAssetHolder>(0));
    // AllOf leaves out the empty slot 0, so there are as many holders as assets.
    EXPECT_EQ(int(EngineDB::AllOf<SimAssetHolder>().size()), sim::SimAssetDB::Count());
    EngineDB::Dispose();
    EXPECT_FALSE(EngineDB::FindAsset<SimAssetHolder>("NormalBot"));
}

TEST(EngineDBTest, OthersMayAddAssetsAndTakeSomeAway) {
    Engine engine;
    Subscription change = EngineDB::OnAssetLoad().Add([](EngineDB::AssetList& assets) {
        std::erase_if(assets, [](const auto& asset) { return asset->Guid == "NormalBot"; });
        assets.emplace_back(std::make_unique<sim::SimMapAsset>())->Guid = "Mine";
    });
    EngineDB::Init(true);
    EXPECT_FALSE(EngineDB::FindAsset<SimAssetHolder>("NormalBot"));
    EXPECT_TRUE(EngineDB::FindAsset<SimAssetHolder>("Mine"));
    // Without this the listener would change the next load too. The forced Init then brings back
    // the assets of the pack alone.
    change.Cancel();
    EngineDB::Init(true);
    EXPECT_FALSE(EngineDB::FindAsset<SimAssetHolder>("Mine"));
}

// Other values than today's, and one that today's game doesn't have any more.
TEST(EngineDBTest, AssetsOfARecordedMatchKeepTodaysHolders) {
    Engine engine;
    EngineDB::Init(true);
    EngineDB::AssetList recorded = sim::LoadPack(Platform::Current().simulationPack);
    // Differs from today's assets both ways: one of them is missing and one is new. Only the new
    // one is reported, since RemapDatabase walks through what was recorded.
    std::erase_if(recorded, [](const auto& asset) { return asset->Guid == "NormalBot"; });
    recorded.emplace_back(std::make_unique<sim::SimMapAsset>())->Guid = "Old";
    // RemapDatabase logs unresolved assets in development builds only.
    Platform::Current().isDevelopmentBuild = true;
    LogCapture log;
    EngineDB::RemapDatabase(std::move(recorded));
    Platform::Current().isDevelopmentBuild = false;
    EXPECT_TRUE(EngineDB::FindAsset<AbstractGameTypeAsset>("Lifes"));
    EXPECT_FALSE(EngineDB::FindAsset<SimAssetHolder>("NormalBot"));
    ASSERT_TRUE(sim::SimAssetDB::FindAsset("Old"));
    EXPECT_FALSE(EngineDB::FindAsset<SimAssetHolder>("Old"));
    // The number is looked up, as it is SimAssetDB that gives it out.
    const int index = sim::SimAssetDB::FindAsset("Old")->Id;
    EXPECT_EQ(log.errors, Format("EngineDB.RemapDatabase - failed to resolve asset with index {0}\n", {index}));
    EngineDB::Init(true);
}

}  // namespace
}  // namespace vorlan
