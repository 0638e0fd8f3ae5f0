/*
 * Keeps the queue of the player's chests and asks the service to open them one at a time. Chests
 * come in from purchases, slots, the inventory and a copy stored on the device; Add sorts out
 * duplicates and things that aren't chests. OpenNext drives it all: it asks for the first chest
 * or, once that is opened, tells ChestOpeningManager. askedFor holds the id of the running
 * request, blocks further ones and marks answers that have become stale. The first chest stays in
 * front until ForgetFirst, which the screen calls at its summary and OnRefused calls on failure.
 */
#include "menu/chests/ChestsToOpen.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/StoredRecord.h"
#include "menu/chests/ChestOpeningManager.h"
#include "menu/fighters/CharacterSculpturesManager.h"
#include "menu/store/AccountCurrencyInfoController.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/store/StoreManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ChestsToOpen, Component, (debug, dontDestroyOnLoad), ())

static constexpr const char* AskedChest = CharacterSculpturesManager::UnseenChest;

static void ShowToast(const std::string& text) {
    VorlanManager::Instance()->ShowToast(text, false, {}, ToastLocation::Top);
}

void ChestsToOpen::OnStart() {
    subscriptions.push_back(PlayFabManager::Instance()->OnAccountChanged.Add([this] {
        chests.clear();
        // The list is empty already, so this just deletes the stored copy, which belongs to the
        // former account.
        ForgetFirst();
        // An answer still under way for the former account no longer matches and is ignored.
        askedFor.clear();
        AccountCurrencyInfoController::WaitsForAccount = false;
        StartRoutine(CROpenBought());
    }));
    subscriptions.push_back(
        StoreManager::OnPurchased.Add([this](const StorePurchaseItem&, const accounts::PurchaseItemResult& bought) {
            for (const accounts::ItemInstance& item : bought.Items) Add(item, false);
            ShowThemHere();
            OpenNext();
        }));
    subscriptions.push_back(PlayFabManager::Instance()->AttachOnFullyLoggedIn([this] {
        // Ask stores the chest before its request goes out, so a copy found here is one whose
        // contents the player may not have seen.
        const std::optional<Chest> asked = ReadCopy<Chest>(AskedChest);
        if (!asked) Preferences::Current().DeleteKey(AskedChest);  // nobody can read it
        else if (!Contains(asked->Instance.ItemInstanceId)) chests.push_back(*asked);
        OpenNext();
        StartRoutine(CROpenBought());
    }));
}

// The last game, or another device, may have died between paying for a chest and asking what is in it.
Routine ChestsToOpen::CROpenBought() {
    // AddOthers needs both the slots and the inventory and would return with nothing before they
    // are there.
    co_await Until([] {
        const PlayFabAccount& account = PlayFabAccount::Instance();
        return account.ReadOnlyTitleData.General && account.InventoryRetrieved;
    });
    AddOthers();
    OpenNext();
}

bool ChestsToOpen::Contains(const std::string& itemInstanceId) const {
    return std::ranges::any_of(
        chests, [&](const Chest& chest) { return chest.Instance.ItemInstanceId == itemInstanceId; });
}

void ChestsToOpen::Add(const accounts::ItemInstance& instance, bool isInSlot) {
    const CatalogData::Item item = StoreManager::catalogData.Find(instance.ItemId);
    const bool isChest = item && item->catalogItem.Container;
    // The same chest can come from a purchase, the stored copy and the inventory; its instance id
    // keeps it from being queued twice.
    if (isChest && !Contains(instance.ItemInstanceId)) chests.push_back({instance, isInSlot});
}

void ChestsToOpen::OpenFromSlot(const accounts::ItemInstance& chest) {
    Add(chest, true);
    ShowThemHere();
    OpenNext();
}

void ChestsToOpen::AddOthers() {
    const PlayFabAccount& account = PlayFabAccount::Instance();
    const auto& general = account.ReadOnlyTitleData.General;
    if (!general || !account.InventoryRetrieved) return;
    for (const accounts::ItemInstance& instance : account.Inventory().ItemInstances) {
        const auto isHere = [&](const auto& slot) { return slot.ItemInstanceId == instance.ItemInstanceId; };
        // Chests that lie in a slot are left alone here and come in through OpenFromSlot.
        if (std::ranges::none_of(general->ChestSlots, isHere)) Add(instance, false);
    }
}

void ChestsToOpen::OpenOthers() {
    AddOthers();
    ShowThemHere();
    OpenNext();
}

// Whoever has left for Home by then sees them there.
void ChestsToOpen::ShowThemHere() {
    if (ChestOpeningManager* screen = ChestOpeningManager::Instance()) screen->earnedOn = MenuScreen::Current();
}

void ChestsToOpen::OpenNext() {
    // While a request runs, new chests just wait in the queue; the answer or the refusal clears
    // askedFor and calls on the next.
    if (chests.empty() || !askedFor.empty()) return;
    ChestOpeningManager* screen = ChestOpeningManager::Instance();
    if (!Opened()) Ask();
    else if (screen) screen->ShowNext();
}

void ChestsToOpen::ForgetFirst() {
    if (!chests.empty()) chests.erase(chests.begin());
    Preferences::Current().DeleteKey(AskedChest);
    Preferences::Current().Save();
}

