#pragma once

#include "sim/kernel/SimBitStream.h"

#include <cstdint>
#include <span>
#include <vector>

namespace vorlan::sim {

struct Character;

// The values of the bots' blackboards. Each character slot has a place of its own in two areas: one for numbers,
// vectors and references, one for flags and bytes.
class BotMemory {
public:
    BotMemory(int32_t dataSizePerBlackboard, int32_t byteSizePerBlackboard);

    // Tells the character's component where its place is, and empties it.
    void CreateBlackboardMemory(Character& character);
    void DestroyBlackboardMemory(const Character& character);

    // The areas in which the offsets of an AIBlackboardComponent count.
    uint8_t* GetData() { return memory.data(); }
    uint8_t* GetBytes() { return memory.data() + DataSizeTotal(); }
    const uint8_t* GetData() const { return memory.data(); }
    const uint8_t* GetBytes() const { return memory.data() + DataSizeTotal(); }

    std::span<const uint8_t> Bytes() const { return memory; }
    void Serialize(SimBitStream& stream);  // refuses a memory of another layout
    friend bool operator==(const BotMemory&, const BotMemory&) = default;

private:
    size_t DataSizeTotal() const;

    int32_t dataSize;  // of one blackboard
    int32_t byteSize;
    std::vector<uint8_t> memory;
};

}  // namespace vorlan::sim
