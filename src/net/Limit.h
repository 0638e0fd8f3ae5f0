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
        // What was spent is a time that lies ahead, and comes closer by itself.
        UtcTime& until = spent[who];
        const UtcTime latest = now + std::chrono::milliseconds(int64_t(atOnce * double(again.count())));
        const bool wasSetBack = until > latest + std::chrono::seconds(1);  // the clock; threads differ by less
        until = wasSetBack ? now : std::clamp(until, now, latest);
        if (until + count * again > latest) return false;
        until += count * again;
        return true;
    }
    // By a clock that counts seconds.
    bool Take(const std::string& who, double now) {
        return Take(who, UtcTime(std::chrono::milliseconds(int64_t(now * 1000))));
    }
    // Whether he has nothing left just now.
    bool IsSpent(const std::string& who, UtcTime now) {
        std::lock_guard lock(mutex);
        const auto found = spent.find(who);
        const auto all = std::chrono::milliseconds(int64_t(atOnce * double(again.count())));
        return found != spent.end() && found->second + again > now + all;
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
    const double atOnce;
    const std::chrono::milliseconds again;
    std::mutex mutex;
    std::map<std::string, UtcTime> spent;
    std::map<std::string, UtcTime>::iterator next = spent.end();  // to be forgotten, if he has rested
};

}  // namespace vorlan
