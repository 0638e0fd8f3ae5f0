#pragma once

#include "base/Describe.h"

#include <vector>

namespace vorlan {

struct CurveKey {
    float time;
    float value;
    float inTangent = 0;   // slope before the key
    float outTangent = 0;  // and after it
};
VORLAN_DESCRIBE(CurveKey, (), (time, value, inTangent, outTangent))

// A value over time, smooth between its keys. Before the first and after the last it stays as it is there.
struct Curve {
    std::vector<CurveKey> keys;  // by time

    float Evaluate(float time) const;  // 0 without keys
    float Length() const { return keys.empty() ? 0 : keys.back().time; }
};
VORLAN_DESCRIBE(Curve, (), (keys))

}  // namespace vorlan
