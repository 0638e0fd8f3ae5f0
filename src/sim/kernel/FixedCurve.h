#pragma once

#include "base/Describe.h"
#include "sim/kernel/Fixed.h"

#include <vector>

namespace vorlan::sim {

// A curve of authored points in the order of their time: straight between them, flat before and after.
struct FixedCurve {
    struct Key {
        Fixed Time;
        Fixed Value;
    };
    std::vector<Key> Keys;

    Fixed Evaluate(Fixed time) const;
};
VORLAN_DESCRIBE(FixedCurve::Key, (), (Time, Value))
VORLAN_DESCRIBE(FixedCurve, (), (Keys))

}  // namespace vorlan::sim
