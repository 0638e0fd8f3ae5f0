#pragma once

#include "sim/kernel/SimBitStream.h"

#include <cstdint>
#include <vector>

namespace vorlan::sim {

struct Character;

// The values of the bots' blackboards. Each character slot has a place in two areas: one for numbers, vectors and
// references, one for flags and bytes.
class BotMemory {
public:
    BotMemory(int32_t dataSizePerBlackboard, int32_t byteSizePerBlackboard);

    // Gives the character's blackboard its place, emptied. A character always gets the same one.
    void CreateBlackboardMemory(Character& character);
    void DestroyBlackboardMemory(const Character& character);  // empties it

    // The areas in which the offsets of an AIBlackboardComponent count.
    uint8_t* GetData() { return memory.data(); }
    uint8_t* GetBytes() { return memory.data() + dataSize * BlackboardCount; }
    const uint8_t* GetData() const { return memory.data(); }
    const uint8_t* GetBytes() const { return memory.data() + dataSize * BlackboardCount; }

    void Serialize(SimBitStream& stream);  // refuses memory of other sizes
    friend bool operator==(const BotMemory&, const BotMemory&) = default;

private:
    static constexpr int32_t BlackboardCount = 20;  // one for each character slot

    int32_t dataSize;  // of one blackboard
    int32_t byteSize;
    std::vector<uint8_t> memory;
};

}  // namespace vorlan::sim
