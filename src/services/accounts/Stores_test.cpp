/*
 * Runs players against the authored content through a shared fixture: they log in, get rich by a
 * direct change to the database, buy, open or lose things, and the answers are checked. The store
 * tests look at what a whole week sells and at which offers are refused; the chest tests at what
 * comes out and what a revoked chest leaves behind. Time passes only where a test moves the
 * fixture's clock. The talent test needs no player and asks CanBecome directly.
 */
#include "services/accounts/AccountsFixture.h"
#include "services/accounts/Chests.h"
#include "services/accounts/DailyRotation.h"
#include "services/accounts/Database.h"
#include "services/accounts/Talents.h"

#include <set>

namespace vorlan::accounts {
namespace {

using namespace std::chrono_literals;

struct StoresTest : AccountsFixture {
    const ServiceContent content{VORLAN_CONTENT "/services"};

    // The UPDATE names no player, so it fills all balances that exist by then; that is why the
    // login comes first.
    Player LogInRich(const std::string& device) {
        const Player player = LogIn(device);
        ChangeDatabase("UPDATE balance SET amount = 10000000");
        return player;
    }
    // Characters up to and including this rarity are written straight into the inventory, and ON
    // CONFLICT leaves those already owned alone. The stars come last, because an UPDATE reaches
    // only rows that exist, and it sets them for all players in the database.
    void GiveAllStars(Player& player, CatalogItemLevel upTo) {
        for (const CatalogItem& item : content.Catalog) {
            if (!content.IsCharacter(item.ItemId) || content.Rarity(item.ItemId) > upTo) continue;
            ChangeDatabase("INSERT INTO item (player, id, item, uses) VALUES ('" + player.Id + "', '" + item.ItemId +
                           "', '" + item.ItemId + "', -1) ON CONFLICT DO NOTHING");
        }
        player.Function<MigrateCharactersResult>("MigrateCharacters", MigrateCharactersRequest{"main"});
        ChangeDatabase(R"(UPDATE fighter_data SET value = '{"Level":1,"Stars":5}' WHERE key = 'CharacterLevel')");
    }
    // What a game that asks for everything gets, as often as it likes.
    std::multiset<std::string> BuyEverything(Player& player) {
        // Holds an item once for each purchase that went through, so count() tells how often it
        // could be bought. One refusal ends the tries for that entry, and four tries are enough to
        // show a limit of one or two.
        std::multiset<std::string> bought;
        for (const auto& [id, store] : content.Stores)
            for (const StoreItem& entry : store.Store)
                for (int time = 0; time < 4; ++time) {
                    // Prices are sorted by currency, so this is the first by name; an entry
                    // without a price would break here.
                    const auto& [currency, price] = *entry.VirtualCurrencyPrices.begin();
                    const PurchaseItemRequest request{"main", id, entry.ItemId, currency, int32_t(price)};
                    const bool isDaily = id == "store.daily";
                    try {
                        // This function can also say no in its answer without throwing, and such a
                        // try must not be counted as bought.
                        if (isDaily && !player
                                           .Function<PurchaseRoulationStoreItemResult>(
                                               "PurchaseRoulationStoreItem", PurchaseRoulationStoreItemRequest{request})
                                           .Success)
                            break;
                        if (!isDaily) player.Call(request);
                        bought.insert(entry.ItemId);
                    } catch (const Error&) { break; }  // refused
                }
        return bought;
    }
};

TEST_F(StoresTest, WhoeverAsksForEverythingGetsWhatIsSoldToHimToday) {
    Player player = LogInRich("greedy");
    std::set<std::string> soldInAWeek;
    for (int day = 0; day < 7; ++day, clock.Advance(24h)) {
        const auto bought = BuyEverything(player);
        int daily = 0, reduced = 0;
        // The set visits an item once however often it was bought, so daily and reduced count
        // different items, not purchases.
        for (const std::string& item : std::set(bought.begin(), bought.end())) {
            if (item.starts_with("sculpture.")) ++daily, soldInAWeek.insert(item);
            if (item.starts_with("sculpture.")) EXPECT_EQ(bought.count(item), 1u) << item;
            if (item.ends_with(".sale")) ++reduced;
            if (item.ends_with(".sale") && item.starts_with("bundle.")) EXPECT_EQ(bought.count(item), 2u) << item;
        }
        EXPECT_EQ(daily, 6);
        // The first day must have exactly 3. Later days may have 2 or 3: with 4 the expected value
        // is 3, with 1 it is 2, and both fail.
        EXPECT_EQ(reduced, day == 0 ? 3 : reduced > 2 ? 3 : 2);  // of sculptures each day, of coins each week
    }
    // Six sculptures that never changed would leave 6 here, so at least three others must turn up
    // during the week.
    EXPECT_GT(soldInAWeek.size(), 8u);
}

TEST_F(StoresTest, AnOfferHoldsInItsStoreAtItsPriceAndForItsTime) {
    Player player = LogInRich("modified");
    // Sends the request and compares the inventory around it: a refusal must leave the text as it
    // was, a sale must change it.
    const auto isSold = [&](const PurchaseItemRequest& request) {
        const std::string before = ToJsonText(player.Call(GetUserInventoryRequest()));
        const bool isRefused = player.ErrorOf(request) != ErrorCode::None;
        EXPECT_EQ(isRefused, before == ToJsonText(player.Call(GetUserInventoryRequest()))) << request.ItemId;
        return !isRefused;
    };
    // The one correct offer. The first rows below differ from it in price, currency or store
    // alone.
    const PurchaseItemRequest pack{"main", "store.sales", "bundle.pack.welcome.x4", VorlanCoins, 10};
    const struct {
        const char *Store, *Item, *Currency;
        int32_t Price;
    } wrong[] = {
        {"store.sales", "bundle.pack.welcome.x4", VorlanCoins, 0},
        {"store.sales", "bundle.pack.welcome.x4", VorlanCoins, -10},
        {"store.sales", "bundle.pack.welcome.x4", SilverCoins, 10},
        {"store.chests", "bundle.pack.welcome.x4", VorlanCoins, 10},
        {"store.chests", "chest.tutorial", SilverCoins, 0},
        {"store.gear", "item.utility.characters.all", VorlanCoins, 2500},
        {"store.daily", "sculpture.character.thor", SilverCoins, 250},  // which another function sells
        {"store.nowhere", "chest.wood", SilverCoins, 400},
    };
    // These go before the valid purchase, so that no refusal can be blamed on the pack having been
    // bought already.
    for (const auto& [store, item, currency, price] : wrong)
        EXPECT_FALSE(isSold({"main", store, item, currency, price}));
    EXPECT_TRUE(isSold(pack));
    EXPECT_FALSE(isSold(pack));  // once for everybody
    EXPECT_TRUE(isSold({"main", "store.characters", "character.athena", SilverCoins, 7000}));
    EXPECT_FALSE(isSold({"main", "store.characters", "character.athena", SilverCoins, 7000}));
    // Ten days and an hour. The x5 pack wasn't bought before, so its refusal can't come from a
    // limit on purchases.
    clock.Advance(241h);
    EXPECT_FALSE(isSold({"main", "store.sales", "bundle.pack.welcome.x5", VorlanCoins, 24}));  // is for newcomers
}

TEST_F(StoresTest, NoChestIsWorthlessWhileAnythingUsefulIsLeft) {
    constexpr int ChestsOfEachKind = 30;
    // Legendary is left out: nothing is rarer, so no item could pass the check below.
    for (const CatalogItemLevel complete : {CatalogItemLevel::Common, CatalogItemLevel::Rare, CatalogItemLevel::Epic}) {
        Player player = LogInRich("collector " + std::string(EnumName(complete)));
        GiveAllStars(player, complete);
        for (const StoreItem& chest : content.Stores.at("store.chests").Store) {
            for (int i = 0; i < ChestsOfEachKind; ++i) {
                const auto bought = player.Call(PurchaseItemRequest{"main", "store.chests", chest.ItemId, SilverCoins,
                    int32_t(chest.VirtualCurrencyPrices.at(SilverCoins))});
                // Opens the very chest that was just bought, by its instance.
                const auto opened = player.Function<OpenContainerResult>(
                    "OpenContainer", OpenContainerRequest{{}, bought.Items.at(0).ItemInstanceId, "main"});
                EXPECT_FALSE(opened.GrantedItems.empty() && opened.GrantedCurrencies.empty()) << chest.ItemId;
                // Whoever has all Rare characters at five stars may only get Epic or Legendary
                // items; coins are welcome at any rarity.
                for (const auto& item : opened.GrantedItems)
                    EXPECT_GT(content.Rarity(item.ItemId), complete) << item.ItemId;
                for (const auto& coins : opened.GrantedCurrencies) EXPECT_GT(coins.Amount, 0);
            }
        }
    }
}

TEST_F(StoresTest, AChestThatIsTakenBackLeavesItsSlot) {
    Player player = LogIn("one");
    const auto won = player.Function<GrantItemsAfterMatchResult>(
        "GrantItemsAfterMatch", GrantItemsAfterMatchRequest{{}, "main", {.Won = true}});
    const auto slots = [&] { return player.Call(GetUserReadOnlyDataRequest{player.Id}).Data.at("General").Value; };
    // Without this the last check would also pass for a chest that never had a slot.
    ASSERT_THAT(slots(), testing::HasSubstr(won.GrantedChestInstanceId));
    EXPECT_TRUE(player
            .Function<RevokeInventoryItemResult>(
                "RevokeInventoryItem", RevokeInventoryItemRequest{player.Id, won.GrantedChestInstanceId, ""})
            .Success);
    EXPECT_THAT(slots(), testing::Not(testing::HasSubstr(won.GrantedChestInstanceId)));
}

TEST(Talents, AreLearnedAlongTheTree) {
    const TalentTree tree = TalentTree::Read(VORLAN_CONTENT "/characters/talents.asset.json");
    const auto claims = [](std::vector<CharacterTitleDataTalentTreeNode> nodes) {
        return CharacterTitleDataTalentTree{.ClaimedNodes = std::move(nodes)};
    };
    const auto way = claims({{"attack.fists", 3}, {"attack.wings", 3}, {"attack.spark", 3}, {"attack.crown", 3}});
    // Held is what the player has, Sent what he asks for. Two steps of attack.fists don't fill it,
    // so attack.wings next to it stays closed; with three it opens, and so on up to the crown.
    const struct {
        const char* Name;
        bool IsGood;
        CharacterTitleDataTalentTree Held, Sent;
    } cases[] = {
        {"step by step", true, {}, claims({{"attack.fists", 3}, {"attack.wings", 1}})},
        {"all at once", true, {}, way},
        {"the crown alone", false, {}, claims({{"attack.crown", 3}})},
        {"past one that isn't full", false, {}, claims({{"attack.fists", 2}, {"attack.wings", 1}})},
        {"too many steps", false, {}, claims({{"attack.fists", 4}})},
        {"what nobody knows", false, {}, claims({{"attack.magic", 1}})},
        {"what the content has dropped", true, claims({{"attack.magic", 2}}),
            claims({{"attack.magic", 2}, {"attack.fists", 1}})},
        {"the way taken back behind two", true, way, claims({{"attack.spark", 3}, {"attack.crown", 3}})},
        {"all taken back but the crown", false, way, claims({{"attack.crown", 3}})},
        {"an odd tree as it is", true, claims({{"attack.crown", 5}}), claims({{"attack.crown", 5}})},
    };
    // Taking back is judged by neighbours: spark and crown hold each other, while the crown alone
    // has no claimed one left. The odd crown with 5 steps passes because it isn't more than before
    // and stood alone already.
    for (const auto& each : cases) EXPECT_EQ(CanBecome(tree, each.Held, each.Sent), each.IsGood) << each.Name;
}

}  // namespace
}  // namespace vorlan::accounts
