/*
 * Turns a room from the service into a row of the room list. ListedRoom works out once what the
 * row needs, such as the name of the rules and whether there is a place; Show then copies that
 * into the widgets and can be called again whenever the room changes. The row keeps just the
 * room's name, with which the join and spectate handlers ask the lobby browser to enter it.
 */
#include "menu/lobby/UIRoomTemplate.h"

#include "app/AbstractGameTypeAsset.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/lobby/LobbyBrowserManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/frame/AbstractGameType.h"

#include <algorithm>
#include <stdexcept>

namespace vorlan {

using namespace PhotonExtensionMethods;

VORLAN_COMPONENT(UIRoomTemplate, Component,
    (roomNameText, players, occupants, gameMode, playableWrapper, fullWrapper, arenaPreview, all),
    (OnJoinRoom, OnSpectateRoom))

static std::string NameOfRules(const RoomProperties& rules) {
    const auto& modes = VorlanManager::Instance()->gameModes;
    const auto mode = std::ranges::find(modes, rules.GameModeGuid, &sim::AbstractGameTypeLink::Guid);
    // This leaves the constructor of ListedRoom as well, so whoever builds the list has to catch
    // it for each room it wants to skip.
    if (mode == modes.end()) throw std::invalid_argument("there is no game mode " + rules.GameModeGuid);
    return Format("{0} / {1}", {ToTranslatedString(rules.GameType), AbstractGameTypeAsset(**mode).LocalizedName()});
}

// A friend's room grows for whoever comes.
static bool HasPlace(const RoomInfo& room, const RoomProperties& rules) {
    // With four playable players in a full room and a maximum of six, a friend of the host still
    // finds a place, while a stranger doesn't. At six the friend is turned away too.
    const bool isFriends = PlayFabManager::Instance()->IsFriend(GetHostPlayerId(room));
    return !RoomIsFull(rules) || (isFriends && rules.PlayablePlayersCount < GetMaxPlayablePlayers(&room));
}

// The members are initialised in the order of their declaration, and RulesName and IsPlayable read
// Rules, so Rules has to stay declared before them. A room without readable rules gets an empty
// name and isn't playable.
ListedRoom::ListedRoom(const RoomInfo& room)
    : Info(room),
      Rules(GetRoomProperties(room.Properties)),
      RulesName(Rules ? NameOfRules(*Rules) : ""),
      Occupants(GetOccupants(room)),
      IsPlayable(Rules && HasPlace(room, *Rules) && !IsStarted(&room)) {}

void UIRoomTemplate::Show(const ListedRoom& room) {
    roomName = room.Info.Name;
    all->interactable = !room.GoneAt;
    all->alpha = room.GoneAt ? 0.4f : 1.0f;
    // Has to be read before the wrappers are switched below, or it would never see a difference.
    const bool hasChanged = playableWrapper->IsActive() != room.IsPlayable;
    SetShown(playableWrapper, room.IsPlayable);
    SetShown(fullWrapper, !room.IsPlayable);
    if (hasChanged) HaveJustAppeared(Object());  // whoever wants to join doesn't want to watch
    const std::string name = GetRoomName(room.Info);
    SetText(roomNameText, ToUpper(name.empty() ? roomName : name));
    if (players && room.Rules) {
        // Bots take up spots like people do: two players and one bot in a room with four spots
        // give "3 / 4".
        const size_t sitting = size_t(room.Rules->PlayablePlayersCount) + room.Rules->roomAISpots.size();
        players->text = Format("{0} / {1}", {sitting, room.Rules->playerSpots.size()});
        players->colour = room.IsPlayable ? glm::vec4(1) : glm::vec4(1, 0.62f, 0.56f, 1);
    }
    // Labels beyond the last occupant are emptied, because the row may have shown a fuller room
    // before. Occupants beyond the last label are left out.
    for (size_t i = 0; i < occupants.size(); ++i)
        SetText(occupants[i], i < room.Occupants.size() ? room.Occupants[i] : "");
    SetText(gameMode, room.RulesName);

    const VorlanManager& root = *VorlanManager::Instance();
    const ArenaRoomConfig chosen = GetArena(&room.Info).value_or(ArenaRoomConfig());
    const ArenaConfig* arena = chosen.IsRandom ? &root.randomArenaConfig : root.GetArenaConfig(chosen.Arena);
    if (!arenaPreview) return;
    arenaPreview->sprite = arena ? arena->preview : nullptr;
    // An image without a sprite is switched off, which covers both an unknown arena and one
    // without a preview.
    arenaPreview->SetEnabled(bool(arenaPreview->sprite));
}

void UIRoomTemplate::OnJoinRoom() {
    if (LobbyBrowserManager* browser = LobbyBrowserManager::Instance()) browser->JoinRoom(roomName, false);
}

void UIRoomTemplate::OnSpectateRoom() {
    if (LobbyBrowserManager* browser = LobbyBrowserManager::Instance()) browser->JoinRoom(roomName, true);
}

}  // namespace vorlan
