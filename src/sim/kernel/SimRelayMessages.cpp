/*
 * Turns what a client and the relay tell each other into bits and back. Each function serves both
 * directions, since the stream knows whether it writes or reads, so the order of the calls is the
 * format and both ends must share it. Inputs are coded against those of the tick before, the first
 * of a message against an empty one, so that a message can be read without those that were lost.
 */
#include "sim/kernel/SimRelayMessages.h"

#include "sim/kernel/Serialize.h"

#include <algorithm>

namespace vorlan::sim {

static void SerializeFlags(SimBitStream& stream, SimInputFlags& flags) {
    if (stream.Writing()) stream.Write(uint64_t(flags), 4);
    else flags = SimInputFlags(stream.Read(4));
}

// Only the bytes that differ from those of the tick before take room.
static void SerializeInput(SimBitStream& stream, SimSeatInput& seat, const SimSeatInput& before) {
    // While reading this is false at first, and the next line fills in what was sent.
    bool isSame = stream.Writing() && seat.Flags == before.Flags && seat.Input == before.Input;
    SerializePlain(stream, isSame);
    if (isSame) {
        seat.Flags = before.Flags;
        seat.Input = before.Input;
        return;
    }
    SerializeFlags(stream, seat.Flags);
    uint8_t length = uint8_t(seat.Input.size());
    SerializePlain(stream, length);
    // Each byte takes at least one bit, so a length beyond the bits that are left is false and
    // must fail before the resize.
    if (length > stream.BitsLeft()) return stream.Fail();
    seat.Input.resize(length);
    for (size_t i = 0; i < length; ++i) {
        uint8_t old = i < before.Input.size() ? before.Input[i] : 0;
        if (stream.Writing()) {
            const bool isSameByte = seat.Input[i] == old;
            // The lowest bit goes first: a lone 1 for an unchanged byte, else 0 and then the byte.
            // A change from 5 to 6 writes 12 in nine bits, of which the reader takes 0, then 6.
            stream.Write(isSameByte ? 1 : uint64_t(seat.Input[i]) << 1, isSameByte ? 1 : 9);
        } else {
            seat.Input[i] = stream.Read(1) ? old : uint8_t(stream.Read(8));
        }
    }
}

static void SerializePayload(SimBitStream& stream, std::vector<uint8_t>& payload) {
    bool isEmpty = payload.empty();
    SerializePlain(stream, isEmpty);
    if (isEmpty) payload.clear();
    else SerializeList(stream, payload);
}

static size_t SerializeTickCount(SimBitStream& stream, size_t count) {
    uint8_t written = uint8_t(count);
    SerializePlain(stream, written);
    // A reader's own count is overwritten above. A failure gives 0, so that the callers resize
    // their lists to nothing.
    if (written <= MaxTicksInMessage) return written;
    stream.Fail();
    return 0;
}

void SimRecordOrigin::WriteBehind(std::vector<uint8_t>& record) const {
    const std::vector<uint8_t> bytes = ToBytes(*this);
    // A record without room for the origin ends up empty, which counts as none.
    if (record.size() < bytes.size()) return record.clear();
    std::ranges::copy(bytes, record.end() - ptrdiff_t(bytes.size()));
}

void SimClientMessage::Serialize(SimBitStream& stream) {
    SerializePlain(stream, SentTime);
    SerializePlain(stream, ReceivedTick);
    SerializePlain(stream, FirstTick);
    Inputs.resize(SerializeTickCount(stream, Inputs.size()));
    const SimSeatInput none;
    for (size_t i = 0; i < Inputs.size() && !stream.Failed(); ++i)
        SerializeInput(stream, Inputs[i], i == 0 ? none : Inputs[i - 1]);
    SerializePlain(stream, PayloadNumber);
    if (PayloadNumber != 0) {
        SerializeFlags(stream, Payload.Flags);
        SerializePayload(stream, Payload.Payload);
    }
    SerializePlain(stream, Checksum.Tick);
    SerializePlain(stream, Checksum.Checksum);
    SerializePlain(stream, IsPaused);
}

void SimRelayMessage::Serialize(SimBitStream& stream) {
    for (int32_t* number : {&SentTime, &ArrivedTime, &PayloadNumber, &DumpTick, &OldestTick})
        SerializePlain(stream, *number);
    SerializePlain(stream, Agreed.Tick);
    SerializePlain(stream, Agreed.Checksum);
    SerializePlain(stream, MayPause);
    SerializePlain(stream, IsPaused);
    Closed.Serialize(stream);
    Packs.Serialize(stream);
}

void SimTickPack::Serialize(SimBitStream& stream) {
    Ticks.resize(SerializeTickCount(stream, Ticks.size()));
    if (Ticks.empty()) return;
    SerializePlain(stream, Ticks[0].Tick);
    const size_t seats = size_t(stream.SerializeLength(Ticks[0].Seats.size(), 1));
    const SimSeatInput none;
    for (size_t i = 0; i < Ticks.size() && !stream.Failed(); ++i) {
        SimTickInput& tick = Ticks[i];
        // Only the first number is sent, the others follow from it. Unsigned addition lets a false
        // one at the end of the range wrap, where a signed one would overflow.
        tick.Tick = int32_t(uint32_t(Ticks[0].Tick) + uint32_t(i));
        tick.Seats.resize(seats);
        for (size_t seat = 0; seat < seats; ++seat) {
            SerializeInput(stream, tick.Seats[seat], i == 0 ? none : Ticks[i - 1].Seats[seat]);
            SerializePayload(stream, tick.Seats[seat].Payload);
        }
    }
}

}  // namespace vorlan::sim
