#pragma once

#include "base/Time.h"

#include <atomic>

namespace vorlan {

// The time of accounts, rooms and chat. It runs with the machine's own; tests move it. Any thread may ask.
class Clock {
public:
    UtcTime Now() const {
        using namespace std::chrono;
        return time_point_cast<milliseconds>(system_clock::now()) + milliseconds(moved.load());
    }
    void Advance(std::chrono::milliseconds time) { moved += time.count(); }

private:
    std::atomic<int64_t> moved = 0;
};

}  // namespace vorlan
