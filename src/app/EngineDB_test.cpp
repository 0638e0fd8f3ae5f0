#include "app/EngineDB.h"

#include "base/Log.h"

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

}  // namespace
}  // namespace vorlan
