#include "services/accounts/Characters.h"
#include "services/accounts/Chests.h"
#include "services/accounts/Holdings.h"
#include "services/accounts/Operations.h"
#include "services/accounts/Players.h"

#include <algorithm>

namespace vorlan::accounts {

static GetUserInventoryResult GetUserInventory(Transaction& call, const GetUserInventoryRequest&) {
    return {Inventory(call, call.Player), Balances(call)};
}

static GetUserInventoryAndCharactersResult GetUserInventoryAndCharacters(
    Transaction& call, const GetUserInventoryAndCharactersRequest& request) {
    GetUserInventoryAndCharactersResult result;
    result.PlayFabId = OrSelf(call, request.PlayFabId);
    result.Inventory = Inventory(call, result.PlayFabId);
    for (const CharacterResult& character : CharactersOf(call, result.PlayFabId))
        result.Characters.push_back(
            {character.CharacterName, character.CharacterType, DataOf(call, character.CharacterId)});
    if (result.PlayFabId == call.Player) result.VirtualCurrency = Balances(call);
    result.Success = true;
    return result;
}

// Devices keep what they have no answer for, and may send it again when the service has long forgotten what it answered.
static bool IsPaid(Transaction& call, const std::string& currency) {
    return call.Db
        .One<int64_t>("SELECT amount FROM ledger WHERE player = :1 AND request = :2 AND what = :3", call.Player,
            call.RequestId, currency)
        .has_value();
}

static IncrementCoinsRequestResult Increment(Transaction& call, const std::string& currency, int32_t amount) {
    const CoinLimit& limit = call.Content.Rules.CoinLimits.at(currency);
    IncrementCoinsRequestResult result;
    if (IsPaid(call, currency)) {
        result.TotalAmount = Balance(call, currency);
        result.Success = true;
        return result;
    }
    result.TotalAmount = -1;  // clients keep this as what is still to be added
    const auto row = call.Db.One<int64_t>("SELECT amount FROM coin_grant WHERE player = :1 AND code = :2 AND day = :3",
        call.Player, currency, call.Day());
    const int32_t least = limit.PerCall / 25;  // that a payment counts for, since the ledger keeps each for good
    const int64_t today = (row ? std::get<0>(*row) : 0) + std::max(amount, least);
    if (amount < 0 || amount > limit.PerCall || today > limit.PerDay) {
        result.Message = "That is more than a player may earn";
        return result;
    }
    call.Db.Do(
        "INSERT INTO coin_grant (player, code, day, amount) VALUES (:1, :2, :3, :4) "
        "ON CONFLICT (player, code) DO UPDATE SET day = excluded.day, amount = excluded.amount",
        call.Player, currency, call.Day(), today);
    Earn(call, currency, amount);
    result.TotalAmount = Balance(call, currency);
    result.Success = true;
    return result;
}

static IncrementCoinsRequestResult IncrementSilverCoins(Transaction& call, const IncrementCoinsRequest& request) {
    return Increment(call, SilverCoins, request.Amount);
}
static IncrementCoinsRequestResult IncrementVorlanCoins(Transaction& call, const IncrementCoinsRequest& request) {
    return Increment(call, VorlanCoins, request.Amount);
}

// Clients copy both balances, also from a refusal.
static ConvertPremiumToFreemiumCoinsResult ConvertPremiumToFreemiumCoins(
    Transaction& call, const ConvertPremiumToFreemiumCoinsRequest& request) {
    ConvertPremiumToFreemiumCoinsResult result;
    result.Success = request.AmountToConvert > 0 && TryPay(call, VorlanCoins, request.AmountToConvert);
    if (result.Success)
        Earn(call, SilverCoins, int64_t(request.AmountToConvert) * call.Config().Store.CoinsPerGemRatio);
    else result.Message = "There are too few coins";
    result.PremiumCurrencyAfterConvert = Balance(call, VorlanCoins);
    result.FreemiumCurrencyAfterConvert = Balance(call, SilverCoins);
    return result;
}

// What is earned by playing. The client uploads its progress only afterwards, so the service's own count of matches
// decides.
static GrantItemRequestResult GrantItems(Transaction& call, const GrantItemRequest& request) {
    GrantItemRequestResult result;
    const auto row = call.Db.One<int64_t, int64_t>("SELECT matches, wins FROM reward WHERE player = :1", call.Player);
    const auto [matches, wins] = row.value_or(std::tuple(0, 0));
    for (const std::string& id : request.ItemIds) {
        const auto& content = call.Config().UnlockableContent.Content;
        const auto goal = std::ranges::find(content, id, &UnlockableItem::ItemId);
        const CatalogItem* item = call.Content.FindItem(id);
        if (goal == content.end() || !item) continue;
        if (!Owns(call, id)) {
            const int64_t reached = goal->UnlockType == UnlockableItemType::MatchesPlayed ? matches
                                    : goal->UnlockType == UnlockableItemType::MatchesWon  ? wins
                                                                                          : 0;
            const bool isReady =
                std::ranges::all_of(goal->Requires, [&](const std::string& needed) { return Owns(call, needed); });
            if (!isReady || reached < goal->Value) continue;
            Grant(call, *item);
        }
        result.GrantedItemIds.push_back(id);
    }
    result.Success = true;
    return result;
}

static bool TryRevoke(Transaction& call, const RevokeInventoryItemRequest& request) {
    if (!request.PlayFabId.empty() && request.PlayFabId != call.Player) return false;
    const auto row = call.Db.One<std::string, int64_t>(
        "SELECT item, uses FROM item WHERE player = :1 AND id = :2", call.Player, request.ItemInstanceId);
    if (!row) return false;
    const auto& [item, uses] = *row;
    FreeSlotOf(call, request.ItemInstanceId);
    return uses > 0 ? TryTake(call, item, uses)
                    : TryTakeInstance(call, {.ItemId = item, .ItemInstanceId = request.ItemInstanceId});
}

static RevokeInventoryItemResult RevokeInventoryItem(Transaction& call, const RevokeInventoryItemRequest& request) {
    RevokeInventoryItemResult result;
    result.Success = TryRevoke(call, request);
    if (!result.Success) result.Message = "The player doesn't own that";
    return result;
}

static RevokeInventoryItemsResult RevokeInventoryItems(Transaction& call, const RevokeInventoryItemsRequest& request) {
    RevokeInventoryItemsResult result;
    for (const RevokeInventoryItemRequest& item : request.Items)
        if (!TryRevoke(call, item)) result.Errors.push_back({"The player doesn't own that", item});
    result.Success = true;
    return result;
}

void AddInventoryOperations(Operations& operations) {
    operations.Add(GetUserInventory);
    operations.AddFunction("GetUserInventory", GetUserInventoryAndCharacters);
    operations.AddFunction("IncrementSilverCoins", IncrementSilverCoins);
    operations.AddFunction("IncrementVorlanCoins", IncrementVorlanCoins);
    operations.AddFunction("ConvertPremiumToFreemiumCoins", ConvertPremiumToFreemiumCoins);
    operations.AddFunction("GrantItems", GrantItems);
    operations.AddFunction("RevokeInventoryItem", RevokeInventoryItem);
    operations.AddFunction("RevokeInventoryItems", RevokeInventoryItems);
}

}  // namespace vorlan::accounts
