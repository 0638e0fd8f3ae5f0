/*
 * Turns what each seat sent for the tick into player records, kept by seat in playerData, while
 * the configurations of bots lie by number in playerConfigData. The Command flag tells whether a
 * payload is a command or a record, so the same bytes are never taken for both. GetPlayerConfig
 * brings the two maps together for a character. Neither map is changed in place: each change puts
 * the result of With in its stead.
 */
#include "sim/frame/Frame.h"

#include "sim/frame/AbstractGameMode.h"
#include "sim/kernel/SimRelayMessages.h"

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

// Needs tickInput to be set. Records are stored in a first pass and announced in a second, so
// whoever hears OnPlayerDataSet already finds the new records of all seats. Each seat has one bit
// in `arrived`: seats 0 and 2 give 5.
void Frame::UpdatePlayerData() {
    uint64_t arrived = 0;
    for (int32_t seat = 0; seat < PlayerCount() && seat < int32_t(tickInput->Seats.size()); ++seat) {
        const SimSeatInput& input = tickInput->Seats[size_t(seat)];
        if (input.Payload.empty() || HasFlag(input.Flags, SimInputFlags::Command)) continue;
        if (SetPlayerData(seat, input.Payload)) arrived |= uint64_t(1) << seat;
        else LogWarning("Frame {0}: the record of player {1} is refused, the previous one stays.", Number, seat);
    }
    for (int32_t seat = 0; seat < PlayerCount(); ++seat)
        if (arrived >> seat & 1) Signals.OnPlayerDataSet(SimPlayerRef::FromSeat(seat));
}

// Who the sender is follows his record, and holds over what he says of himself.
bool Frame::SetPlayerData(int32_t seat, std::span<const uint8_t> payload) {
    if (payload.size() < SimRecordOrigin::ByteCount) return false;
    SimRecordOrigin origin;
    // The origin is the tail of the payload, and what stands before it is the player's own record.
    if (!FromBytes(payload.last(SimRecordOrigin::ByteCount), origin)) return false;
    std::optional<RuntimePlayer> player =
        RuntimePlayer::FromByteArray(payload.first(payload.size() - SimRecordOrigin::ByteCount));
    if (!player) return false;
    player->PlayerConfig.IndexInRoom = origin.IndexInRoom;
    player->PlayerConfig.TeamId = origin.TeamId;
    // Asked only after the origin is filled in, so that it judges the room index and team that
    // will hold.
    if (context->AcceptsPlayer && !context->AcceptsPlayer(player->PlayerConfig)) return false;
    RuntimePlayerData data;
    data.ActorId = origin.ActorNumber;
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

// Survival can start with a single character; another mode, or none, needs two.
bool Frame::GameStart() const {
    const AbstractGameMode* mode = globals->GameState.GameMode();
    const bool fightsCreatures = mode && mode->GetGameMode() == GameModes::Survival;
    return CharacterCount() > (fightsCreatures ? 0 : 1);
}

// The number follows from the count: the first configuration gets 1, the second 2.
int32_t Frame::AddPlayerConfigData(PlayerConfig config) {
    int32_t id = int32_t(playerConfigData.Count()) + 1;
    playerConfigData = playerConfigData.With(id, {id, std::move(config)});
    return id;
}

}  // namespace vorlan::sim
