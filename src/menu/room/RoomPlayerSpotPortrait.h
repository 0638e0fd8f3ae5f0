#pragma once

#include "engine/canvas/Label.h"
#include "match/view/PlayerIcon.h"
#include "menu/room/CustomRoom.h"
#include "menu/room/InvitedSeat.h"
#include "menu/room/RoomCharacterPreviewController.h"
#include "ui/Poster.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// One place of the room's screen: who sits there, and what can be done about it.
class RoomPlayerSpotPortrait : public Component {
public:
    int indexInRoom = 0;
    Ref<Poster> background;                    // wears the team's colour
    std::vector<Ref<Deck>> playerIndexImages;  // and so do these
    Ref<RoomCharacterPreviewController> characterPreview;
    Ref<PlayerIcon> playerIcon;
    Ref<Label> characterName;  // as which he fights. A bot has no other name
    Ref<Label> playerIndex;    // "P1" or "Bot"
    Ref<SceneObject> occupiedWrapper;
    Ref<SceneObject> resetWrapper;   // what a free place offers
    Ref<SceneObject> closedWrapper;  // or a free one that nobody needs yet
    Ref<InvitedSeat> invitedSeat;    // in place of what it offers
    Ref<SceneObject> fighterView;
    Ref<SceneObject> randomWrapper;  // in place of a fighter who is drawn
    Ref<SceneObject> readyWrapper;
    Ref<SceneObject> awaitedWrapper;  // by whoever is ready already
    Ref<VorlanButton> addBotButton;
    Ref<VorlanButton> chooseBotButton;  // one whose fighter is known
    Ref<VorlanButton> inviteButton;
    Ref<VorlanButton> openSpotButton;
    Ref<VorlanButton> closeSpotButton;
    Ref<VorlanButton> removePlayerButton;
    Ref<VorlanButton> changeCharacterButton;
    Ref<VorlanButton> changeTeamButton;
    Ref<VorlanButton> playerButton;  // under his name, if there is something to do about him

    void UpdatePlayerSpot(const CustomRoom& room, bool isMaster);

    void OnAddBot();
    void OnRemovePlayer();
    void OnOpenSpot();
    void OnCloseSpot();
    void OnChangeTeamId();
    void OnChangeCharacter();
    void OnShowPlayerPopup();
    void OnInviteFriend();

private:
    struct Seat {
        const RoomPlayer* player;              // who sits there,
        std::optional<InvitedFriend> invited;  // or has been asked to;
        bool isFolded, isOffered;              // else it only says that it is free, or what can be done with it
    };
    Seat LookAt(const CustomRoom& room);
    void ShowSeat(const Seat& seat, const CustomRoom& room);
    void ShowChoices(const Seat& seat, const CustomRoom& room, bool isMaster);
    void ShowPlayer(const RoomPlayer& player);
    void UpdateCharacterPreview(const RoomPlayer& player);

    std::optional<RoomPlayer> shown;  // the last one whose fighter stands there
    bool isUnfolded = false;          // it tells what can be done with a free place that nobody needs yet
};

}  // namespace vorlan
