/*
 * Checks how a region's entry and the accounts' address make up a name and port, and that servers
 * with different lists send friends to the same place to talk.
 */
#include "services/rooms/Regions.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(Regions, LeadToAServerWhateverItsAddressLooksLike) {
    const RegionAddress told{.Port = 7350, .PortCount = 4}, older{.PortCount = 4},
        elsewhere{.Host = "b.test", .Port = 7};
    EXPECT_EQ(told.For("https://10.0.0.2:7350/#sha256//key", 5), "10.0.0.2:7351");
    EXPECT_EQ(told.For("https://a.test:9000", 0), "a.test:9000") << "a router may lead from one port to another";
    EXPECT_EQ(told.For("https://a.test/#sha256//key", 2), "a.test:7352") << "another program may have the web's port";
    // Neither side names a port, so it starts from 443, and player 2 of four gets 445.
    EXPECT_EQ(older.For("https://a.test", 2), "a.test:445");
    EXPECT_EQ(elsewhere.For("https://a.test:9000", 0), "b.test:7");
}

TEST(Regions, FriendsTalkAtOnePlaceWhicheverServerTellsThem) {
    const RegionAddress america{.Region = CloudRegionCode::us, .Host = "us.test", .Port = 1};
    const RegionAddress europe{.Region = CloudRegionCode::eu, .Host = "eu.test", .Port = 1};
    // Either list describes its own server by an entry without a host, which For fills in from the
    // accounts' address.
    const Regions european{{america, {.Region = CloudRegionCode::eu}}},
        american{{europe, {.Region = CloudRegionCode::us}}};
    EXPECT_EQ(european.ForTalk().For("https://eu.test:1", 0), american.ForTalk().For("https://us.test:1", 0));
    EXPECT_EQ(european.Of(CloudRegionCode::us).size(), 1u);
    // No entry is for this region, so both are offered.
    EXPECT_EQ(european.Of(CloudRegionCode::jp).size(), 2u);
}

}  // namespace
}  // namespace vorlan
