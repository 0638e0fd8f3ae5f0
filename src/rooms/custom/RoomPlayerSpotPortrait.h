#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "rooms/custom/CustomRoom.h"
#include "ui/Deck.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// One place of the room's screen: who sits there, and what can be done about it.
class RoomPlayerSpotPortrait : public Component {
public:
    int indexInRoom = 0;
    Ref<Deck> background;  // wears the team's colour
    Ref<Image> character;
    Ref<Label> playerName;
    Ref<Label> playerIndex;  // "P1" or "Bot"
    Ref<SceneObject> occupiedWrapper;
    Ref<SceneObject> resetWrapper;  // what a free place offers
    Ref<SceneObject> closedWrapper;
    Ref<SceneObject> readyWrapper;
    Ref<VorlanButton> addBotButton;
    Ref<VorlanButton> openSpotButton;
    Ref<VorlanButton> closeSpotButton;
    Ref<VorlanButton> removePlayerButton;
    Ref<VorlanButton> changeCharacterButton;
    Ref<VorlanButton> changeTeamButton;

    void UpdatePlayerSpot(const CustomRoom& room, bool isMaster);

    void OnAddBot();
    void OnRemovePlayer();
    void OnOpenSpot();
    void OnCloseSpot();
    void OnChangeTeamId();
    void OnChangeCharacter();

private:
    void ShowPlayer(const RoomPlayer& player);
};

}  // namespace vorlan
