#include "services/rooms/SnapshotChunk.h"

#include "sim/kernel/Serialize.h"

namespace vorlan {

std::vector<std::vector<uint8_t>> ToMessages(const sim::SimSnapshot& snapshot) {
    constexpr size_t ChunkSize = 49152;
    const std::vector<uint8_t>& bytes = snapshot.Data;
    std::vector<std::vector<uint8_t>> messages;
    for (size_t begin = 0; begin < bytes.size(); begin += ChunkSize) {
        const size_t end = std::min(begin + ChunkSize, bytes.size());
        const SnapshotChunk chunk{snapshot.Tick, int32_t(bytes.size()), end == bytes.size(),
            {bytes.begin() + ptrdiff_t(begin), bytes.begin() + ptrdiff_t(end)}};
        messages.push_back(sim::ToBytes(chunk));
    }
    return messages;
}

}  // namespace vorlan
