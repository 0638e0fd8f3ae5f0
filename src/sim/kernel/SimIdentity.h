#pragma once

#include <cstdint>
#include <string>

namespace vorlan::sim {

// By what the matches of a game turn out, apart from its players. Games that differ in it don't see the same match.
struct SimIdentity {
    uint64_t Content = 0;  // hash of all assets
    std::string Sources;   // hash of the simulation's own; older games don't tell it

    static SimIdentity Own();
    bool Fits(const SimIdentity& other) const;
};

}  // namespace vorlan::sim
