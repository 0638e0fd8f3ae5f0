/*
 * Opens chests for one Collector after another and counts those that hold nothing he still needs.
 * AllSculptures gives the tally of a new player, and what he finds is taken off it; once it is
 * empty, a new player with a new folder goes on. The number of opened chests runs on across
 * players.
 */
#include "programs/economy/WorthlessChests.h"

#include "programs/economy/Collector.h"
#include "services/accounts/Rules.h"

#include <algorithm>

namespace vorlan {

using namespace accounts;

// How many sculptures of each fighter lead to a star, the first one included.
static std::map<std::string, int> AllSculptures(const ServiceContent& content) {
    std::map<std::string, int> needed;
    for (const CatalogItem& item : content.Catalog) {
        if (!content.IsCharacter(item.ItemId)) continue;
        const auto& steps = content.For(BuildEnvironment::Production).Sculptures;
        // The first step of the default fighter is left out, as a Collector is given him at the
        // start. With steps of 10 and 20, he needs 20 and others 30.
        for (const auto& step : GetSculptureConfig(steps, content.Rarity(item.ItemId))->Prices)
            if (step.Level > 1 || item.ItemId != content.Rules.DefaultCharacter)
                needed["sculpture." + item.ItemId] += step.SculpturesRequired;
    }
    return needed;
}

int CountWorthlessChests(int chests, const std::filesystem::path& folder) {
    const ServiceContent content(VORLAN_CONTENT "/services");
    const auto& kinds = content.Stores.at("store.chests").Store;
    int worthless = 0;
    for (int opened = 0; opened < chests;) {
        std::filesystem::create_directories(folder);
        Collector collector(content, folder);
        auto needed = AllSculptures(content);
        for (; opened < chests && !needed.empty(); ++opened) {
            // The kinds take turns: with three of them, the fifth chest is of the second kind.
            const auto found = collector.BuyChest(kinds[size_t(opened) % kinds.size()]).GrantedItems;
            // Has to come before the tally changes, or a chest that brings the last sculptures of
            // a fighter would count as worthless.
            worthless += std::ranges::none_of(found, [&](const auto& item) { return needed.contains(item.ItemId); });
            for (const auto& item : found) {
                const auto left = needed.find(item.ItemId);
                if (left != needed.end() && (left->second -= item.Amount) <= 0) needed.erase(left);
                const std::string fighter = item.ItemId.substr(item.ItemId.find('.') + 1);
                collector.TryUnlock(fighter);
                // Goes on until the service refuses, so that the account keeps up with the tally.
                while (collector.TryRaiseStar(fighter)) {}
            }
        }
        std::filesystem::remove_all(folder);
    }
    return worthless;
}

}  // namespace vorlan
