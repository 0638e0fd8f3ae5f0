#pragma once

#include "sim/kernel/Described.h"
#include "sim/records/References.h"

#include <array>

namespace vorlan::sim {

// Where a bot stands in its state machine.
struct HFSMData {
    AssetRefHFSMRoot Root_;
    AssetRefHFSMState CurrentState_;
    Fixed Time;                  // the timer of the state whose transitions are being checked
    std::array<Fixed, 8> Times;  // seconds since the state of each level was entered

    static constexpr int32_t HashSeed = 503;
    const HFSMRoot* Root() const;
    const HFSMState* CurrentState() const;
};
VORLAN_DESCRIBE(HFSMData, (), (Root_, CurrentState_, Time, Times))

struct HFSMAgent {
    HFSMData Data;
    AssetRefAIConfig Config_;

    static constexpr int32_t HashSeed = 509;
    const AIConfig* Config() const;
};
VORLAN_DESCRIBE(HFSMAgent, (), (Data, Config_))
static_assert(std::has_unique_object_representations_v<HFSMAgent>);

}  // namespace vorlan::sim
