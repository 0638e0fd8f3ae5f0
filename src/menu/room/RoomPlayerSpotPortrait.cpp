/*
 * Draws one place of the room's screen and passes its buttons' clicks on to the RoomManager.
 * UpdatePlayerSpot first has LookAt reduce the room to a Seat, from which ShowSeat picks the
 * wrappers, ShowChoices the buttons and ShowPlayer the name and fighter. Two things outlive an
 * update: isUnfolded, set by OnOpenSpot and dropped once the place is no longer free, and shown,
 * the player whose model was last asked for, with which UpdateCharacterPreview decides how much to
 * load again.
 */
#include "menu/room/RoomPlayerSpotPortrait.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"
#include "menu/chat/PhotonChatManager.h"
#include "menu/room/RoomManager.h"
#include "menu/room/RoomTeamManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "ui/EventSelector.h"
#include "ui/ScreenOpener.h"
#include "ui/Shortcut.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(RoomPlayerSpotPortrait, Component,
    (indexInRoom, background, playerIndexImages, characterPreview, playerIcon, characterName, playerIndex,
        occupiedWrapper, resetWrapper, closedWrapper, invitedSeat, fighterView, randomWrapper, readyWrapper,
        awaitedWrapper, addBotButton, chooseBotButton, inviteButton, openSpotButton, closeSpotButton,
        removePlayerButton, changeCharacterButton, changeTeamButton, playerButton),
    (OnAddBot, OnRemovePlayer, OnOpenSpot, OnCloseSpot, OnChangeTeamId, OnChangeCharacter, OnShowPlayerPopup,
        OnInviteFriend))

// None for one who is drawn: he stays a surprise.
static const CharacterConfig* FighterOf(const RoomPlayer& player) {
    // Null as well when the requested character isn't found, so a missing fighter alone doesn't
    // mean a drawn one. ShowPlayer asks HasCharacter besides.
    const auto name = sim::FindCharacters(player.characterRequest.Character);
    return name && !player.characterRequest.IsRandom ? VorlanManager::GetCharacterConfig(*name) : nullptr;
}

// Friends on their way are seen where they will sit.
static std::optional<InvitedFriend> InvitedTo(int place, const CustomRoom& room) {
    const std::vector<InvitedFriend> invited = PhotonChatManager::Instance()->InvitedToRoom();
    const std::vector<int> places = room.PlacesForFriends();
    // Friends are dealt to the places by order. With places {2, 3} and one friend invited, place 2
    // has number 0 and gets him; place 3 has number 1, which isn't below min(2, 1), and stays
    // without. A place that isn't in the list gets number places.size() and fails the same test.
    const size_t number = size_t(std::ranges::find(places, place) - places.begin());
    return number < std::min(places.size(), invited.size()) ? std::optional(invited[number]) : std::nullopt;
}

// Whoever has found his opponent needn't think of further ones. Teams want partners.
static bool IsComplete(const CustomRoom& room) {
    if (room.Settings().GameType == GameTypes::Teams) return false;
    // Bots don't count, so it takes two people; one invited friend for whom MayCome holds is
    // enough too, even before he sits anywhere.
    const auto isPerson = [](const auto& entry) { return !entry.second.IsAI(); };
    return std::ranges::count_if(room.Players(), isPerson) > 1 ||
           std::ranges::any_of(PhotonChatManager::Instance()->InvitedToRoom(), &InvitedFriend::MayCome);
}

RoomPlayerSpotPortrait::Seat RoomPlayerSpotPortrait::LookAt(const CustomRoom& room) {
    const std::optional<InvitedFriend> invited = InvitedTo(indexInRoom, room);
    const bool isFree = !invited && std::ranges::count(room.PlacesForFriends(), indexInRoom) > 0;
    // Forgotten as soon as the place is taken, so that it starts folded again if it becomes free
    // while closed or while the room is complete.
    if (!isFree) isUnfolded = false;
    const bool isFolded = isFree && !isUnfolded && (!room.IsOpen(indexInRoom) || IsComplete(room));
    return {room.Find(indexInRoom), invited, isFolded, isFree && !isFolded};
}

void RoomPlayerSpotPortrait::UpdatePlayerSpot(const CustomRoom& room, bool isMaster) {
    const Seat seat = LookAt(room);
    // Has to be read after LookAt, which may clear isUnfolded, and before ShowSeat, which hides
    // closedWrapper. A wrapper that is still active marks the first update after the click, so the
    // selection jumps to the invite button once and not with each update.
    const bool hasUnfolded = isUnfolded && closedWrapper->IsActive();
    ShowSeat(seat, room);
    ShowChoices(seat, room, isMaster);
    if (hasUnfolded && EventSelector::CanSelect()) inviteButton->Select();  // he has opened the seat for somebody
    if (seat.player) ShowPlayer(*seat.player);
    else if (std::exchange(shown, {})) characterPreview->ResetPreview();
}

