/*
 * Fills the list of friends while its screen is shown and turns a press on a row into an
 * invitation, a visit to the friend's room or a look at his match. Enabling the screen subscribes
 * to news of statuses, invitations and friends, then asks for the list, which arrives through Show
 * and becomes rows in friendListRecords, keyed by the friend's id. A later change of status
 * updates one row and may sort the rest. What can be done with a friend is a short word that his
 * row works out and Act carries out. The time in listedAt decides how long rows may still change
 * places.
 */
#include "menu/chat/FriendsController.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "menu/chat/PhotonChatManager.h"
#include "menu/lobby/LobbyManager.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "ui/EventSelector.h"
#include "ui/MenuManager.h"
#include "ui/SharedScreenManager.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

VORLAN_COMPONENT(FriendsController, Component,
    (loadMask, errorPanel, nobodyYet, friendslist, friendlistRecord, addFriendInputField, me, myName, myId, copyButtons,
        idToTell, invalidPlayerIDMessage, ownPlayerIDMessage, roomScreen),
    (OnAddFriend, CopyMyId))

FriendsController* FriendsController::Instance() { return MenuManager::Get<FriendsController>(); }

// The subscriptions are made before LoadFriendList asks, so its answer finds Show listening.
// Resetting hasBegun and listedAt lets a new visit sort the rows and pick the first selection
// afresh.
void FriendsController::OnEnable() {
    hasBegun = false;
    listedAt.reset();
    if (myName) myName->text = ToUpper(VorlanManager::PlayerName());
    const std::string id = InFours(PlayFabManager::Instance()->Account.PlayFabId);
    SetText(myId, LocalizationManager::FormatLocalizedValue("menu.friends.my_id", {id}));
    SetText(idToTell, id);
    // A status may come before its row exists. It is passed over here, since Show reads it from
    // StatusOf once the rows are built.
    news.push_back(PhotonChatManager::Instance()->OnPlayerStatusChange.Add([this](const auto& id, const auto& status) {
        auto row = friendListRecords.find(id);
        if (row == friendListRecords.end() || !row->second) return;
        row->second->UpdateFriendStatus(status);
        OrderFriendsList();
    }));
    // An invitation changes what a row offers though the friend's status is the same, so the rows
    // get their own status again to refresh themselves.
    const auto showActions = [this] {
        for (auto& [id, row] : friendListRecords)
            if (row) row->UpdateFriendStatus(row->status);
    };
    news.push_back(PhotonChatManager::Instance()->Invitations.Changed.Add(showActions));
    // Also when somebody else has made friends, or has ended it.
    news.push_back(PlayFabManager::Instance()->OnFriendsRetrieved.Add([this](const auto& friends) { Show(friends); }));
    SetShown(errorPanel, false);
    LoadFriendList();
}

// The callbacks in news hold a bare this, so they end with the visit. Emptying awaited also ends
// the toast of WatchSoon, whose condition compares it with the friend's id.
void FriendsController::OnDisable() {
    news.clear();
    awaited.clear();
}

void FriendsController::OnFrame() {
    for (const Ref<SceneObject>& button : copyButtons) SetShown(button, !VorlanManager::LastActionWasController());
    MeetAwaited();
}

// Polled in each frame. The friend stays awaited as long as his row says "begins"; "watch" or
// "join" is acted on once, because the exchange empties awaited before Act runs. Without a row the
// word is empty and the waiting ends.
void FriendsController::MeetAwaited() {
    const auto row = friendListRecords.find(awaited);
    const std::string way = row != friendListRecords.end() && row->second ? row->second->Action() : "";
    if (way == "watch" || way == "join") Act(way, std::exchange(awaited, ""));
    else if (way != "begins") awaited.clear();  // there is no match after all
}

// A retry leaves the error panel up and shows no load mask over it. The callback for success is
// empty because the list comes through OnFriendsRetrieved to Show, which also takes both panels
// away.
void FriendsController::LoadFriendList() {
    SetShown(loadMask, !errorPanel->IsActive());
    SetShown(nobodyYet, false);
    PlayFabManager::Instance()->GetFriendsList(true, {}, [self = Ref(*this)](const accounts::Error& error) {
        LogError("Error while retrieving the FriendsList: {0}", error.GenerateErrorReport());
        if (!self) return;
        SetShown(self->loadMask, false);
        SetShown(self->errorPanel, true);
        self->StartRoutine(self->CRLoadFriendListAgain());
    });
}

