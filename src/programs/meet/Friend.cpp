/*
 * Plays a guest who looks for rooms of friends, by pressing the buttons of the menu and of the
 * popup after a match. LiveOn is called each turn but lets at most one press through per second.
 * In the menu he finds or opens a room, fidgets in it and at last gets ready. In a match an input
 * provider runs for him, and afterwards he may ask for a rematch or go on. Chance decides many
 * presses, so that guests get in each other's way as people do.
 */
#include "programs/meet/Friend.h"

#include "app/VorlanManager.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Random.h"
#include "hud/EndGamePopupController.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/SimInputProvider.h"
#include "menu/lobby/LobbyManager.h"
#include "menu/room/RoomManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

#include <algorithm>

namespace vorlan {

using PhotonExtensionMethods::Realtime;

constexpr float Patience = 4;       // without a room before he opens one
// Counted from the arrival in the menu, as is Patience, and not from entering the room. After 8
// seconds of searching, he gets ready once 2 more have passed.
constexpr float TimeToGather = 10;  // seconds

namespace {

// Runs to the left until there is no ground any more.
class Lemming : public SimInputProvider {
public:
    std::pair<sim::Input, sim::SimInputFlags> PollInput(int) override {
        sim::Input input{};
        input.Directional.X = -1;
        return {input, sim::SimInputFlags::Repeatable};
    }
};

}  // namespace

static bool Happens(float chance) { return RandomFloat(0, 1) < chance; }

void Friend::LiveOn(float seconds) {
    const bool isInMenu = VorlanManager::Instance()->InMenuScene();
    const MatchManager& match = *MatchManager::Instance();
    const bool isFighting = match.GameRunning() && GameManager::SimRunning();
    // Checked on each turn, because a provider made later would be the newest and take his place.
    if (isFighting && !dynamic_cast<Lemming*>(SimInputProvider::Newest())) NewObject("Lemming").AddComponent<Lemming>();
    // Only the step into the menu resets the clock, not each turn there, or neither waiting time
    // would ever run out.
    if (isInMenu && !wasInMenu) time = nextPress = 0;
    wasInMenu = isInMenu;
    time += seconds;
    // Grows outside of fights even while no button may be pressed, so it shows a guest who is
    // stuck.
    idle = isFighting ? 0 : idle + seconds;
    // While a match is being left the next press isn't put off, so he may press on the first turn
    // after that.
    if (time < nextPress || match.IsLeaving()) return;
    nextPress = time + 1;
    if (isInMenu) PressInMenu();
    else if (match.HasEnded()) PressAfterMatch();
}

void Friend::PressInMenu() {
    // Comes before everything else, so once he has given up he neither searches nor gets ready
    // again.
    if (hasGivenUp) LobbyManager::Instance()->OnLeaveRoom();
    else if (!Realtime().InRoom()) FindRoom();
    else if (!Fidget() && time > TimeToGather) GetReady();
}

void Friend::FindRoom() {
    LobbyManager& lobby = *LobbyManager::Instance();
    if (lobby.joiningRoomPanel->IsActive()) return;  // it covers all buttons
    // Connecting takes time, so this press ends here. A later one goes on once the lobby has been
    // joined.
    if (!Realtime().InsideLobby())
        return lobby.InitialiseAndConnect(CloudRegionCode::none, Company::People, [] { Realtime().JoinLobby(); }, {});
    Realtime().WatchRooms(true);
    if (Happens(0.02f)) return lobby.SwitchToRegion(Happens(0.5f) ? CloudRegionCode::us : CloudRegionCode::eu, {});
    // Drawn once per press and not per room, so one press in five takes started matches into
    // account for the whole list.
    const bool alsoWatches = Happens(0.2f);
    const std::vector<RoomInfo>& rooms = Realtime().RoomList();
    auto isOpen = [=](const RoomInfo& room) {
        return room.Open && (alsoWatches || !PhotonExtensionMethods::IsStarted(&room));
    };
    const auto room = std::ranges::find_if(rooms, isOpen);
    // Takes the first room that fits. He opens his own only if there is none and more than 4
    // seconds have passed since he came to the menu.
    if (room != rooms.end()) lobby.JoinRoom(room->Name, {}, {});
    else if (time > Patience) lobby.CreateRoom(Company::People);
}

// What comes to a host's mind while he waits.
static void ChangeRoom(RoomManager& manager) {
    const int place = RandomInt(0, manager.maxAllowedPlayers);
    // Known beforehand, so that the default case below doesn't make him remove himself.
    const bool isOwn = manager.CurrentRoom().Find(place) == manager.CurrentRoom().LocalPlayer();
    switch (RandomInt(0, 8)) {
        case 0:
            return manager.OnGameTypeChanged();
        case 1:
            return manager.OnSwitchOnlineMode();
        case 2:
            return manager.OnCloseSpot(place);
        case 3:
            return manager.OnAddSpot(place);
        default:
            if (!isOwn) manager.OnRemovePlayer(place);
    }
}

// Whether he has pressed something while he waited.
bool Friend::Fidget() const {
    RoomManager& manager = *RoomManager::Instance();
    const CustomRoom& room = manager.CurrentRoom();
    if (!room.IsInside()) return false;
    // Leaving is five times as likely while the room counts down, which tests a start that loses a
    // player at the last moment.
    if (Happens(room.IsCounting() ? 0.1f : 0.02f)) {
        LobbyManager::Instance()->OnLeaveRoom();
        return true;
    }
    const RoomPlayer* own = room.LocalPlayer();
    if (room.IsCounting() && Happens(0.1f)) manager.OnToggleReady();
    // Only a host who isn't ready changes the room, and only on one press in ten. Returning false
    // lets PressInMenu go on to GetReady.
    if (!own || own->isReady || !Realtime().IsMasterClient() || !Happens(0.1f)) return false;
    ChangeRoom(manager);
    return true;
}

void Friend::GetReady() const {
    RoomManager& manager = *RoomManager::Instance();
    const CustomRoom& room = manager.CurrentRoom();
    const RoomPlayer* own = room.LocalPlayer();
    // The button is a toggle, so pressing it when ready would take the readiness back.
    if (!own || own->isReady) return;
    const std::vector<int> free = room.FreePlaces();
    // If the room isn't fit to start yet, the host adds one bot per press. Three free places thus
    // take three presses, at least a second apart.
    if (room.MayBeReady()) manager.OnToggleReady();
    else if (Realtime().IsMasterClient() && !free.empty()) manager.OnAddBot(GetRandomElement(free));
}

// Some want another match, some go on, and some change their minds.
void Friend::PressAfterMatch() {
    auto* popup = FindFirst<EndGamePopupController>();
    if (!popup) return;
    // Continuing and asking for a rematch both wait until the button can be used.
    const bool isOpen = popup->continueButton->IsActiveAndEnabled() && popup->continueButton->interactable;
    // The rewards take a press of their own. With both other buttons available, he asks for a
    // rematch on 50% of the presses, goes on with 0.5 * 0.2 = 10%, and otherwise waits for the
    // next press.
    if (popup->rewardsPopup->IsActiveAndEnabled()) popup->OnContinueRewardsPopup();
    else if (isOpen && popup->rematchTimer->rematchButton->IsActiveAndEnabled() && Happens(0.5f))
        popup->OnRematchClicked();
    else if (isOpen && Happens(0.2f)) popup->OnContinueClicked();
}

}  // namespace vorlan
