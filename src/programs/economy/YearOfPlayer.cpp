/*
 * Plays one account through many days on a service of its own and notes what the player owns after
 * some of them. PlayYear makes the folder, lets PlayerOfYear play and deletes the folder again. A
 * day is split into sessions of matches, with chests opened and sculptures and silver spent around
 * them, and time passes only where the clock is advanced. Decisions rest on account, a copy of
 * what the service last told, so LookAtAccount has to follow whatever changes it before the next
 * decision.
 */
#include "programs/economy/YearOfPlayer.h"

#include "base/Files.h"
#include "services/accounts/Rules.h"
#include "services/accounts/ServicePlayer.h"

#include <algorithm>
#include <random>

namespace vorlan {
namespace {

using namespace accounts;
using namespace std::chrono_literals;

constexpr auto MatchLength = 210s;  // with the way into it and out again
constexpr std::string_view Sculpture = "sculpture.";

// Searches depth first and returns the first place whose type fits, a place itself before what is
// inside it. The pointer leads into the document and is good only as long as that lives.
const boost::json::value* FindComponent(const boost::json::value& place, std::string_view type) {
    if (place.is_array()) {
        for (const boost::json::value& each : place.get_array())
            if (const auto* found = FindComponent(each, type)) return found;
        return nullptr;
    }
    const boost::json::object& object = place.as_object();
    if (const auto* name = object.if_contains("type"); name && name->as_string() == type) return &place;
    for (const char* list : {"components", "children"}) {
        const boost::json::value* inner = object.if_contains(list);
        if (const auto* found = inner ? FindComponent(*inner, type) : nullptr) return found;
    }
    return nullptr;
}

// Some of what players earn is the game's to decide, and stands in its templates.
double SettingOf(const std::string& file, std::string_view component, std::string_view setting) {
    const JsonDocument document = ParseJson(file, ReadTextFile(VORLAN_CONTENT "/" + file).value_or(""));
    const boost::json::value* found = FindComponent(document.Root, component);
    if (!found) throw JsonError(file + ": there is no " + std::string(component));
    // The setting is a JSON pointer, such as "/characterLevels/experienceGainedAfterGame". A
    // missing one throws instead of counting as 0, so a renamed setting stops the run. The number
    // is copied out before the document goes.
    return found->at_pointer(setting).to_number<double>();
}

class PlayerOfYear {
public:
    PlayerOfYear(const KindOfPlayer& kind, int seed, const std::filesystem::path& folder)
        : kind(kind),
          random(unsigned(seed)),
          accounts({.Database = (folder / "accounts.sqlite").string(),
                       .Content = VORLAN_CONTENT "/services",
                       .IsForOnePlayer = true},
              clock),
          content(VORLAN_CONTENT "/services"),
          player(ServicePlayer::LogIn(accounts, "player of a whole year")) {
        player.Function<GrantCharacterFromTutorialResult>("GrantCharacterFromTutorial",
            GrantCharacterFromTutorialRequest{{}, content.Rules.DefaultCharacter, "main"});
        for (const std::string& chest : content.Rules.TutorialChests)
            player.Function<OpenContainerResult>(
                "OpenTutorialContainer", OpenTutorialContainerRequest{{}, chest, "main"});
    }

    YearResult Play(int days) {
        for (today = 0; today < days; ++today) {
            PlayDay();
            // today counts from 0, so these are the days 1, 7, 30 and 90 and the last one.
            if (today == 0 || today == 6 || today == 29 || today == 89 || today == days - 1) Remember();
        }
        return result;
    }

private:
    // The remainder is 0 to 99, so 0 percent never happens and 100 always does. Each call moves
    // the generator on, so one more draw anywhere changes everything that comes after it for the
    // same seed.
    bool Happens(int percent) { return int(random() % 100) < percent; }

