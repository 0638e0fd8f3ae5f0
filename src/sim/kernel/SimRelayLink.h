#pragma once

#include "sim/kernel/SimConnection.h"
#include "sim/kernel/SimRelayMessages.h"

#include <deque>
#include <functional>
#include <map>

namespace vorlan::sim {

// A client's end of the line to the relay: it sends what its seat presses until that is confirmed, collects the
// closed ticks, and runs the clock that keeps the client just far enough ahead for its inputs to arrive in time.
class SimRelayLink {
public:
    // The match is known up to the given tick.
    SimRelayLink(SimConnection& connection, const SimSessionConfig& session, int seat, int knownTick);

    void Receive(double elapsedSeconds);
    void PollInputs(const std::function<SimSeatInput()>& poll);
    void Send(const SimTickChecksum& newest, bool asksToPause);

    // The next closed tick, once each.
    std::optional<SimTickInput> NextClosed();
    bool HasClosed() const { return takenTick < receivedTick; }
    // What that tick will most likely be: all others go on as they last did.
    SimTickInput Predict(int tick) const;

    // Which tick to show, with the part of it that has passed.
    double Clock() const { return clock - lag; }
    bool IsRunning() const { return isRunning; }  // the relay has begun
    bool MayPause() const { return mayPause; }
    int Ping() const;
    int DumpTick() const { return dumpTick; }
    bool IsTooSlow() const { return stalledTime > 0.5; }  // what the player presses shows late
    // This client is so far behind that the relay can't help it any more, or has begun from a frame that was false.
    bool NeedsSnapshot() const { return receivedTick + 1 < oldestTick || hasDrifted; }
    void QueuePayload(SimSeatInput payload) { payloads.push_back(std::move(payload)); }

private:
    void Take(SimRelayMessage& message);
    void Take(SimTickPack& pack);
    void KeepInTime(double way, double secondsSinceLast);
    void KeepPictureSteady(double elapsedSeconds);
    void CompareChecksum();

    SimConnection& connection;
    SimSessionConfig session;
    int seat;
    int takenTick;     // by the simulation
    int receivedTick;  // without a gap
    std::map<int32_t, SimTickInput> closed;
    SimTickInput lastClosed;

    std::map<int32_t, SimSeatInput> inputs;  // this seat's, until they are confirmed
    int polledTick = 0;
    std::deque<SimSeatInput> payloads;
    int32_t payloadNumber = 1;  // of the first that waits

    double time = 1;     // so that the first message has one. It stands still when the match does
    double silence = 1;  // since the newest message left
    int sentTick = 0;
    double clock = 0;  // for which tick the player presses
    double rate = 1;
    bool wasFarOff = false;  // when measured last. Once means only that something has hung for a moment
    double lag = 0;          // ticks that the picture is behind it, on lines on which it could only hop there
    double longestWay = 0;   // of late
    int measuredTime = 0;    // when the newest message left of which the relay has told
    bool isRunning = false;
    bool mayPause = false;
    bool isPaused = false;
    int ping = 0;
    double hush = 0;  // in seconds, since the relay was heard
    int dumpTick = 0;
    int oldestTick = 0;
    std::map<int32_t, uint64_t> checksums;  // this client's own, of the newest ticks
    SimTickChecksum agreed;
    bool hasDrifted = false;
    double stalledTime = 0;  // of late, while the clock was further ahead than may be predicted
};

}  // namespace vorlan::sim
