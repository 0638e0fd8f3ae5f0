/*
 * Ties a custom room to its screen. CustomRoom holds the seats, the rules and the countdown; this
 * component forwards clicks to it and paints what it reports. Changes only raise a flag, which
 * OnFrame answers with a single Show before it looks whether the match has begun. From then on
 * OnFrame rests until OnJoinedRoom clears started. Rules are changed by the master client alone,
 * whose choices are also stored for later rooms.
 */
#include "rooms/custom/RoomManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"
#include "progression/characters/CharacterConfig.h"
#include "progression/inventory/InventoryManager.h"
#include "progression/screens/InventoryUIManager.h"
#include "rooms/chat/ChatGuiController.h"
#include "rooms/chat/PhotonChatManager.h"
#include "rooms/lobby/LobbyManager.h"
#include "rooms/properties/PhotonExtensionMethods.h"
#include "ui/MenuManager.h"
#include "ui/SharedScreenManager.h"
#include "ui/menu/ArenaSelectManager.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

VORLAN_COMPONENT(RoomManager, Component,
    (debug, maxAllowedPlayers, onCreateDefaultPlayers, totalCountdown, playerSpots, readyButton, unreadyButton,
        buttonsToDisableWhenReady, content, spectatorsWrapper, spectatorsAmountText, countdownWrapper, countdownText,
        loadingGameOverlay, roomSettings),
    (OnToggleReady, OnDifficultyChanged, OnGameModeChanged, OnGameTypeChanged, OnFriendlyFireChanged, OnRpgEnabled,
        OnItemsEnabledChanged, OnRoomNameChanged, OnSwitchOnlineMode, OnShowChat, OnHomeClicked))

RoomManager* RoomManager::Instance() { return MenuManager::Get<RoomManager>(); }

void RoomManager::OnCreate() {
    room = std::make_unique<CustomRoom>(Realtime());
    room->maxAllowedPlayers = maxAllowedPlayers;
    room->onCreateDefaultPlayers = onCreateDefaultPlayers;
    room->totalCountdown = totalCountdown;
    changes = room->Changed.Add([this] { hasChanged = true; });
    news = Realtime().Add(*this);
    choices.push_back(CharacterInventory::CharacterChosen().Add([this](const CharacterChoice& choice) {
        // A choice of character doesn't say for whom it is; the seat is the one OnInventoryClicked
        // noted last.
        if (room->IsInside()) SelectCharacter(playerInventoryEditIndex, choice);
    }));
    choices.push_back(
        ArenaSelectManager::ArenaSelected().Add([this](const ArenaConfig& arena) { OnArenaSelected(arena); }));
}

void RoomManager::OnFrame() {
    if (started || !room->IsInside()) return;
    // Runs before the flag is read, so that what it changes can be shown in the same frame.
    room->Update(Time().delta);
    // The flag is cleared before the work. Bots added here, or a readiness withdrawn in Show, can
    // raise it again for the next frame; cleared afterwards, those changes would be lost.
    if (std::exchange(hasChanged, false)) {
        if (MatchManager::LocalGame()) {
            for (int place : room->FreePlaces()) OnAddBot(place);
        }
        Show();
    }
    ShowCountdown();
    const MatchManager* match = MatchManager::Instance();
    // A start that comes while a snapshot loads is only put off, since the room is asked again in
    // each frame.
    if (!IsStarted(Realtime().CurrentRoom()) || (match && match->snapshotLoading)) return;
    started = true;
    StartRoutine(CRStartMatch());
}

void RoomManager::OnJoinedRoom() {
    const MatchManager* match = MatchManager::Instance();
    if (!room->IsInside() || (match && match->snapshotLoading)) return;
    started = false;
    // Forces a first Show, even if the room reports no change after the entry.
    hasChanged = true;
    if (content) content->ShowScreen(1);
    if (SharedScreenManager* frame = SharedScreenManager::Instance())
        home = frame->OnHomeClicked.Add([this] { OnHomeClicked(); });
}

void RoomManager::OnLeftRoom() {
    // The home button belongs to this screen only during the stay in the room.
    home.Cancel();
    if (content) content->Object().SetActive(false);
}

// --- What the screen shows ---

