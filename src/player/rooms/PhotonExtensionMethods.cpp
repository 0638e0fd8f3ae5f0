/*
 * Reads and writes the property tables through which a room and its members share their state.
 * Readers put a default in place of a value they can't get, so callers needn't check for each key;
 * writers send their changes through the client that Realtime returns. Built on these are the
 * questions that combine several entries: who plays, who stays for a rematch, whether a room can
 * be joined and what it is called.
 */
#include "player/rooms/PhotonExtensionMethods.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/ServiceWatch.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "player/rooms/RealtimeServices.h"

#include <algorithm>
#include <sstream>

namespace vorlan::PhotonExtensionMethods {

// Unless a caller passes something else, the fallback is the type's own empty value: 0, false or
// an empty string.
template <class T>
static T ValueOr(const PropertyTable& table, std::string_view key, T otherwise = {}) {
    return TryGetProperty<T>(table, key).value_or(std::move(otherwise));
}
// A null room reads like one without the entry, which is why the room getters that take a pointer
// accept null.
template <class T>
static T ValueOr(const RoomInfo* room, std::string_view key, T otherwise = {}) {
    return room ? ValueOr(room->Properties, key, std::move(otherwise)) : otherwise;
}
// For flags kept as numbers, of which only 1 counts as on. Others, such as Start and Spectator,
// are kept as bool, so a key's reader and writer have to agree on the type.
static bool IsOn(const RoomInfo* room, std::string_view key) { return ValueOr<int>(room, key) == 1; }

// Sends a table with just this key. An empty value clears the entry, as in ClearSpectator.
static void Set(const RoomMember& player, const char* key, PropertyValue value) {
    Realtime().SetPlayerProperties(player.ActorNumber, {{key, std::move(value)}});
}
static void Set(const char* key, PropertyValue value) { Realtime().SetRoomProperties({{key, std::move(value)}}); }

RoomClient& Realtime() { return RealtimeServices::Current().rooms; }

std::string GetPlayerName(const RoomMember& player) {
    return OneLine(ValueOr<std::string>(player.Properties, PlayerKeys::PlayerName));
}
std::string GetUserId(const RoomMember& player) { return ValueOr<std::string>(player.Properties, PlayerKeys::UserId); }
int64_t GetTotalValueToDate(const RoomMember& player) {
    return ValueOr<int64_t>(player.Properties, PlayerKeys::ValueToDate);
}
int GetRating(const RoomMember& player) { return ValueOr<int>(player.Properties, PlayerKeys::Rating); }
int GetTeamId(const RoomMember& player) { return ValueOr<int>(player.Properties, PlayerKeys::TeamId); }
int GetRoomIndex(const RoomMember& player) { return ValueOr<int>(player.Properties, PlayerKeys::RoomIndex); }
int GetColorPaletteIndex(const RoomMember& player) { return ValueOr<int>(player.Properties, PlayerKeys::ColorPalette); }

std::optional<int> GetSkinIndex(const RoomMember& player) {
    // A missing record and a record without a number both give nullopt, which keeps them apart
    // from skin 0.
    return TryGetRecord<sim::NullableInt>(player.Properties, PlayerKeys::SkinIndex).value_or(sim::NullableInt());
}

std::optional<RoomCharacterRequest> GetCharacterConfig(const PropertyTable& table) {
    return TryGetRecord<RoomCharacterRequest>(table, PlayerKeys::Character);
}

int GetCharacterRating(const RoomMember& player) {
    const auto request = GetCharacterConfig(player.Properties);
    return request ? request->Rating : 0;
}

PhotonPlayerRpgValues GetRpgValues(const RoomMember& player) {
    return TryGetRecord<PhotonPlayerRpgValues>(player.Properties, PlayerKeys::RpgValues)
        .value_or(PhotonPlayerRpgValues());
}

bool IsSceneLoaded(const PropertyTable& table) { return ValueOr<bool>(table, PlayerKeys::SceneLoaded); }
bool GetRematch(const PropertyTable& table) { return ValueOr<bool>(table, PlayerKeys::Rematch); }
// The rematch entry has three states. True means he stays and false that he has gone on; while it
// is missing, GetRematch says no and this says no as well, so an undecided player counts neither
// as agreed nor as gone.
bool HasGoneOn(const PropertyTable& table) { return !ValueOr<bool>(table, PlayerKeys::Rematch, true); }
bool IsSpectator(const RoomMember& player) { return IsSpectator(player.Properties); }
bool IsSpectator(const PropertyTable& table) { return ValueOr<bool>(table, PlayerKeys::Spectator); }
bool IsInitial(const PropertyTable& table) { return ValueOr<bool>(table, PlayerKeys::Initial); }

void SetValueToDate(const RoomMember& player, int64_t value) { Set(player, PlayerKeys::ValueToDate, value); }
void SetRematch(const RoomMember& player, bool value) { Set(player, PlayerKeys::Rematch, value); }

void SetSpectator(const RoomMember& player, bool spectator, bool initial) {
    // Whoever already watches is left as he is, so a second call can't change his Initial entry.
    if (IsSpectator(player)) return;
    Realtime().SetPlayerProperties(
        player.ActorNumber, {{PlayerKeys::Spectator, spectator}, {PlayerKeys::Initial, initial}});
}

void ClearSpectator(const RoomMember& player, bool removeInitial) {
    if (IsSpectator(player)) Set(player, PlayerKeys::Spectator, {});
    // Doesn't depend on the spectator entry, so Initial can still be removed from somebody who no
    // longer watches.
    if (removeInitial) Set(player, PlayerKeys::Initial, {});
}

void SendMessage(const RoomMember& player, const RoomMessage& message) {
    // There is one key for messages, so a new message takes the place of the one before.
    Set(player, PlayerKeys::Message, AsJson(message));
}

void ClearCustomProperties(const RoomMember& player, std::span<const std::string> keys) {
    PropertyTable cleared;
    for (const std::string& key : keys) cleared[key] = {};
    Realtime().SetPlayerProperties(player.ActorNumber, cleared);
}

void ClearAllCustomProperties(const RoomMember& player, bool resetName, bool resetValueToDate, bool resetSpectator,
    std::span<const std::string> kept) {
    // The keys are collected first and cleared in one call afterwards, so the table isn't changed
    // while the loop walks it.
    std::vector<std::string> cleared;
    for (const auto& [key, value] : player.Properties) {
        // The user id stays whatever the flags say, because FindPlayer looks members up by it.
        // Keys in `kept` stay even if their flag asks for a reset.
        const bool stays = key == PlayerKeys::UserId || (key == PlayerKeys::PlayerName && !resetName) ||
                           (key == PlayerKeys::ValueToDate && !resetValueToDate) ||
                           (key == PlayerKeys::Spectator && !resetSpectator) ||
                           std::ranges::find(kept, key) != kept.end();
        if (!stays) cleared.push_back(key);
    }
    ClearCustomProperties(player, cleared);
}

RoomTypes GetRoomType(const RoomInfo* room) {
    // There are two fallbacks: a room that doesn't tell its type gets the value 0, while no room
    // at all counts as a custom one.
    return RoomTypes(ValueOr<int>(room, RoomKeys::Type, room ? 0 : int(RoomTypes::CustomRoom)));
}

std::optional<ArenaRoomConfig> GetArena(const RoomInfo* room) {
    return room ? TryGetRecord<ArenaRoomConfig>(room->Properties, RoomKeys::Arena) : std::nullopt;
}

std::optional<RoomProperties> GetRoomProperties(const PropertyTable& table) {
    auto settings = TryGetRecord<RoomProperties>(table, RoomKeys::Settings);
    if (!settings) return settings;
    // A number that names no known game type becomes FreeForAll, so callers get a type they can
    // handle.
    if (EnumName(settings->GameType).empty()) settings->GameType = GameTypes::FreeForAll;
    // The count comes from a shared table and goes into the sum in RoomIsFull, where a negative
    // one would make room for too many: -3 becomes 0.
    settings->PlayablePlayersCount = std::clamp(settings->PlayablePlayersCount, 0, sim::MaxSeats);
    return settings;
}

bool IsPrivate(const RoomInfo& room) { return IsOn(&room, RoomKeys::Private); }
int GetMaxPlayablePlayers(const RoomInfo* room) { return ValueOr<int>(room, RoomKeys::MaxPlayablePlayers); }
bool IsStarted(const RoomInfo* room) { return ValueOr<bool>(room, RoomKeys::Start); }
std::string GetHostPlayerId(const RoomInfo& room) { return ValueOr<std::string>(&room, RoomKeys::HostPlayerId); }
int GetSeed(const RoomInfo* room) { return ValueOr<int>(room, RoomKeys::Seed); }
bool IsMatchReplacedWithBots(const RoomInfo* room) { return IsOn(room, RoomKeys::ReplacedWithBots); }
int GetSpectatorsAmount(const RoomInfo* room) { return ValueOr<int>(room, RoomKeys::SpectatorsAmount); }
std::string GetRematchRoomName(const RoomInfo* room) { return ValueOr<std::string>(room, RoomKeys::RematchRoomName); }
std::string GetWinners(const RoomInfo* room) { return ValueOr<std::string>(room, RoomKeys::Winners); }
std::string GetNextRoomName(const RoomInfo* room) { return ValueOr<std::string>(room, RoomKeys::NextRoomName); }

static std::vector<ExpectedPlayer> GetPlayers(const PropertyTable& table, const char* key) {
    // A missing or empty text is an empty list, and so is a record that can't be read.
    if (ValueOr<std::string>(table, key).empty()) return {};
    return TryGetRecord<std::vector<ExpectedPlayer>>(table, key).value_or(std::vector<ExpectedPlayer>());
}

std::vector<ExpectedPlayer> GetExpectedPlayers(const RoomInfo* room) {
    return room ? GetPlayers(room->Properties, RoomKeys::Expected) : std::vector<ExpectedPlayer>();
}

std::vector<ExpectedPlayer> GetInvitedPlayers(const RoomMember& player) {
    return GetPlayers(player.Properties, PlayerKeys::Invited);
}

std::string GetRoomName(const RoomInfo& room) {
    // The counterpart of GamePreferences::RoomNames. A host name means that the room has no chosen
    // name, so the title is put together in the reader's language; otherwise the chosen name is
    // shown as it is.
    const std::string host = ValueOr<std::string>(&room, RoomKeys::HostName);
    if (host.empty()) return OneLine(ValueOr<std::string>(&room, RoomKeys::Name));
    return LocalizationManager::FormatLocalizedValue("menu.room.default_name", {OneLine(host)});
}

// "1. Ada", "2. -" for a free place, "3. AI"
std::vector<std::string> GetOccupants(const RoomInfo& room) {
    constexpr size_t Most = 4;
    std::vector<std::string> names;
    std::istringstream told(ValueOr<std::string>(&room, RoomKeys::Occupants));
    std::string line;
    // Counts the lines read and not the names kept. Free places are left out of the result, so an
    // index in it is not a place number.
    for (size_t place = 0; place < Most && std::getline(told, line); ++place) {
        const size_t number = line.find(". ");
        // Skips the number up to the first ". ": in "1. Ada" it is found at 1, and the name starts
        // at 3. Later ones belong to the name, so "2. J. Doe" gives "J. Doe". A line without a
        // number is taken whole.
        const std::string name = OneLine(std::string_view(line).substr(number == line.npos ? 0 : number + 2));
        if (name == "AI") names.push_back(LocalizationManager::GetLocalizedValue("menu.room.bot"));
        else if (!name.empty() && name != "-") names.push_back(name);
    }
    return names;
}

const RoomMember* FindPlayer(const Room& room, const std::string& userId) {
    const auto player = std::ranges::find(room.Players, userId, GetUserId);
    // Points into the room's own list, so it is valid only as long as that list stays unchanged.
    // The same goes for the pointers from GetPlayablePlayers.
    return player == room.Players.end() ? nullptr : &*player;
}

std::vector<const RoomMember*> GetPlayablePlayers(const Room* room) {
    std::vector<const RoomMember*> players;
    if (!room) return players;
    for (const RoomMember& player : room->Players)
        if (!IsSpectator(player)) players.push_back(&player);
    return players;
}

std::vector<const RoomMember*> GetPlayersWhoStay(const Room* room) {
    std::vector<const RoomMember*> players = GetPlayablePlayers(room);
    // Drops only those who have said no; players who haven't decided yet remain.
    std::erase_if(players, [](const RoomMember* player) { return HasGoneOn(player->Properties); });
    return players;
}

int GetPlayablePlayerCount() { return int(GetPlayablePlayers(Realtime().CurrentRoom()).size()); }

void LogProperties(const RoomInfo& room) {
    std::string text;
    for (const auto& [key, value] : room.Properties) {
        const auto write = [&, &key = key]<class T>(const T& each) {
            // A cleared entry holds no value and adds no line.
            if constexpr (std::is_same_v<T, std::monostate>) return;
            else text += (text.empty() ? "" : " \n") + Format("Key = {0}, Value = {1}", {key, each});
        };
        std::visit(write, static_cast<const PropertyValue::variant&>(value));
    }
    LogInfo("{0}", text);
}

static bool SuitsPlatform(const RoomInfo& room) {
    const bool isSame = ValueOr<int>(&room, RoomKeys::Platform) == int(VorlanManager::Platform());
    // Across platforms both sides have to agree: the room by its flag and this player by his
    // setting.
    return isSame || (IsOn(&room, RoomKeys::CrossPlatform) && VorlanManager::CrossPlatformEnabled());
}

bool HasOnlyWeb() {
    const ServiceWatch& web = ServiceWatch::Current();
    return Realtime().IsCutOff() && web.HasWay() && web.IsSure();
}

// Who has other content, or was put out by the host, may try as often as he likes.
void ShowRoomError() {
    const VorlanManager* root = VorlanManager::Instance();
    // The popups belong to the manager, so without it there is nothing to show.
    if (!root) return;
    const RoomClient& room = Realtime();
    // The first case that holds wins. The causes that the room client knows for certain come
    // before the look at the web services, and the unknown error is left for the rest.
    SetShown(room.HasOtherContent() ? root->otherContentPopup
             : room.IsPutOut()      ? root->putOutPopup
             : HasOnlyWeb()         ? root->onlyWebPopup
                                    : root->unknownErrorPopup,
        true);
}

bool CanJoin(const RoomInfo& room) {
    // A maximum of 0 means no limit; without the first test such a room would count as full.
    const bool hasPlace = room.MaxPlayers == 0 || room.PlayerCount < room.MaxPlayers;
    return room.Open && hasPlace && !IsPrivate(room) && SuitsPlatform(room);
}

bool RoomIsFull(const RoomProperties& settings) {
    // Players and bots share the spots: 3 players and 1 bot fill a room with 4. More than that
    // counts as full too.
    return settings.PlayablePlayersCount + int(settings.roomAISpots.size()) >= int(settings.playerSpots.size());
}

bool CanPlayInRoom(const RoomInfo& room) {
    // The settings are preferred because they count bots as well. Without them the number of
    // members is compared with the playable maximum, and if that is missing too it reads as 0 and
    // nobody can play.
    if (const auto settings = GetRoomProperties(room.Properties)) return !RoomIsFull(*settings);
    return room.PlayerCount < GetMaxPlayablePlayers(&room);
}

// Records travel as JSON text and are read back with TryGetRecord, here by GetArena.
void SetArena(const ArenaRoomConfig& arena) { Set(RoomKeys::Arena, AsJson(arena)); }
void SetRoomProperties(const RoomProperties& properties) { Set(RoomKeys::Settings, AsJson(properties)); }
// Sent as a number because IsPrivate reads it through IsOn; a started room is sent as bool to suit
// IsStarted.
void SetIsPrivate(bool value) { Set(RoomKeys::Private, int(value)); }
void SetStarted(bool value) { Set(RoomKeys::Start, value); }
void SetSeed(int seed) { Set(RoomKeys::Seed, seed); }
void SetRematchRoomName(const std::string& name) { Set(RoomKeys::RematchRoomName, name); }
void SetWinners(const std::string& names) { Set(RoomKeys::Winners, names); }
void SetSpectatorsAmount(int amount) { Set(RoomKeys::SpectatorsAmount, amount); }

}  // namespace vorlan::PhotonExtensionMethods
