/*
 * Checks how chests resolve their contents and key through the shared catalogue, which the test
 * fills first and empties at the end so that nothing leaks into other tests.
 */
#include "player/store/StoreManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(CatalogItemWrapper, AChestKnowsItsKeyAndWhatLiesInIt) {
    // "lost" isn't in the catalogue and must vanish, while both hats stay. "open" has container
    // data but no contents, so it doesn't count as a container.
    StoreManager::catalogData = CatalogData::CreateCatalog({{.ItemId = "hat"}, {.ItemId = "key"},
        {.ItemId = "chest",
            .Container =
                accounts::CatalogItemContainerInfo{.ItemContents = {"hat", "lost", "hat"}, .KeyItemId = "key"}},
        {.ItemId = "open", .Container = accounts::CatalogItemContainerInfo{}}});
    const auto item = [](std::string_view id) { return StoreManager::catalogData.Find(id); };
    EXPECT_TRUE(item("chest")->IsContainer());
    EXPECT_THAT(item("chest")->ItemContents(), testing::ElementsAre(item("hat"), item("hat")));
    EXPECT_EQ(item("chest")->KeyItem(), item("key"));
    for (const char* other : {"hat", "open"}) {
        EXPECT_FALSE(item(other)->IsContainer());
        EXPECT_THAT(item(other)->ItemContents(), testing::IsEmpty());
        EXPECT_EQ(item(other)->KeyItem(), nullptr);
    }
    StoreManager::catalogData = {};
}

}  // namespace
}  // namespace vorlan