    void PlayDay() {
        const auto begin = clock.Now();
        player.Function<IncrementCoinsRequestResult>("IncrementVorlanCoins", IncrementCoinsRequest{giftOfTheDay});
        for (int session = 0; session < kind.Sessions; ++session) {
            // A match still begins if more than half of it fits. With 60 minutes in 3 sessions,
            // each has 1200 seconds: the sixth match begins after 1050 and ends at 1260, and no
            // seventh follows.
            const auto end = clock.Now() + std::chrono::minutes(kind.MinutesADay) / kind.Sessions;
            LookAtAccount();
            OpenChests();
            while (clock.Now() + MatchLength / 2 < end) PlayMatch();
            LookAtAccount();
            OpenChests();
            // Sculptures go first, because a fighter whom they unlock needn't be bought with
            // silver any more.
            SpendSculptures();
            SpendSilver();
            // The pause lets chests in their slots run on. With three sessions there are two
            // pauses of four hours, and none after the last.
            if (session + 1 < kind.Sessions) clock.Advance(std::chrono::hours(12) / kind.Sessions);
        }
        // Fills up the day, so that the next one begins exactly 24 hours after this one did. Play
        // and pauses together have to stay below that.
        clock.Advance(24h - (clock.Now() - begin));
    }

    void LookAtAccount() {
        account = player.Function<GetUserInventoryAndCharactersResult>(
            "GetUserInventory", GetUserInventoryAndCharactersRequest{});
        // try_emplace keeps the first day on which a fighter was seen, however often this is
        // called.
        for (const CharacterUserInventoryResult& fighter : account.Characters)
            result.FighterOnDay.try_emplace(fighter.CharacterType, today);
    }
    // What the last LookAtAccount saw, not what the service has at this moment.
    int Silver() { return account.VirtualCurrency.at(SilverCoins); }
    int Amount(const std::string& item) const {
        const auto found = std::ranges::find(account.Inventory, item, &ItemInstance::ItemId);
        return found == account.Inventory.end() ? 0 : found->RemainingUses.value_or(1);
    }
    // The pointer leads into account and is void after the next LookAtAccount, which replaces the
    // whole of it.
    const CharacterUserInventoryResult* Fighter(const std::string& item) const {
        const auto found = std::ranges::find(account.Characters, item, &CharacterUserInventoryResult::CharacterType);
        return found == account.Characters.end() ? nullptr : &*found;
    }
    static CharacterTitleDataLevel LevelOf(const CharacterUserInventoryResult& fighter) {
        return ParseRecord<CharacterTitleDataLevel>(
            "level", fighter.CharacterTitleData.Data.at("CharacterLevel").Value);
    }

    // Everybody has a favourite, whom he plays in two matches of three.
    void PlayMatch() {
        // Time passes first, so that OpenChests at the end finds what ran out during the match.
        clock.Advance(MatchLength);
        ++result.Matches;
        const bool hasWon = Happens(50);
        accounts.NoteMatch(player.Id);  // there is no room that could tell of it
        player.Function<GrantItemsAfterMatchResult>(
            "GrantItemsAfterMatch", GrantItemsAfterMatchRequest{{}, "main", {.Won = hasWon}});
        // The favourite is the first fighter, and he can also be drawn among the others: with four
        // fighters he plays about 75 matches of 100. There has to be at least one, which the
        // constructor sees to.
        const size_t chosen = Happens(67) ? 0 : random() % account.Characters.size();
        CharacterUserInventoryResult& fighter = account.Characters[chosen];
        CharacterTitleDataLevel level = LevelOf(fighter);
        // If a match brought 100 and moreForWin were 0.5, a win would give 150 and a loss 100.
        level.TotalExperience += int(experienceOfMatch * (hasWon ? 1 + moreForWin : 1));
        const std::string text = ToJsonText(level);
        // The copy has to change as well, since the account isn't fetched between matches.
        // Otherwise the next match with this fighter would send a total without this one.
        fighter.CharacterTitleData.Data["CharacterLevel"].Value = text;
        player.Call(UpdateCharacterDataRequest{fighter.CharacterTitleData.CharacterId, {{"CharacterLevel", text}}});
        OpenChests();
    }

    // Opens the chests whose time is up and then starts at most one timer, and none while another
    // is running. The slots are fetched afresh here, as account doesn't hold them.
    void OpenChests() {
        const auto data = player.Call(GetUserReadOnlyDataRequest{player.Id}).Data;
        const auto found = data.find("General");
        PlayerTitleReadOnlyDataGeneral general;
        if (found != data.end()) general = ParseRecord<PlayerTitleReadOnlyDataGeneral>("slots", found->second.Value);
        bool isAnyRunning = false;
        for (const auto& slot : general.ChestSlots) {
            const auto end = ParseTime(slot.EndTime);
            // A chest opened here keeps its EndTime in this copy, so the second loop doesn't take
            // it for one that waits.
            if (end && *end <= clock.Now())
                player.Function<OpenContainerInSlotResult>(
                    "OpenContainerInSlot", OpenContainerRequest{{}, slot.ItemInstanceId, "main"});
            isAnyRunning |= end && *end > clock.Now();
        }
        // The exchange happens only for a waiting chest. The first one finds false and leaves true
        // behind, so the others stay as they are.
        for (const auto& slot : general.ChestSlots)
            if (slot.EndTime.empty() && !std::exchange(isAnyRunning, true))
                player.Function<StartTimerForChestInSlotResult>(
                    "StartTimerForChestInSlot", StartTimerForChestInSlotRequest{"main", slot.ItemInstanceId});
    }

