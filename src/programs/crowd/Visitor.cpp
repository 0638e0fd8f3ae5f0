/*
 * Plays one seat of a table without simulating anything: it connects, gets into a room and a
 * match, and then sends the same input over and over. The constructor connects, Update drives the
 * rest, and the callbacks lead from the master server to a created or joined room and on to the
 * match. Until OnMatchEntered has made the link, Update ends after looking after the client and
 * the host's offer.
 */
#include "programs/crowd/Visitor.h"

#include "programs/crowd/Entrance.h"
#include "services/rooms/RoomKeys.h"
#include "sim/frame/PlayerConfig.h"

namespace vorlan {

static constexpr size_t InputBytes = 3;  // as a fighter's player sends them
static constexpr const char* FighterOfAll = "Spartacus";

Visitor::Visitor(Table itsTable, bool opensIt, RoomClient::Connector connector)
    : table(std::move(itsTable)), isHost(opensIt), client(std::move(connector)), news(client.Add(*this)) {
    // Set before connecting. The fighter is JSON inside a string: {"Character":"Spartacus"}.
    if (table.IsForRatings)
        client.SetLocalProperties({{PlayerKeys::SceneLoaded, true},
            {PlayerKeys::Character, R"({"Character":")" + std::string(FighterOfAll) + R"("})"}});
    client.Connect(CloudRegionCode::eu, VersionOfGame());
}

void Visitor::Update(double now) {
    client.Update(now);
    // The host waits for a full room, and OfferedMatch keeps later updates from offering again.
    if (isHost && !table.IsForRatings && !client.OfferedMatch() && client.InRoom() &&
        client.CurrentRoom()->PlayerCount == table.Places)
        client.OfferMatch({.Session = {.PlayerCount = table.Places}});
    if (!link) return;
    link->Receive(now - updatedTime);
    updatedTime = now;
    // The clock can pass several ticks between two updates: with shownTick at 5 and the clock at
    // 8, ticks 5, 6 and 7 get this time.
    for (; shownTick < link->Clock(); ++shownTick) shownAt[shownTick] = now;
    while (const auto tick = link->NextClosed()) {
        ++ticks;
        // Taking the entry out keeps the map to ticks still awaited. A tick that closed before the
        // clock passed it has no entry and counts as no wait.
        const auto shown = shownAt.extract(tick->Tick);
        TickCame(shown ? now - shown.mapped() : 0);
    }
    link->PollInputs(
        [] { return sim::SimSeatInput{sim::SimInputFlags::Repeatable, std::vector<uint8_t>(InputBytes, 1), {}}; });
    link->Send({}, false);
}

void Visitor::OnConnectedToMaster() {
    if (!isHost) return void(client.JoinRoom(table.Name));
    const PropertyTable listed{{RoomKeys::Settings, std::string(300, ' ')}},  // as much as a game tells there
        ranked{{RoomKeys::Type, 3}};
    client.CreateRoom(table.Name, {.MaxPlayers = uint8_t(table.Places),
                                      .LobbyKeys = {RoomKeys::Settings},
                                      .Properties = table.IsForRatings ? ranked : listed});
}

void Visitor::OnPhotonJoinRoomFailed(const std::string&) { client.JoinRoom(table.Name); }  // the host is still coming

// The host needs his RoomIndex as well, so he is treated like a newcomer: actor 1 gets index 0.
void Visitor::OnCreatedRoom() { OnPhotonPlayerConnected(client.LocalPlayer()); }

void Visitor::OnPhotonPlayerConnected(const RoomMember& player) {
    if (isHost && !table.IsForRatings)
        client.SetPlayerProperties(player.ActorNumber, {{"RoomIndex", player.ActorNumber - 1}});
}

void Visitor::OnMatchEntered(const MatchPlace& place) {
    link.emplace(client.MatchConnection(), client.OfferedMatch()->Session, place.Seat, place.ClosedTick);
    sim::RuntimePlayer player;
    player.PlayerConfig.SetCharacterData(FighterOfAll);
    link->QueuePayload({{}, {}, player.ToPayload(0)});
}

}  // namespace vorlan