void RoomPlayerSpotPortrait::ShowSeat(const Seat& seat, const CustomRoom& room) {
    const RoomPlayer* local = room.LocalPlayer();
    const bool isPerson = seat.player && !seat.player->IsAI();
    SetShown(occupiedWrapper, seat.player);
    SetShown(resetWrapper, seat.isOffered || seat.invited);
    // Takes what the two lines above leave over, so one of the three wrappers is always shown.
    SetShown(closedWrapper, !seat.player && !seat.isOffered && !seat.invited);
    SetShown(readyWrapper, isPerson && seat.player->isReady);
    // Nobody is awaited until the local player is ready himself, and bots are shown neither as
    // ready nor as awaited.
    SetShown(awaitedWrapper, isPerson && !seat.player->isReady && local && local->isReady);
    SetShown(invitedSeat, seat.invited.has_value());
    if (seat.invited) invitedSeat->Show(*seat.invited);

    const std::string look = RoomTeamItem::LookOf(room.TeamAt(indexInRoom));
    // A place kept for an invited friend has the closed background although resetWrapper is shown;
    // the index images wear the team's look in either case.
    background->look = seat.player || seat.isOffered ? look : "closed";
    for (const auto& image : playerIndexImages) image->look = look;
}

void RoomPlayerSpotPortrait::ShowChoices(const Seat& seat, const CustomRoom& room, bool isMaster) {
    const RoomPlayer* local = room.LocalPlayer();
    const bool isReady = local && local->isReady;
    // Once the local player is ready, every button set here except playerButton is hidden.
    const bool mayLead = isMaster && !isReady;
    const bool isAlone = MatchManager::LocalGame();
    // With two places the button stays away; a third is needed before one may be closed.
    const bool mayClose = mayLead && room.IsOpen(indexInRoom) && room.Settings().playerSpots.size() >= 3;
    SetShown(addBotButton, mayLead && !seat.invited);
    SetShown(chooseBotButton, mayLead && !seat.invited);
    SetShown(inviteButton, !isAlone && !isReady && !seat.invited);
    SetShown(openSpotButton, seat.isFolded && !isReady);
    SetShown(closeSpotButton, mayClose && !seat.player && !isAlone && !seat.invited);

    // Compared by address: both pointers come from the same room, and a copy of the player would
    // not be recognised.
    const bool isLocal = seat.player && seat.player == local;
    const bool isBot = seat.player && seat.player->IsAI();
    const bool mayChange = seat.player && room.CanChange(*seat.player) && !isReady;
    // In a local game closeSpotButton is hidden, and a bot can be removed only where the place
    // could be closed as well. For people it is the room's IsHost that decides, not isMaster.
    const bool mayRemove = isBot ? mayLead && (!isAlone || mayClose) : room.IsHost() && !isReady;
    SetShown(removePlayerButton, seat.player && !isLocal && mayRemove);
    SetShown(changeCharacterButton, mayChange);
    changeCharacterButton->Object().GetComponent<Deck>()->look = isLocal ? "blue" : "violet";
    changeCharacterButton->Object().GetComponent<Shortcut>()->SetEnabled(isLocal);
    SetShown(changeTeamButton, mayChange && room.MayChangeTeam(indexInRoom));
    SetShown(playerButton, seat.player && !isBot && !isLocal);
}

void RoomPlayerSpotPortrait::ShowPlayer(const RoomPlayer& player) {
    // Null for whoever isn't a member of the Photon room, such as a bot. The icon then carries the
    // fighter's name, or the word for a random one, and the separate characterName label is
    // hidden.
    const RoomMember* member = PhotonExtensionMethods::Realtime().CurrentRoom()->FindPlayer(player.player);
    const CharacterConfig* fighter = FighterOf(player);
    const std::string drawn = player.HasCharacter() ? LocalizationManager::GetLocalizedValue("menu.room.random") : "";
    const std::string name = member    ? PhotonExtensionMethods::GetPlayerName(*member)
                             : fighter ? fighter->CharacterDisplayName()
                                       : drawn;
    SetShown(characterName, member);
    SetText(characterName, fighter ? fighter->NameInLook(player.colorPaletteIndex, player.skinIndex) : drawn);
    if (characterName) characterName->colour = VorlanManager::TeamConfigurationOf(player.teamId).textColor;
    const auto value =
        member ? uint32_t(std::max<int64_t>(0, PhotonExtensionMethods::GetTotalValueToDate(*member))) : 0;
    playerIcon->UpdateUsingConfig(
        member ? nullptr : VorlanManager::Instance()->botPlayerIconSprite.Get(), value, ToUpper(name), "");
    // Teams count from 0, so team 0 reads "P1". It is the team's number and not that of the place.
    playerIndex->text = player.IsAI() ? ToUpper(LocalizationManager::GetLocalizedValue("menu.room.bot"))
                                      : "P" + std::to_string(player.teamId + 1);
    SetShown(fighterView, fighter);
    SetShown(randomWrapper, player.HasCharacter() && !fighter);
    UpdateCharacterPreview(player);
}