    void SpendSculptures() {
        // Walks over a copy, because LookAtAccount replaces the inventory in the middle of the
        // loop.
        for (const ItemInstance& item : std::vector(account.Inventory)) {
            if (!item.ItemId.starts_with(Sculpture)) continue;
            const std::string fighter = item.ItemId.substr(Sculpture.size());
            bool hasRisen = true;
            // Asks anew each time whether he is owned, so one stack can unlock a fighter and then
            // raise him. Enough for the unlocking and two stars means four requests, of which the
            // last is refused and ends the loop.
            while (hasRisen) {
                const auto* owned = Fighter(fighter);
                hasRisen = owned
                               ? player
                                     .Function<CharacterStarLevelUpResult>("CharacterStarLevelUp",
                                         CharacterStarLevelUpRequest{{}, owned->CharacterTitleData.CharacterId, "main"})
                                     .Success
                               : player
                                     .Function<CharacterStarLevelUpResult>(
                                         "UnlockCharacter", UnlockCharacterRequest{{{}, "", "main"}, fighter, fighter})
                                     .Success;
                // Without this, Fighter wouldn't find somebody just unlocked, and he would be
                // unlocked again instead of raised.
                if (hasRisen) LookAtAccount();
            }
        }
    }

    // The next fighter, on the way that costs the least. But whoever still has to save for him is tempted by what he can have
    // now: every third time by the dearest chest that he can pay.
    void SpendSilver() {
        const auto next = NextFighter();
        if (next && Silver() >= next->Price) Buy(*next);
        const auto& chests = content.Stores.at("store.chests").Store;
        // Drawn once, before prices are looked at, so an empty purse doesn't change how many draws
        // a session takes.
        const bool isTempted = Happens(33);
        // Going backwards finds the dearest first only because the store is taken to list its
        // chests by rising price.
        for (auto chest = chests.rbegin(); isTempted && chest != chests.rend(); ++chest) {
            const int price = int(chest->VirtualCurrencyPrices.at(SilverCoins));
            if (Silver() < price) continue;
            BuyChest(*chest, price);
            break;
        }
        // With somebody left to buy, levels may use half of the silver: of 1000, 500 stay. The
        // limit is set once, so all fighters share that half. With nobody left to buy it is 0.
        const int saved = next ? Silver() / 2 : 0;
        // Passes an index and not a reference, as LevelUp fetches the account again and replaces
        // the list.
        for (size_t i = 0; i < account.Characters.size(); ++i) LevelUp(i, saved);
    }

