/*
 * Tells what state the chest slots are in and asks the server to start a chest's timer. The states
 * come from each slot's EndTime and the time that the caller passes in. The server has the last
 * word: its answer replaces the local data if the timer runs, and otherwise the player sees a
 * message and the data is fetched again.
 */
#include "player/store/ChestSlots.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "base/Log.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"

#include <algorithm>

namespace vorlan {

bool AnyChestTimerStarted(const accounts::PlayerTitleReadOnlyDataGeneral& general, UtcTime now) {
    return std::ranges::any_of(general.ChestSlots, [=](const ChestSlot& slot) { return IsUnlocking(slot, now); });
}

bool CanOpenAnyChestNow(const accounts::PlayerTitleReadOnlyDataGeneral& general, UtcTime now) {
    return !AnyChestTimerStarted(general, now) && std::ranges::any_of(general.ChestSlots, [](const ChestSlot& slot) {
        return ParseTime(slot.EndTime).has_value();
    });
}

ChestSlotState StateOf(const ChestSlot& slot, bool isAnotherUnlocking, UtcTime now) {
    // The order matters, because a slot that is still unlocking may have an end time as well and
    // would pass for Ready in the next test.
    if (IsUnlocking(slot, now)) return ChestSlotState::Opening;
    if (ParseTime(slot.EndTime)) return ChestSlotState::Ready;
    return isAnotherUnlocking ? ChestSlotState::LockedCannotUnlock : ChestSlotState::Locked;
}

// Another device may have been faster.
static bool IsStarted(const accounts::PlayerTitleReadOnlyDataGeneral& general, const std::string& chest) {
    return std::ranges::any_of(general.ChestSlots,
        [&](const ChestSlot& slot) { return slot.ItemInstanceId == chest && !slot.EndTime.empty(); });
}

void StartTimerForChestInSlot(const ChestSlot& slot, std::function<void()> onAnswer) {
    PlayFabCloudScriptManager::Instance()->StartTimerForChestInSlot(
        {PlayFabManager::Instance()->catalogVersion, slot.ItemInstanceId},
        [onAnswer, chest = slot.ItemInstanceId, player = PlayFabAccount::Instance().PlayFabId](
            const accounts::StartTimerForChestInSlotResult& result) {
            // The caller hears of the answer first and on both outcomes, even if the account has
            // changed, so whatever waits for it is released.
            onAnswer();
            PlayFabAccount& account = PlayFabAccount::Instance();
            // The data belongs to the player who asked and must not end up in another one's
            // account.
            if (account.PlayFabId != player) return;
            // What counts is whether the timer runs, not what the answer calls itself. A request
            // refused because the timer was already started is thus taken as a success, without a
            // message.
            if (IsStarted(result.GeneralData, chest))
                return account.ReadOnlyTitleData.UpdateGeneral(result.GeneralData);
            const std::string reason = LocalizationManager::GetLocalizedValueWithPrefix(
                "store.chests.refused", EnumName(result.ErrorDetail), result.Message);
            VorlanManager::Instance()->ShowToast(reason, false, {}, ToastLocation::Top);
            PlayFabManager::Instance()->UpdatePlayerTitleData();
        },
        [onAnswer](const accounts::Error& error) {
            LogError("The chest's timer can't be started: {0}", error.GenerateErrorReport());
            onAnswer();
            const std::string text = LocalizationManager::GetLocalizedValue("store.chests.not_now");
            VorlanManager::Instance()->ShowToast(text, false, {}, ToastLocation::Top);
            PlayFabManager::Instance()->UpdatePlayerTitleData();  // it may run all the same
        });
}

}  // namespace vorlan
