#pragma once

#include "sim/kernel/SimEventBase.h"
#include "sim/kernel/SimTickInput.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace vorlan::sim {

// The whole state of a match at one tick, as the session handles it: it makes frames, copies them, steps them and
// compares them, and never looks inside.
class SimFrameBase {
public:
    SimFrameBase() = default;
    virtual ~SimFrameBase() = default;
    SimFrameBase(const SimFrameBase&) = delete;
    SimFrameBase& operator=(const SimFrameBase&) = delete;

    int32_t Number = 0;       // the tick; 0 is the state before the first one
    bool IsVerified = false;  // made from the final inputs of every player

    // Tick 0 of a fresh match. A frame that is restored or copied needs none.
    virtual void Start() = 0;
    // Moves on by one tick.
    virtual void Simulate(const SimTickInput& input, bool isVerified) = 0;
    // State, number and status. Events stay where they were raised.
    virtual void CopyFrom(const SimFrameBase& other) = 0;
    // Whether both hold the same state, wherever it came from.
    virtual bool HasSameState(const SimFrameBase& other) const = 0;

    virtual std::vector<uint8_t> Serialize() const = 0;
    // Bytes of another client. False when they are refused; the frame is then as it was before.
    virtual bool Deserialize(std::span<const uint8_t> bytes) = 0;

    virtual uint64_t CalculateChecksum() const = 0;
    virtual std::string DumpFrame() const = 0;

    // The events raised since the last call, newest first. Whoever takes them releases them.
    SimEventBase* TakeEvents() { return std::exchange(events, nullptr); }
    void AddEvent(SimEventBase* event) {
        event->Tick = Number;
        event->Tail = events;
        events = event;
    }
    // Releases events that nobody took, before the object is used for another tick.
    void Reset() {
        for (SimEventBase* event = TakeEvents(); event;) std::exchange(event, event->Tail)->Release();
    }

private:
    SimEventBase* events = nullptr;
};

}  // namespace vorlan::sim
