/*
 * Waits Delay seconds in a routine and then shows toEnable; onEnableActive decides whether the
 * wait begins at each enabling or at the start, so one enabling doesn't begin it twice.
 */
#include "ui/DelayActivate.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(DelayActivate, Component, (Delay, toEnable, onEnableActive), (WaitAndActivate))

void DelayActivate::WaitAndActivate() {
    StartRoutine([this]() -> Routine {
        co_await Seconds(Delay);
        SetShown(toEnable, true);
    });
}

void DelayActivate::OnEnable() {
    if (onEnableActive) WaitAndActivate();
}

void DelayActivate::OnStart() {
    if (!onEnableActive) WaitAndActivate();
}

}  // namespace vorlan
