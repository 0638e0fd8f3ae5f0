#pragma once

#include "app/DebuggableComponent.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/ReachRooms.h"
#include "player/rooms/RoomProperties.h"

namespace vorlan {

// The menu's way to other players: it connects to a region or plays without one, and opens and enters rooms.
class LobbyManager : public DebuggableComponent, RoomCallbacks {
public:
    using Action = std::function<void()>;

    static LobbyManager* Instance();      // none outside the menu
    static std::string PlayerNickName();  // another one at each question

    Ref<SceneObject> connectingPanel;
    Ref<SceneObject> creatingRoomPanel;
    Ref<SceneObject> joiningRoomPanel;
    float connectingTimeout = 10;  // in seconds, like the next; on every way to others
    float roomTimeout = 10;
    int maxAllowedPlayers = 4;  // who may play in a room of the player's

    // Each of these ends what the one before was still about, and all but the first also whatever else was about to open. One
    // of the two actions is called, `failure` after a popup when it is none; neither for a banned player.
    void InitialiseAndConnect(
        CloudRegionCode region, Company company, Action success, Action failure, LineUse use = LineUse::Play);
    void CreateRoom(Company company, const std::optional<RoomProperties>& rules = {},  // without any it has his last
        Action success = {}, Action failure = {});
    void JoinRoom(const std::string& roomName, Action success, Action failure, bool watches = false);

    // The player's own, with these rules or his last. Friends see it at once and join; where nobody can be reached, bots
    // alone fight him there.
    void OpenOwnRoom(std::optional<RoomProperties> rules = {}, Action success = {}, LineUse use = LineUse::Play);
    static bool MayOpenRoom();  // if not, he is told why
    // For friends who come out of a match: the first one makes their next room, and the others find it there.
    void MeetAgain(Room last, CloudRegionCode itsRegion);
    // Back into the fight, or to them when that is over or his line breaks on the way.
    void RejoinLastMatch();
    void SwitchToRegion(CloudRegionCode region, Action callback);  // the player's choice from now on
    // To fight here alone, in the room that opens with the next arena he chooses, maybe only to train.
    void OnCreateLobbyOffline(bool trainingMode);
    void OnArenaSelected();                              // outside a room
    bool IsBusy() const { return running.IsRunning(); }  // on the way to others
    bool AwaitsLine() const { return awaitsLine; }       // his room is here alone because nobody could be reached
    void OnLeaveRoom() { LeaveRoomAnd({}, false); }
    void LeaveRoomAnd(Action onLeftRoom, bool silent);  // silently means that the screens stay as they are

private:
    void OnCreate() override;
    void OnStart() override;
    void OnPause(bool paused) override;
    void OnQuit() override;
    void OnConnectedToPhoton() override;
    void OnConnectedToMaster() override;
    void OnConnectionFail() override;
    void OnJoinedRoom() override;
    void OnLeftRoom() override;

    void Begin(Routine routine);
    void End(bool hasSucceeded, const Action& success, const Action& failure);
    void HidePanels();
    Routine CRConnect(CloudRegionCode toRegion, Company company, Action success, Action failure, LineUse use);
    Routine CRCreateRoom(Company company, std::optional<RoomProperties> rules, Action success, Action failure);
    RoomOptions GetCustomRoomOptions(const RoomProperties& rules) const;
    RoomOptions OptionsLike(const Room& last) const;
    Routine CRMakeOrJoinRoom(std::string name, RoomOptions options);
    Routine CRMeetAgain(Room last, CloudRegionCode itsRegion);
    Routine CREnterNextRoom(Room last);
    Routine CREnterAgain(Room lost);
    Routine CRComeBack(Room lost, CloudRegionCode itsRegion, Routine (LobbyManager::*enter)(Room));
    Routine CRTakeSeat(const Room& last);
    Routine CRJoinRoom(std::string roomName, Action success, Action failure, bool watches);

    Subscription news, mindChanged;
    RoutineHandle running;
    std::optional<Room> lostRoom;  // to which he wanted to come back last
    Action onLeftRoomCallback;
    bool silentDisconnect = false;
    bool awaitsLine = false;
    std::optional<bool> trainsInNextRoom;  // none when he doesn't want to fight here alone
};

}  // namespace vorlan
