#pragma once

#include "sim/kernel/SimReplay.h"

namespace vorlan::sim {

// What a client and the relay tell each other, several times a second. Each message repeats what the other side has
// not confirmed yet, so that a lost one costs nothing but a little time.

constexpr int MaxTicksInMessage = 60;
constexpr size_t MaxInputBytes = 17;  // as a game writes them: the stick, and in the last byte a bit for each button
constexpr size_t MaxPayloadBytes = 2 * 1024;
constexpr int TicksUnderwayForRest = 16;  // for so many that haven't arrived yet the next message waits one more tick

// Who sent a player's record, as the room has him: a client can't choose his place or his team.
struct SimRecordOrigin {
    int32_t IndexInRoom = 0;
    int32_t TeamId = 0;
    int32_t ActorNumber = 0;

    // The last bytes of every record that a client sends are kept free for it.
    void WriteBehind(std::vector<uint8_t>& record) const;
    static constexpr size_t ByteCount = 12;
};
VORLAN_DESCRIBE(SimRecordOrigin, (), (IndexInRoom, TeamId, ActorNumber))

struct SimClientMessage {
    int32_t SentTime = 0;      // in milliseconds of the client's own clock
    int32_t ReceivedTick = 0;  // every closed tick up to this one has arrived
    int32_t FirstTick = 0;     // of the inputs
    std::vector<SimSeatInput> Inputs;
    int32_t PayloadNumber = 0;  // 0 for none, else one higher than that of the payload before
    SimSeatInput Payload;       // without input
    SimTickChecksum Checksum;   // the newest
    bool IsPaused = false;      // he would like the time to stand still

    void Serialize(SimBitStream& stream);
};

// Closed ticks without gaps.
struct SimTickPack {
    std::vector<SimTickInput> Ticks;

    void Serialize(SimBitStream& stream);
};

struct SimRelayMessage {
    int32_t SentTime = 0;       // of this client's message that took longest of late, by its own clock
    int32_t ArrivedTime = 0;    // when that was, in milliseconds since the match began
    int32_t PayloadNumber = 0;  // the newest that went into a tick
    int32_t DumpTick = 0;       // the clients have drifted apart: each writes down its frame of this tick
    int32_t OldestTick = 0;     // that the relay still has; who needs an older one must begin from a snapshot
    SimTickChecksum Agreed;     // by most players; who has another at that tick plays a match of his own
    bool MayPause = false;      // this client, since nobody else fights
    bool IsPaused = false;      // the match
    SimTickPack Closed;
    Newer<std::vector<std::vector<uint8_t>>> Packs;  // of closed ticks in their place, for who is far behind

    void Serialize(SimBitStream& stream);
};

}  // namespace vorlan::sim
