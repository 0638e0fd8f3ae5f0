/*
 * Runs the screen of a room from joining it to the start of the match. CustomRoom keeps the seats
 * and rules; its changes and those of the invitations just set hasChanged, and OnFrame then
 * redraws everything through Show. Input from seats, popups, inventory and arena selection goes
 * back into the room or its properties. OnCreate must come first, since it makes the room the
 * other methods use. OnJoinedRoom resets the state of one stay, including started, which stops the
 * work of OnFrame once a match begins.
 */
#include "menu/room/RoomManager.h"

#include "app/AssetBundleManager.h"
#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/LocalMatch.h"
#include "match/flow/MatchManager.h"
#include "menu/chat/PhotonChatManager.h"
#include "menu/fighters/InventoryUIManager.h"
#include "menu/lobby/LobbyManager.h"
#include "menu/room/ArenaSelectManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/FighterInMatch.h"
#include "player/inventory/InventoryManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "ui/EventSelector.h"
#include "ui/MenuManager.h"
#include "ui/SharedScreenManager.h"
#include "ui/Shortcut.h"

#include <algorithm>
#include <set>

namespace vorlan {

using namespace PhotonExtensionMethods;

VORLAN_COMPONENT(RoomManager, Component,
    (debug, maxAllowedPlayers, onCreateDefaultPlayers, totalCountdown, playerSpots, readyButton, unreadyButton,
        watchingSign, nextText, content, spectatorsWrapper, spectatorsAmountText, countdownWrapper, countdownText,
        loadingGameOverlay, roomSettings, itemManager, difficultyManager, teamManager, playerPopupPanel, question),
    (OnToggleReady, OnShowDifficultyPopup, OnGameTypeChanged, OnFriendlyFireChanged, OnRpgEnabled, OnRename,
        OnRoomNameChanged, OnSwitchOnlineMode, OnBackClicked, OnQuestionConfirmed, ResetCharacter))

// Nobody sees yet whom it will turn out to be.
static RoomCharacterRequest DrawBot() {
    // The fighter and gear are settled here already, but the request is marked as random, as it is
    // for a player who chose a random fighter.
    const CharacterConfig& character = *VorlanManager::AllRandomCharacterConfig();
    return AskFor(character, true, InventoryActiveGear::GetRandomCharacterGear(character.characterName));
}

RoomManager* RoomManager::Instance() { return MenuManager::Get<RoomManager>(); }

void RoomManager::OnCreate() {
    room = std::make_unique<CustomRoom>(Realtime());
    room->maxAllowedPlayers = maxAllowedPlayers;
    room->onCreateDefaultPlayers = onCreateDefaultPlayers;
    room->totalCountdown = totalCountdown;
    // The screen passes in the action that would leave it. If AsksBeforeLeaving returns true, that
    // action has been stored and runs only after the player confirms.
    if (content) content->AsksFirst = [this](auto leave) { return AsksBeforeLeaving(std::move(leave)); };
    changes = room->Changed.Add([this] { hasChanged = true; });
    invitations = PhotonChatManager::Instance()->Invitations.Changed.Add([this] { hasChanged = true; });
    news = Realtime().Add(*this);
    choices.push_back(CharacterInventory::CharacterChosen().Add(
        [this](const CharacterChoice& choice) { OnCharacterChosen(choice); }));
    choices.push_back(
        InventoryManager::Instance()->OnSelectedCharacterChanged.Add([this] { TakeSelectedCharacter(); }));
    choices.push_back(
        ArenaSelectManager::ArenaSelected().Add([this](const ArenaConfig& arena) { OnArenaSelected(arena); }));
    if (roomSettings.difficultyDropdown)
        choices.push_back(roomSettings.difficultyDropdown->onValueChanged.Add([this](int chosen) {
            OnDifficultyChanged(VorlanManager::Instance()->RoomBotDifficulties().at(size_t(chosen)));
        }));
}

void RoomManager::OnStart() {
    MatchManager* match = MatchManager::Instance();
    // Taking the last room out of the match manager makes the return to it happen once, not each
    // time this screen starts.
    const auto last = match ? std::exchange(match->lastRoom, {}) : std::nullopt;
    if (last) LobbyManager::Instance()->MeetAgain(*last, match->roomRegion);
}

void RoomManager::OnFrame() {
    room->Update(Time().delta);
    if (started || !room->IsInside()) return;
    // Many changes in one frame lead to one redraw. The flag is cleared before the work, so a
    // change that the steps below cause themselves is drawn in the next frame and not lost.
    if (std::exchange(hasChanged, false)) {
        TakeLead();
        const bool hasLed = std::exchange(isLeading, Realtime().IsMasterClient());
        if (hasLed && !isLeading) ClosePopups();  // his host is back, and chooses the rules himself
        // A local game has nobody to wait for, so bots fill each free place. Otherwise the places
        // stay free, and the room learns how many invited friends are still awaited.
        if (MatchManager::LocalGame())
            for (int place : room->FreePlaces()) room->AddBot(place, DrawBot());
        else room->ExpectFriends(PhotonChatManager::Instance()->Invitations.AwaitedCount());
        Show();
    }
    if (content && content->Object().IsActive()) PhotonChatManager::Instance()->Invitations.Read(Time().delta);
    ShowCountdown();
    GoOnlineWithLine();
    const MatchManager* match = MatchManager::Instance();
    const bool isLeaving = !Realtime().ConnectedAndReady();  // the start came too late for him
    // Since started stays false here, the same test runs again next frame until the room has begun
    // and no snapshot is loading.
    if (!room->HasBegun() || isLeaving || (match && match->SnapshotLoading())) return;
    // Set before ShowCountdown, which hides the countdown because of it, and before the routine,
    // so that the next frame can't start the match a second time.
    started = true;
    ShowCountdown();
    StartRoutine(CRStartMatch());
}

static PropertyTable NameProperties(const Room& room) {
    PropertyTable names;
    // A missing name becomes an empty one, so the table has both keys in any case. That lets
    // TakeLead compare it with the preferences, and lets a restored default overwrite a name set
    // since.
    for (const char* key : {RoomKeys::Name, RoomKeys::HostName})
        names[key] = TryGetProperty<std::string>(room.Properties, key).value_or(std::string());
    return names;
}

void RoomManager::OnJoinedRoom() {
    const MatchManager* match = MatchManager::Instance();
    // The remembered seat is taken out before the early return, so a join that is given up can't
    // pass it on to a later room.
    const PropertyTable seat = std::exchange(ownSeat, {});
    const bool isLeaving = !Realtime().ConnectedAndReady();  // he has changed his mind on the way
    if (!room->IsInside() || isLeaving || (match && match->SnapshotLoading())) return;
    started = wasCutOff = hasNamed = false;
    hasChanged = true;
    // With nothing remembered, the first Show compares each seat with a default request and so
    // announces the fighters the others have already chosen.
    announced.clear();
    // Moving a room between online and local play makes the player its master client again, and he
    // gets back the seat and team he had.
    if (!seat.empty() && Realtime().IsMasterClient()) Realtime().SetLocalProperties(seat);
    roomSettings.Forget();
    // Read before TakeLead can put the player's own names on the room. OnRoomNameChanged goes back
    // to these when the name is cleared.
    defaultRoomNames = NameProperties(*Realtime().CurrentRoom());
    if (readyButton) readyButton->interactable = false;  // keys wait until it is known who is here
    if (content) MenuManager::Instance()->SlideTo(content->Object());
    if (SharedScreenManager* frame = SharedScreenManager::Instance())
        home = frame->OnHomeClicked.Add([this] { OnHomeClicked(); });
}

void RoomManager::OnLeftRoom() {
    home.Cancel();
    // An answer to a question from the room just left must not act on the next one.
    askedAbout = {};
    ShowCountdown();
    ClosePopups();
}

void RoomManager::ClosePopups() {
    for (PopupScreen* popup : Object().GetComponentsInChildren<PopupScreen>(true)) popup->Object().SetActive(false);
}

// A room is called after who leads it, until he names it himself. It waits for a host who still reads how the last match has
// ended, or who has only looked away.
void RoomManager::TakeLead() {
    const Room& current = *Realtime().CurrentRoom();
    const std::string host = GetHostPlayerId(current);
    const std::vector<ExpectedPlayer> expected = GetExpectedPlayers(&current);
    const bool isAwaited = std::ranges::find(expected, host, &ExpectedPlayer::UserId) != expected.end();
    const RoomMember* present = FindPlayer(current, host);
    // The master client merely stands in while the recorded host is still expected, or is present
    // and not a spectator. Suppose the host is still looking at the last result: another player
    // becomes master client, but the room keeps the host's name. Once the host is neither expected
    // nor playing here, the room is the new one's.
    const bool standsIn = !room->IsHost() && (isAwaited || (present && !IsSpectator(*present)));
    const bool isHis = Realtime().IsMasterClient() && !standsIn;
    // The names are written at the moment the room becomes his, not on each change after it.
    // Otherwise a name restored in OnRoomNameChanged would soon be overwritten. When he loses the
    // lead, hasNamed falls back to false and he may name it again later.
    if (std::exchange(hasNamed, isHis) || !isHis) return;
    const PropertyTable names = GamePreferences::Load().RoomNames();
    if (NameProperties(current) != names) Realtime().SetRoomProperties(names);
}

// --- What the screen shows ---

void RoomManager::Show() {
    const Room& current = *Realtime().CurrentRoom();
    const bool isMaster = Realtime().IsMasterClient();
    const RoomPlayer* local = room->LocalPlayer();
    const bool isReady = local && local->isReady;
    // Readiness is withdrawn when the room no longer allows it. The local isReady keeps its
    // earlier value, so the settings below stay locked for the rest of this pass.
    if (isReady && !room->MayBeReady()) room->SetReady(false);
    for (const auto& spot : playerSpots)
        if (spot) spot->UpdatePlayerSpot(*room, isMaster);
    // A host who is ready can't alter the rules; he has to take his readiness back first.
    roomSettings.Update(current, room->Settings(), isMaster && !isReady);
    itemManager->ShowRoom(isMaster && !isReady);
    Announce();
    const int watching = GetSpectatorsAmount(&current);
    SetShown(spectatorsWrapper, VorlanManager::onlineMode && watching > 0);
    if (spectatorsAmountText) spectatorsAmountText->text = std::to_string(watching);
    const auto isHere = [&](int member) { return current.FindPlayer(member) != nullptr; };
    // The question stays open while at least one of the people it is about is here. If it names
    // two friends and one goes, it remains; when both are gone it closes.
    if (std::ranges::none_of(membersInQuestion, isHere)) question.popup->SetActive(false);
    ChooseWhereKeysBegin();
    ShowReadyButtons();
}

// Everybody hears whom the others take, and each name once, however many take it in one moment.
void RoomManager::Announce() {
    std::set<const CharacterConfig*> chosen;
    // The old requests are swapped out and the table is built anew, so a place that has become
    // empty is forgotten and its next fighter counts as new.
    std::map<int, RoomCharacterRequest> known = std::exchange(announced, {});
    for (const auto& [place, player] : room->Players()) {
        const RoomCharacterRequest &now = announced[place] = player.characterRequest, &before = known[place];
        // The local player's choice is recorded above but not announced. For the others both the
        // fighter and the random mark count, so going from a fighter to a random pick is heard.
        if (&player == room->LocalPlayer() || (before.Character == now.Character && before.IsRandom == now.IsRandom))
            continue;
        // Random requests share one entry, so three bots added in one frame give one announcement,
        // and the fighters drawn for them stay secret.
        const auto name = now.IsRandom ? sim::Characters::Random : sim::FindCharacters(now.Character);
        if (name) chosen.insert(VorlanManager::GetCharacterConfig(*name));
    }
    for (const CharacterConfig* shown : chosen)
        if (shown && shown->CharacterAssetConfig()) shown->CharacterAssetConfig()->PlayAnnouncerAudio();
}

// Whoever comes once the host is ready only watches, so he may want to wait.
static std::string FriendOnHisWay() {
    const InvitedFriend* awaited = PhotonChatManager::Instance()->Invitations.FirstAwaited();
    return awaited && Realtime().IsMasterClient() ? awaited->name : "";
}

static std::string NameOfAwaited(const CustomRoom& room) {
    // Gives the first one in seat order who is a member of the room and not ready. Seats without a
    // member are passed over.
    for (const auto& [place, player] : room.Players())
        if (const RoomMember* member = Realtime().CurrentRoom()->FindPlayer(player.player); member && !player.isReady)
            return GetPlayerName(*member);
    return "";
}

void RoomManager::ShowReadyButtons() {
    const RoomPlayer* local = room->LocalPlayer();
    const bool isReady = local && local->isReady, isWatching = IsSpectator(Realtime().LocalPlayer());
    SetShown(watchingSign, isWatching);
    if (readyButton) {
        readyButton->isAwaited = !FriendOnHisWay().empty();
        readyButton->interactable = room->MayBeReady();
        readyButton->Object().SetActive(!isReady && !isWatching);
    }
    SetText(nextText, WhoIsNext());
    // Has to be read before SetShown, after which the button is active already. It keeps the
    // selection from jumping back to this button on each redraw.
    const bool isNew = isReady && unreadyButton && !unreadyButton->Object().IsActive();
    SetShown(unreadyButton, isReady);
    if (isNew && EventSelector::CanSelect()) unreadyButton->Select();
}

std::string RoomManager::WhoIsNext() const {
    const RoomPlayer* local = room->LocalPlayer();
    if (!local) return "";
    // A ready player reads whom he waits for. One who isn't ready reads which friend is still
    // coming, and only the master client gets that name. If there is neither, the text speaks of a
    // missing opponent or stays empty.
    if (const std::string awaited = local->isReady ? NameOfAwaited(*room) : FriendOnHisWay(); !awaited.empty())
        return LocalizationManager::FormatLocalizedValue("match.end.waiting", {awaited});
    return room->HasOpponent() ? "" : LocalizationManager::GetLocalizedValue("menu.room.no_opponent");
}

// A controller has one button to invite, which presses the first of those on the screen.
VorlanButton* RoomManager::ShowWhereToInvite() {
    VorlanButton* first = nullptr;
    for (const auto& spot : playerSpots) {
        if (!spot) continue;
        const bool isFirst = !first && spot->inviteButton->IsActiveAndEnabled();
        if (isFirst) first = spot->inviteButton.Get();
        // The shortcut of each other button is switched off, so that one press can't invite for
        // several places at once.
        spot->inviteButton->Object().GetComponent<Shortcut>()->SetEnabled(isFirst);
    }
    return first;
}

// Whoever is alone while a friend has time wants to meet him first, be it in that one's room. While nobody is on his way he
// may choose another fighter.
void RoomManager::ChooseWhereKeysBegin() {
    VorlanButton* inviteButton = ShowWhereToInvite();
    auto* selector = content ? content->Object().GetComponent<EventSelector>() : nullptr;
    if (!selector) return;
    selector->firstSelected = readyButton;
    if (const RoomPlayer* local = room->LocalPlayer())
        selector->untilThen = playerSpots.at(size_t(local->roomIndex))->changeCharacterButton.Get();
    const PhotonChatManager& chat = *PhotonChatManager::Instance();
    // Somebody counts as alone only if no invited friend is awaited either, so after an invitation
    // the keys begin at the ready button again.
    const bool isAlone = Realtime().OtherPlayers().empty() && chat.Invitations.AwaitedCount() == 0;
    auto hasTime = [](const auto& known) { return known.second.Invitable() || known.second.Joinable(); };
    if (inviteButton && isAlone && std::ranges::any_of(chat.friendsStatus, hasTime))
        selector->firstSelected = *inviteButton;
}

void RoomManager::ShowCountdown() {
    SetShown(countdownWrapper, room->IsCounting() && !started);
    // The fraction is cut off and nothing below zero is shown: 2.9 seconds appear as 2, and -1.2
    // as 0.
    if (countdownText) countdownText->text = std::to_string(std::max(0, int(room->SecondsLeft())));
}

// --- Seats ---

void RoomManager::OnToggleReady() {
    if (const RoomPlayer* local = room->LocalPlayer()) room->SetReady(!local->isReady);
}

void RoomManager::OnAddBot(int place) { room->AddBot(place, DrawBot()); }

void RoomManager::OnAddSpot(int place) {
    room->OpenPlace(place);
    hasChanged = true;  // if it was open already, what it offers is seen now
}

// Where nobody else can come a place without a bot is none.
void RoomManager::OnRemovePlayer(int place) {
    const RoomPlayer* player = room->Find(place);
    if (!player) return;
    if (!player->IsAI()) {
        const RoomMember* member = Realtime().CurrentRoom()->FindPlayer(player->player);
        if (member) Ask("removal", {member}, [this, number = player->player] { Remove(number); });
        return;
    }
    if (MatchManager::LocalGame()) room->ClosePlace(place);
    else room->RemoveBot(place);
}

// Somebody else may sit there by now.
void RoomManager::Remove(int number) {
    // The question remembered the member's number, not his place. Whoever has changed seats
    // meanwhile is still found, and if he has left nothing happens.
    for (const auto& [place, player] : room->Players())
        if (!player.IsAI() && player.player == number) return room->Kick(place);
}

float RoomManager::PlaceOf(int seat) const {
    return playerSpots.at(size_t(seat))->Object().GetRectangle()->anchoredPosition.x;
}

void RoomManager::OnChangeTeamId(int place) {
    const RoomPlayer* player = room->Find(place);
    if (!player || !room->CanChange(*player)) return;
    // Without teams the place itself is passed as the team, so the fighter on place 3 gets team 3
    // and shares it with no other place.
    if (room->Settings().GameType == GameTypes::Teams) teamManager->ShowPopup(place, PlaceOf(place));
    else room->ChangeTeamId(place, place);
}

void RoomManager::OnShowPlayerPopup(int place) {
    const RoomPlayer* player = room->Find(place);
    const RoomMember* member = player ? Realtime().CurrentRoom()->FindPlayer(player->player) : nullptr;
    if (member && player != room->LocalPlayer()) playerPopupPanel->OnShow(*member, PlaceOf(place));
}

void RoomManager::OnInventoryClicked(int place) {
    const RoomPlayer* player = room->Find(place);
    const bool isForBot = !player || player->IsAI();
    // An empty place is treated like a bot's and remembered here. For a human it is cleared, which
    // tells OnCharacterChosen that the choice is for the local player.
    playerInventoryEditIndex = isForBot ? std::optional(place) : std::nullopt;
    const RoomCharacterRequest known = player ? player->characterRequest : RoomCharacterRequest();
    InventoryActiveCharacterGear gear = known.Gear;
    // A fighter whose name isn't known leaves the one that the gear already has.
    gear.Character =
        known.IsRandom ? sim::Characters::Random : sim::FindCharacters(known.Character).value_or(gear.Character);
    InventoryUIManager::Instance()->OnShow(!isForBot, gear);
}

// Meanwhile a friend may have taken the bot's place, or the player another seat. On an empty one a bot sits down.
void RoomManager::OnCharacterChosen(const CharacterChoice& choice) {
    const bool isForBot = playerInventoryEditIndex.has_value();
    if (isForBot) room->AddBot(*playerInventoryEditIndex, {});
    const RoomPlayer* player = isForBot ? room->Find(*playerInventoryEditIndex) : room->LocalPlayer();
    // The seat is looked up again after AddBot, because it may have changed while the inventory
    // was open. If a human sits where a bot was meant, the choice is dropped.
    if (room->IsInside() && player && player->IsAI() == isForBot) SelectCharacter(player->roomIndex, choice);
}

void RoomManager::SelectCharacter(int place, const CharacterChoice& choice) {
    const RoomPlayer* player = room->Find(place);
    const CharacterConfig* config = VorlanManager::GetCharacterConfig(choice.gear.Character);
    if (!player || !config) return;
    // A human's values follow from the chosen gear and are published as the local player's
    // properties. This relies on the human place being the local player's, as both callers ensure;
    // a bot has no such properties to set.
    if (!player->IsAI())
        Realtime().SetLocalProperties({{PlayerKeys::RpgValues, AsJson(RpgValuesOf(PlayerInMatch(choice.gear)))}});
    room->SelectCharacter(
        place, AskFor(*config, choice.isRandom, choice.gear), config->GetSkinIndex(choice.gear.SkinItemId));
}

// The store and the stars let him choose somebody as well. Whoever was ready was it with another.
void RoomManager::TakeSelectedCharacter() {
    const RoomPlayer* local = room->IsInside() ? room->LocalPlayer() : nullptr;
    if (!local || started) return;
    if (local->isReady) room->SetReady(false);
    SelectCharacter(local->roomIndex, {.gear = InventoryManager::Instance()->SelectedCharacterGear()});
}

// "Ada, Ben and Cid"
static std::string NamesOf(const std::vector<const RoomMember*>& players) {
    // Needs at least one player. For Ada, Ben and Cid the loop appends just Ben, giving "Ada,
    // Ben", and the last line joins Cid with the translated "and". For two the loop does nothing.
    std::string names = GetPlayerName(*players.front());
    for (size_t i = 1; i + 1 < players.size(); ++i) names += ", " + GetPlayerName(*players[i]);
    if (players.size() == 1) return names;
    return LocalizationManager::FormatLocalizedValue("general.and", {names, GetPlayerName(*players.back())});
}

void RoomManager::Ask(
    const std::string& what, const std::vector<const RoomMember*>& about, std::function<void()> ifConfirmed) {
    const auto text = [&](const char* part) {
        return LocalizationManager::GetLocalizedValue(Format("menu.room.{0}.{1}", {what, part}));
    };
    question.title->text = ToUpper(text("title"));
    question.text->text = Format(text(about.size() > 1 ? "question_about_more" : "question"), {NamesOf(about)});
    question.answer->text = ToUpper(text("confirm"));
    // One question can be pending at a time; a new one replaces the action of the last.
    askedAbout = std::move(ifConfirmed);
    membersInQuestion.clear();
    // Numbers are kept instead of pointers, since Show has to test them after a member may have
    // gone.
    for (const RoomMember* member : about) membersInQuestion.push_back(member->ActorNumber);
    question.popup->SetActive(true);
}

void RoomManager::OnQuestionConfirmed() {
    // The action is taken out before it runs, so a second press does nothing, and the action may
    // itself ask a new question.
    if (const auto happen = std::exchange(askedAbout, {})) happen();
}

// --- Rules. What the host has chosen is also how his next room begins. ---

void RoomManager::ChangeRules(const std::function<void(RoomProperties&, GamePreferences&)>& change) {
    if (!Realtime().IsMasterClient()) return;
    GamePreferences mine = GamePreferences::Load();
    // The callback fills the room's rules and the player's preferences together, so saving has to
    // wait until it has run.
    room->ChangeSettings([&](RoomProperties& rules) { change(rules, mine); });
    mine.Save();
}

void RoomManager::OnDifficultyChanged(const BotDifficultyMenuConfig& difficulty) {
    if (GamePreferences::TrainingMode) return;
    ChangeRules([&](RoomProperties& rules, GamePreferences& mine) {
        rules.BotDifficultyGuid = mine.difficulty = difficulty.BotDifficulty.Guid;
    });
}

void RoomManager::OnGameModeChanged(const sim::AbstractGameTypeLink& gameType) {
    ChangeRules(
        [&](RoomProperties& rules, GamePreferences& mine) { rules.GameModeGuid = mine.gameMode = gameType.Guid; });
}

void RoomManager::OnGameTypeChanged() {
    if (!Realtime().IsMasterClient()) return;
    GamePreferences mine = GamePreferences::Load();
    // The new type comes from the room, not from the preferences: free-for-all turns into teams,
    // and anything else into free-for-all.
    const bool isForAll = room->Settings().GameType == GameTypes::FreeForAll;
    mine.gameType = isForAll ? GameTypes::Teams : GameTypes::FreeForAll;
    mine.Save();
    room->ChangeGameType(mine.gameType);
}

void RoomManager::OnFriendlyFireChanged() {
    ChangeRules([](RoomProperties& rules, GamePreferences& mine) {
        // The room's value is flipped and copied to the preferences. If the room has it off and
        // the preferences on, both are on afterwards.
        rules.FriendlyFire = mine.friendlyFire = !rules.FriendlyFire;
    });
}

void RoomManager::OnRpgEnabled() {
    ChangeRules(
        [](RoomProperties& rules, GamePreferences& mine) { rules.RpgEnabled = mine.rpgEnabled = !rules.RpgEnabled; });
}

void RoomManager::OnArenaSelected(const ArenaConfig& arena) {
    if (VorlanManager::Instance()->cinematicMode) {
        const ArenaConfig& chosen = arena.GetArena();
        LocalMatch::Request.Arena = chosen.name;
        return AssetBundleManager::Instance()->LoadScene(chosen.scene.sceneName);
    }
    if (!Realtime().InRoom()) return LobbyManager::Instance()->OnArenaSelected();
    // GetArena settles which arena it is, and the mark beside it still tells that the choice was
    // random.
    if (room->IsInside() && Realtime().IsMasterClient()) SetArena({arena.GetArena().name, arena.IsRandom()});
}

void RoomManager::OnRename() {
    roomSettings.roomNameInput->Object().SetActive(true);
    roomSettings.roomNameInput->Activate();
}

void RoomManager::OnRoomNameChanged(const std::string& typed) {
    const std::string name = OneLine(typed);
    roomSettings.roomNameInput->Object().SetActive(false);
    const Room* current = Realtime().CurrentRoom();
    if (!current || !Realtime().IsMasterClient() || name == GetRoomName(*current)) return;
    GamePreferences preferences = GamePreferences::Load();
    preferences.roomName = name;
    preferences.Save();
    // An empty name is saved as such and brings back the names the room had when the player
    // joined.
    Realtime().SetRoomProperties(name.empty() ? defaultRoomNames : preferences.RoomNames());
}

// --- Leaving ---

// Nobody leaves a friend because he has pressed in the wrong place, nor fights while he thinks about it.
bool RoomManager::AsksBeforeLeaving(std::function<void()> leave) {
    std::vector<const RoomMember*> friends = Realtime().OtherPlayers();
    std::erase_if(
        friends, [](const RoomMember* other) { return !PlayFabManager::Instance()->IsFriend(GetUserId(*other)); });
    // False means that nothing was asked and the caller has to leave by itself, as
    // OnSwitchOnlineMode does. True means that leave is stored in the question.
    if (friends.empty()) return false;
    if (const RoomPlayer* local = room->LocalPlayer(); local && local->isReady) room->SetReady(false);
    Ask("leaving", friends, std::move(leave));
    return true;
}

void RoomManager::OnHomeClicked() {
    if (LobbyManager* lobby = LobbyManager::Instance()) lobby->OnLeaveRoom();
}

// The screen before this one is there already.
void RoomManager::OnBackClicked() {
    if (LobbyManager* lobby = LobbyManager::Instance()) lobby->LeaveRoomAnd({}, true);
}

void RoomManager::OnSwitchOnlineMode() {
    if (!Realtime().IsMasterClient()) return;
    if (!AsksBeforeLeaving([this] { SwitchOnlineMode(LineUse::Play); })) SwitchOnlineMode(LineUse::Play);
}

// The same room, but here alone or for everybody. Where nobody can be reached it stays here.
void RoomManager::SwitchOnlineMode(LineUse use) {
    LobbyManager* lobby = LobbyManager::Instance();
    const RoomPlayer* local = room->LocalPlayer();
    if (!lobby || !local || !Realtime().IsMasterClient()) return;
    // Mode, seat and rules are all read before leaving, because afterwards the room can't supply
    // them. The seat waits in ownSeat for OnJoinedRoom, and the rules are captured by value.
    const bool goesOnline = !VorlanManager::onlineMode;
    if (!LobbyManager::MayOpenRoom()) return;
    ownSeat = {{PlayerKeys::RoomIndex, local->roomIndex}, {PlayerKeys::TeamId, local->teamId}};
    lobby->LeaveRoomAnd(
        [=, rules = room->Settings()] {
            if (goesOnline) return lobby->OpenOwnRoom(rules, {}, use);
            lobby->CreateRoom(Company::Bots, rules);
        },
        true);
}

// A room that is here only for want of a line goes to the others as soon as they can be reached, unless its player is about
// to fight or to choose something.
void RoomManager::GoOnlineWithLine() {
    const bool isReachable = VorlanManager::HasInternet() && PhotonChatManager::Instance()->IsConnected();
    // Remembers a lost connection until the next join. A room opened locally while others could be
    // reached is therefore left alone; it moves only after a break, once the line is back.
    wasCutOff |= !isReachable;
    if (!wasCutOff || !isReachable || !LobbyManager::Instance()->AwaitsLine()) return;
    const RoomPlayer* local = room->LocalPlayer();
    const bool isFree = local && !local->isReady && !MenuManager::Instance()->IsPopupOpen() && content &&
                        content->Object().IsActiveInHierarchy();
    const PlayFabManager& backend = *PlayFabManager::Instance();
    const bool mayMeetOthers = backend.LoggedIn() && !backend.Account.IsBanned() && VorlanManager::IsOnNewestVersion();
    // If he is busy now, wasCutOff stays set and the test is repeated each frame, so the move
    // happens as soon as he is free.
    if (isFree && mayMeetOthers) SwitchOnlineMode(LineUse::Return);
}

}  // namespace vorlan
