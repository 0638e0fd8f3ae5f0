#pragma once

#include "sim/kernel/SimAsset.h"
#include "sim/kernel/SimBody.h"
#include "sim/records/CharacterBotRecoveryInfo.h"

#include <vector>

namespace vorlan::sim {

// By which way a bot comes back to a ledge.
struct EdgeGrabInfoPathData {
    CharacterBotRecoveryPaths Path = CharacterBotRecoveryPaths::None;
    FixedVector2 Location{};
};
VORLAN_DESCRIBE(EdgeGrabInfoPathData, (), (Path, Location))

struct EdgeGrabInfoData {
    FixedVector2 Location{};
    int32_t FaceDir = 0;  // where a character on the ledge faces: 1 or -1
    FixedVector2 BottomBorderPosition{};
    std::vector<EdgeGrabInfoPathData> Paths{{CharacterBotRecoveryPaths::Middle}, {CharacterBotRecoveryPaths::High}};

    const EdgeGrabInfoPathData* GetPath(CharacterBotRecoveryPaths path) const {
        for (const EdgeGrabInfoPathData& entry : Paths)
            if (entry.Path == path) return &entry;
        return nullptr;
    }
};
VORLAN_DESCRIBE(EdgeGrabInfoData, (), (Location, FaceDir, BottomBorderPosition, Paths))

// The ledges of a map, at most 8.
struct EdgeGrabData : SimAsset {
    SimShapeConfig shapeConfig{};
    std::vector<EdgeGrabInfoData> Locations;
};
VORLAN_DESCRIBE(EdgeGrabData, (SimAsset), (shapeConfig, Locations))

// What hanging on a ledge gives.
struct EdgeConfiguration : SimAsset {
    Fixed InvulnerableTime = 0;      // seconds
    Fixed InvulnerableCooldown = 0;  // seconds until a ledge makes invulnerable again
};
VORLAN_DESCRIBE(EdgeConfiguration, (SimAsset), (InvulnerableTime, InvulnerableCooldown))

}  // namespace vorlan::sim
