/*
 * Stores the player's last room choices as one record and turns them into values that a new room
 * can use. Load also moves values from older separate entries into the record. The getters put a
 * default in place of a choice that is missing or no longer offered, and ApplyTo copies the
 * outcome into a room's properties. Item settings are stored the same way under their own key.
 */
#include "player/rooms/GamePreferences.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "engine/platform/StoredRecord.h"
#include "player/rooms/PhotonExtensionMethods.h"

#include <algorithm>

namespace vorlan {

static constexpr const char* Key = "GamePreferences";

// Older versions kept each value by itself.
static bool TakeOver(GamePreferences& record) {
    Preferences& stored = Preferences::Current();
    bool isChanged = false;
    // Each old entry is deleted once read, so a later Load can't overwrite newer choices with it.
    auto take = [&](const char* key, auto read) {
        if (!stored.HasKey(key)) return;
        read(key);
        stored.DeleteKey(key);
        isChanged = true;
    };
    take("DefaultDifficulty", [&](const char* key) { record.difficulty = stored.GetString(key); });
    take("DefaultGameMode", [&](const char* key) { record.gameMode = stored.GetString(key); });
    // A stored 1 gives the enum value 1, anything else 0.
    take("DefaultGameType", [&](const char* key) { record.gameType = vorlan::GameTypes(stored.GetInt(key) == 1); });
    take("RoomName", [&](const char* key) { record.roomName = stored.GetString(key); });
    return isChanged;
}

GamePreferences GamePreferences::Load() {
    GamePreferences record = ReadCopy<GamePreferences>(Key).value_or(GamePreferences());
    // The old entries are gone by now, so their values have to be stored at once.
    if (TakeOver(record)) record.Save();
    return record;
}

void GamePreferences::Save() const { WriteCopy(Key, *this); }

std::string GamePreferences::Difficulty() const {
    const VorlanManager& root = *VorlanManager::Instance();
    // The flag is shared by all records and leaves the stored difficulty untouched.
    if (TrainingMode) return root.trainingBotDifficulty.Guid;
    return root.GetBotDifficulty(difficulty, true).Guid;
}

std::string GamePreferences::GameMode() const {
    const VorlanManager& root = *VorlanManager::Instance();
    const bool isKnown =
        std::ranges::any_of(root.gameModes, [this](const auto& mode) { return mode.Guid == gameMode; });
    return isKnown ? gameMode : root.defaultGameMode.Guid;
}

std::string GamePreferences::RoomName() const {
    if (!roomName.empty()) return roomName;
    return Format(
        LocalizationManager::GetLocalizedValue("menu.room.default_name", "{0}'s Room"), {VorlanManager::PlayerName()});
}

PropertyTable GamePreferences::RoomNames() const {
    // The host name is filled only while the player has chosen no room name. GetRoomName then
    // builds the title from it in the reader's language.
    return {{RoomKeys::Name, RoomName()},
        {RoomKeys::HostName, roomName.empty() ? VorlanManager::PlayerName() : std::string()}};
}

// The way to a room is told with strokes between its parts.
std::string GamePreferences::NameNewRoom() const {
    std::string name = RoomName() + std::to_string(int64_t(VorlanManager::Epoch()));
    // Erased after joining, so strokes from a room's or player's name go too: "A|B" begins as
    // "AB".
    std::erase(name, '|');
    return name;
}

void GamePreferences::ApplyTo(RoomProperties& properties) const {
    // Taken from the getters and not the fields, so training mode and the defaults take effect.
    properties.BotDifficultyGuid = Difficulty();
    properties.GameModeGuid = GameMode();
    properties.GameType = gameType;
    properties.FriendlyFire = friendlyFire;
    properties.RpgEnabled = rpgEnabled;
}

RoomItemSettings LoadItemSettings() { return ReadCopy<RoomItemSettings>(RoomKeys::Items).value_or(RoomItemSettings()); }

void SaveItemSettings(const RoomItemSettings& settings) { WriteCopy(RoomKeys::Items, settings); }

}  // namespace vorlan
