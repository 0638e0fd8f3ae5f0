#pragma once

#include <algorithm>

namespace vorlan {

// How much of something somebody may do: so much at once, and then again as time goes by. Times are seconds of the
// caller's clock.
class Budget {
public:
    Budget(double atOnce, double perSecond) : atOnce(atOnce), perSecond(perSecond), left(atOnce) {}

    bool Take(double now, double amount = 1) {
        left = std::min(left + (now - time) * perSecond, atOnce) - amount;
        time = now;
        return left >= 0;
    }
    bool IsFull(double now) const { return left + (now - time) * perSecond >= atOnce; }
    bool IsAnyLeft(double now) const { return left + (now - time) * perSecond >= 1; }

private:
    double atOnce, perSecond;
    double left, time = 0;
};

}  // namespace vorlan
