#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/InputField.h"
#include "player/rooms/GamePreferences.h"
#include "services/rooms/Room.h"
#include "ui/Deck.h"
#include "ui/UITheme.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// The widgets of a room's screen that show its rules. Any of them may be absent.
struct RoomSettings {
    Ref<Label> roomName;
    Ref<InputField> roomNameInput;  // in its place while it is changed
    Ref<VorlanButton> changeRoomNameButton;
    Ref<Label> arenaName;
    Ref<Image> arenaBackground;
    Ref<Label> difficultyText;
    Ref<Image> difficultyImage;
    Ref<Dropdown> difficultyDropdown;  // to choose it without a popup
    Ref<Label> gameModeText;
    Ref<SceneObject> forLives, forTime;  // signs of what decides
    Ref<Label> gameTypeText;
    Ref<Label> friendlyFireText;
    std::vector<Ref<SceneObject>> forMatches;  // what nobody needs who only trains
    Ref<Label> itemsText;
    Ref<Deck> itemsDeck;  // guests may read more there
    Ref<Label> rpgText;
    Ref<Deck> onlineRoomIndicator;  // green while others can come
    Ref<Label> onlineRoomText;
    Ref<ThemedEnabledIndicator> friendlyFireIndicator, rpgEnabledIndicator, itemsEnabledIndicator;
    std::vector<Ref<Selectable>> selectablesToDisableWhenNonMasterClient;

    void Update(const Room& room, const RoomProperties& properties, bool mayChange);
    void Forget() { lastGameType.reset(); }  // the rules of another room are no change

private:
    void ShowDifficulty(const sim::BotDifficultyConfigurationLink& difficulty, bool mayChange);

    std::optional<GameTypes> lastGameType;
};
VORLAN_DESCRIBE(RoomSettings, (),
    (roomName, roomNameInput, changeRoomNameButton, arenaName, arenaBackground, difficultyText, difficultyImage,
        difficultyDropdown, gameModeText, forLives, forTime, gameTypeText, friendlyFireText, forMatches, itemsText,
        itemsDeck, rpgText, onlineRoomIndicator, onlineRoomText, friendlyFireIndicator, rpgEnabledIndicator,
        itemsEnabledIndicator, selectablesToDisableWhenNonMasterClient))

}  // namespace vorlan