void ChestsToOpen::Ask() {
    // Asking again goes through here too, with the same chest and so the same RequestId.
    const Chest& chest = chests.front();
    askedFor = chest.RequestId;
    WriteCopy(AskedChest, chest);
    Preferences::Current().Save();  // the game may end before the player has seen what is in it
    // Balances wait for the answer so that they don't give the contents away, but not for a late
    // chest, which may take any length of time.
    AccountCurrencyInfoController::WaitsForAccount = !chest.IsLate;
    accounts::OpenContainerRequest request;
    request.ItemInstanceId = chest.Instance.ItemInstanceId;
    request.CatalogVersion = PlayFabManager::Instance()->catalogVersion;
    // The id is copied, since the queue may have changed by the time of the answer.
    const auto isStillAsked = [this, id = chest.RequestId] { return askedFor == id; };  // else somebody else is here
    PlayFabCloudScriptManager::Instance()->ExecuteCloudScript<accounts::OpenContainerInSlotResult>(
        chest.IsInSlot ? "OpenContainerInSlot" : "OpenContainer", request,
        [this, isStillAsked](const accounts::OpenContainerInSlotResult& result) {
            if (isStillAsked()) OnAnswer(result);
        },
        [this, isStillAsked](const accounts::Error& error) {
            if (!isStillAsked()) return;
            // Unavailable leaves the outcome open, so the same request is repeated; other errors
            // count as a refusal.
            if (error.Code == accounts::ErrorCode::Unavailable) return OnNoAnswer();
            OnRefused(error.GenerateErrorReport());
        },
        chest.RequestId);
}

void ChestsToOpen::OnAnswer(const accounts::OpenContainerInSlotResult& result) {
    if (!result.Success) return OnRefused(result.Message);
    // Has to be cleared before OpenNext, which returns at once while a request is marked as
    // running.
    askedFor.clear();
    Chest& chest = chests.front();
    chest.Content = result;
    PlayFabAccount& account = PlayFabAccount::Instance();
    const auto isThis = [&](const auto& each) { return each.ItemInstanceId == chest.Instance.ItemInstanceId; };
    // Taken out of the local inventory as well, or AddOthers could queue the opened chest again.
    std::erase_if(account.Inventory().ItemInstances, isThis);
    if (auto general = account.ReadOnlyTitleData.General; general && chest.IsInSlot) {
        std::erase_if(general->ChestSlots, isThis);  // an answer asked for again doesn't know what was won since
        account.ReadOnlyTitleData.UpdateGeneral(std::move(*general));
    }
    HideCoins();
    // The player has been told that a late chest comes later, so its answer doesn't push it onto
    // the screen.
    if (!chest.IsLate) OpenNext();
}

// Something may still lie before the chest, and the balances shan't give away what is in it. Once it is on the screen, that
// counts them.
void ChestsToOpen::HideCoins() {
    PlayFabManager::Instance()->GetUserInventory(
        [this](bool isKnown) {
            const ChestOpeningManager* screen = ChestOpeningManager::Instance();
            // An open party counts the coins itself, card by card, and must not be overruled from
            // here.
            if (!Opened() || (screen && screen->Object().IsActive())) return;
            AccountCurrencyInfoController::WaitsForAccount = false;
            if (!isKnown) return;
            for (const auto& coins : Opened()->Content->GrantedCurrencies)
                AccountCurrencyInfoController::StillToBeTold[coins.Currency] = coins.Amount;
        },
        true);
}

// Nobody knows whether the chest is open by now.
void ChestsToOpen::OnNoAnswer() {
    AccountCurrencyInfoController::WaitsForAccount = false;
    // The toast comes with the first failure of a chest, and later ones just ask again. A player
    // waiting on the screen is let go instead of being kept there.
    if (!std::exchange(chests.front().IsLate, true)) {
        ShowToast(LocalizationManager::GetLocalizedValue("store.chests.later"));
        if (ChestOpeningManager* screen = ChestOpeningManager::Instance()) screen->StopWaiting();
    }
    StartRoutine(CRAskAgain());
}

Routine ChestsToOpen::CRAskAgain() {
    const std::string request = askedFor;
    co_await RealSeconds(PlayFabManager::Instance()->poolingRate);
    // askedFor stays set during the pause, so OpenNext starts nothing else. If an account change
    // has cleared it meanwhile, the request is dropped.
    if (request == askedFor) Ask();
}

// The chest stays the player's, unless another device has opened it. Those without a slot are tried again at the next visit
// of the store.
void ChestsToOpen::OnRefused(const std::string& reason) {
    vorlan::LogWarning("A chest can't be opened now: {0}", reason);
    askedFor.clear();
    AccountCurrencyInfoController::WaitsForAccount = false;
    PlayFabManager::Instance()->GetUserInventory(
        [id = chests.front().Instance.ItemInstanceId](bool) {
            const auto& items = PlayFabAccount::Instance().Inventory().ItemInstances;
            // The fresh inventory decides what the player is told: still there means not now,
            // missing means gone.
            const bool isStillHis = std::ranges::count(items, id, &accounts::ItemInstance::ItemInstanceId) > 0;
            ShowToast(
                LocalizationManager::GetLocalizedValue(isStillHis ? "store.chests.not_now" : "store.chests.gone"));
        },
        true);
    // Without this OpenNext would ask for the refused chest again at once, and those behind it
    // would never get their turn.
    ForgetFirst();
    PlayFabManager::Instance()->UpdatePlayerTitleData();
    ChestOpeningManager* screen = ChestOpeningManager::Instance();
    if (!chests.empty()) OpenNext();
    else if (screen) screen->StopWaiting();
}

}  // namespace vorlan
