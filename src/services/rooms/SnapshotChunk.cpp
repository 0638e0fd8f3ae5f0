/*
 * Cuts a simulation snapshot into zlib-packed messages and joins them again on the receiving side.
 * ToMessages slices the raw bytes and ToMessage packs each slice. ReadSnapshot lets FindTick check
 * the headers before it unpacks anything, then appends what ReadSnapshotChunk returns in list
 * order, so messages must stay in the order they were made. Input that can't be decoded or is
 * incomplete gives nullopt, while a failure to pack throws.
 */
#include "services/rooms/SnapshotChunk.h"

#include "sim/kernel/Serialize.h"

#include <zlib.h>

#include <algorithm>
#include <stdexcept>

namespace vorlan {

// Counts raw bytes before packing. ReadSnapshotChunk unpacks into a buffer of this size, so sender
// and receiver must agree on it.
static constexpr size_t ChunkSize = 49152;

std::vector<uint8_t> ToMessage(const SnapshotChunk& chunk) {
    uLongf size = compressBound(chunk.Data.size());
    SnapshotChunk packed{chunk.Tick, chunk.TotalSize, chunk.Last, std::vector<uint8_t>(size)};
    if (compress(packed.Data.data(), &size, chunk.Data.data(), chunk.Data.size()) != Z_OK)
        throw std::runtime_error("A snapshot can't be packed.");
    packed.Data.resize(size);
    return sim::ToBytes(packed);
}

PackedFrame ToMessages(const sim::SimSnapshot& snapshot) {
    const std::vector<uint8_t>& bytes = snapshot.Data;
    PackedFrame messages;
    // 120000 bytes become slices of 49152, 49152 and 21696. An empty snapshot gives no messages,
    // which both FindTick and ReadSnapshot answer with nullopt.
    for (size_t begin = 0; begin < bytes.size(); begin += ChunkSize) {
        const size_t end = std::min(begin + ChunkSize, bytes.size());
        messages.push_back(ToMessage({snapshot.Tick, int32_t(bytes.size()), end == bytes.size(),
            {bytes.begin() + ptrdiff_t(begin), bytes.begin() + ptrdiff_t(end)}}));
    }
    return messages;
}

std::optional<SnapshotChunk> ReadSnapshotChunk(std::span<const uint8_t> message) {
    SnapshotChunk packed;
    if (!sim::FromBytes(message, packed)) return std::nullopt;
    uLongf size = ChunkSize;
    SnapshotChunk chunk{packed.Tick, packed.TotalSize, packed.Last, std::vector<uint8_t>(size)};
    // size goes in as the buffer's capacity and comes out as the unpacked length, so a part that
    // would exceed ChunkSize fails here.
    if (uncompress(chunk.Data.data(), &size, packed.Data.data(), packed.Data.size()) != Z_OK) return std::nullopt;
    chunk.Data.resize(size);
    return chunk;
}

std::optional<int32_t> FindTick(const PackedFrame& messages) {
    std::optional<int32_t> tick;
    for (const std::vector<uint8_t>& message : messages) {
        SnapshotChunk packed;
        // value_or lets the first message match itself; the later ones must repeat its tick.
        if (!sim::FromBytes(message, packed) || packed.Tick != tick.value_or(packed.Tick)) return std::nullopt;
        if (packed.Last != (&message == &messages.back())) return std::nullopt;
        tick = packed.Tick;
    }
    return tick;
}

std::optional<sim::SimSnapshot> ReadSnapshot(const PackedFrame& messages) {
    const std::optional<int32_t> tick = FindTick(messages);
    if (!tick) return std::nullopt;
    sim::SimSnapshot snapshot{*tick, {}};
    size_t size = 0;
    for (const std::vector<uint8_t>& message : messages) {
        const std::optional<SnapshotChunk> chunk = ReadSnapshotChunk(message);
        if (!chunk) return std::nullopt;
        snapshot.Data.insert(snapshot.Data.end(), chunk->Data.begin(), chunk->Data.end());
        size = size_t(chunk->TotalSize);
    }
    return snapshot.Data.size() == size ? std::optional(std::move(snapshot)) : std::nullopt;
}

}  // namespace vorlan
