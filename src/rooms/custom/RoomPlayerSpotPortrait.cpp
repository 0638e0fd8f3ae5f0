/*
 * Draws one place of a custom room and passes clicks on its buttons to the room's screen.
 * UpdatePlayerSpot looks up who sits at indexInRoom and what the local player may do there, and
 * ShowPlayer then fills in portrait and labels if the place is taken. The handlers change nothing
 * here themselves: they hand indexInRoom to RoomManager, and this code draws the outcome at the
 * next UpdatePlayerSpot.
 */
#include "rooms/custom/RoomPlayerSpotPortrait.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"
#include "progression/characters/CharacterConfig.h"
#include "rooms/custom/RoomManager.h"
#include "rooms/properties/PhotonExtensionMethods.h"

namespace vorlan {

VORLAN_COMPONENT(RoomPlayerSpotPortrait, Component,
    (indexInRoom, background, character, playerName, playerIndex, occupiedWrapper, resetWrapper, closedWrapper,
        readyWrapper, addBotButton, openSpotButton, closeSpotButton, removePlayerButton, changeCharacterButton,
        changeTeamButton),
    (OnAddBot, OnRemovePlayer, OnOpenSpot, OnCloseSpot, OnChangeTeamId, OnChangeCharacter))

template <class Object>
static void SetShown(const Ref<Object>& object, bool isShown) {
    // A part that isn't set in the scene is skipped.
    if (!object) return;
    // A scene object is switched itself, a component through the object that it sits on.
    if constexpr (std::is_same_v<Object, SceneObject>) object->SetActive(isShown);
    else object->Object().SetActive(isShown);
}

void RoomPlayerSpotPortrait::UpdatePlayerSpot(const CustomRoom& room, bool isMaster) {
    const RoomPlayer* player = room.Find(indexInRoom);
    const RoomPlayer* local = room.LocalPlayer();
    const bool isLocal = player && player == local;
    const bool isOpen = room.IsOpen(indexInRoom);
    // A master who is ready has to take that back before he may change places. One without a place
    // of his own, where local is null, may always lead.
    const bool mayLead = isMaster && !(local && local->isReady);
    const bool isLocalGame = MatchManager::LocalGame();
    // With two places in the settings none may be closed, with three an open one may.
    const bool mayClose = mayLead && isOpen && room.Settings().playerSpots.size() >= 3;

    // Exactly one of these three wrappers is on: taken, free or closed.
    SetShown(occupiedWrapper, player);
    SetShown(resetWrapper, !player && isOpen);
    SetShown(closedWrapper, !player && !isOpen);
    SetShown(readyWrapper, player && player->isReady && !player->IsAI());
    SetShown(addBotButton, mayLead);
    if (openSpotButton) openSpotButton->interactable = mayLead;
    SetShown(closeSpotButton, mayClose && !player && !isLocalGame);
    // The local player can't remove himself. In a local game a bot goes only where the place might
    // also be closed, so with two places it stays.
    SetShown(removePlayerButton, mayLead && player && !isLocal && (!player->IsAI() || !isLocalGame || mayClose));
    SetShown(changeCharacterButton, player && room.CanChange(*player) && !(local && local->isReady));
    if (changeTeamButton)
        changeTeamButton->interactable = player && room.CanChange(*player) && !(local && local->isReady);

    // The four colours of the match.
    constexpr const char* Looks[] = {"coral", "blue", "gold", "green"};
    // Teams beyond the fourth start over: team 5 gives 5 % 4 = 1, blue.
    if (background) background->look = player ? Looks[size_t(player->teamId) % std::size(Looks)] : "night";
    if (player) ShowPlayer(*player);
}

void RoomPlayerSpotPortrait::ShowPlayer(const RoomPlayer& player) {
    const RoomCharacterRequest& request = player.characterRequest;
    const auto name = sim::FindCharacters(request.Character);
    // A random choice shows the entry for Random instead of the fighter in the request. A name
    // that isn't found leaves config null, and the portrait is hidden.
    const CharacterConfig* config =
        name ? VorlanManager::GetCharacterConfig(request.IsRandom ? sim::Characters::Random : *name) : nullptr;
    if (character) {
        character->Object().SetActive(config != nullptr);
        if (config) character->sprite = config->GetCharacterMask(player.skinIndex);
    }
    const RoomMember* member = PhotonExtensionMethods::Realtime().CurrentRoom()->FindPlayer(player.player);
    if (playerName) {
        // Without a member of the room behind the place, the fighter's name stands in.
        if (member) playerName->text = PhotonExtensionMethods::GetPlayerName(*member);
        else playerName->text = config ? config->CharacterDisplayName() : "";
    }
    if (playerIndex) {
        // The number is that of the team, counted from one: team 0 is "P1", and two players of one
        // team show the same.
        playerIndex->text = player.IsAI() ? LocalizationManager::GetLocalizedValue("menu.room.bot")
                                          : "P" + std::to_string(player.teamId + 1);
    }
}

// Outside the menu there is no manager, and the click does nothing.
static void Tell(void (RoomManager::*what)(int), int place) {
    if (RoomManager* manager = RoomManager::Instance()) (manager->*what)(place);
}

void RoomPlayerSpotPortrait::OnAddBot() { Tell(&RoomManager::OnAddBot, indexInRoom); }
void RoomPlayerSpotPortrait::OnRemovePlayer() { Tell(&RoomManager::OnRemovePlayer, indexInRoom); }
void RoomPlayerSpotPortrait::OnOpenSpot() { Tell(&RoomManager::OnAddSpot, indexInRoom); }
void RoomPlayerSpotPortrait::OnCloseSpot() { Tell(&RoomManager::OnCloseSpot, indexInRoom); }
void RoomPlayerSpotPortrait::OnChangeTeamId() { Tell(&RoomManager::OnChangeTeamId, indexInRoom); }
void RoomPlayerSpotPortrait::OnChangeCharacter() { Tell(&RoomManager::OnInventoryClicked, indexInRoom); }

}  // namespace vorlan
