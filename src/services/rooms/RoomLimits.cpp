#include "services/rooms/RoomLimits.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr size_t MaxNameBytes = 200;
constexpr size_t MaxKeys = 64;
constexpr size_t MaxTextBytes = 16 * 1024;
constexpr size_t MaxProcedureBytes = 50'000;
constexpr size_t MaxMatchBytes = 64 * 1024;
constexpr int MaxSeats = 32;
constexpr int MaxTicksPerSecond = 240;

bool IsReadable(std::string_view text, size_t maxBytes) {
    return text.size() <= maxBytes && std::ranges::none_of(text, [](char letter) {
        return (uint8_t(letter) < ' ' && letter != '\n') || letter == 127;
    });
}

bool IsName(std::string_view text) { return IsReadable(text, MaxNameBytes) && text.find('\n') == text.npos; }

bool Check(const PropertyTable& table) {
    return table.size() <= MaxKeys && std::ranges::all_of(table, [](const auto& entry) {
        const auto* text = std::get_if<std::string>(&entry.second);
        return !entry.first.empty() && IsName(entry.first) && (!text || IsReadable(*text, MaxTextBytes));
    });
}

bool Check(const RoomMember& player) { return IsName(player.NickName) && Check(player.Properties); }

bool Check(const RoomOptions& options) {
    return Check(options.Properties) && options.Plugins.size() <= MaxKeys && options.LobbyKeys.size() <= MaxKeys;
}

bool Check(const sim::SimSessionConfig& session) {
    return session.PlayerCount > 0 && session.PlayerCount <= MaxSeats && session.TicksPerSecond > 0 &&
           session.TicksPerSecond <= MaxTicksPerSecond;
}

bool Check(const request::Greet& it) { return IsName(it.Version); }
bool Check(const request::JoinLobby& it) { return IsName(it.Lobby); }
bool Check(const request::ListRooms& it) { return IsName(it.Lobby) && it.Filter.size() <= MaxTextBytes; }
bool Check(const request::CreateRoom& it) {
    return !it.Name.empty() && IsName(it.Name) && IsName(it.Lobby) && Check(it.Options) && Check(it.Player);
}
bool Check(const request::JoinRoom& it) { return IsName(it.Name) && Check(it.Player); }
bool Check(const request::JoinRandomRoom& it) {
    return IsName(it.Wish.Lobby) && Check(it.Wish.Expected) && it.Wish.Filter.size() <= MaxTextBytes &&
           Check(it.Player);
}
bool Check(const request::SetProperties& it) { return Check(it.Changed); }
bool Check(const request::CallProcedure& it) { return IsName(it.Name) && it.Arguments.size() <= MaxProcedureBytes; }
bool Check(const request::OfferMatch& it) {
    return it.Offer.RuntimeConfig.size() <= MaxMatchBytes && Check(it.Offer.Session);
}
bool Check(const request::EnterMatch& it) { return IsName(it.CharacterId); }
bool Check(const auto&) { return true; }

}  // namespace

bool IsSound(const RoomRequest& request) {
    return std::visit([](const auto& it) { return Check(it); }, request);
}

}  // namespace vorlan
