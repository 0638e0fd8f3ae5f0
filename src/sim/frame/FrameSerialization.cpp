/*
 * Writes a frame as five blocks: player records, globals, entities, bot configurations and bot
 * memory. Deserialize finds them by position, so their order is part of the format. Slots and
 * headers pass through the same functions in both directions, which keeps writer and reader in
 * step. CopyFrom and HasSameState do without the format and work on raw memory for globals and
 * entities, and on the maps as they are. Number and IsVerified go along in CopyFrom but stand in
 * no block, so Deserialize leaves them as they were.
 */
#include "sim/frame/Frame.h"
#include "sim/frame/FrameChecks.h"
#include "sim/kernel/Crc64.h"
#include "sim/kernel/RecordDump.h"

#include <cstring>

// Frames as bytes, as checksums and as text.
namespace vorlan::sim {

// The links of a slot come in an order of their own, everything else as it is declared.
template <class T>
static void SerializeSlots(SimBitStream& stream, EntitySlots<T>& slots) {
    for (T& slot : slots) {
        Serialize(stream, slot._flags);
        Serialize(stream, slot._ref);
        Serialize(stream, slot._next);
        Serialize(stream, slot._prev);
        Serialize(stream, slot.Transform2D);
        Serialize(stream, slot.DynamicBody);
        // With mod_public alone this lists the members that T itself describes and no inherited
        // ones, which is why the common ones are written by hand above. A member newly described
        // in T joins the format by itself, at its place in the description.
        boost::mp11::mp_for_each<boost::describe::describe_members<T, boost::describe::mod_public>>(
            [&](auto component) { Serialize(stream, slot.*component.pointer); });
    }
}

// Every slot is written, handed out or not, so the number of slots in the block doesn't depend on
// the headers that follow them.
static void SerializeEntities(SimBitStream& stream, Entities& entities) {
    SerializeSlots<Attack>(stream, entities.Attacks);
    SerializeSlots<Character>(stream, entities.Characters);
    SerializeSlots<EdgeGrab>(stream, entities.EdgeGrabs);
    SerializeSlots<Item>(stream, entities.Items);
    SerializeSlots<TutorialWaypoint>(stream, entities.TutorialWaypoints);
    for (EntityCollectionHeader& header : entities.Headers) {
        Serialize(stream, header.Count);
        Serialize(stream, header.FreePtr);
        Serialize(stream, header.UsedPtr);
    }
}

static void SerializeEntry(SimBitStream& stream, RuntimePlayerData& data) {
    Serialize(stream, data.ActorId);
    Serialize(stream, data.Data);
    Serialize(stream, data.Player);
}

static void SerializeEntry(SimBitStream& stream, PlayerConfigData& data) {
    Serialize(stream, data.ActorId);
    Serialize(stream, data.Player);
}

template <class T>
static void WriteMap(SimBitStream& stream, const SimPersistentMap<T>& map) {
    stream.Write(map.Count(), 32);
    for (const auto& [key, value] : map) {
        stream.Write(uint64_t(key), 32);
        SerializeEntry(stream, const_cast<T&>(*value));  // a writing stream changes nothing
    }
}

// The keys rise, as they do in every map that was written.
template <class T>
static SimPersistentMap<T> ReadMap(SimBitStream& stream) {
    typename SimPersistentMap<T>::EntryList entries;
    int32_t count = stream.SerializeLength(0, 64);
    for (int32_t i = 0; i < count && !stream.Failed(); ++i) {
        int32_t key = int32_t(stream.Read(32));
        // Equal keys are refused too: after a 1, another 1 fails the stream just as a 0 does. The
        // entry is still added in this round, but then the loop ends, and Deserialize drops the
        // whole map when it sees Failed.
        if (!entries.empty() && key <= entries.back().first) stream.Fail();
        T value{};
        SerializeEntry(stream, value);
        entries.emplace_back(key, std::make_shared<const T>(std::move(value)));
    }
    return SimPersistentMap<T>(std::move(entries));
}

template <class T>
static bool HaveSameEntries(const SimPersistentMap<T>& a, const SimPersistentMap<T>& b) {
    return std::ranges::equal(a, b, [](const auto& one, const auto& other) {
        if (one.first != other.first) return false;
        // Copied maps can share an entry, and the same pointer needs no look at the contents.
        // Otherwise the bytes of Player decide; ActorId and Data don't count.
        return one.second == other.second || ToBytes(one.second->Player) == ToBytes(other.second->Player);
    });
}

// Most slots were never used in either frame, and are the same in both.
template <class T>
static size_t BytesInUse(const Entities& one, const Entities& other) {
    // The larger count decides: with 5 slots handed out in one frame and 9 in the other, 9 are
    // taken, so that those only one of them used aren't passed over. This rests on the slots from
    // Count on being as they were made.
    return size_t(std::max(one.Header<T>().Count, other.Header<T>().Count)) * sizeof(T);
}

template <class... Types>
static void CopySlots(Entities& to, const Entities& from) {
    (std::memcpy(&to.Slots<Types>(), &from.Slots<Types>(), BytesInUse<Types>(to, from)), ...);
}

template <class... Types>
static bool HaveSameSlots(const Entities& one, const Entities& other) {
    return ((std::memcmp(&one.Slots<Types>(), &other.Slots<Types>(), BytesInUse<Types>(one, other)) == 0) && ...);
}

// What lies out of sight bears a mark in predictions alone.
template <class... Types>
static bool HaveSameSlotsButForMarks(const Entities& one, const Entities& other) {
    const auto isSame = []<class T>(const T& a, const T& b) {
        T marked = a;
        // The copy of `a` takes over the mark of `b` before the bytes are compared. A slot that is
        // Active and Culled thus equals one that is just Active, while a difference in another
        // flag still counts.
        marked._flags = (a._flags & ~EntityFlags::Culled) | (b._flags & EntityFlags::Culled);
        return std::memcmp(&marked, &b, sizeof(T)) == 0;
    };
    // Goes through all slots, not just those up to Count.
    return (std::ranges::equal(one.Slots<Types>(), other.Slots<Types>(), isSame) && ...);
}

// Several byte arrays in one, each after its length.
static void Pack(std::vector<uint8_t>& packed, SimBitStream& stream) {
    std::vector<uint8_t> block = stream.TakeBytes();
    uint32_t length = uint32_t(block.size());
    // The lowest byte comes first on every machine: a block of 300 bytes is preceded by 44, 1, 0,
    // 0, since 300 = 1 * 256 + 44.
    for (int shift = 0; shift < 32; shift += 8) packed.push_back(uint8_t(length >> shift));
    packed.insert(packed.end(), block.begin(), block.end());
}

// The spans point into `packed` and hold only as long as its bytes do. Empty input gives an empty
// list rather than a failure; it is Deserialize that refuses it, for want of blocks.
static std::optional<std::vector<std::span<const uint8_t>>> Unpack(std::span<const uint8_t> packed) {
    std::vector<std::span<const uint8_t>> blocks;
    while (!packed.empty()) {
        if (packed.size() < 4) return std::nullopt;
        size_t length = 0;
        for (size_t i = 0; i < 4; ++i) length |= size_t(packed[i]) << (8 * i);
        packed = packed.subspan(4);
        // Has to come before first(length), which is undefined for a length beyond the end of the
        // span.
        if (length > packed.size()) return std::nullopt;
        blocks.push_back(packed.first(length));
        packed = packed.subspan(length);
    }
    return blocks;
}

void Frame::CopyFrom(const SimFrameBase& otherFrame) {
    // A frame of another class makes this throw std::bad_cast.
    const Frame& other = dynamic_cast<const Frame&>(otherFrame);
    Number = other.Number;
    IsVerified = other.IsVerified;
    std::memcpy(globals.get(), other.globals.get(), sizeof(Globals));
    // Must come before the headers are copied: BytesInUse needs this frame's old counts to
    // overwrite slots that only it had used.
    CopySlots<Attack, Character, EdgeGrab, Item, TutorialWaypoint>(*entities, *other.entities);
    entities->Headers = other.entities->Headers;
    botMemory = other.botMemory;
    playerData = other.playerData;
    playerConfigData = other.playerConfigData;
}

bool Frame::HasSameState(const SimFrameBase& otherFrame) const {
    const Frame& other = dynamic_cast<const Frame&>(otherFrame);
    // Without a PredictionArea the flags have to match exactly, and comparing the slots handed out
    // is enough.
    const auto haveSameSlots = context->PredictionArea
                                   ? HaveSameSlotsButForMarks<Attack, Character, EdgeGrab, Item, TutorialWaypoint>
                                   : HaveSameSlots<Attack, Character, EdgeGrab, Item, TutorialWaypoint>;
    // memcmp sees padding as well, so two states count as the same only if any padding agrees too.
    return std::memcmp(globals.get(), other.globals.get(), sizeof(Globals)) == 0 &&
           haveSameSlots(*entities, *other.entities) &&
           std::memcmp(&entities->Headers, &other.entities->Headers, sizeof entities->Headers) == 0 &&
           botMemory == other.botMemory && HaveSameEntries(playerData, other.playerData) &&
           HaveSameEntries(playerConfigData, other.playerConfigData);
}

std::vector<uint8_t> Frame::Serialize() const {
    std::vector<uint8_t> packed;
    SimBitStream players = SimBitStream::ForWriting(10240);
    WriteMap(players, playerData);
    Pack(packed, players);

    SimBitStream globalsBlock = SimBitStream::ForWriting(sizeof(Globals));
    sim::Serialize(globalsBlock, *globals);
    Pack(packed, globalsBlock);

    SimBitStream entitiesBlock = SimBitStream::ForWriting(sizeof(Entities));
    SerializeEntities(entitiesBlock, *entities);
    Pack(packed, entitiesBlock);

    SimBitStream bots = SimBitStream::ForWriting(10240);
    WriteMap(bots, playerConfigData);
    Pack(packed, bots);

    SimBitStream memory = SimBitStream::ForWriting();
    sim::Serialize(memory, const_cast<sim::BotMemory&>(botMemory));  // a writing stream changes nothing
    Pack(packed, memory);
    return packed;
}

// A snapshot comes from a peer: everything is read and checked aside before any of it counts.
bool Frame::Deserialize(std::span<const uint8_t> bytes) {
    auto blocks = Unpack(bytes);
    // Three blocks are required. Without a fourth or fifth, this frame keeps its own bot
    // configurations or bot memory.
    if (!blocks || blocks->size() < 3) return false;

    SimBitStream players((*blocks)[0]), globalsBlock((*blocks)[1]), entitiesBlock((*blocks)[2]);
    auto incomingPlayers = ReadMap<RuntimePlayerData>(players);
    auto incomingGlobals = std::make_unique<Globals>();
    sim::Serialize(globalsBlock, *incomingGlobals);
    auto incomingEntities = std::make_unique<Entities>();
    SerializeEntities(entitiesBlock, *incomingEntities);
    if (players.Failed() || globalsBlock.Failed() || entitiesBlock.Failed()) return false;
    const auto isAccepted = [&](const auto& entry) {
        return !context->AcceptsPlayer || context->AcceptsPlayer(entry.second->Player.PlayerConfig);
    };
    if (!std::ranges::all_of(incomingPlayers, isAccepted)) return false;
    if (!IsSound(*incomingGlobals) || !HasSoundLists(*incomingEntities) || !IsSound(*incomingEntities)) return false;
    if (context->CanContinueFrom && !context->CanContinueFrom(*context, *incomingGlobals, *incomingEntities))
        return false;

    auto incomingConfigs = playerConfigData;
    if (blocks->size() >= 4) {
        SimBitStream bots((*blocks)[3]);
        incomingConfigs = ReadMap<PlayerConfigData>(bots);
        if (bots.Failed()) return false;
    }
    // Read into a copy, since a read that fails halfway would otherwise leave this frame with a
    // mixture.
    auto incomingMemory = botMemory;
    if (blocks->size() >= 5) {
        SimBitStream memory((*blocks)[4]);
        sim::Serialize(memory, incomingMemory);
        if (memory.Failed()) return false;
    }

    // All checks lie behind, so the frame is either replaced as a whole or not touched at all.
    // Globals and entities are new objects from here on: pointers taken into the old ones must not
    // be used any more.
    playerData = std::move(incomingPlayers);
    globals = std::move(incomingGlobals);
    entities = std::move(incomingEntities);
    playerConfigData = std::move(incomingConfigs);
    botMemory = std::move(incomingMemory);
    return true;
}

uint64_t Frame::CalculateChecksum() const {
    // The two ways give different numbers for the same frame, so they can only be compared between
    // peers with the same setting. This one covers all five blocks in the form in which they
    // travel.
    if (context->SessionConfig.ChecksumCrossPlatform) return Crc64(Serialize());
    // Covers globals and entities as they lie in memory, and so depends on their layout. Player
    // records, bot configurations and bot memory don't enter it. The sum wraps around at 64 bits.
    return Crc64OfMemory(*globals) * 31 + Crc64OfMemory(*entities) + 16337;
}

std::string Frame::DumpFrame() const {
    std::string text = "RuntimeConfig\n" + RuntimeConfig().Dump();
    for (const auto& [seat, data] : playerData) text += "RuntimePlayer " + std::to_string(seat) + "\n";
    text += RecordDump::Dump("Globals", *globals);
    text += RecordDump::Dump("Entities", *entities);
    // Bot memory shows as a checksum only: two dumps tell that it differs, but not where.
    text += "BotMemory: " + std::to_string(Crc64(botMemory.Bytes())) + "\n";
    return text;
}

}  // namespace vorlan::sim
