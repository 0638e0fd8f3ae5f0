#pragma once

#include "base/Budget.h"
#include "sim/kernel/SimHand.h"
#include "sim/kernel/SimRelayMessages.h"
#include "sim/kernel/SimTickStore.h"

#include <functional>
#include <map>
#include <optional>
#include <string>

namespace vorlan::sim {

// How many bytes of a match a client may be told. Honest players need half as much when all sticks move all the time on a bad
// line, and what is there at once when they have been away for a minute.
struct SimRelayBudget : Budget {
    static constexpr double AtOnce = 500'000, PerSecond = 50'000;
    SimRelayBudget() : Budget(AtOnce, PerSecond) {}
};

// A client as the room knows him.
struct SimRelayMember {
    std::string ClientId;  // the same when he comes back
    SimRecordOrigin Origin;
    bool IsWatcher = false;  // has a seat, but no fighter, and is waited for by nobody
    std::function<void(std::vector<uint8_t>& record)> Correct{};  // what he says of himself, if he isn't believed
    SimRelayBudget Told{};
};

// Somebody who should fight. If his own record isn't there when the match begins, a bot fights with this one until he comes.
struct SimRelayFighter {
    SimRelayMember Member;
    std::vector<uint8_t> StandIn;
};

struct SimRelaySetup {
    SimSessionConfig Session;
    int ExpectedPlayers = 1;  // the match begins with the records of that many, or after a while without the rest
    int FewestPlayers = 2;    // bots among them, once more than one is expected: with fewer it is called off
    int BotCount = 0;
    int32_t StartTick = 0;                    // above 0 it goes on from a frame that everybody has
    bool StopsForPauses = true;               // of whoever fights alone
    std::vector<SimRelayFighter> Fighters{};  // whose seats are kept for them
};

// Where a client sits, and by which of his lines.
struct SimRelayPlace {
    int Seat = 0;
    int Line = 0;
    int32_t ClosedTick = 0;  // the last one; no snapshot to begin from can be newer
};

// Keeps the clients of one match in step. It closes one tick after another, with the inputs of every seat, and hands
// them to all; it never simulates. While nobody is there the match stands still.
//
// Times are seconds of the caller's clock. The caller has made sure that a client is who it says.
class SimRelay {
public:
    using Sender = std::function<void(std::vector<uint8_t> message)>;

    explicit SimRelay(SimRelaySetup setup);

    // The client gets his old seat if he has been here before. None when the match is full or he was refused.
    std::optional<SimRelayPlace> Enter(const SimRelayMember& member, Sender send);
    // Nothing when he has come back by another line.
    void Leave(const SimRelayPlace& place, bool mayReturn = true);

    // False when the message could not have come from a sound client. He is refused from then on, so hang up.
    bool Receive(const SimRelayPlace& place, std::span<const uint8_t> message, double now);

    // To be called at least as often as there are ticks.
    void Update(double now);

