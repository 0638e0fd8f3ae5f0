/*
 * Decides whether a request or a property table keeps to fixed bounds of size and content. IsSound
 * visits the request and picks a Check by its type; these put their answers together from IsName,
 * IsReadable, AreNames and the table's IsSound. Nothing is changed or kept, so the answer depends
 * on the argument alone.
 */
#include "services/rooms/RoomLimits.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr size_t MaxNameBytes = 400;  // of a room, with that of its host, who may have one of 64 letters
constexpr size_t MaxKeys = 64;
constexpr size_t MaxTableBytes = 16 * 1024;
constexpr size_t MaxFilterBytes = 1024;
constexpr size_t MaxProcedureBytes = 50'000;
constexpr size_t MaxMatchBytes = 64 * 1024;
constexpr size_t MaxStartPieces = 50;
constexpr int MaxBots = 32;

}  // namespace

static bool IsReadable(std::string_view text) {
    // The cast matters where char is signed: bytes of UTF-8 above 127 would be negative there and
    // count as control letters.
    return std::ranges::none_of(
        text, [](char letter) { return (uint8_t(letter) < ' ' && letter != '\n') || letter == 127; });
}

static bool IsName(std::string_view text) {
    // Sizes are in bytes, not letters, and an empty text passes; a request that needs a name asks
    // for that itself, as CreateRoom does.
    return text.size() <= MaxNameBytes && IsReadable(text) && text.find('\n') == text.npos;
}

static bool Check(const RoomMember& player) { return IsName(player.NickName) && IsSound(player.Properties); }

static bool AreNames(const std::vector<std::string>& texts) {
    return texts.size() <= MaxKeys && std::ranges::all_of(texts, IsName);
}

static bool Check(const RoomOptions& options) {
    return IsSound(options.Properties) && AreNames(options.Plugins) && AreNames(options.LobbyKeys);
}

static bool Check(const MatchOffer& offer) {
    size_t startBytes = 0;
    // The sum has a limit too, as 50 pieces could still be of any size.
    for (const std::vector<uint8_t>& piece : offer.Start) startBytes += piece.size();
    return offer.RuntimeConfig.size() <= MaxMatchBytes && offer.Session.IsPlayable() &&
           offer.Session.PlayerCount >= 1 && offer.BotCount >= 0 && offer.BotCount <= MaxBots &&
           offer.Start.size() <= MaxStartPieces && startBytes <= MaxMatchBytes;
}

static bool Check(const request::Visitor& it) { return Check(it.Player) && IsName(it.HashOfSources); }

static bool Check(const request::Greet& it) { return IsName(it.Version); }
static bool Check(const request::JoinLobby& it) { return IsName(it.Lobby); }
static bool Check(const request::ListRooms& it) { return IsName(it.Lobby) && it.Filter.size() <= MaxFilterBytes; }
static bool Check(const request::CreateRoom& it) {
    return !it.Name.empty() && IsName(it.Name) && IsName(it.Lobby) && Check(it.Options) && Check(it.Visitor);
}
static bool Check(const request::JoinRoom& it) { return IsName(it.Name) && Check(it.Visitor); }
static bool Check(const request::JoinRandomRoom& it) {
    return IsName(it.Wish.Lobby) && IsSound(it.Wish.Expected) && it.Wish.Filter.size() <= MaxFilterBytes &&
           Check(it.Visitor);
}
static bool Check(const request::SetProperties& it) { return IsSound(it.Changed); }
static bool Check(const request::CallProcedure& it) {
    return IsName(it.Name) && it.Arguments.size() <= MaxProcedureBytes;
}
static bool Check(const request::OfferMatch& it) { return Check(it.Offer); }
static bool Check(const request::EnterMatch& it) { return IsName(it.CharacterId); }
// Takes every request that has no overload of its own. A new one with texts or tables needs its
// Check above the visit in IsSound, or it passes unread.
static bool Check(const auto&) { return true; }

bool IsSound(const PropertyTable& table) {
    return table.size() <= MaxKeys && BytesOf(table) <= MaxTableBytes &&
           std::ranges::all_of(table, [](const auto& entry) {
               const auto* text = std::get_if<std::string>(&entry.second);
               // Keys must be names, but a text value may have several lines; values of other
               // kinds are bound only by the size of the table.
               return !entry.first.empty() && IsName(entry.first) && (!text || IsReadable(*text));
           });
}

bool IsSound(const RoomRequest& request) {
    return std::visit([](const auto& it) { return Check(it); }, request);
}

}  // namespace vorlan