void RoomManager::Show() {
    // Needs a current room, which OnFrame has checked before it calls this.
    const Room& current = *Realtime().CurrentRoom();
    const bool isMaster = Realtime().IsMasterClient();
    const RoomPlayer* local = room->LocalPlayer();
    const bool isReady = local && local->isReady;
    // Readiness is withdrawn when the room no longer allows it, but not once the countdown runs.
    // isReady keeps its old value for the rest of this pass, whereas ShowReadyButtons asks again.
    if (isReady && !room->IsCounting() && !room->MayBeReady()) room->SetReady(false);
    for (const auto& spot : playerSpots) {
        if (spot) spot->UpdatePlayerSpot(*room, isMaster);
    }
    // A host who is ready has to step back before he can change the rules.
    roomSettings.Update(current, room->Settings(), isMaster && !isReady);
    for (const auto& button : buttonsToDisableWhenReady) {
        if (button) button->interactable = !isReady;
    }
    const int watching = GetSpectatorsAmount(&current);
    if (spectatorsWrapper) spectatorsWrapper->SetActive(VorlanManager::onlineMode && watching > 0);
    if (spectatorsAmountText) spectatorsAmountText->text = std::to_string(watching);
    ShowReadyButtons();
}

void RoomManager::ShowReadyButtons() {
    const RoomPlayer* local = room->LocalPlayer();
    const bool isReady = local && local->isReady;
    if (readyButton) {
        readyButton->interactable = room->MayBeReady();
        readyButton->Object().SetActive(!isReady);
    }
    if (unreadyButton) unreadyButton->Object().SetActive(isReady);
}

void RoomManager::ShowCountdown() {
    if (countdownWrapper) countdownWrapper->SetActive(room->IsCounting());
    // Fractions are cut off: 2.9 seconds show as 2, and a time that has run out stays at 0.
    if (countdownText) countdownText->text = std::to_string(std::max(0, int(room->SecondsLeft())));
}

// --- Seats ---

void RoomManager::OnToggleReady() {
    const RoomPlayer* local = room->LocalPlayer();
    if (local) room->SetReady(!local->isReady);
}

// Nobody sees whom a new bot will turn out to be.
void RoomManager::OnAddBot(int place) {
    const sim::Characters character = VorlanManager::AllRandomCharacter();
    RoomCharacterRequest request{.Character = std::string(EnumName(character)), .IsRandom = true};
    request.Gear.Character = character;
    room->AddBot(place, std::move(request));
}

// Where nobody else can come a place without a bot is none.
void RoomManager::OnRemovePlayer(int place) {
    const RoomPlayer* player = room->Find(place);
    if (!player || !player->IsAI()) return room->Kick(place);
    if (MatchManager::LocalGame()) room->ClosePlace(place);
    else room->RemoveBot(place);
}

void RoomManager::OnChangeTeamId(int place) {
    const RoomPlayer* player = room->Find(place);
    const std::vector<int> teams = room->PossibleTeams(place);
    if (!player || teams.empty() || room->Settings().GameType != GameTypes::Teams) return;
    auto isNext = [&](int team) { return team != player->teamId; };
    // Takes the first possible team that isn't the player's own. With teams 0 and 1 he goes from 0
    // to 1 and back; if there is no other team nothing happens.
    const auto next = std::ranges::find_if(teams, isNext);
    if (next != teams.end()) room->ChangeTeamId(place, *next);
}

void RoomManager::OnInventoryClicked(int place) {
    const RoomPlayer* player = room->Find(place);
    if (!player) return;
    // Noted for the listener in OnCreate, which gives the chosen character to this seat.
    playerInventoryEditIndex = place;
    InventoryActiveCharacterGear gear = player->characterRequest.Gear;
    // For a random fighter the inventory opens on Random and so doesn't betray the real one. A
    // name that isn't known falls back to the character in the gear.
    gear.Character = player->characterRequest.IsRandom
                         ? sim::Characters::Random
                         : sim::FindCharacters(player->characterRequest.Character).value_or(gear.Character);
    InventoryUIManager::Instance()->OnShow(!player->IsAI(), gear);
}

// Behind a random fighter stands a real one, whom nobody sees before the match.
void RoomManager::SelectCharacter(int place, const CharacterChoice& choice) {
    const sim::Characters character = choice.gear.Character;
    const CharacterConfig* config = VorlanManager::GetCharacterConfig(character);
    // The skin is looked up by the item's id in the character's configuration; without a
    // configuration no index is passed.
    room->SelectCharacter(place,
        {.Character = std::string(EnumName(character)), .IsRandom = choice.isRandom, .Gear = choice.gear},
        config ? config->GetSkinIndex(choice.gear.SkinItemId) : std::nullopt);
}

// --- Rules. The host's last ones are those of his next room. ---