// Whether one model can be both, in whatever colours.
static bool IsSameModel(const RoomPlayer& a, const RoomPlayer& b) {
    // Palettes are left out on purpose, as a model can be recoloured where it stands. Skins are
    // compared as optionals, so two players without one are equal.
    const InventoryActiveCharacterGear &worn = a.characterRequest.Gear, &other = b.characterRequest.Gear;
    return FighterOf(a) == FighterOf(b) && std::optional<int>(a.skinIndex) == std::optional<int>(b.skinIndex) &&
           worn.HeadGearItemId == other.HeadGearItemId && worn.WeaponItemId == other.WeaponItemId &&
           worn.BackItemId == other.BackItemId;
}

// Colours are changed where he stands, once he does.
void RoomPlayerSpotPortrait::UpdateCharacterPreview(const RoomPlayer& player) {
    // Comes before the early return, so that the particle also follows a player who has no model
    // to show.
    characterPreview->SyncReadyParticle(player.isReady && !player.IsAI());
    const CharacterConfig* fighter = FighterOf(player);
    if (!fighter) {
        if (std::exchange(shown, {})) characterPreview->ResetPreview();
        return;
    }
    // A new palette counts only for a player without a skin.
    const bool isRecoloured =
        shown && shown->colorPaletteIndex != player.colorPaletteIndex && !player.skinIndex.HasValue;
    // A model that is still loading is asked for again in its new colour; one that has loaded is
    // merely recoloured below. Going from palette 1 to 2 therefore calls UpdateCharacter in the
    // first case and UpdateColorPalette in the second.
    const bool isNew = !shown || !IsSameModel(*shown, player) || (isRecoloured && characterPreview->IsLoading());
    const glm::vec4 colour = VorlanManager::TeamConfigurationOf(player.teamId).color;
    if (isNew) {
        characterPreview->UpdateCharacter({.characters = {fighter->characterName},
                                              .showLockedPalettes = true,
                                              .colorPalette = player.colorPaletteIndex,
                                              .skinIndex = player.skinIndex,
                                              .particleColor = colour,
                                              .activeGear = player.characterRequest.Gear,
                                              .applyActiveGear = true},
            0);
    } else if (shown->teamId != player.teamId) {
        // A new model gets its colour through particleColor above, so this is for a change of team
        // alone.
        characterPreview->UpdateParticle(colour);
    }
    if (!isNew && isRecoloured) characterPreview->UpdateColorPalette(player.colorPaletteIndex, true);
    // Kept as a copy, so the next call compares with what was last asked for, whatever has become
    // of the room's own player.
    shown = player;
}

// Takes the RoomManager's method as a pointer to member, so the handlers share one null check;
// without a manager the click is dropped.
static void Tell(void (RoomManager::*what)(int), int place) {
    if (RoomManager* manager = RoomManager::Instance()) (manager->*what)(place);
}

void RoomPlayerSpotPortrait::OnAddBot() { Tell(&RoomManager::OnAddBot, indexInRoom); }
void RoomPlayerSpotPortrait::OnRemovePlayer() { Tell(&RoomManager::OnRemovePlayer, indexInRoom); }
void RoomPlayerSpotPortrait::OnOpenSpot() {
    // Set before the call, so that an update which it sets off would already find the place
    // unfolded.
    isUnfolded = true;
    Tell(&RoomManager::OnAddSpot, indexInRoom);
}
void RoomPlayerSpotPortrait::OnCloseSpot() {
    isUnfolded = false;
    Tell(&RoomManager::OnCloseSpot, indexInRoom);
}
void RoomPlayerSpotPortrait::OnChangeTeamId() { Tell(&RoomManager::OnChangeTeamId, indexInRoom); }
void RoomPlayerSpotPortrait::OnChangeCharacter() { Tell(&RoomManager::OnInventoryClicked, indexInRoom); }
void RoomPlayerSpotPortrait::OnInviteFriend() {
    // Needs a RoomManager with a ScreenOpener on its object. The place isn't passed on, since
    // InvitedTo later deals out the places by order.
    RoomManager::Instance()->Object().GetComponent<ScreenOpener>()->Open("Friends");
}
void RoomPlayerSpotPortrait::OnShowPlayerPopup() { Tell(&RoomManager::OnShowPlayerPopup, indexInRoom); }

}  // namespace vorlan
