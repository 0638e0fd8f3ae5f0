#pragma once

#include "player/rooms/RoomProperties.h"
#include "services/rooms/PropertyTable.h"

namespace vorlan {

// What the player chose last for rooms of his own. The next one begins with it.
struct GamePreferences {
    std::string difficulty;  // names of assets
    std::string gameMode;
    GameTypes gameType = GameTypes::FreeForAll;
    std::string roomName;
    bool friendlyFire = false;
    bool rpgEnabled = false;

    static inline bool TrainingMode = false;  // the room is one to train in, which has bots of its own

    static GamePreferences Load();
    void Save() const;

    std::string Difficulty() const;  // one that rooms may have
    std::string GameMode() const;
    std::string RoomName() const;     // "Mira's Room" as long as there is no other
    PropertyTable RoomNames() const;  // what a room's table tells of it
    std::string NameNewRoom() const;  // by which others find it: no two are alike

    void ApplyTo(RoomProperties& properties) const;
};
VORLAN_DESCRIBE(GamePreferences, (), (difficulty, gameMode, gameType, roomName, friendlyFire, rpgEnabled))

// The same for items.
RoomItemSettings LoadItemSettings();
void SaveItemSettings(const RoomItemSettings& settings);

}  // namespace vorlan
