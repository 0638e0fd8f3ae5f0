#pragma once

#include "sim/records/References.h"

namespace vorlan::sim {

// A bot's blackboard: its layout, and where its values lie in the frame's bot memory.
struct AIBlackboardComponent {
    AssetRefAIBlackboard Board_;
    int32_t BytesSize;        // offset of its place among the flags and bytes
    int32_t GenericDataSize;  // offset of its place among the other values

    static constexpr int32_t HashSeed = 113;
    const AIBlackboard* Board() const;
};
VORLAN_DESCRIBE(AIBlackboardComponent, (), (Board_, BytesSize, GenericDataSize))

}  // namespace vorlan::sim
