#pragma once

#include "base/Time.h"
#include "services/accounts/PlayerRecords.h"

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

}  // namespace vorlan
