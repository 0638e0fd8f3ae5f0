/*
 * Runs a relay and its clients together on a simulated clock, so that bad lines can be tried
 * without a network. Messages wait in a Wire until the clock reaches their arrival. Advance moves
 * the clock in small steps, hands the relay what has arrived, and updates the games less often.
 * After each update the checksums a game has recorded are compared with those of the others.
 */
#include "sim/kernel/TestRoom.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace vorlan::sim {
namespace {

constexpr double StepSeconds = 1.0 / 240;  // the lines and the relay look at their messages that often
// The games are updated at every fourth step, which makes 60 times a simulated second.
constexpr int StepsPerUpdate = 4;

}  // namespace

// Carries messages both ways, each with a fate of its own.
class TestRoom::Wire : public SimConnection {
public:
    // Both are kept by reference and must outlive the wire. A client lives on the heap, so it
    // stays where it is when the list of clients grows.
    Wire(TestRoom& itsRoom, Client& itsClient) : room(itsRoom), client(itsClient) {}

    void Send(std::vector<uint8_t> message) override {
        // Counted before its fate is known, so lost messages are included, but not the header.
        client.SentBytes += message.size();
        Carry(std::move(message), toRelay);
    }
    std::optional<std::vector<uint8_t>> Receive() override { return TakeFirst(toClient); }

    void SendToClient(std::vector<uint8_t> message) {
        client.ReceivedBytes += message.size();
        Carry(std::move(message), toClient);
    }
    std::optional<std::vector<uint8_t>> ReceiveFromClient() { return TakeFirst(toRelay); }

private:
    struct Direction {
        // Messages with the same arrival keep the order in which they were sent. Jitter can still
        // let a later one overtake.
        std::multimap<double, std::vector<uint8_t>> Messages{};  // by the time of their arrival
        double FreeTime = 0;                                     // when all of them have left
    };

    void Carry(std::vector<uint8_t> message, Direction& direction) {
        constexpr double HeaderBytes = 55;  // what the network adds to each
        const LineQuality& line = client.Line;
        // Both are drawn for every message, even a lost one, so changing the loss of a line
        // doesn't shift the random numbers of later messages.
        double luck = room.random.NextUnit().ToDouble(), chance = room.random.NextUnit().ToDouble();
        if (line.IsCut || luck < line.Loss) return;
        direction.FreeTime = std::max(direction.FreeTime, room.now);
        // A message waits for those before it. At a rate of 1000, two messages of 45 bytes sent
        // together into a free line leave after 0.1 and 0.2 seconds, as each takes 100 bytes with
        // its header.
        if (line.Rate > 0) direction.FreeTime += (HeaderBytes + double(message.size())) / line.Rate;
        double arrival = direction.FreeTime + line.Delay + line.Jitter * chance;
        // Held back to the next multiple of Burst: with 0.05, an arrival at 0.12 becomes 0.15.
        if (line.Burst > 0) arrival = std::ceil(arrival / line.Burst) * line.Burst;
        direction.Messages.emplace(arrival, std::move(message));
    }
    std::optional<std::vector<uint8_t>> TakeFirst(Direction& direction) {
        auto& messages = direction.Messages;
        if (messages.empty() || messages.begin()->first > room.now) return std::nullopt;
        return std::move(messages.extract(messages.begin()).mapped());
    }

    TestRoom& room;
    Client& client;
    Direction toRelay, toClient;
};

TestRoom::TestRoom(const SimSessionConfig& config, SimTimeline::FrameMaker maker, int expectedClients)
    : session(config), newFrame(std::move(maker)), relay({.Session = config, .ExpectedPlayers = expectedClients}) {
    // A fixed seed, so the same messages sent in the same order meet the same fate in every run.
    random.Seed(1);
}

TestRoom::~TestRoom() = default;

