#pragma once

#include "sim/kernel/SimGame.h"

namespace vorlan {

// A part of a running match's frame on its way to a member of the room who enters it late. Both calls are procedures of
// the room.
struct SnapshotChunk {
    static constexpr const char* AskCall = "SnapshotRequested";
    static constexpr const char* Call = "ReceiveSnap";

    int32_t Tick = 0;
    int32_t TotalSize = 0;
    bool Last = false;
    std::vector<uint8_t> Data;
};
VORLAN_DESCRIBE(SnapshotChunk, (), (Tick, TotalSize, Last, Data))

// Frames are mostly zeros, so they travel packed: whoever comes back over a slow line would wait for a minute.
using PackedFrame = std::vector<std::vector<uint8_t>>;  // the messages that carry it
std::vector<uint8_t> ToMessage(const SnapshotChunk& chunk);
PackedFrame ToMessages(const sim::SimSnapshot& snapshot);
std::optional<SnapshotChunk> ReadSnapshotChunk(std::span<const uint8_t> message);  // of another client
std::optional<sim::SimSnapshot> ReadSnapshot(const PackedFrame& messages);         // none unless all of it is there
std::optional<int32_t> FindTick(const PackedFrame& messages);                      // the same, without unpacking it

}  // namespace vorlan