void RoomManager::Remember(const std::function<void(GamePreferences&)>& change) {
    // The stored preferences are loaded afresh, changed, saved and then applied to the rules as a
    // whole, not just the one value. Callers derive the new value from the room's settings, so a
    // click moves on from what is shown and not from what was stored.
    if (!Realtime().IsMasterClient()) return;
    GamePreferences preferences = GamePreferences::Load();
    change(preferences);
    preferences.Save();
    room->ChangeSettings([&](RoomProperties& rules) { preferences.ApplyTo(rules); });
}

template <class Link>
static std::string Next(const std::vector<Link>& all, const std::string& guid) {
    auto at = std::ranges::find(all, guid, [](const Link& link) { return link.Guid; });
    if (all.empty()) return guid;
    // Goes round: of a, b, c, b is followed by c and c by a, and an unknown guid starts at a. The
    // test for end comes first, because an iterator at the end must not be advanced.
    return at == all.end() || ++at == all.end() ? all.front().Guid : at->Guid;
}

void RoomManager::OnDifficultyChanged() {
    std::vector<sim::BotDifficultyConfigurationLink> all;
    for (const BotDifficultyMenuConfig& each : VorlanManager::Instance()->RoomBotDifficulties())
        all.push_back(each.BotDifficulty);
    Remember([&](GamePreferences& mine) { mine.difficulty = Next(all, room->Settings().BotDifficultyGuid); });
}

void RoomManager::OnGameModeChanged() {
    const auto& all = VorlanManager::Instance()->gameModes;
    Remember([&](GamePreferences& mine) { mine.gameMode = Next(all, room->Settings().GameModeGuid); });
}

void RoomManager::OnGameTypeChanged() {
    // Read before Remember, which changes this very setting.
    const bool isForAll = room->Settings().GameType == GameTypes::FreeForAll;
    Remember([=](GamePreferences& mine) { mine.gameType = isForAll ? GameTypes::Teams : GameTypes::FreeForAll; });
    if (isForAll) return;
    // When everybody fights alone each player's team is the number of his place, so no two share
    // one. The loop runs over a copy, as changing a team may alter the room's players.
    for (const auto& [place, player] : std::map(room->Players())) room->ChangeTeamId(place, place);
}

void RoomManager::OnFriendlyFireChanged() {
    Remember([this](GamePreferences& mine) { mine.friendlyFire = !room->Settings().FriendlyFire; });
}

void RoomManager::OnRpgEnabled() {
    Remember([this](GamePreferences& mine) { mine.rpgEnabled = !room->Settings().RpgEnabled; });
}

void RoomManager::OnItemsEnabledChanged() {
    if (!Realtime().IsMasterClient()) return;
    // The items have a store and a room property of their own, apart from GamePreferences, and
    // travel as JSON text.
    RoomItemSettings items = LoadItemSettings();
    items.enabled = !items.enabled;
    SaveItemSettings(items);
    Realtime().SetRoomProperties({{RoomKeys::Items, AsJson(items)}});
}

void RoomManager::OnArenaSelected(const ArenaConfig& arena) {
    if (room->IsInside() && Realtime().IsMasterClient()) SetArena({arena.GetArena().name, arena.IsRandom()});
}

void RoomManager::OnRoomNameChanged(const std::string& name) {
    if (!Realtime().IsMasterClient()) return;
    GamePreferences preferences = GamePreferences::Load();
    preferences.roomName = name;
    preferences.Save();
    // The room gets the name that RoomName() returns, not the raw input.
    Realtime().SetRoomProperties({{RoomKeys::Name, preferences.RoomName()}});
}

// --- Leaving ---

void RoomManager::OnHomeClicked() {
    if (LobbyManager* lobby = LobbyManager::Instance()) lobby->OnLeaveRoom();
}

void RoomManager::OnShowChat() {
    const std::string channel = PhotonChatManager::RoomChatChannelName();
    // Without a channel for the room the window stays closed.
    if (auto* chat = MenuManager::Get<ChatGuiController>(); chat && !channel.empty()) chat->OnShowPopup(channel, false);
}

// The same room, but here alone or for everybody.
void RoomManager::OnSwitchOnlineMode() {
    LobbyManager* lobby = LobbyManager::Instance();
    if (!lobby || !Realtime().IsMasterClient()) return;
    // Rules and places are copied now, because the callback runs after the room has been left.
    RoomProperties rules = room->Settings();
    const int places = maxAllowedPlayers;
    lobby->LeaveRoomAnd(
        [=] {
            // The mode is switched only between the two rooms: after leaving the old one and
            // before the new one is created in it.
            VorlanManager::onlineMode = !VorlanManager::onlineMode;
            lobby->CreateRoom(places, rules);
        },
        true);
}

}  // namespace vorlan
