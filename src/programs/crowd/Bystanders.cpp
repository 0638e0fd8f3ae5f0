#include "programs/crowd/Bystanders.h"

#include "programs/crowd/Scale.h"
#include "programs/crowd/Visitor.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/SnapshotChunk.h"
#include "sim/content/MatchRequest.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr double SecondsOverslept = 0.01;  // by this program, which is none of the server's doing

class LoneSearcher final : RoomCallbacks {
public:
    explicit LoneSearcher(RoomClient::Connector connector) : client(std::move(connector)), news(client.Add(*this)) {}

    // Returns how long he has been waiting for an answer, or for a line by which he could ask.
    double Update(double now) {
        time = now;
        const double waited = std::max(now - wishedAt, 0.0);
        if (client.IsIdle()) client.Connect(CloudRegionCode::none, VersionOfGame());
        client.Update(now);
        if (now > wishedAt && client.MayEnterRoom())
            client.JoinRandomRoom({.Expected = {{RoomKeys::Type, "a match that nobody offers"}}});
        return waited;
    }

private:
    void OnConnectedToMaster() override { client.JoinLobby(); }
    void OnPhotonRandomJoinFailed(const std::string&) override { wishedAt = time + SecondsBetweenSearches; }

    RoomClient client;
    Subscription news;
    double time = 0, wishedAt = 0;
};

// Plays bots in a room of his own, until his game crashes and needs the frame of the match.
class LoneReturner final : RoomCallbacks {
public:
    explicit LoneReturner(RoomClient::Connector connector) : client(std::move(connector)), news(client.Add(*this)) {}

    // Returns how long he has been waiting for it.
    double Update(double now, bool hasCrashed) {
        if (client.IsIdle()) client.Connect(CloudRegionCode::none, VersionOfGame());
        client.Update(now);
        if (!link) return 0;
        link->Receive(now - std::exchange(time, now));
        while (link->NextClosed()) continue;
        link->PollInputs([] { return sim::SimSeatInput(); });
        link->Send({}, false);
        if (!hasCrashed || hasFrame) return 0;
        if (!askedAt) client.Rpc(SnapshotChunk::AskCall, client.LocalPlayer().ActorNumber, {}), askedAt = now;
        return now - *askedAt;
    }

private:
    void OnConnectedToMaster() override { client.CreateRoom("returner's", {}); }
    void OnCreatedRoom() override {
        client.SetLocalProperties({{PlayerKeys::RoomIndex, 0}});
        client.OfferMatch({setup.RuntimeConfig.ToByteArray(), setup.Session, 3});
        client.EnterMatch();
    }
    void OnMatchEntered(const MatchPlace& place) override {
        link.emplace(client.MatchConnection(), setup.Session, place.Seat, place.ClosedTick);
        link->QueuePayload({{}, {}, setup.PlayerPayload(0)});
    }
    void OnRpc(const RoomMember&, const std::string&, std::span<const uint8_t> message) override {
        const std::optional<SnapshotChunk> piece = ReadSnapshotChunk(message);
        hasFrame |= piece && piece->Last;
    }

    const sim::MatchSetup setup = sim::PrepareMatch({.Players = {"Spartacus"}, .Bots = {"Thor", "Anubis", "Cupid"}});
    RoomClient client;
    Subscription news;
    std::optional<sim::SimRelayLink> link;
    double time = 0;
    std::optional<double> askedAt;
    bool hasFrame = false;
};

}  // namespace

Bystanders::Bystanders(const Entrance& entrance, int duels) : fighters(2 * duels) {
    std::vector<std::string> players;
    for (int i = 0; i < fighters; ++i) players.push_back(entrance.LogIn("device of duellist " + std::to_string(i)));
    thread = std::jthread([this, &entrance, players = std::move(players)](
                              const std::stop_token& stop) { Live(stop, entrance, players); });
}

void Bystanders::Live(const std::stop_token& stop, const Entrance& entrance, const std::vector<std::string>& players) {
    GameNetwork network("127.0.0.2");
    const auto lineOf = [&](const std::string& name, int number) {
        return [&, name, number](
                   CloudRegionCode) { return entrance.Connect(network, unsigned(number), entrance.PassOf(name)); };
    };
    LoneSearcher searcher([&, connect = lineOf("searcher", 0)](
                              CloudRegionCode region) { return std::make_unique<Scale>(connect(region), heardBytes); });
    LoneReturner returner(lineOf("returner", 0));
    std::vector<std::unique_ptr<Visitor>> visitors;
    bool hasOverslept = false;
    for (int i = 0; i < int(players.size()); ++i) {
        const Visitor::Table table{"duel " + std::to_string(i / 2), 2, true};
        visitors.push_back(std::make_unique<Visitor>(table, i % 2 == 0, lineOf(players[size_t(i)], i)));
        visitors.back()->TickCame = [&](double seconds) {
            if (hasOverslept) return;
            const std::lock_guard lock(mutex);
            delays.push_back(seconds);
        };
    }
    const auto start = std::chrono::steady_clock::now();
    for (double now = 0, before = 0; !stop.stop_requested(); before = now) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        now = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        hasOverslept = now > before + SecondsOverslept;
        for (auto& visitor : visitors) visitor->Update(now);
        const double waited = searcher.Update(now), waitedForFrame = returner.Update(now, needsFrame);
        const std::lock_guard lock(mutex);
        longestSearch = std::max(longestSearch, waited);
        longestReturn = std::max(longestReturn, waitedForFrame);
    }
}

Bystanders::Experience Bystanders::TakeExperience() {
    const std::lock_guard lock(mutex);
    const auto now = std::chrono::steady_clock::now();
    const double seconds = std::chrono::duration<double>(now - std::exchange(takenTime, now)).count();
    Experience experience{.LongestSearch = std::exchange(longestSearch, 0),
        .LongestReturn = std::exchange(longestReturn, 0),
        .KilobytesPerSecond = double(heardBytes.exchange(0)) / 1000 / seconds};
    if (delays.empty()) return experience;
    experience.TicksPerSecond = double(delays.size()) / fighters / seconds;
    const auto place = delays.begin() + ptrdiff_t(delays.size() * 99 / 100);
    std::ranges::nth_element(delays, place);
    experience.Tick99 = *place * 1000;
    delays.clear();
    return experience;
}

}  // namespace vorlan
