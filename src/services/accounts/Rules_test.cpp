/*
 * Pins down the rules for levelling, buying, rarity and special offers. Each test builds its own
 * small values, so they share nothing and can run in any order. Where a rule has a limit, the
 * values lie close to it on both sides.
 */
#include "services/accounts/Rules.h"

#include <gtest/gtest.h>

namespace vorlan::accounts {
namespace {

TEST(Rules, CharactersLevelUpWithinTheirStars) {
    const CharacterLevelUpConfiguration levels{{}, 5,
        {{.Level = 2, .ExperienceRequired = 100, .TalentTreeTokensRewarded = 1},
            {.Level = 3, .ExperienceRequired = 200, .TalentTreeTokensRewarded = 1},
            {.Level = 4, .ExperienceRequired = 300, .TalentTreeTokensRewarded = 2},
            {.Level = 6, .ExperienceRequired = 800, .TalentTreeTokensRewarded = 1}}};
    // With one star level 5 is the last here, so even 900 points don't help. A second star opens
    // the way to level 6, which asks for 800: 900 will do, 799 won't.
    const CharacterTitleDataLevel atTheTop{.Level = 5, .Stars = 1, .CurrentExperience = 900};
    EXPECT_FALSE(CanLevelUp(atTheTop, levels));
    EXPECT_TRUE(CanLevelUp({.Level = 5, .Stars = 2, .CurrentExperience = 900}, levels));
    EXPECT_FALSE(CanLevelUp({.Level = 5, .Stars = 2, .CurrentExperience = 799}, levels));
    // The tokens of the levels reached add up: 1 for level 2 and 1 for level 3.
    EXPECT_EQ(TalentTreePointsFromLevel({.Level = 3, .Stars = 1}, levels), 2);

    // 150 + 200 would be 350, but current experience stops at the 200 that level 3 asks for. Level
    // 9 has no next entry, so there it stays 0.
    const auto grown = WithExperience({.Level = 2, .Stars = 1, .CurrentExperience = 150}, 200, levels);
    EXPECT_EQ(grown.CurrentExperience, 200);
    EXPECT_EQ(grown.TotalExperience, 200);
    EXPECT_EQ(WithExperience({.Level = 9, .Stars = 2}, 50, levels).CurrentExperience, 0);
}

TEST(Rules, WhatIsOwnedIsNotSoldAgainUnlessItStacks) {
    const auto owns = [](const std::string& id) { return id == "hat" || id == "sword" || id == "key"; };
    EXPECT_FALSE(IsPurchasable({.ItemId = "hat"}, owns));
    EXPECT_TRUE(IsPurchasable({.ItemId = "shield"}, owns));
    EXPECT_TRUE(IsPurchasable({.ItemId = "key", .IsStackable = true}, owns));
    // A bundle is refused once everything in it is owned; here the shield is still missing from
    // the second one.
    EXPECT_FALSE(IsPurchasable({.ItemId = "set", .Bundle = CatalogItemBundleInfo{{"hat", "sword"}, {}}}, owns));
    EXPECT_TRUE(IsPurchasable({.ItemId = "set", .Bundle = CatalogItemBundleInfo{{"hat", "shield"}, {}}}, owns));
}

TEST(Rules, ACharacterIsAsRareAsItsSculpture) {
    // The circle names itself as its sculpture: RarityOf has to come to an end there too.
    const CatalogItemCustomData sculpture{.Level = "Epic"}, circle{.Level = "Rare", .SculptureItemId = "circle"};
    const FindCustomData find = [&](const std::string& id) {
        return id == "sculpture" ? &sculpture : id == "circle" ? &circle : nullptr;
    };
    EXPECT_EQ(RarityOf({.Level = "Rare", .SculptureItemId = "sculpture"}, find), CatalogItemLevel::Epic);
    EXPECT_EQ(RarityOf({.Level = "Rare", .SculptureItemId = "unknown"}, find), CatalogItemLevel::Rare);
    EXPECT_EQ(RarityOf(circle, find), CatalogItemLevel::Rare);
    EXPECT_EQ(RarityOf({.Level = "precious"}, find), CatalogItemLevel::Common);
}

TEST(Rules, AnOfferIsOpenFromItsFirstMomentToItsLast) {
    const auto start = *ParseTime("2026-01-10T12:00:00Z");
    const StoreItemSpecialOfferInfo offer{.HoursLife = 2, .StartTime = "2026-01-10T12:00:00Z"};
    using std::chrono::seconds, std::chrono::hours;
    EXPECT_FALSE(IsOfferOpen(offer, start - seconds(1)));
    EXPECT_TRUE(IsOfferOpen(offer, start));
    EXPECT_TRUE(IsOfferOpen(offer, start + hours(2)));
    EXPECT_FALSE(IsOfferOpen(offer, start + hours(2) + seconds(1)));
    // Without any times an offer is open, but with a start that can't be read it is closed.
    EXPECT_TRUE(IsOfferOpen(StoreItemSpecialOfferInfo{}, start));
    EXPECT_FALSE(IsOfferOpen(StoreItemSpecialOfferInfo{.HoursLife = 2, .StartTime = "soon"}, start));
}

}  // namespace
}  // namespace vorlan::accounts
