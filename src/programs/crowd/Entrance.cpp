#include "programs/crowd/Entrance.h"

#include "base/Files.h"
#include "services/accounts/AccountsClient.h"
#include "services/accounts/HttpAccounts.h"

#include <stdexcept>
#include <thread>

namespace vorlan {

// As the games beside this program say it.
std::string VersionOfGame() {
    const auto programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    std::string revision = ReadTextFile(programs / "content/revision.txt").value_or("");
    std::erase(revision, '\n');
    return "1." + revision;
}

Entrance::Entrance(std::string server, const std::filesystem::path& data, int workers)
    : server(std::move(server)),
      place{.PortCount = workers},
      tokens(accounts::LoadSharedKey(data / "shared.key"), clock) {}

std::string Entrance::LogIn(const std::string& device) const {
    accounts::AccountsClient account(std::make_unique<accounts::HttpAccounts>(server), "VORLAN", device);
    account.Call(
        accounts::LoginWithCustomIDRequest{device, true}, [](const auto&) {},
        [](const accounts::Error& error) { throw std::runtime_error(error.Message); });
    while (account.PlayFabId().empty()) {
        account.Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return account.PlayFabId();
}

GameNetwork::Pass Entrance::PassOf(const std::string& player) const {
    const auto token = accounts::ConnectionToken::Parse(tokens.Issue(player));
    return {token->Name, token->Key};
}

std::unique_ptr<GameConnection> Entrance::Connect(
    GameNetwork& network, unsigned number, const GameNetwork::Pass& pass, GameServiceNumber service) const {
    return network.Connect(place.For(server, number), uint32_t(service), pass);
}

}  // namespace vorlan