TestRoom::Client& TestRoom::Connect(const std::string& id, LineQuality line) {
    auto client = std::make_unique<Client>();
    client->Id = id;
    client->Line = line;
    auto wire = std::make_unique<Wire>(*this, *client);
    const auto place = int32_t(origins.size());
    // Whoever comes back under the same id gets his first origin again. The first id has 0, 0, 1
    // and the second 1, 1, 2, no matter how often either returns.
    const SimRecordOrigin& origin = origins.try_emplace(id, SimRecordOrigin{place, place, place + 1}).first->second;
    // The callback refers to the wire itself, not to the pointer, which is moved into the client
    // below.
    auto entered = relay.Enter(
        {id, origin}, [&wire = *wire](std::vector<uint8_t> message) { wire.SendToClient(std::move(message)); });
    if (!entered) throw std::runtime_error("The relay lets nobody in any more.");
    client->Place = *entered;
    client->Seat = entered->Seat;
    client->Connection = std::move(wire);
    return *clients.emplace_back(std::move(client));
}

TestRoom::Client& TestRoom::Enter(
    const std::string& id, LineQuality line, Poll poll, std::optional<SimSnapshot> snapshot) {
    // Has to come first, since the relay assigns the seat and the closed tick that the setup
    // needs.
    Client& client = Connect(id, line);
    SimGameSetup setup;
    setup.Mode = SimGameMode::Multiplayer;
    setup.Session = session;
    setup.NewFrame = newFrame;
    setup.LocalSeats = {client.Seat};
    // There is no game yet, so it is looked up at each call.
    setup.PollInput = [&client, poll](int) { return poll(*client.Game); };
    setup.Connection = client.Connection.get();
    setup.RecordsChecksums = true;
    setup.Snapshot = std::move(snapshot);
    setup.ClosedTick = client.Place.ClosedTick;
    client.Game = std::make_unique<SimGame>(std::move(setup));
    return client;
}

void TestRoom::Leave(Client& client, bool mayReturn) {
    // The relay is told first, because erasing destroys the client with its Place and wire. The
    // caller's reference is dead afterwards.
    relay.Leave(client.Place, mayReturn);
    std::erase_if(clients, [&](const auto& other) { return other.get() == &client; });
}

void TestRoom::Advance(double seconds) {
    // Rounded to the nearest step: one second gives 240 steps, 0.01 seconds give 2.
    const int steps = int(seconds / StepSeconds + 0.5);
    for (int step = 0; step < steps; ++step) {
        now += StepSeconds;
        // This goes on for frozen clients too, so what they sent before still arrives.
        for (auto& client : clients)
            while (auto message = static_cast<Wire&>(*client->Connection).ReceiveFromClient())
                relay.Receive(client->Place, *message, now);
        relay.Update(now);
        if (step % StepsPerUpdate != 0) continue;
        for (auto& client : clients) {
            // Clients made by Connect alone have no game. What is sent to them, or to frozen ones,
            // waits in their wire.
            if (!client->Game || client->IsFrozen) continue;
            // Real time, only to measure how long the update takes. The game itself is given
            // simulated time.
            auto start = std::chrono::steady_clock::now();
            client->Game->Update(StepsPerUpdate * StepSeconds);
            std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
            client->LongestUpdate = std::max(client->LongestUpdate, taken.count());
            Compare(*client);
        }
    }
}

void TestRoom::Compare(Client& client) {
    const auto& known = client.Game->Recording().Checksums;
    // Each client remembers how far its list was compared, so no checksum counts twice.
    for (; client.ComparedChecksums < known.size(); ++client.ComparedChecksums) {
        const SimTickChecksum& checksum = known[client.ComparedChecksums];
        // The first client to report a tick sets its checksum, and the others are held against it.
        // Three clients make two comparisons for a tick.
        auto [first, isNew] = checksums.insert({checksum.Tick, checksum.Checksum});
        if (isNew) continue;
        ++comparedChecksums;
        // Keeps the difference found first; 0 stands for none.
        if (first->second != checksum.Checksum && firstDifference == 0) firstDifference = checksum.Tick;
    }
}

}  // namespace vorlan::sim
