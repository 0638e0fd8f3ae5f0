/*
 * Runs an account service of its own on a SQLite file in the given folder, with one player whose
 * silver is set to a fixed sum. What he spends is then read off as what is missing from that sum.
 * The constructor has to log in before it can grant the first fighter and set the silver, and
 * fighters remembers the ids that raising a star needs.
 */
#include "programs/economy/Collector.h"

#include "services/accounts/Database.h"

namespace vorlan {

using namespace accounts;

// Fits an int, so that Spent can subtract in ints.
static constexpr int Rich = 1'000'000'000;

int PriceOf(const StoreItem& item) {
    const auto price = item.VirtualCurrencyPrices.find(SilverCoins);
    return price == item.VirtualCurrencyPrices.end() ? 0 : int(price->second);
}

Collector::Collector(const ServiceContent& content, const std::filesystem::path& folder)
    : accounts({.Database = (folder / "accounts.sqlite").string(),
                   .Content = VORLAN_CONTENT "/services",
                   .IsForOnePlayer = true},
          clock),
      player(ServicePlayer::LogIn(accounts, "collector")) {
    const std::string& first = content.Rules.DefaultCharacter;
    fighters[first] = player
                          .Function<GrantCharacterFromTutorialResult>(
                              "GrantCharacterFromTutorial", GrantCharacterFromTutorialRequest{{}, first, "main"})
                          .GrantedCharacter.CharacterId;
    // Writes to the service's database file directly. UPDATE changes only rows that exist, so it
    // comes after the login and the first fighter.
    Database((folder / "accounts.sqlite").string()).Write([](Sql& sql) {
        sql.Do("UPDATE balance SET amount = :1 WHERE code = :2", Rich, std::string(SilverCoins));
        return true;
    });
}

OpenContainerResult Collector::BuyChest(const StoreItem& chest) {
    const auto bought =
        player.Call(PurchaseItemRequest{"main", "store.chests", chest.ItemId, SilverCoins, PriceOf(chest)});
    return player.Function<OpenContainerResult>(
        "OpenContainer", OpenContainerRequest{{}, bought.Items.front().ItemInstanceId, "main"});
}

bool Collector::TryUnlock(const std::string& fighter) {
    // Who is owned already gives false without a request, so callers can count each true as a new
    // fighter.
    if (fighters.contains(fighter)) return false;
    const auto result = player.Function<CharacterStarLevelUpResult>(
        "UnlockCharacter", UnlockCharacterRequest{{{}, "", "main"}, fighter, fighter});
    if (result.Success) fighters[fighter] = result.CharacterData.CharacterId;
    return result.Success;
}

bool Collector::TryRaiseStar(const std::string& fighter) {
    const auto owned = fighters.find(fighter);
    return owned != fighters.end() && player
                                          .Function<CharacterStarLevelUpResult>("CharacterStarLevelUp",
                                              CharacterStarLevelUpRequest{{}, owned->second, "main"})
                                          .Success;
}

// Silver that he gained on the way would be taken off: a balance of 999'999'000 means 1000 spent.
int Collector::Spent() { return Rich - player.Balance(SilverCoins); }

}  // namespace vorlan
