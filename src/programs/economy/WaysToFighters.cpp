/*
 * Measures what new fighters cost in silver on several ways, as a share of their price in the
 * store for fighters. For the two stores that sell sculptures this is worked out from their
 * prices. For chests it is played: Collect lets a new Collector buy one kind until seven fighters
 * are unlocked, and MeasureWays takes the average over the players.
 */
#include "programs/economy/WaysToFighters.h"

#include "programs/economy/Collector.h"
#include "services/accounts/Rules.h"

#include <algorithm>
#include <limits>

namespace vorlan {

using namespace accounts;

// 0 if he isn't sold there or has no price in silver. SculpturesOf then leaves him out, as it
// divides by this.
static int FighterPrice(const ServiceContent& content, const std::string& fighter) {
    const auto& store = content.Stores.at("store.characters").Store;
    const auto found = std::ranges::find(store, fighter, &StoreItem::ItemId);
    return found == store.end() ? 0 : PriceOf(*found);
}

// The cheapest fighter of a store that sells sculptures. What is on sale doesn't count.
static double SculpturesOf(const ServiceContent& content, const char* storeId) {
    double least = std::numeric_limits<double>::max();
    for (const StoreItem& item : content.Stores.at(storeId).Store) {
        const CatalogItem& sold = *content.FindItem(item.ItemId);
        // What isn't a bundle counts as a bundle of itself. The first part then tells whose
        // sculptures they are.
        const std::vector<std::string> parts = sold.Bundle ? sold.Bundle->BundledItems : std::vector{item.ItemId};
        constexpr std::string_view Sculpture = "sculpture.";
        if (parts.empty() || !parts.front().starts_with(Sculpture) || item.ItemId.ends_with(".sale")) continue;
        const std::string fighter = parts.front().substr(Sculpture.size());
        const auto& steps = content.For(BuildEnvironment::Production).Sculptures;
        const int needed =
            GetSculpturePrice(*GetSculptureConfig(steps, content.Rarity(fighter)), 1)->SculpturesRequired;
        // Ten sculptures for 500, with 40 needed for a fighter who costs 4000, give 500 * 40 / 10
        // / 4000 = 0.5. Packs aren't rounded up here.
        if (const int asked = FighterPrice(content, fighter))
            least = std::min(least, double(PriceOf(item)) * needed / double(parts.size()) / asked);
    }
    return least;
}

// Buys one kind of chest until there are seven new fighters.
static WayToFighters Collect(
    const ServiceContent& content, const StoreItem& chest, const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    Collector collector(content, folder);
    WayToFighters way;
    int worth = 0, fighters = 0;
    while (fighters < 7) {
        for (const auto& item : collector.BuyChest(chest).GrantedItems) {
            // "sculpture.character.thor" becomes "character.thor"; an id without a dot stays
            // whole.
            const std::string fighter = item.ItemId.substr(item.ItemId.find('.') + 1);
            if (!collector.TryUnlock(fighter)) continue;
            worth += FighterPrice(content, fighter);
            // Overwritten with each new fighter, so the seventh has the last word and the third is
            // copied on the way. If 9000 were spent on fighters worth 6000, this is 1.5.
            way.FirstSeven = double(collector.Spent()) / worth;
            if (++fighters == 3) way.FirstThree = way.FirstSeven;
        }
    }
    return way;
}

std::vector<WayToFighters> MeasureWays(int players, const std::filesystem::path& folder) {
    const ServiceContent content(VORLAN_CONTENT "/services");
    std::vector<WayToFighters> ways;
    for (const auto& [name, store] : {std::pair("TODAY", "store.daily"), {"OFFERS", "store.sales"}}) {
        const double cost = SculpturesOf(content, store);
        // There is no luck in these stores, so three and seven fighters cost the same share.
        ways.push_back({name, cost, cost});
    }
    for (const StoreItem& chest : content.Stores.at("store.chests").Store) {
        WayToFighters middle{content.FindItem(chest.ItemId)->DisplayName};
        for (int i = 0; i < players; ++i) {
            const WayToFighters one = Collect(content, chest, folder / std::to_string(i));
            middle.FirstThree += one.FirstThree / players;
            middle.FirstSeven += one.FirstSeven / players;
            // The Collector is gone by now and its database closed. The whole folder goes, not
            // just this player's, and Collect makes it again.
            std::filesystem::remove_all(folder);
        }
        ways.push_back(middle);
    }
    return ways;
}

}  // namespace vorlan
