#pragma once

#include "base/Describe.h"

#include <cstdint>
#include <string>

namespace vorlan::sim {

// What designers write: read-only during a match and the same on every client.
struct SimAsset {
    std::string Guid;  // any readable text
    int32_t Id = 0;    // the place in the database; 0 names no asset

    SimAsset() = default;
    virtual ~SimAsset() = default;
    SimAsset(const SimAsset&) = default;
    SimAsset& operator=(const SimAsset&) = default;

    // After all assets are in the database and their links are found. Derived values are worked out here.
    virtual void Loaded() {}
    virtual void Disposed() {}
};
// Guid and Id are written by whoever stores assets, not as fields.
VORLAN_DESCRIBE(SimAsset, (), ())

}  // namespace vorlan::sim
