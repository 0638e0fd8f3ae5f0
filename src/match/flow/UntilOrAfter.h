#pragma once

#include "engine/objects/Engine.h"

namespace vorlan {

// Lets a routine wait for something that may never come: goes on after so many seconds of real time in any case.
template <class Condition>
auto UntilOrAfter(float seconds, Condition condition) {
    const FrameTime& time = Engine::Current().time;
    return Until([condition = std::move(condition), &time, end = time.unscaledElapsed + seconds] {
        return condition() || time.unscaledElapsed >= end;
    });
}

}  // namespace vorlan
