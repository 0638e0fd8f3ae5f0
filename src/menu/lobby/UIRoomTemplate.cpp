#include "menu/lobby/UIRoomTemplate.h"
#include "app/OptionalParts.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/lobby/LobbyBrowserManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

#include <algorithm>
#include <stdexcept>

namespace vorlan {

using namespace PhotonExtensionMethods;

VORLAN_COMPONENT(UIRoomTemplate, Component,
    (roomNameText, players, gameMode, playableWrapper, fullWrapper, arenaPreview), (OnJoinRoom, OnSpectateRoom))

static std::string NameOfRules(const RoomProperties& rules) {
    const auto& modes = VorlanManager::Instance()->gameModes;
    const std::string& guid = rules.GameModeGuid;
    if (std::ranges::none_of(modes, [&](const auto& mode) { return mode.Guid == guid; }))
        throw std::invalid_argument("there is no game mode " + guid);
    return Format(
        "{0} / {1}", {ToTranslatedString(rules.GameType),
                         LocalizationManager::GetLocalizedValue("menu.room.gamemodes." + guid + ".name", guid)});
}

ListedRoom::ListedRoom(const RoomInfo& room)
    : Info(room),
      Rules(GetRoomProperties(room.Properties)),
      RulesName(Rules ? NameOfRules(*Rules) : ""),
      IsPlayable(Rules && !RoomIsFull(*Rules) && !IsStarted(&room)) {}

void UIRoomTemplate::Show(const ListedRoom& room) {
    roomName = room.Info.Name;
    SetShown(playableWrapper, room.IsPlayable);
    SetShown(fullWrapper, !room.IsPlayable);
    const auto* name = FindProperty<std::string>(room.Info.Properties, RoomKeys::Name);
    SetText(roomNameText, ToUpper(name ? *name : roomName));
    if (players && room.Rules) {
        const size_t sitting = size_t(room.Rules->PlayablePlayersCount) + room.Rules->roomAISpots.size();
        players->text = Format("{0} / {1}", {sitting, room.Rules->playerSpots.size()});
        players->colour = room.IsPlayable ? glm::vec4(1) : glm::vec4(1, 0.62f, 0.56f, 1);
    }
    SetText(gameMode, room.RulesName);

    const VorlanManager& root = *VorlanManager::Instance();
    const ArenaRoomConfig chosen = GetArena(&room.Info).value_or(ArenaRoomConfig());
    const ArenaConfig* arena = chosen.IsRandom ? &root.randomArenaConfig : root.GetArenaConfig(chosen.Arena);
    if (!arenaPreview) return;
    arenaPreview->sprite = arena ? arena->preview : nullptr;
    arenaPreview->SetEnabled(bool(arenaPreview->sprite));
}

void UIRoomTemplate::OnJoinRoom() {
    if (LobbyBrowserManager* browser = LobbyBrowserManager::Instance()) browser->JoinRoom(roomName, false);
}

void UIRoomTemplate::OnSpectateRoom() {
    if (LobbyBrowserManager* browser = LobbyBrowserManager::Instance()) browser->JoinRoom(roomName, true);
}

}  // namespace vorlan