    struct Purchase {
        const char* Store;
        std::string Item;
        int Price;
    };
    // Finds the cheapest fighter for silver who isn't owned yet, then looks for a pack of his
    // sculptures that leads to him for less. Nothing comes back if no such fighter is left. For a
    // pack the price is that of one pack, so he is saved for pack by pack.
    std::optional<Purchase> NextFighter() {
        std::optional<Purchase> cheapest;
        int least = 0;
        for (const StoreItem& item : content.Stores.at("store.characters").Store) {
            const auto price = item.VirtualCurrencyPrices.find(SilverCoins);
            if (price == item.VirtualCurrencyPrices.end() || Fighter(item.ItemId)) continue;
            if (cheapest && int(price->second) >= least) continue;
            least = int(price->second);
            cheapest = Purchase{"store.characters", item.ItemId, least};
        }
        if (!cheapest) return std::nullopt;
        const std::string sculpture = std::string(Sculpture) + cheapest->Item;
        for (const StoreItem& item : content.Stores.at("store.sales").Store) {
            const auto& bundle = content.FindItem(item.ItemId)->Bundle;
            if (item.ItemId.ends_with(".sale") || !bundle || bundle->BundledItems.front() != sculpture) continue;
            // What is owned already counts, and packs are rounded up. With 40 needed, 5 owned and
            // 10 in a pack, (35 + 9) / 10 makes 4 packs; at 500 each they beat a fighter for 2500.
            const int needed = FirstStar(cheapest->Item) - Amount(sculpture), size = int(bundle->BundledItems.size());
            const int price = int(item.VirtualCurrencyPrices.at(SilverCoins));
            if (price * ((needed + size - 1) / size) < least) return Purchase{"store.sales", item.ItemId, price};
        }
        return cheapest;
    }
    int FirstStar(const std::string& fighter) const {
        const auto& steps = content.For(BuildEnvironment::Production).Sculptures;
        return GetSculpturePrice(*GetSculptureConfig(steps, content.Rarity(fighter)), 1)->SculpturesRequired;
    }
    void Buy(const Purchase& next) {
        player.Call(PurchaseItemRequest{"main", next.Store, next.Item, SilverCoins, next.Price});
        player.Function<MigrateCharactersResult>("MigrateCharacters", MigrateCharactersRequest{"main"});
        LookAtAccount();
        // The pack just bought may have brought the last sculptures that he lacked.
        SpendSculptures();
    }
    void BuyChest(const StoreItem& chest, int price) {
        const auto bought = player.Call(PurchaseItemRequest{"main", "store.chests", chest.ItemId, SilverCoins, price});
        player.Function<OpenContainerResult>(
            "OpenContainer", OpenContainerRequest{{}, bought.Items.front().ItemInstanceId, "main"});
        ++result.ChestsBought;
        LookAtAccount();
        SpendSculptures();
    }
    // Raises one fighter until there is no further level, his experience doesn't suffice or the
    // silver would fall below saved. With 1000 silver and 500 saved, a level for 300 leaves 700;
    // another for 300 would leave 400 and isn't bought.
    void LevelUp(size_t fighter, int saved) {
        const auto& levels = content.For(BuildEnvironment::Production).Levels;
        while (true) {
            const CharacterTitleDataLevel level = LevelOf(account.Characters[fighter]);
            const auto* next = GetLevelUpConfig(levels, level.Level + 1);
            if (!next || !CanLevelUp(level, levels) || Silver() - next->Price < saved) return;
            player.Function<CharacterLevelUpResult>("CharacterLevelUp",
                CharacterLevelUpRequest{{}, account.Characters[fighter].CharacterTitleData.CharacterId, {}});
            // The loop reads level and silver from account, so without this it would decide by the
            // old ones.
            LookAtAccount();
        }
    }

    void Remember() {
        LookAtAccount();
        // Days count from 1 in the result, so the first day is stored under 1.
        Possessions& now = result.AfterDays[today + 1];
        now = {.Fighters = int(account.Characters.size()),
            .Silver = Silver(),
            .VorlanCoins = account.VirtualCurrency.at(VorlanCoins)};
        for (const CharacterUserInventoryResult& fighter : account.Characters) {
            const CharacterTitleDataLevel level = LevelOf(fighter);
            now.Stars += level.Stars;
            now.HighestLevel = std::max(now.HighestLevel, level.Level);
        }
    }

    // Static, because it is called while the object is still being made.
    static double Learning(std::string_view setting) {
        return SettingOf("app/Vorlan.template.json", "PlayerLevelingManager", setting);
    }
    const double experienceOfMatch = Learning("/characterLevels/experienceGainedAfterGame");
    const double moreForWin = Learning("/characterLevels/lossWinExperienceIncrementer/1");
    const int32_t giftOfTheDay =
        int32_t(SettingOf("menu/Gift.template.json", "StoreItemFreeReward", "/amountOfGemsAsReward"));

    const KindOfPlayer kind;
    std::minstd_rand random;
    // Members are made in the order in which they stand here. The service is given the clock and
    // the player logs in to the service, so this order has to stay.
    Clock clock;
    Accounts accounts;
    // Read from the same folder as the service's own content, so that the prices sent with
    // purchases are those that it knows.
    const ServiceContent content;
    ServicePlayer player;
    GetUserInventoryAndCharactersResult account;
    YearResult result;
    int today = 0;
};

}  // namespace

YearResult PlayYear(const KindOfPlayer& kind, int seed, int days, const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    // The player is a temporary and gone after this line, so his database is closed before the
    // folder is deleted. If he throws, the folder stays.
    YearResult result = PlayerOfYear(kind, seed, folder).Play(days);
    std::filesystem::remove_all(folder);
    return result;
}

}  // namespace vorlan
