#include "app/EngineDB.h"

#include "app/AbstractGameTypeAsset.h"
#include "base/Log.h"
#include "engine/objects/Engine.h"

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
    EXPECT_FALSE(EngineDB::FindAsset<AbstractGameTypeAsset>("NormalBot"));
    EXPECT_TRUE(EngineDB::FindAsset<SimAssetHolder>("NormalBot"));
    EXPECT_FALSE(EngineDB::FindAsset<SimAssetHolder>(0));
    EXPECT_EQ(int(EngineDB::AllOf<SimAssetHolder>().size()), sim::SimAssetDB::Count());
    EngineDB::Dispose();
    EXPECT_FALSE(EngineDB::FindAsset<SimAssetHolder>("NormalBot"));
}

}  // namespace
}  // namespace vorlan
