#include "base/CommandLine.h"
#include "base/Json.h"
#include "base/TemporaryFolder.h"
#include "programs/crowd/Entrance.h"
#include "programs/crowd/ServerProcess.h"
#include "services/accounts/AccountsClient.h"
#include "services/accounts/HttpAccounts.h"

#include <algorithm>
#include <cstdio>
#include <span>
#include <thread>

namespace vorlan {
namespace {

using namespace accounts;

constexpr int CallsOfAStart = 45;  // until a game shows all of its player
constexpr int LogInsAtOnce = 16;   // more would only tell how fast this machine is

struct NeighboursResult {
    double lastReady = 0;  // s
    int refused = 0;       // who read that they had no internet connection, or couldn't meet anybody
};
VORLAN_DESCRIBE(NeighboursResult, (), (lastReady, refused))

// Starts his game: asks for what is his, and then goes where others are.
class Neighbour {
public:
    Neighbour(const Entrance& entrance, GameNetwork& network, const std::string& server, unsigned number)
        : entrance(entrance),
          network(network),
          number(number),
          account(std::make_unique<HttpAccounts>(server), "VORLAN", "device of neighbour " + std::to_string(number)) {
        account.Call(
            LoginWithCustomIDRequest{account.DeviceUniqueIdentifier, true}, [this](const auto&) { AskNext(); }, Fail());
    }

    void Update() { account.Update(); }
    bool IsLoggedIn() const { return isRefused || calls > 0; }
    bool IsReady() const {
        return isRefused || (!lines.empty() && std::ranges::all_of(lines, [](const auto& line) {
            return line->CurrentState() != GameConnection::State::Connecting;
        }));
    }
    bool IsRefused() const {
        return isRefused || std::ranges::any_of(lines,
                                [](const auto& line) { return line->CurrentState() == GameConnection::State::Lost; });
    }

private:
    std::function<void(const Error&)> Fail() {
        return [this](const Error&) { isRefused = true; };
    }
    void AskNext() {
        if (++calls < CallsOfAStart)
            return account.Call(GetUserInventoryRequest(), [this](const auto&) { AskNext(); }, Fail());
        for (const GameServiceNumber service : {GameServiceNumber::Rooms, GameServiceNumber::Chat})
            lines.push_back(entrance.Connect(network, number, entrance.PassOf(account.PlayFabId()), service));
    }

    const Entrance& entrance;
    GameNetwork& network;
    const unsigned number;
    AccountsClient account;
    int calls = 0;
    bool isRefused = false;
    std::vector<std::unique_ptr<GameConnection>> lines;
};

}  // namespace

// Prints what the help of `crowd` promises.
bool PlayNeighbours(std::span<char*> arguments) {
    int count = 200;
    CommandLine line("");
    line.Number("--players", count, 1);
    line.Read(arguments);
    const TemporaryFolder folder;
    const ServerProcess server({"--data", folder.Path, "--workers", "1"});
    const Entrance entrance(server.Address(), folder.Path, 1);
    GameNetwork network;
    const auto start = std::chrono::steady_clock::now();
    std::vector<std::unique_ptr<Neighbour>> neighbours;
    const auto loggedIn = [&] {
        return std::ranges::count_if(neighbours, [](const auto& each) { return each->IsLoggedIn(); });
    };
    while (int(neighbours.size()) < count ||
           !std::ranges::all_of(neighbours, [](const auto& each) { return each->IsReady(); })) {
        while (int(neighbours.size()) < std::min<int>(count, loggedIn() + LogInsAtOnce))
            neighbours.push_back(
                std::make_unique<Neighbour>(entrance, network, server.Address(), unsigned(neighbours.size())));
        for (const auto& each : neighbours) each->Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    const NeighboursResult result{std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(),
        int(std::ranges::count_if(neighbours, [](const auto& each) { return each->IsRefused(); }))};
    std::puts(boost::json::serialize(WriteJson(result)).c_str());
    return result.refused == 0;
}

}  // namespace vorlan
