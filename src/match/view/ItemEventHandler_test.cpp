#include "match/view/ItemEventHandler.h"

#include "match/flow/GameManager.h"
#include "match/view/MatchSceneTest.h"
#include "sim/tuning/ItemSpec.h"

#include <cmath>

namespace vorlan {
namespace {

TEST_F(MatchSceneTest, ItemsInOnePlaceAreShownBesideEachOther) {
    auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
    std::vector<const sim::Item*> items;
    for (const char* name : {"Bomb", "Heart", "Heart"}) {
        sim::Item& item = *frame.CreateItem();
        const auto* spec = sim::SimAssetDB::Find<sim::ItemSpec>(name);
        item.Fields = {.ItemSpec_ = spec, .DestroyConditions = spec->DestroyConditions};
        item.Template.Asset = sim::SimAssetDB::Find<sim::SimTemplateAsset>(spec->Template);
        item.Transform2D.Position = {0, 30};
        items.push_back(&item);
    }
    Step(60);
    for (const sim::Item* a : items)
        for (const sim::Item* b : items) {
            const float way = ItemEventHandler::ShownPlaceOf(*a).x - ItemEventHandler::ShownPlaceOf(*b).x;
            EXPECT_TRUE(a == b || std::abs(way) > 0.8f) << way;
        }
}

}  // namespace
}  // namespace vorlan
