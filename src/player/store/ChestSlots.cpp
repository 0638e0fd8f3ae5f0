#include "player/store/ChestSlots.h"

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
    if (IsUnlocking(slot, now)) return ChestSlotState::Opening;
    if (ParseTime(slot.EndTime)) return ChestSlotState::Ready;
    return isAnotherUnlocking ? ChestSlotState::LockedCannotUnlock : ChestSlotState::Locked;
}

}  // namespace vorlan
