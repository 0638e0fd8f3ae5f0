#pragma once

#include "sim/kernel/SimRelayMessages.h"

#include <functional>
#include <map>
#include <optional>
#include <string>

namespace vorlan::sim {

// Keeps the clients of one match in step. It closes one tick after another, with the inputs of every seat, and hands
// them to all; it never simulates. It keeps every closed tick, for clients that come late and for recordings.
//
// Times are seconds of the caller's clock. The caller has made sure that a client is who it says.
class SimRelay {
public:
    using Sender = std::function<void(std::vector<uint8_t> message)>;

    // The match begins when that many clients have sent their players, or after a while with those that are there.
    SimRelay(const SimSessionConfig& session, int expectedClients);

    // The seat of the client, the old one if it has been here before. None when the match is full or the client was
    // refused. The actor number is written into what it sends of its player.
    std::optional<int> Enter(const std::string& clientId, int32_t actorNumber, Sender send);
    void Leave(int seat);

    // False when the message could not have come from a sound client. It is refused from then on, so hang up.
    bool Receive(int seat, std::span<const uint8_t> message, double now);

    // To be called at least as often as there are ticks.
    void Update(double now);

    const std::vector<SimTickInput>& ClosedTicks() const { return closed; }
    int FirstDriftedTick() const { return driftedTick; }  // the first on which the clients disagree, 0 for none

private:
    struct Seat {
        std::string ClientId;
        int32_t ActorNumber = 0;
        Sender Send;  // none while the client is away
        bool IsRefused = false;
        std::map<int32_t, SimSeatInput> Inputs;  // of ticks that are still open
        SimSeatInput LastInput;
        std::optional<SimSeatInput> Payload;  // waits for the next tick
        int32_t PayloadNumber = 0;            // the newest that arrived
        int32_t ClosedPayloadNumber = 0;
        size_t PayloadBytes = 0;              // of all so far
        std::optional<int32_t> ReceivedTick;  // unknown until the client's first message
        int32_t SentTick = 0;
        int32_t MessageSentTime = 0;    // by the client's clock
        double MessageArrivedTime = 0;  // by the relay's
        double MessageBudget = 0;
        double BudgetTime = 0;
    };

    int32_t ClosedTick() const { return int32_t(closed.size()); }
    double TimeOf(int32_t tick) const { return startTime + tick * tickTime; }
    bool MayStart(double now);
    bool HasEveryInput(int32_t tick) const;
    bool IsSound(const Seat& seat, const SimClientMessage& message) const;
    bool MayTalk(Seat& seat, double now) const;
    void TakeInputs(Seat& seat, SimClientMessage& message);
    void CompareChecksum(const SimTickChecksum& checksum);
    void CloseTick();
    SimSeatInput TakeInput(Seat& seat, int32_t tick) const;
    void SendTicks(Seat& seat);

    SimSessionConfig session;
    double tickTime;
    int expectedClients;
    std::vector<Seat> seats;
    std::vector<SimTickInput> closed;
    std::map<int32_t, uint64_t> checksums;
    int32_t driftedTick = 0;
    int32_t dumpTick = 0;
    std::optional<double> firstEnteredTime;
    double startTime = 0;
    double updatedTime = 0;
    double sentTime = 0;
    bool hasStarted = false;
};

}  // namespace vorlan::sim