Routine FriendsController::CRLoadFriendListAgain() {
    co_await RealSeconds(PlayFabManager::Instance()->poolingRate);
    LoadFriendList();
}

void FriendsController::Show(const std::map<std::string, accounts::FriendInfo>& friends) {
    SetShown(loadMask, false);
    SetShown(errorPanel, false);
    SetShown(nobodyYet, friends.empty());
    SetShown(me, !friends.empty());
    // Just the first list of a visit sets the time. With lists at 20 and 35 seconds it stays 20,
    // so the later one doesn't let the rows move again.
    listedAt = listedAt.value_or(Time().unscaledElapsed);
    // The action is looked up when the row is pressed, so it fits the friend's status at that
    // moment and not the one at which the row was made.
    ShowFriends(friends, friendListRecords, *friendlistRecord, *friendslist,
        [this](const std::string& id) { Act(friendListRecords.at(id)->Action(), id); });
    for (auto& [id, row] : friendListRecords) row->UpdateFriendStatus(PhotonChatManager::Instance()->StatusOf(id));
    OrderFriendsList();
}

// Those who are there first, as soon as that is known. From then on everybody stays where the player has seen him, and new ones
// come below.
void FriendsController::OrderFriendsList() {
    // Statuses trickle in after the list, so for this many seconds from listedAt the rows may
    // still be rearranged.
    constexpr double TimeToSettle = 1;
    std::vector<FriendListRecord*> rows;
    for (auto& [id, row] : friendListRecords)
        if (row) rows.push_back(row.Get());
    // Negating the status puts higher numbers first: 3 becomes -3 and sorts before 2. Invisible
    // counts as 0, whatever its number, and equals go by the alphabet.
    auto rank = [](const FriendListRecord* row) {
        const ChatPlayerStatus status = row->status.playerStatus;
        return std::pair(status == ChatPlayerStatus::Invisible ? 0 : -int(status), row->placeInAlphabet);
    };
    std::ranges::sort(rows, {}, rank);
    // Later on the sorting touches just this local vector. BeginWith still gets the friend who
    // ranks best, even if his row is further down the screen.
    if (!listedAt || Time().unscaledElapsed < *listedAt + TimeToSettle) Arrange(rows, 0);
    if (!rows.empty()) BeginWith(*rows.front());
}

// Whoever comes by keys mostly wants a friend, best one who is there. A choice of his own stays, but not that of his last
// visit.
void FriendsController::BeginWith(const FriendListRecord& first) {
    auto* selector = Object().GetComponent<EventSelector>();
    if (!selector || addFriendInputField->IsTyping()) return;
    const Selectable* selected = EventSystem::Current().Selected();
    const bool isThere = first.Action() != "profile";
    // The selector's own first selection doesn't count as the player's choice until hasBegun is
    // set. That happens only with a friend who is there, so a start on an absent one can still
    // move to somebody who turns up.
    const bool hasChosen = hasBegun || selected != selector->firstSelected.Get();
    hasBegun |= isThere;
    // Nothing selected is asked separately, since null differs from firstSelected and would pass
    // for a choice.
    if (!selected || !hasChosen || (isThere && selected == addFriendInputField.Get()))
        selector->BeginWith(*first.button);
}

// Joining takes a while, so arrive looks the screen up again instead of keeping a pointer to it.
static void Follow(const std::string& friendId, const ChatFriendStatus& status, bool asSpectator) {
    const auto arrive = [] {
        if (const FriendsController* friends = FriendsController::Instance()) friends->ShowRoom();
    };
    MatchManager::Instance()->JoinRoom(status.message.Message, friendId, arrive, ShowRoomError, asSpectator);
}

// The order of the branches counts: MayReturnBy is asked before "join" and "watch", so a player
// who may return to that match rejoins it instead of entering as a newcomer or spectator.
void FriendsController::Act(const std::string& action, const std::string& friendId) {
    const ChatFriendStatus status = PhotonChatManager::Instance()->StatusOf(friendId);
    if (action == "invite") Invite(friendId);
    else if (action == "invited" || action == "coming" || action == "here") ShowRoom();
    else if (action == "begins") WatchSoon(friendId);
    else if (action == "profile") OnOpenProfile.Call(friendId);
    else if (MatchManager::Instance()->MayReturnBy(status.message.Message)) LobbyManager::Instance()->RejoinLastMatch();
    else if (action == "join") MatchManager::Instance()->StartRoutine(CRMeet(friendId));  // from a chat as well
    else if (action == "watch") Follow(friendId, status, true);
}

