#include "sim/frame/Frame.h"

// The records of players and bots, and what players send beside their input.
namespace vorlan::sim {

std::vector<uint8_t> WriteCommand(PlayerCommands command) { return ToBytes(command); }

SimInputFlags Frame::GetPlayerInputFlags(int32_t seat) const {
    if (!tickInput || seat < 0 || seat >= int32_t(tickInput->Seats.size())) return SimInputFlags::PlayerNotPresent;
    return tickInput->Seats[size_t(seat)].Flags;
}

PlayerCommands Frame::GetPlayerCommand(int32_t seat) const {
    PlayerCommands command = PlayerCommands::None;
    if (HasFlag(GetPlayerInputFlags(seat), SimInputFlags::Command) && tickInput)
        FromBytes(tickInput->Seats[size_t(seat)].Payload, command);
    return command;
}

void Frame::UpdatePlayerData() {
    uint64_t arrived = 0;
    for (int32_t seat = 0; seat < PlayerCount() && seat < int32_t(tickInput->Seats.size()); ++seat) {
        const SimSeatInput& input = tickInput->Seats[size_t(seat)];
        if (input.Payload.empty() || HasFlag(input.Flags, SimInputFlags::Command)) continue;
        if (SetPlayerData(seat, input.Payload)) arrived |= uint64_t(1) << seat;
        else LogWarning("Frame {0}: the record of player {1} can't be read, the previous one stays.", Number, seat);
    }
    for (int32_t seat = 0; seat < PlayerCount(); ++seat)
        if (arrived >> seat & 1) Signals.OnPlayerDataSet(SimPlayerRef::FromSeat(seat));
}

// The sender's number in the room follows his record, as four bytes.
bool Frame::SetPlayerData(int32_t seat, std::span<const uint8_t> payload) {
    if (payload.size() < 4) return false;
    RuntimePlayerData data;
    if (!FromBytes(payload.last(4), data.ActorId)) return false;
    std::optional<RuntimePlayer> player = RuntimePlayer::FromByteArray(payload.first(payload.size() - 4));
    if (!player) return false;
    data.Data.assign(payload.begin(), payload.end());
    data.Player = std::move(*player);
    playerData = playerData.With(seat, std::move(data));
    return true;
}

const RuntimePlayer* Frame::GetPlayerData(SimPlayerRef player) const {
    const RuntimePlayerData* data = playerData.Find(player.Seat());
    return data ? &data->Player : nullptr;
}

const PlayerConfig& Frame::GetPlayerConfig(const Character& character) const {
    if (!character.Fields.Player.IsNone()) {
        const RuntimePlayer* player = GetPlayerData(character.Fields.Player);
        return player ? player->PlayerConfig : PlayerConfig::Empty;
    }
    const PlayerConfigData* data = playerConfigData.Find(character.Fields.PlayerConfigId);
    return data ? data->Player : PlayerConfig::Empty;
}

int32_t Frame::AddPlayerConfigData(PlayerConfig config) {
    int32_t id = int32_t(playerConfigData.Count()) + 1;
    playerConfigData = playerConfigData.With(id, {id, std::move(config)});
    return id;
}

}  // namespace vorlan::sim
