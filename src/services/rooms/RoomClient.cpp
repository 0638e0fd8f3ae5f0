#include "services/rooms/RoomClient.h"

#include <algorithm>

namespace vorlan {

static void Change(PropertyTable& table, const PropertyTable& changed) {
    for (const auto& entry : changed) {
        if (entry.value().is_null()) table.erase(entry.key());
        else table[entry.key()] = entry.value();
    }
}

const RoomPlayer* RoomClient::LocalPlayer() const {
    if (!room) return nullptr;
    auto player = std::ranges::find(room->Players, localActor, &RoomPlayer::ActorNumber);
    return player == room->Players.end() ? nullptr : &*player;
}

bool RoomClient::IsMasterClient() const { return room && LocalPlayer() == &room->Players.front(); }

void RoomClient::Enter(Room newRoom, int actorNumber) {
    room = std::move(newRoom);
    localActor = actorNumber;
}

void RoomClient::Leave() { room.reset(); }

void RoomClient::SetRoomProperties(const PropertyTable& changed) {
    if (!room) return;
    Change(room->Properties, changed);
    RoomPropertiesChanged.Call(changed);
}

void RoomClient::SetPlayerProperties(int actorNumber, const PropertyTable& changed) {
    if (!room) return;
    auto player = std::ranges::find(room->Players, actorNumber, &RoomPlayer::ActorNumber);
    if (player == room->Players.end()) return;
    Change(player->Properties, changed);
    PlayerPropertiesChanged.Call(RoomPlayer(*player), changed);
}

void RoomClient::AddPlayer(RoomPlayer player) {
    if (room) room->Players.push_back(std::move(player));
}

void RoomClient::RemovePlayer(int actorNumber) {
    if (!room) return;
    auto player = std::ranges::find(room->Players, actorNumber, &RoomPlayer::ActorNumber);
    if (player == room->Players.end()) return;
    const RoomPlayer leaver = std::move(*player);
    room->Players.erase(player);
    PlayerLeft.Call(leaver);
}

void RoomClient::LoseConnection() {
    Leave();
    ConnectionLost.Call();
}

}  // namespace vorlan