// One friend at a time is awaited. Choosing another replaces him, and the first toast ends because
// its id no longer matches.
void FriendsController::WatchSoon(const std::string& friendId) {
    awaited = friendId;
    VorlanManager::Instance()->ShowToast(
        {.text = LocalizationManager::GetLocalizedValue("menu.friends.watch_soon"),
            .isTrue = [self = Ref(*this), friendId] { return self && self->awaited == friendId; }},
        ToastLocation::Top);
}

// Whoever is in no room opens his own for it.
void FriendsController::Invite(const std::string& friendId) {
    // Opening a room takes time, so whether he can invite is asked again afterwards. The callback
    // holds just the id and doesn't need this screen.
    if (!ChatFriendStatus::CanInviteFriends()) {
        return LobbyManager::Instance()->OpenOwnRoom({}, [friendId] {
            if (ChatFriendStatus::CanInviteFriends()) PhotonChatManager::Instance()->InviteFriend(friendId);
        });
    }
    PhotonChatManager::Instance()->InviteFriend(friendId);
    ShowRoom();
}

void FriendsController::ShowRoom() const {
    if (SharedScreenManager* frame = SharedScreenManager::Instance(); frame && roomScreen)
        frame->OnBackClickedUntil(*roomScreen);
}

// In one region the service brings two together who go to each other at once. Where their regions differ one of them has to
// stay until it is clear that the other isn't on his way.
Routine FriendsController::CRMeet(std::string friendId) {
    // This copy lives as long as the routine, so way keeps the friend's old message for hasLeft to
    // compare with the current one.
    const ChatFriendStatus status = PhotonChatManager::Instance()->StatusOf(friendId);
    const std::string& way = status.message.Message;
    const bool isFarAway = Realtime().InRoom() && !way.starts_with(EnumName(Realtime().CurrentRegion()));
    const auto hasLeft = [&] { return PhotonChatManager::Instance()->StatusOf(friendId).message.Message != way; };
    // The comparison comes out opposite on the two devices, so one waits and the other goes. With
    // ids A1 and B2, B2 sees "A1" < "B2" and waits up to a second, while A1 follows at once.
    if (isFarAway && friendId < PlayFabManager::Instance()->Account.PlayFabId) co_await UntilOrAfter(1, hasLeft);
    if (hasLeft()) ShowRoom();
    else Follow(friendId, status, false);
}

void FriendsController::OnAddFriend() {
    const std::string id = ToUpper(WithoutBlanks(addFriendInputField->text));  // as IDs are, however they are typed
    // The cast matters: isxdigit is undefined for negative values, which a char outside ASCII can
    // have.
    const bool isValid =
        !id.empty() && std::ranges::all_of(id, [](char letter) { return std::isxdigit(uint8_t(letter)); });
    // Both refusals share this branch. A valid id can only get here by being the player's own, so
    // isValid picks the message.
    if (!isValid || id == PlayFabManager::Instance()->Account.PlayFabId) {
        const std::string text =
            LocalizationManager::GetLocalizedValue(isValid ? ownPlayerIDMessage : invalidPlayerIDMessage);
        addFriendInputField->Activate();  // for the right one
        return VorlanManager::Instance()->ShowToast(Format(text, {id}), false, {}, ToastLocation::Top);
    }
    // The field is emptied on success only, so after a failure the typed id is still there.
    PlayFabCloudScriptManager::Instance()->SendFriendRequest({.FriendPlayFabId = id}, [self = Ref(*this)](const auto&) {
        if (!self) return;
        self->addFriendInputField->SetText("");
        self->LoadFriendList();
    });
}

void FriendsController::CopyMyId() {
    VorlanManager::Instance()->ShareText(
        InFours(PlayFabManager::Instance()->Account.PlayFabId), VorlanManager::PlayerName(), true);
}

}  // namespace vorlan
