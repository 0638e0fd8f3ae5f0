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

static bool AreSame(const RoomInfo& a, const RoomInfo& b) {
    return a.Name == b.Name && a.PlayerCount == b.PlayerCount && a.Properties == b.Properties;
}

// Whatever changes in one of many rooms comes with the whole list.
void UIRoomTemplate::Refresh(const RoomInfo& room) {
    if (AreSame(linkedRoom, room)) return;
    linkedRoom = room;
    const auto rules = GetRoomProperties(room.Properties);
    isPlayable = rules && !RoomIsFull(*rules) && !IsStarted(&room);
    SetShown(playableWrapper, isPlayable);
    SetShown(fullWrapper, !isPlayable);
    const auto* name = FindProperty<std::string>(room.Properties, RoomKeys::Name);
    if (roomNameText) roomNameText->text = ToUpper(name ? *name : room.Name);
    if (players && rules) {
        const size_t sitting = size_t(rules->PlayablePlayersCount) + rules->roomAISpots.size();
        players->text = Format("{0} / {1}", {sitting, rules->playerSpots.size()});
        players->colour = isPlayable ? glm::vec4(1) : glm::vec4(1, 0.62f, 0.56f, 1);
    }
    if (gameMode && rules) gameMode->text = NameOfRules(*rules);

    const VorlanManager& root = *VorlanManager::Instance();
    const ArenaRoomConfig chosen = GetArena(&room).value_or(ArenaRoomConfig());
    const ArenaConfig* arena = chosen.IsRandom ? &root.randomArenaConfig : root.GetArenaConfig(chosen.Arena);
    if (!arenaPreview) return;
    arenaPreview->sprite = arena ? arena->preview : nullptr;
    arenaPreview->SetEnabled(bool(arenaPreview->sprite));
}

void UIRoomTemplate::OnJoinRoom() {
    if (LobbyBrowserManager* browser = LobbyBrowserManager::Instance()) browser->JoinRoom(linkedRoom.Name, false);
}

void UIRoomTemplate::OnSpectateRoom() {
    if (LobbyBrowserManager* browser = LobbyBrowserManager::Instance()) browser->JoinRoom(linkedRoom.Name, true);
}

}  // namespace vorlan