    bool HasStarted() const { return hasStarted; }
    bool IsDeserted() const;                             // nobody who could tell its frame is heard
    bool HasRecordOf(const SimRelayPlace& place) const;  // he is ready to fight, or does so already
    bool IsHeard(const SimRelayPlace& place) const { return IsPresent(seats.at(size_t(place.Seat))); }
    // Nobody came whom the first player could fight.
    bool IsCalledOff() const { return isCalledOff; }
    std::vector<SimRelayFighter> Fighters() const;  // at their seats, for a match that goes on from a frame of this one
    const SimTickStore& ClosedTicks() const { return closed; }
    void ForgetTicks(int32_t upTo) { closed.Forget(upTo); }                          // since somebody knows their frame
    int32_t PlayedTick(int seat) const { return seats.at(size_t(seat)).TakenTick; }  // for which his input has come
    // As long as somebody whom all believe can play the match along, he says which checksum is right. Without him most players
    // do, if they are more than one.
    void AwaitJudge(bool isThere) { hasJudge = isThere; }
    void Judge(const SimTickChecksum& checksum) { agreed = checksum; }
    bool IsDisputed() const { return disputedTick > agreed.Tick; }  // clients have told different ones since then
    int FirstDriftedTick() const { return driftedTick; }  // the first on which the clients disagree, 0 for none

private:
    struct Seat {
        SimRelayMember Member;
        int Line = 0;
        Sender Send;  // none while the client is away
        bool IsRefused = false;
        bool MayReturn = true;
        std::map<int32_t, SimSeatInput> Inputs;  // of ticks that are still open
        int32_t TakenTick = 0;                   // of the newest input that has arrived
        SimHand Hand;
        std::optional<SimSeatInput> Payload;  // waits for the next tick
        bool HasRecord = false;               // his own has come, or the match has begun with the other one
        std::vector<uint8_t> StandIn;         // in its place
        int32_t PayloadNumber = 0;            // the newest that arrived
        int32_t ClosedPayloadNumber = 0;
        size_t PayloadBytes = 0;              // of all so far
        double PayloadTime = 0;               // when the newest arrived
        std::optional<int32_t> ReceivedTick;  // unknown until the client's first message
        int32_t SentTick = 0;
        int32_t ToldTick = 0;  // the last one when a message left for him
        double ToldTime = 0;
        SimRelayBudget Told;
        double HeardTime = 0;     // when the newest message arrived
        int32_t AbsentTicks = 0;  // the newest ones, which were closed without him
        bool IsPaused = false;    // as he said last
        // The one that was underway for longest since the client was last answered. His inputs must leave early enough
        // for a line that takes as long again.
        int32_t SlowestSentTime = 0;    // by the client's clock, in milliseconds
        double SlowestArrivedTime = 0;  // by the relay's
        bool IsAnswered = true;
    };

    int32_t ClosedTick() const { return closed.Last(); }
    double TimeOf(int32_t tick) const { return startTime + tick * tickTime; }
    Seat* Find(const SimRelayPlace& place);
    bool IsPresent(const Seat& seat) const;
    bool HasGivenUp(const Seat& seat) const;
    bool MayStart(double now);
    void Start(double now);
    void PassTime(double now);
    bool MayPause(const Seat& seat) const;
    bool IsPaused() const;
    bool HasEveryInput(int32_t tick) const;
    bool IsSound(const Seat& seat, const SimClientMessage& message) const;
    static void TakeTime(Seat& seat, int32_t sentTime, double now);
    void TakeInputs(Seat& seat, SimClientMessage& message);
    void TakePayload(Seat& seat, SimClientMessage& message, double now);
    void CompareChecksum(int seat, const SimTickChecksum& checksum);
    bool IsOfMost(uint64_t checksum, const std::map<int, uint64_t>& told) const;
    void CloseTick();
    SimSeatInput TakeInput(Seat& seat, int32_t tick) const;
    void SendTicks(double now, bool areNew);
    bool IsDue(const Seat& seat) const;  // the next message to him
    bool MayHear(Seat& seat, double now) const;
    void SendTicks(Seat& seat, double now);

    SimRelaySetup setup;
    double tickTime;
    std::vector<Seat> seats;
    SimTickStore closed;
    std::map<int32_t, std::map<int, uint64_t>> checksums;  // of the newest ticks, as each seat told them
    SimTickChecksum agreed;                                // the newest that most players told, or the judge
    bool hasJudge = false;
    int32_t driftedTick = 0, disputedTick = 0;  // the first and the newest on which the clients disagree
    int32_t dumpTick = 0;
    std::optional<double> firstEnteredTime;
    double startTime = 0;
    double updatedTime = 0;
    double sentTime = 0;
    size_t firstSeat = 0;  // that is told
    bool hasStarted = false;
    bool isCalledOff = false;
};

}  // namespace vorlan::sim
