#include "programs/crowd/Entrance.h"

namespace vorlan {

Entrance::Entrance(std::string server, const std::filesystem::path& data, int workers)
    : server(std::move(server)),
      place{.PortCount = workers},
      tokens(accounts::LoadSharedKey(data / "shared.key"), clock) {}

GameNetwork::Pass Entrance::PassOf(const std::string& player) const {
    const auto token = accounts::ConnectionToken::Parse(tokens.Issue(player));
    return {token->Name, token->Key};
}

std::unique_ptr<GameConnection> Entrance::Connect(
    GameNetwork& network, unsigned number, const GameNetwork::Pass& pass, GameServiceNumber service) const {
    return network.Connect(place.For(server, number), uint32_t(service), pass);
}

}  // namespace vorlan
