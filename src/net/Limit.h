#pragma once

#include "base/EraseGradually.h"
#include "base/Time.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <string>

namespace vorlan {

// How much somebody may do: so much at once, and then again as time goes by. Who has done nothing for long is forgotten.
class Limit {
public:
    Limit(double atOnce, std::chrono::milliseconds again) : atOnce(atOnce), again(again) {}

    bool Take(const std::string& who, UtcTime now, int64_t count = 1) {
        std::lock_guard lock(mutex);
        EraseGradually(spent, next, [now](const auto& each) { return each.second <= now; });
        UtcTime& until = spent[who];
        until = SpentUntil(until, now);
        if (until + count * again > Latest(now)) return false;
        until += count * again;
        return true;
    }
    // By a clock that counts seconds.
    bool Take(const std::string& who, double now, int64_t count = 1) {
        return Take(who, UtcTime(std::chrono::milliseconds(int64_t(now * 1000))), count);
    }
    // Whether he has nothing left just now.
    bool IsSpent(const std::string& who, UtcTime now) {
        std::lock_guard lock(mutex);
        const auto found = spent.find(who);
        return found != spent.end() && SpentUntil(found->second, now) + again > Latest(now);
    }
    void GiveBack(const std::string& who) {  // once
        std::lock_guard lock(mutex);
        if (const auto found = spent.find(who); found != spent.end()) found->second -= again;
    }
    void Forget(const std::string& who) {
        std::lock_guard lock(mutex);
        const auto found = spent.find(who);
        if (found == spent.end()) return;
        if (found == next) ++next;
        spent.erase(found);
    }

private:
    UtcTime Latest(UtcTime now) const {
        return now + std::chrono::milliseconds(int64_t(atOnce * double(again.count())));
    }
    // What was spent is a time that lies ahead, and comes closer by itself.
    UtcTime SpentUntil(UtcTime known, UtcTime now) const {
        const bool wasSetBack = known > Latest(now) + std::chrono::seconds(1);  // the clock; threads differ by less
        return wasSetBack ? now : std::clamp(known, now, Latest(now));
    }

    const double atOnce;
    const std::chrono::milliseconds again;
    std::mutex mutex;
    std::map<std::string, UtcTime> spent;
    std::map<std::string, UtcTime>::iterator next = spent.end();  // to be forgotten, if he has rested
};

}  // namespace vorlan
