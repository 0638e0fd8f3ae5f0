/*
 * Counts a label up to a new value and shows the gain beside it. Show sets a value at once and
 * ends a count under way; Grow begins with it, so a new count replaces the old one.
 */
#include "ui/GrowingNumber.h"

#include "app/Numbers.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(GrowingNumber, Component, (number, gain, delay, duration, gainDuration), ())

void GrowingNumber::Show(int value) {
    StopRoutine(growing);
    number->text = InThousands(value);
    gain->Object().SetActive(false);
}

void GrowingNumber::Grow(int from, int to) {
    // A fall from 80 to 50 shows 50 at once and starts no routine; a rise from 50 to 80 begins at
    // 50.
    Show(std::min(from, to));
    if (to > from) growing = StartRoutine(CRGrow(from, to));
}

Routine GrowingNumber::CRGrow(int from, int to) {
    co_await Seconds(delay);
    gain->text = "+" + InThousands(to - from);
    gain->Object().SetActive(true);
    const double start = Time().elapsed;
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        // Taken from the time since the start and capped at 1, so a late frame ends the count
        // instead of running past it.
        part = std::min(float(Time().elapsed - start) / duration, 1.0f);
        number->text = InThousands(from + int(std::lround(part * float(to - from))));
    }
    if (gainDuration <= 0) co_return;
    co_await Seconds(gainDuration);
    gain->Object().SetActive(false);
}

}  // namespace vorlan
