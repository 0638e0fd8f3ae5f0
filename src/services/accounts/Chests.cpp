/*
 * Draws the contents of chests from weighted result tables, grants them, and runs the slots where
 * chests wait to be unlocked. A chest is an item instance of the player; a slot in his general
 * data names it by instance id and holds the time when it may be opened. PutChestInSlot,
 * StartTimerForChestInSlot and OpenContainerInSlot take it through in that order, and each works
 * on a copy of the general data that must be written back. OpenContainer serves chests outside the
 * slots, and tutorial chests need no instance. Draws avoid sculptures that the player has enough
 * of, as long as something else is left.
 */
#include "services/accounts/Chests.h"

#include "services/accounts/Characters.h"
#include "services/accounts/Holdings.h"
#include "services/accounts/Operations.h"
#include "services/accounts/PlayerData.h"
#include "services/accounts/Rules.h"

#include <algorithm>
#include <set>

namespace vorlan::accounts {
namespace {

using Slot = PlayerTitleReadOnlyDataGeneralChestSlot;

}  // namespace

// For all stars to come of the fighter that a sculpture belongs to. None for other items.
static std::optional<int64_t> SculpturesNeeded(Transaction& call, const std::string& itemId) {
    constexpr std::string_view prefix = "sculpture.";
    if (!itemId.starts_with(prefix)) return std::nullopt;
    // What follows the prefix is used as the fighter's item id: "sculpture.character.Mage" belongs
    // to "character.Mage".
    const std::string character = itemId.substr(prefix.size());
    const auto* sculptures = GetSculptureConfig(call.Config().Sculptures, call.Content.Rarity(character));
    if (!sculptures) return std::nullopt;
    const auto owned = FindCharacterOfType(call, character);
    // A fighter that the player doesn't own counts as one with no stars, so all of them are still
    // to come.
    return SculpturesToCome(*sculptures, owned ? owned->Level.Stars : 0);
}

// An item that is no sculpture gives an empty optional, which doesn't equal 0, and so the answer
// is false. Sculptures that the player already holds aren't counted here, unlike in
// WorthlessItems.
bool IsSculptureTooMany(Transaction& call, const std::string& itemId) { return SculpturesNeeded(call, itemId) == 0; }

// What brings the player nothing any more: he has enough for all stars to come.
static std::set<std::string> WorthlessItems(Transaction& call) {
    // Goes through the whole catalogue and looks up the fighter for sculptures, so callers work it
    // out once and hand the set down. With 30 needed, a player who holds 30 has the item in the
    // set, and one who holds 29 doesn't.
    std::set<std::string> worthless;
    for (const CatalogItem& item : call.Content.Catalog) {
        const auto needed = SculpturesNeeded(call, item.ItemId);
        if (needed && *needed <= AmountOf(call, item.ItemId)) worthless.insert(item.ItemId);
    }
    return worthless;
}

// A table is worth as much as what lies below it. Some lead to others, but in no circle.
static std::vector<ResultTableNode> UsefulNodes(
    const ServiceContent& content, const std::string& tableId, const std::set<std::string>& worthless) {
    // Works on a copy, so the content stays as it is. If table A holds a worthless item and a link
    // to B, and B holds only that item, then B comes out empty, and with it A. The recursion ends
    // only because no table leads back to itself, and at() throws for a table that doesn't exist.
    std::vector<ResultTableNode> nodes = content.Tables.at(tableId).Nodes;
    std::erase_if(nodes, [&](const ResultTableNode& node) {
        return node.ResultItemType == ResultTableNodeType::ItemId
                   ? worthless.contains(node.ResultItem)
                   : UsefulNodes(content, node.ResultItem, worthless).empty();
    });
    return nodes;
}

// Draws a node and follows links to other tables until it reaches an item. If nothing useful is
// left, it draws from the full list, so a player who has everything still gets something.
static std::string DrawFrom(
    const ServiceContent& content, const std::string& tableId, const std::set<std::string>& worthless) {
    const std::vector<ResultTableNode> useful = UsefulNodes(content, tableId, worthless);
    const ResultTableNode drawn = DrawWeighted(useful.empty() ? content.Tables.at(tableId).Nodes : useful);
    return drawn.ResultItemType == ResultTableNodeType::ItemId ? drawn.ResultItem
                                                               : DrawFrom(content, drawn.ResultItem, worthless);
}

// The first stack with the item's rarity sets the range to draw from; without one the amount is 1.
static int32_t AmountOfDrawn(
    Transaction& call, const CatalogItemContainerCustomData& chest, const std::string& itemId) {
    const CatalogItemLevel rarity = call.Content.Rarity(itemId);
    for (const auto& stack : chest.Rarities)
        if (ToEnum<CatalogItemLevel>(stack.Rarity) == rarity) return DrawNumber(stack.From, stack.To);
    return 1;
}

// Draws what is in a chest, and gives it to the player.
static void Unpack(Transaction& call, const CatalogItem& chest, OpenContainerResult& result) {
    const CatalogItemContainerCustomData& data = call.Content.CustomData(chest.ItemId).Container;
    // Amounts are summed by id before anything is granted, so an item drawn from two tables is
    // granted once and appears once in the result.
    std::map<std::string, int32_t> items, coins;
    // Taken before the first draw, so what this chest yields doesn't change its own later draws.
    const std::set<std::string> worthless = WorthlessItems(call);
    const auto isUseful = [&](const std::string& table) {
        return !UsefulNodes(call.Content, table, worthless).empty();
    };
    const std::vector<std::string>& tables = chest.Container->ResultTableContents;
    const auto useful = std::ranges::find_if(tables, isUseful);  // takes the place of those that are worth nothing
    // Each table gives one draw, and a worthless one passes its draw on to the first useful table.
    // With A worthless and B and C useful, the draws go to B, B and C. If none is useful, each
    // draws from itself.
    for (const std::string& table : tables) {
        const std::string id =
            DrawFrom(call.Content, useful == tables.end() || isUseful(table) ? table : *useful, worthless);
        items[id] += AmountOfDrawn(call, data, id);
    }
    // Fixed contents come on top of the draws, one of each entry, and are given even if they are
    // worthless to the player.
    for (const std::string& id : chest.Container->ItemContents) ++items[id];
    for (const auto& stack : data.Currencies) coins[stack.Currency] += DrawNumber(stack.From, stack.To);

    for (const auto& [id, amount] : items) {
        // FindItem's answer is followed directly, so ids in the result tables and in ItemContents
        // have to be in the catalogue.
        Grant(call, *call.Content.FindItem(id), amount);
        result.GrantedItems.push_back({id, amount});
    }
    for (const auto& [code, amount] : coins) {
        // A range may begin at 0, and such a draw is neither booked nor shown.
        if (amount == 0) continue;
        Earn(call, code, amount);
        result.GrantedCurrencies.push_back({code, amount});
    }
    result.Success = true;
}

// Finds only what the calling player owns, and fills in just the item and instance ids.
static std::optional<ItemInstance> FindInstance(Transaction& call, const std::string& id) {
    const auto row = call.Db.One<std::string>("SELECT item FROM item WHERE player = :1 AND id = :2", call.Player, id);
    if (!row) return std::nullopt;
    return ItemInstance{.ItemId = std::get<0>(*row), .ItemInstanceId = id};
}

// All checks come before the chest is taken, so a refusal leaves the inventory as it was. The
// slots aren't looked at here; callers do that first.
static void Open(Transaction& call, const std::string& instanceId, OpenContainerResult& result) {
    const auto refuse = [&](OpenContainerErrorDetail detail, const char* message) {
        result.ErrorDetail = detail;
        result.Message = message;
    };
    const auto instance = FindInstance(call, instanceId);
    if (!instance) return refuse(OpenContainerErrorDetail::ItemNotInInventory, "The player doesn't own that chest");
    const CatalogItem* item = call.Content.FindItem(instance->ItemId);
    if (!item) return refuse(OpenContainerErrorDetail::ItemNotFound, "There is no such item");
    if (!call.Content.IsChest(*item)) return refuse(OpenContainerErrorDetail::IsNoContainer, "That is no chest");
    TryTakeInstance(call, *instance);
    Unpack(call, *item, result);
}

// The iterator points into the general data passed in, so it has to be used with that same object
// and before its slots change.
static auto FindSlot(PlayerTitleReadOnlyDataGeneral& general, const std::string& instanceId) {
    return std::ranges::find(general.ChestSlots, instanceId, &Slot::ItemInstanceId);
}

static std::chrono::minutes TimeToUnlock(Transaction& call, const ItemInstance& chest) {
    return std::chrono::minutes(call.Content.CustomData(chest.ItemId).Container.WaitTimeToUnlockInMinutes);
}

void ShortenWaitForChests(Transaction& call) {
    auto general = ReadOnlyData<PlayerTitleReadOnlyDataGeneral>(call, GeneralKey);
    bool isShorter = false;
    for (Slot& slot : general.ChestSlots) {
        const auto end = ParseTime(slot.EndTime);
        // Only a wait that is still running is looked at, and only if its chest still exists;
        // other slots keep their times.
        const auto chest = end && *end > call.Now ? FindInstance(call, slot.ItemInstanceId) : std::nullopt;
        // No wait may be longer than the chest's full time counted from now. For a chest of 60
        // minutes, an end 90 minutes away moves to 60, and one 40 minutes away stays.
        if (!chest || *end <= call.Now + TimeToUnlock(call, *chest)) continue;
        slot.EndTime = FormatTime(call.Now + TimeToUnlock(call, *chest));
        isShorter = true;
    }
    if (isShorter) WriteReadOnlyData(call, GeneralKey, general);
}

static OpenContainerResult OpenContainer(Transaction& call, const OpenContainerRequest& request) {
    OpenContainerResult result;
    auto general = ReadOnlyData<PlayerTitleReadOnlyDataGeneral>(call, GeneralKey);
    // Without this check a player could open a chest in a slot by the plain call and skip its
    // wait.
    if (FindSlot(general, request.ItemInstanceId) != general.ChestSlots.end()) {
        result.Message = "This chest has to be unlocked in its slot";
        return result;
    }
    Open(call, request.ItemInstanceId, result);
    return result;
}

static OpenContainerInSlotResult OpenContainerInSlot(Transaction& call, const OpenContainerRequest& request) {
    OpenContainerInSlotResult result;
    result.GeneralData = ReadOnlyData<PlayerTitleReadOnlyDataGeneral>(call, GeneralKey);
    const auto slot = FindSlot(result.GeneralData, request.ItemInstanceId);
    // The end is empty if no slot holds the chest or its time can't be read, and both count as
    // locked. A chest whose end is exactly now opens.
    const auto end = slot == result.GeneralData.ChestSlots.end() ? std::nullopt : ParseTime(slot->EndTime);
    if (!end || *end > call.Now) {
        result.ErrorDetail = OpenContainerErrorDetail::ItemNotFound;
        result.Message = "This chest is still locked";
        return result;
    }
    Open(call, request.ItemInstanceId, result);
    if (result.Success) {
        // Open fills other fields of the result and leaves its ChestSlots alone, so the iterator
        // still points to this chest. A refused chest keeps its slot.
        result.GeneralData.ChestSlots.erase(slot);
        WriteReadOnlyData(call, GeneralKey, result.GeneralData);
    }
    return result;
}

static StartTimerForChestInSlotResult StartTimerForChestInSlot(
    Transaction& call, const StartTimerForChestInSlotRequest& request) {
    StartTimerForChestInSlotResult result;
    result.GeneralData = ReadOnlyData<PlayerTitleReadOnlyDataGeneral>(call, GeneralKey);
    // Returns a copy of the result with the general data already in it, so the client gets its
    // current slots along with a refusal.
    const auto refuse = [&](StartTimerForChestInSlotErrorDetail detail, const char* message) {
        result.ErrorDetail = detail;
        result.Message = message;
        return result;
    };
    const auto slot = FindSlot(result.GeneralData, request.ItemInstanceId);
    const auto instance = FindInstance(call, request.ItemInstanceId);
    if (slot == result.GeneralData.ChestSlots.end() || !instance)
        return refuse(StartTimerForChestInSlotErrorDetail::ItemInstanceNotFound, "This chest isn't there any more.");
    // Only one chest unlocks at a time: an end in the future in any slot blocks a new start. Ends
    // that have passed don't block, even if those chests haven't been opened.
    const bool isBusy = std::ranges::any_of(result.GeneralData.ChestSlots, [&](const Slot& each) {
        const auto end = ParseTime(each.EndTime);
        return end && *end > call.Now;
    });
    // The second condition keeps a chest that already has an end time from being started anew,
    // even after its wait is over.
    if (isBusy || !slot->EndTime.empty())
        return refuse(StartTimerForChestInSlotErrorDetail::AlreadyStartedChest, "Another chest is being unlocked.");
    slot->EndTime = FormatTime(call.Now + TimeToUnlock(call, *instance));
    WriteReadOnlyData(call, GeneralKey, result.GeneralData);
    result.Success = true;
    return result;
}

// The answer may have been lost on its way, and the tutorial waits for it: who asks again hears the same.
static OpenContainerResult OpenTutorialContainer(Transaction& call, const OpenTutorialContainerRequest& request) {
    OpenContainerResult result;
    // A stored answer returns before anything is drawn or granted, so the same chest gives its
    // contents once per player.
    if (const auto row = call.Db.One<std::string>(
            "SELECT answer FROM tutorial_chest WHERE player = :1 AND item = :2", call.Player, request.ItemId))
        return ParseRecord<OpenContainerResult>("answer", std::get<0>(*row));
    const CatalogItem* item = call.Content.FindItem(request.ItemId);
    // No owned instance is asked for, so the list in the rules is what keeps other chests from
    // being opened this way.
    if (!item || !std::ranges::count(call.Content.Rules.TutorialChests, item->ItemId)) {
        result.Message = "The tutorial has no such chest";
        return result;
    }
    Unpack(call, *item, result);
    // Kept only after a successful unpacking; a refusal is not stored, and the next request is
    // checked afresh.
    call.Db.Do("INSERT INTO tutorial_chest (player, item, answer) VALUES (:1, :2, :3)", call.Player, item->ItemId,
        ToJsonText(result));
    return result;
}

static GetRandomResultTablesResult GetRandomResultTables(
    Transaction& call, const GetRandomResultTablesRequest& request) {
    GetRandomResultTablesResult result;
    // Unknown ids are left out without an error: of a known and an unknown table, only the first
    // comes back, still with Success.
    for (const std::string& id : request.TableIDs)
        if (const auto table = call.Content.Tables.find(id); table != call.Content.Tables.end())
            result.Tables.insert(*table);
    result.Success = true;
    return result;
}

static EvaluateRandomResultTableResult EvaluateRandomResultTable(
    Transaction& call, const EvaluateRandomResultTableRequest& request) {
    EvaluateRandomResultTableResult result;
    result.Success = call.Content.Tables.contains(request.TableId);
    // Only names an item and grants nothing. The draw depends on what the calling player holds, as
    // it does for chests.
    if (result.Success) result.ResultItemId = DrawFrom(call.Content, request.TableId, WorthlessItems(call));
    else result.Message = "There is no such table";
    return result;
}

static std::string DrawChest(Transaction& call) {
    const MatchRewardRules& rules = call.Content.Rules.MatchReward;
    const auto row = call.Db.One<int64_t>("SELECT matches FROM reward WHERE player = :1", call.Player);
    // With FirstMatches at 3, a count of 3 still gives the first chest and 4 draws by weight. A
    // player without a row in reward also gets a weighted draw.
    const bool isNew = row && std::get<0>(*row) <= rules.FirstMatches;
    return isNew ? rules.FirstChest : DrawWeighted(rules.Chests).ItemId;
}

std::optional<ItemInstance> PutChestInSlot(Transaction& call) {
    const MatchRewardRules& rules = call.Content.Rules.MatchReward;
    auto general = ReadOnlyData<PlayerTitleReadOnlyDataGeneral>(call, GeneralKey);
    // Finds the lowest index that no slot uses: with 0 and 2 taken it is 1. With three slots
    // allowed and 0, 1 and 2 taken it reaches 3, and nothing is drawn or granted.
    int32_t free = 0;
    while (std::ranges::count(general.ChestSlots, free, &Slot::SlotIndex)) ++free;
    if (free >= rules.ChestSlots) return std::nullopt;
    const CatalogItem& chest = *call.Content.FindItem(DrawChest(call));
    const ItemInstance instance = Grant(call, chest).front();
    // The empty end time marks a chest whose wait hasn't begun, which StartTimerForChestInSlot
    // asks for. The entry goes to the end of the list, so its place there says nothing about its
    // SlotIndex.
    general.ChestSlots.push_back({instance.ItemInstanceId, free, ""});
    WriteReadOnlyData(call, GeneralKey, general);
    return instance;
}

// Removes only the entry in the slots and doesn't take the chest itself. An id that is in no slot
// changes nothing.
void FreeSlotOf(Transaction& call, const std::string& chestInstanceId) {
    auto general = ReadOnlyData<PlayerTitleReadOnlyDataGeneral>(call, GeneralKey);
    const auto slot = FindSlot(general, chestInstanceId);
    if (slot == general.ChestSlots.end()) return;
    general.ChestSlots.erase(slot);
    WriteReadOnlyData(call, GeneralKey, general);
}

void AddChestOperations(Operations& operations) {
    operations.AddFunction("OpenContainer", OpenContainer);
    operations.AddFunction("OpenContainerInSlot", OpenContainerInSlot);
    operations.AddFunction("StartTimerForChestInSlot", StartTimerForChestInSlot);
    operations.AddFunction("OpenTutorialContainer", OpenTutorialContainer);
    operations.AddFunction("GetRandomResultTables", GetRandomResultTables);
    operations.AddFunction("EvaluateRandomResultTable", EvaluateRandomResultTable);
}

}  // namespace vorlan::accounts
