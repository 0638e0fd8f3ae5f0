#pragma once

#include "sim/kernel/SimGame.h"
#include "sim/kernel/SimRNG.h"
#include "sim/kernel/SimRelay.h"

#include <memory>

namespace vorlan::sim {

// How bad a client's line is, in both directions.
struct LineQuality {
    double Delay = 0;   // one way, in seconds
    double Jitter = 0;  // at most that much on top; messages overtake each other
    double Loss = 0;    // how many of all get lost, 0 to 1
    double Burst = 0;   // the line delivers only that often, in seconds, and then everything at once
    double Rate = 0;    // bytes a second in each direction, 0 for any number; the rest waits
    bool IsCut = false;
};

// The referee of online play: a relay and its clients in one process, connected by lines as bad as one likes, in a
// time of their own. It compares the checksums that the clients' recordings hold.
class TestRoom {
public:
    using Poll = std::function<SimSeatInput(SimGame& game)>;

    struct Client {
        std::string Id;
        int Seat = 0;
        SimRelayPlace Place;  // in the relay
        LineQuality Line;
        bool IsFrozen = false;  // its program hangs
        std::unique_ptr<SimConnection> Connection;
        std::unique_ptr<SimGame> Game;  // none when somebody else runs it
        uint64_t SentBytes = 0;
        uint64_t ReceivedBytes = 0;
        double LongestUpdate = 0;  // by the clock on the wall, in seconds
        size_t ComparedChecksums = 0;
    };

    TestRoom(const SimSessionConfig& session, SimTimeline::FrameMaker newFrame, int expectedClients);
    ~TestRoom();

    // A client whose game others run, over its connection.
    Client& Connect(const std::string& id, LineQuality line);
    // A client that comes while the match runs starts from another one's snapshot.
    Client& Enter(const std::string& id, LineQuality line, Poll poll, std::optional<SimSnapshot> snapshot = {});
    void Leave(Client& client, bool mayReturn = true);

    void Advance(double seconds);

    const SimRelay& Relay() const { return relay; }
    int FirstDifference() const { return firstDifference; }  // the tick on which two clients disagreed, 0 for none
    int ComparedChecksums() const { return comparedChecksums; }

private:
    class Wire;
    void Compare(Client& client);

    SimSessionConfig session;
    SimTimeline::FrameMaker newFrame;
    SimRelay relay;
    SimRNG random{};
    double now = 0;
    std::vector<std::unique_ptr<Client>> clients;
    std::map<std::string, SimRecordOrigin> origins;  // by the clients' ids
    std::map<int, uint64_t> checksums;
    int firstDifference = 0;
    int comparedChecksums = 0;
};

}  // namespace vorlan::sim
