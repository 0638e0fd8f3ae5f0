#include "programs/crowd/Bystanders.h"

#include "programs/crowd/Scale.h"
#include "programs/crowd/Visitor.h"
#include "services/rooms/RoomKeys.h"

#include <algorithm>

namespace vorlan {
namespace {

class LoneSearcher final : RoomCallbacks {
public:
    explicit LoneSearcher(RoomClient::Connector connector) : client(std::move(connector)), news(client.Add(*this)) {}

    // Returns how long he waits for an answer by now.
    double Update(double now) {
        if (client.IsIdle()) client.Connect(CloudRegionCode::none, VersionOfGame());
        client.Update(now);
        if (!isSearching && client.MayEnterRoom() && now > searchedAt + SecondsBetweenSearches) {
            searchedAt = now;
            isSearching = true;
            client.JoinRandomRoom({.Expected = {{RoomKeys::Type, "a match that nobody offers"}}});
        }
        return isSearching ? now - searchedAt : 0;
    }

private:
    void OnConnectedToMaster() override { client.JoinLobby(); }
    void OnPhotonRandomJoinFailed(const std::string&) override { isSearching = false; }

    RoomClient client;
    Subscription news;
    bool isSearching = false;
    double searchedAt = 0;
};

// Of one player. A tick is due a sixtieth after the one before it, beginning with the one that came earliest.
struct DelayOfTicks {
    double Earliest = 1e9;
    double Add(double now, int tick) {
        const double due = now - tick / 60.0;
        Earliest = std::min(Earliest, due);
        return due - Earliest;
    }
};

}  // namespace

Bystanders::Bystanders(const Entrance& entrance, int duels) {
    std::vector<std::string> fighters;
    for (int i = 0; i < 2 * duels; ++i) fighters.push_back(entrance.LogIn("device of duellist " + std::to_string(i)));
    thread = std::jthread([this, &entrance, fighters = std::move(fighters)](
                              const std::stop_token& stop) { Live(stop, entrance, fighters); });
}

void Bystanders::Live(const std::stop_token& stop, const Entrance& entrance, const std::vector<std::string>& players) {
    GameNetwork network("127.0.0.2");
    const auto lineOf = [&](const std::string& name, int number) {
        return [&, name, number](
                   CloudRegionCode) { return entrance.Connect(network, unsigned(number), entrance.PassOf(name)); };
    };
    LoneSearcher searcher([&, connect = lineOf("searcher", 0)](
                              CloudRegionCode region) { return std::make_unique<Scale>(connect(region), heardBytes); });
    std::vector<std::unique_ptr<Visitor>> fighters;
    std::vector<DelayOfTicks> delaysOf(players.size());
    for (int i = 0; i < int(players.size()); ++i) {
        const Visitor::Table table{"duel " + std::to_string(i / 2), 2, true};
        fighters.push_back(std::make_unique<Visitor>(table, i % 2 == 0, lineOf(players[size_t(i)], i)));
        fighters.back()->TickCame = [&, i](double now, int tick) {
            const double delay = delaysOf[size_t(i)].Add(now, tick);
            const std::lock_guard lock(mutex);
            delays.push_back(delay);
        };
    }
    const auto start = std::chrono::steady_clock::now();
    while (!stop.stop_requested()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        const double now = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        for (auto& fighter : fighters) fighter->Update(now);
        const double waited = searcher.Update(now);
        const std::lock_guard lock(mutex);
        longestSearch = std::max(longestSearch, waited);
    }
}

Bystanders::Experience Bystanders::TakeExperience() {
    const std::lock_guard lock(mutex);
    const auto now = std::chrono::steady_clock::now();
    const double seconds = std::chrono::duration<double>(now - std::exchange(takenTime, now)).count();
    Experience experience{.LongestSearch = std::exchange(longestSearch, 0),
        .KilobytesPerSecond = double(heardBytes.exchange(0)) / 1000 / seconds};
    if (delays.empty()) return experience;
    const auto place = delays.begin() + ptrdiff_t(delays.size() * 99 / 100);
    std::ranges::nth_element(delays, place);
    experience.Tick99 = *place * 1000;
    delays.clear();
    return experience;
}

}  // namespace vorlan
