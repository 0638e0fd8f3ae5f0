#pragma once

#include "base/Time.h"
#include "services/accounts/PlayerRecords.h"

#include <functional>
#include <optional>

// The chests that a player has won, each in a slot of Home. One at a time is unlocked.
namespace vorlan {

using ChestSlot = accounts::PlayerTitleReadOnlyDataGeneralChestSlot;

enum class ChestSlotState { Opening, Ready, Locked, LockedCannotUnlock };

inline bool IsUnlocking(const ChestSlot& slot, UtcTime now) {
    const auto end = ParseTime(slot.EndTime);
    return end && *end > now;
}

bool AnyChestTimerStarted(const accounts::PlayerTitleReadOnlyDataGeneral& general, UtcTime now);
bool CanOpenAnyChestNow(const accounts::PlayerTitleReadOnlyDataGeneral& general, UtcTime now);
ChestSlotState StateOf(const ChestSlot& slot, bool isAnotherUnlocking, UtcTime now);

// The account knows it as soon as there is an answer, which may be that another chest is first.
void StartTimerForChestInSlot(const ChestSlot& slot, std::function<void()> onAnswer);

}  // namespace vorlan
