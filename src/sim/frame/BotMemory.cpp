/*
 * Keeps the blackboards of all character slots in one buffer: the data parts first, slot after
 * slot, then the byte parts. The slot index alone fixes a place, so taking a slot allocates
 * nothing.
 */
#include "sim/frame/BotMemory.h"

#include "sim/frame/Entities.h"

#include <algorithm>

namespace vorlan::sim {

// A data size of 13 becomes 16. The buffer's size is worked out from the other two members, which
// must therefore stay declared before it.
BotMemory::BotMemory(int32_t dataSizePerBlackboard, int32_t byteSizePerBlackboard)
    : dataSize((dataSizePerBlackboard + 7) / 8 * 8),  // keeps every blackboard aligned
      byteSize(byteSizePerBlackboard),
      memory(size_t(dataSize + byteSize) * Character::MAX_COUNT) {}

size_t BotMemory::DataSizeTotal() const { return size_t(dataSize) * Character::MAX_COUNT; }

void BotMemory::CreateBlackboardMemory(Character& character) {
    // Both fields receive offsets: with a dataSize of 16, slot 3 starts at 48.
    character.AIBlackboardComponent.GenericDataSize = character._ref._index * dataSize;
    character.AIBlackboardComponent.BytesSize = character._ref._index * byteSize;
    DestroyBlackboardMemory(character);
}

void BotMemory::DestroyBlackboardMemory(const Character& character) {
    std::fill_n(GetData() + character._ref._index * dataSize, dataSize, uint8_t(0));
    std::fill_n(GetBytes() + character._ref._index * byteSize, byteSize, uint8_t(0));
}

void BotMemory::Serialize(SimBitStream& stream) {
    for (int32_t size : {Character::MAX_COUNT, dataSize, byteSize})
        if (stream.Writing()) stream.Write(uint64_t(size), 32);
        else if (int32_t(stream.Read(32)) != size) stream.Fail();
    for (uint8_t& byte : memory)
        if (stream.Writing()) stream.Write(byte, 8);
        else byte = uint8_t(stream.Read(8));
}

}  // namespace vorlan::sim
