#include "services/accounts/Holdings.h"

#include "base/Log.h"
#include "services/accounts/Secrets.h"

#include <algorithm>
#include <limits>

namespace vorlan::accounts {
namespace {

constexpr int64_t Most = std::numeric_limits<int32_t>::max();  // all that clients can read
constexpr size_t LongestLog = 20;                              // lines

}  // namespace

static void WriteLedger(Transaction& call, const std::string& what, int64_t amount) {
    if (amount == 0) return;
    call.Db.Do(
        "INSERT INTO ledger (player, change, what, amount, reason, request, at) VALUES (:1, :2, :3, :4, :5, :6, :7) "
        "ON CONFLICT (player, change, what) DO UPDATE SET amount = ledger.amount + excluded.amount",
        call.Player, call.Change, what, amount, call.Reason, call.RequestId, call.Milliseconds());
    if (call.Log.size() < LongestLog) call.Log.push_back(Format("{0}: {1}", {what, amount}));
}

static ItemInstance ToInstance(const std::string& id, const std::string& item, int64_t uses) {
    ItemInstance instance{.ItemId = item, .ItemInstanceId = id};
    if (uses > 0) instance.RemainingUses = int32_t(uses);
    return instance;
}

// Chests say that they stack, or a store would sell only one; but each has a slot and a lock of its own.
static bool Merges(const ServiceContent& content, const CatalogItem& item) {
    return item.IsStackable && !content.IsChest(item);
}

static ItemInstance Put(Transaction& call, const CatalogItem& item, int64_t amount) {
    const bool merges = Merges(call.Content, item);
    const auto held = call.Db.One<std::string, int64_t>(
        "SELECT id, uses FROM item WHERE player = :1 AND item = :2 AND uses > 0", call.Player, item.ItemId);
    if (held && merges) {
        const auto& [id, uses] = *held;
        const int64_t added = std::min(amount, Most - uses);
        call.Db.Do("UPDATE item SET uses = uses + :1 WHERE player = :2 AND id = :3", added, call.Player, id);
        WriteLedger(call, item.ItemId, added);
        return ToInstance(id, item.ItemId, uses + added);
    }
    const std::string id = RandomText().substr(0, 16);
    const int64_t uses = merges ? amount : -1;
    call.Db.Do("INSERT INTO item (player, id, item, uses) VALUES (:1, :2, :3, :4)", call.Player, id, item.ItemId, uses);
    WriteLedger(call, item.ItemId, merges ? amount : 1);
    return ToInstance(id, item.ItemId, uses);
}

int32_t Balance(Transaction& call, const std::string& currency) {
    const auto row =
        call.Db.One<int64_t>("SELECT amount FROM balance WHERE player = :1 AND code = :2", call.Player, currency);
    return row ? int32_t(std::get<0>(*row)) : 0;
}

std::map<std::string, int32_t> Balances(Transaction& call) {
    std::map<std::string, int32_t> balances;
    for (const auto& [code, start] : call.Content.Rules.StartingBalances) balances[code] = 0;
    call.Db.Each<std::string, int64_t>(
        "SELECT code, amount FROM balance WHERE player = :1",
        [&](const std::string& code, int64_t amount) { balances[code] = int32_t(amount); }, call.Player);
    return balances;
}

bool TryPay(Transaction& call, const std::string& currency, int64_t amount) {
    if (amount == 0) return true;
    const bool isPaid =
        call.Db.Do("UPDATE balance SET amount = amount - :1 WHERE player = :2 AND code = :3 AND amount >= :4", amount,
            call.Player, currency, amount) == 1;
    if (isPaid) WriteLedger(call, currency, -amount);
    return isPaid;
}

void Earn(Transaction& call, const std::string& currency, int64_t amount) {
    const int64_t added = std::min(amount, Most - Balance(call, currency));
    call.Db.Do(
        "INSERT INTO balance (player, code, amount) VALUES (:1, :2, :3) "
        "ON CONFLICT (player, code) DO UPDATE SET amount = balance.amount + excluded.amount",
        call.Player, currency, added);
    WriteLedger(call, currency, added);
}

int64_t AmountOf(Transaction& call, const std::string& itemId) {
    const auto row = call.Db.One<int64_t>(
        "SELECT COALESCE(SUM(ABS(uses)), 0) FROM item WHERE player = :1 AND item = :2", call.Player, itemId);
    return std::get<0>(*row);
}

std::vector<ItemInstance> Inventory(Transaction& call, const std::string& player) {
    std::vector<ItemInstance> instances;
    call.Db.Each<std::string, std::string, int64_t>(
        "SELECT id, item, uses FROM item WHERE player = :1 ORDER BY item, id",
        [&](const std::string& id, const std::string& item, int64_t uses) {
            instances.push_back(ToInstance(id, item, uses));
        },
        player);
    return instances;
}

std::vector<ItemInstance> Grant(Transaction& call, const CatalogItem& item, int64_t amount) {
    std::vector<ItemInstance> granted;
    if (!item.Bundle) {
        const int64_t instances = Merges(call.Content, item) ? 1 : amount;
        for (int64_t i = 0; i < instances; ++i) granted.push_back(Put(call, item, amount));
        return granted;
    }
    for (int64_t i = 0; i < amount; ++i) {
        for (const auto& [code, coins] : item.Bundle->BundledVirtualCurrencies) Earn(call, code, coins);
        for (const std::string& id : item.Bundle->BundledItems) {
            const CatalogItem* content = call.Content.FindItem(id);
            if (!content || (!content->IsStackable && Owns(call, id))) continue;
            const ItemInstance instance = Put(call, *content, 1);
            granted.insert(call.Content.IsChest(*content) ? granted.begin() : granted.end(), instance);
        }
    }
    return granted;
}

bool TryTake(Transaction& call, const std::string& itemId, int64_t amount) {
    if (amount == 0) return true;
    const auto held = call.Db.One<std::string, int64_t>(
        "SELECT id, uses FROM item WHERE player = :1 AND item = :2 AND uses >= :3", call.Player, itemId, amount);
    if (!held) return false;
    const auto& [id, uses] = *held;
    if (uses == amount) call.Db.Do("DELETE FROM item WHERE player = :1 AND id = :2", call.Player, id);
    else call.Db.Do("UPDATE item SET uses = uses - :1 WHERE player = :2 AND id = :3", amount, call.Player, id);
    WriteLedger(call, itemId, -amount);
    return true;
}

bool TryTakeInstance(Transaction& call, const ItemInstance& instance) {
    if (instance.RemainingUses) return TryTake(call, instance.ItemId, 1);
    const bool isTaken =
        call.Db.Do("DELETE FROM item WHERE player = :1 AND id = :2", call.Player, instance.ItemInstanceId) == 1;
    if (isTaken) WriteLedger(call, instance.ItemId, -1);
    return isTaken;
}

}  // namespace vorlan::accounts
