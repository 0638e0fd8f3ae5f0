/*
 * Fills in a player's character by name and turns the player's record into bytes and back. The
 * order of the fields in Serialize is the layout of those bytes.
 */
#include "sim/frame/PlayerConfig.h"

#include "sim/kernel/Serialize.h"
#include "sim/kernel/SimRelayMessages.h"

#include <stdexcept>

namespace vorlan::sim {

const PlayerConfig PlayerConfig::Empty;

// The name also yields the link to the data: "Abc" gives "AbcProperties". An unknown name is
// accepted here and throws only in CharactersAsEnum.
void PlayerConfig::SetCharacterData(std::string_view characterName) {
    Character = characterName;
    CharacterData = Character + "Properties";
}

Characters PlayerConfig::CharactersAsEnum() const {
    std::optional<Characters> found = FindCharacters(Character);
    if (!found) throw std::invalid_argument("There is no character named '" + Character + "'");
    return *found;
}

// Field after field in the order of their declaration; each list after its length as a number of its own.
void PlayerConfig::Serialize(SimBitStream& stream) {
    // Nothing uses the number after the pass; it is there because it has its own place in the
    // layout, just before Modifiers.
    int32_t modifiersCount = int32_t(Modifiers.size());
    auto pass = [&](auto&... values) { (sim::Serialize(stream, values), ...); };
    pass(CharacterData, Character, Debug, IsRandom, ColorPaletteIndex, UserName, TotalValueToDate, IndexInRoom, TeamId,
        EloRating, CharacterEloRating, CharacterLevel, CharacterStars, Attributes, Empowerments, modifiersCount,
        Modifiers, BotConfig.Difficulty, BotConfig.InitialDamage, BotConfig.HideBotInformation, SkinIndex, GearConfig);
}

std::vector<uint8_t> RuntimePlayer::ToByteArray() const { return ToBytes(*this); }

std::vector<uint8_t> RuntimePlayer::ToPayload(int32_t actorNumber) const {
    std::vector<uint8_t> payload = ToByteArray();
    // Makes room for the origin, a tail of fixed size behind the record.
    payload.resize(payload.size() + SimRecordOrigin::ByteCount);
    SimRecordOrigin{PlayerConfig.IndexInRoom, PlayerConfig.TeamId, actorNumber}.WriteBehind(payload);
    return payload;
}

std::optional<RuntimePlayer> RuntimePlayer::FromByteArray(std::span<const uint8_t> bytes) {
    RuntimePlayer player;
    // A partly filled player is dropped, not handed out.
    if (!FromBytes(bytes, player)) return std::nullopt;
    return player;
}

}  // namespace vorlan::sim
