/*
 * Checks that revoking an item takes it out of each view of the inventory, with two hats and a
 * pair of boots as the example.
 */
#include "player/account/PlayFabAccountInventory.h"

#include "player/store/StoreManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(PlayFabAccountInventory, WhatIsRevokedIsGoneWhicheverWayItIsLookedFor) {
    // Without this catalogue SetInventory would make no entries at all.
    StoreManager::catalogData = CatalogData::CreateCatalog({{.ItemId = "hat"}, {.ItemId = "boots"}});
    PlayFabAccountInventory inventory;
    inventory.SetInventory({{.ItemId = "hat", .ItemInstanceId = "1"}, {.ItemId = "boots", .ItemInstanceId = "2"},
        {.ItemId = "hat", .ItemInstanceId = "3"}});
    // A reference to the map itself, so the check after the revocation sees its new content.
    const auto& instances = inventory.GetInventoryAsInstances();
    const auto hat = inventory.GetInventoryItem("hat");
    ASSERT_EQ(instances.size(), 3u);
    EXPECT_EQ(hat->Amount, 2);
    EXPECT_EQ(instances.at("1"), hat);
    EXPECT_EQ(instances.at("3"), hat);
    // The hat is in front as it was listed first. The argument refers into the very list that
    // RevokeItem rebuilds.
    inventory.RevokeItem(inventory.InventoryAsList().front());
    EXPECT_FALSE(inventory.ContainsItem("hat"));
    EXPECT_THAT(instances, testing::ElementsAre(testing::Key("2")));
    EXPECT_EQ(inventory.InventoryAsList().size(), 1u);
    EXPECT_EQ(inventory.ItemInstances.size(), 1u) << "or the device's copy would bring it back";
    // The catalogue is shared by the whole program and would otherwise reach the tests that run
    // after this one.
    StoreManager::catalogData = {};
}

}  // namespace
}  // namespace vorlan
