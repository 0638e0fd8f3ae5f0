/*
 * Runs the chat window: rows for the room, the public channels and the friends on one side, the
 * selected talk on the other. Everything goes by `selectedChannelName` and `isPrivate`, which
 * ShowChannel sets together before it redraws. Messages, statuses, friends and subscriptions
 * arrive through handlers that live from OnEnable to OnDisable, while OnFrame keeps buttons and
 * input in step with what is possible now. The chat manager holds the history; the window only
 * draws it.
 */
#include "menu/chat/ChatGuiController.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/devices/Devices.h"
#include "engine/objects/AuthoredType.h"
#include "menu/chat/FriendsController.h"
#include "menu/chat/PhotonChatManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "ui/MenuManager.h"

#include <algorithm>
#include <tuple>

namespace vorlan {

VORLAN_COMPONENT(ChatGuiController, Component,
    (channelWrapper, roomRow, roomName, publicRow, channelItem, loadMask, errorPanel, nobodyYet, alone, talk,
        channelName, currentChannelText, othersLine, ownLine, unsaidLine, friendActions, inviteButton, joinButton,
        watchButton, inputFieldChat, sendButton),
    (OnShow, OnRoomSelected, OnClickSend, OnFriendAction))

void ChatGuiController::OnEnable() {
    // A private channel's name contains the player's own id, so building it again from the
    // friend's id gives the same name only under the same account.
    const bool isOwn = !isPrivate || PhotonChatManager::GetPrivateChannelName(FriendId()) == selectedChannelName;
    if (!isOwn) selectedChannelName.clear();  // of the account that was here before
    // The result tells whether the line was seen, which is so only for the open channel.
    PhotonChatManager::Instance()->OnMessage = [this](const std::string& channel) {
        OrderFriendsList();
        if (channel == selectedChannelName) ShowText();
        return channel == selectedChannelName;
    };
    // These handlers hold a bare `this`, so they are kept in `news` and dropped when the window
    // closes.
    news.push_back(
        PhotonChatManager::Instance()->OnPlayerStatusChange.Add([this](const auto&, const auto&) { UpdateFriends(); }));
    news.push_back(
        PlayFabManager::Instance()->OnFriendsRetrieved.Add([this](const auto& friends) { ShowFriends(friends); }));
    news.push_back(PhotonChatManager::Instance()->OnSubscribedAction.Add(
        [this](const auto& channels, const auto& results) { OnSubscribed(channels, results); }));
    news.push_back(PhotonChatManager::Instance()->OnUnsubscribedAction.Add([this](const auto&) { ShowPublicRows(); }));
    ShowPublicRows();
    SetShown(errorPanel, false);
    // Both count for one opening: the input is offered once, and the friends are ordered by status
    // once.
    hasOffered = hasSettled = false;
    LoadFriends();
}

void ChatGuiController::LoadFriends() {
    // Rows from an earlier load stay usable, so the mask covers the list only while it is empty
    // and no error is shown.
    SetShown(loadMask, channelSelectors.empty() && !errorPanel->IsActive());
    SetShown(nobodyYet, false);
    PlayFabManager::Instance()->GetFriendsList(true, {}, [self = Ref(*this)](const accounts::Error& error) {
        LogError("Error while retrieving the FriendsList: {0}", error.GenerateErrorReport());
        if (!self) return;
        SetShown(self->loadMask, false);
        SetShown(self->errorPanel, self->channelSelectors.empty());
        // Each failure starts the next attempt after a pause, until one succeeds.
        self->StartRoutine(self->CRLoadFriendsAgain());
    });
}

Routine ChatGuiController::CRLoadFriendsAgain() {
    co_await RealSeconds(PlayFabManager::Instance()->poolingRate);
    LoadFriends();
}

void ChatGuiController::OnDisable() {
    PhotonChatManager::Instance()->OnMessage = {};
    news.clear();
}

void ChatGuiController::OnFrame() {
    // The room was left, or a public channel is no longer heard. Private talks stay open even if
    // the friend is away.
    if (!isPrivate && !selectedChannelName.empty() && !IsHeard()) LeaveChannel();
    // Whatever comes in while its channel is open counts as read.
    PhotonChatManager::Instance()->MarkAsRead(selectedChannelName);
    for (const Ref<SceneObject>& part : talk) SetShown(part, !selectedChannelName.empty());
    ShowRoomRow();
    SetShown(alone, selectedChannelName.empty() && nobodyYet && nobodyYet->IsActive());
    inputFieldChat->interactable = CanChat();
    OfferToType();
    // A line that OneLine reduces to nothing can't be sent.
    sendButton->interactable = CanChat() && !OneLine(inputFieldChat->WholeText()).empty();

    friendActions->SetActive(isPrivate && !selectedChannelName.empty());
    OfferWaysToMeet();
}

// Only those that lead to the friend now. They move together, so whoever aims at one doesn't mean what takes its place.
void ChatGuiController::OfferWaysToMeet() {
    const auto ways = WaysToMeet(FriendId(), PhotonChatManager::Instance()->StatusOf(FriendId()));
    bool hasChanged = false;
    const auto offer = [&](const Ref<VorlanButton>& button, std::initializer_list<std::string_view> wanted) {
        const bool isPossible = std::ranges::find_first_of(ways, wanted) != ways.end();
        // The old state has to be compared before SetActive changes it.
        hasChanged |= button->Object().IsActive() != isPossible;
        button->Object().SetActive(isPossible);
    };
    offer(inviteButton, {"invite"});
    // One button serves both ways, as either leads into the friend's room.
    offer(joinButton, {"join", "back"});
    offer(watchButton, {"watch"});
    if (hasChanged) HaveJustAppeared(*friendActions);
}

void ChatGuiController::ShowRoomRow() {
    // An empty name means that the player is in no room.
    const std::string channel = PhotonChatManager::RoomChatChannelName();
    roomRow->Object().SetActive(!channel.empty());
    if (channel.empty()) return;
    roomName->text = PhotonExtensionMethods::GetRoomName(*PhotonExtensionMethods::Realtime().CurrentRoom());
    roomRow->Object().GetComponent<Deck>()->look = channel == selectedChannelName ? "teal" : "violet";
}

// Whoever writes to a friend goes on with that: a channel comes anew with each line to the service.
void ChatGuiController::OnSubscribed(const std::vector<std::string>& channels, const std::vector<bool>& results) {
    ShowPublicRows();
    const auto first = std::ranges::find(results, true);
    // The results stand in the order of the channels: with false and true, the second channel is
    // opened. Nothing is opened over a talk that is already selected.
    if (selectedChannelName.empty() && first != results.end())
        ShowChannel(channels[size_t(first - results.begin())], false);
}

// Its name may be the key of a text.
static std::string TitleOf(const std::string& channel) {
    // A name without a text of its own is shown as it is.
    return ToUpper(LocalizationManager::GetLocalizedValue(channel, channel));
}

void ChatGuiController::ShowPublicRows() {
    if (!publicRow) return;
    const std::vector<std::string>& channels = PhotonChatManager::Instance()->PublicChannels();
    // Only rows whose channel is gone are removed; the others keep their buttons and handlers.
    bool hasChanged = std::erase_if(publicRows, [&](const auto& known) {
        const auto& [channel, row] = known;
        const bool isOver = std::ranges::count(channels, channel) == 0;
        if (isOver && row.button) Destroy(&row.button->Object());
        return isOver;
    }) > 0;
    for (const std::string& channel : channels) {
        // The access itself adds the entry, so the size used below already counts this row: the
        // first gets index 1, the second 2, and 0 is left to the room.
        PublicRow& row = publicRows[channel];
        if (row.button) continue;
        row.button = Instantiate(*publicRow, &*channelWrapper);
        row.button->unread.unreadMessageIds = {channel};
        row.clicked = row.button->onClick.Add([this, channel] { ShowChannel(channel, false); });
        row.button->Object().GetComponentInChildren<Label>(true)->text = TitleOf(channel);
        row.button->Object().SetSiblingIndex(int(publicRows.size()));  // below the room and those before it
        row.button->Object().SetActive(true);
        hasChanged = true;
    }
    if (hasChanged) HaveJustAppeared(*channelWrapper);
    if (!publicRows.empty()) SetShown(nobodyYet, false);
}

// Whoever has come with a mouse has a keyboard as well, and begins to type.
void ChatGuiController::OfferToType() {
    // While typing isn't possible the offer stays open, and a later frame tries again.
    if (hasOffered || !inputFieldChat->IsInteractable()) return;
    hasOffered = true;
    if (Devices::Current().LastUsed() == DeviceKind::Mouse) inputFieldChat->Activate();
}

void ChatGuiController::OnRoomSelected() { ShowChannel(PhotonChatManager::RoomChatChannelName(), false); }

void ChatGuiController::OnFriendAction(std::string action) { FriendsController::Instance()->Act(action, FriendId()); }

void ChatGuiController::ShowFriends(const std::map<std::string, accounts::FriendInfo>& friends) {
    SetShown(loadMask, false);
    SetShown(errorPanel, false);
    SetShown(nobodyYet, friends.empty() && publicRows.empty());
    // The member hides the free function of the same name, so it has to be called with its
    // namespace.
    vorlan::ShowFriends(friends, channelSelectors, *channelItem, *channelWrapper,
        [this](const std::string& id) { ShowChannel(PhotonChatManager::GetPrivateChannelName(id), true); });
    OrderFriendsList();
    // Set only after the first ordering, which still goes by status; from then on the rows keep
    // their places.
    hasSettled = true;
    // A talk that is already open is drawn again, since the prefix cut from its lines depends on
    // the friend's name.
    if (selectedChannelName.empty()) ShowFirstChannel();
    else ShowChannel(selectedChannelName, isPrivate);  // with the names that are known now
}

void ChatGuiController::UpdateFriends() {
    for (auto& [id, row] : channelSelectors) {
        // A row may be gone while its entry remains.
        if (!row) continue;
        row->isSelected = isPrivate && id == FriendId();
        row->UpdateFriendStatus(PhotonChatManager::Instance()->StatusOf(id));
    }
    for (auto& [channel, row] : publicRows)
        row.button->Object().GetComponent<Deck>()->look = channel == selectedChannelName ? "teal" : "violet";
}

// With whom the player has talked last stands first. Below them are those who are there when the window opens.
std::string ChatGuiController::OrderFriendsList() {
    const PhotonChatManager& chat = *PhotonChatManager::Instance();
    std::vector<FriendListRecord*> rows;
    for (auto& [id, row] : channelSelectors)
        if (row) rows.push_back(row.Get());
    // Three keys decide in turn: last message, place, alphabet. Dates are negated, so 900 and 500
    // become -900 and -500, and both stand before the 0 of a friend without a talk.
    std::ranges::sort(rows, {}, [&](const FriendListRecord* row) {
        const auto* talk = chat.History().Find(PhotonChatManager::GetPrivateChannelName(row->recordId));
        // On opening a higher status comes first, as 2 turns into -2. Later the present place
        // counts, so that rows don't jump whenever somebody comes or goes.
        const int place = hasSettled ? row->Object().SiblingIndex() : -int(chat.StatusOf(row->recordId).playerStatus);
        return std::tuple(talk ? -talk->LastMessageDate.value : 0, place, row->placeInAlphabet);
    });
    // With two public rows the friends begin at index 3.
    Arrange(rows, 1 + int(publicRows.size()));  // below the room
    return rows.empty() ? "" : rows.front()->recordId;
}

void ChatGuiController::OnShow() {
    const std::string room = PhotonChatManager::RoomChatChannelName();
    const bool isInRoom = !room.empty();
    // The room's talk goes before private ones. NewestTalk gives a whole channel name, not a
    // friend's id.
    OnShowPopup(isInRoom ? room : PhotonChatManager::Instance()->NewestTalk(), !isInRoom);
}

void ChatGuiController::OnShowPopup(const std::string& channel, bool isPrivateChannel) {
    // Callers may pass a friend's id or a finished channel name. Only the latter has a colon, and
    // it must not be wrapped a second time.
    const bool isFriendId = isPrivateChannel && !channel.empty() && channel.find(':') == channel.npos;
    ShowChannel(isFriendId ? PhotonChatManager::GetPrivateChannelName(channel) : channel, isPrivateChannel);
    MenuManager::LeaveFor([this] { MenuManager::Instance()->SlideTo(Object()); });
}

std::string ChatGuiController::FriendId() const {
    // Takes what follows the first colon: "a:b" gives "b". Without a colon, npos + 1 wraps to 0
    // and the whole name comes back.
    return selectedChannelName.substr(selectedChannelName.find(':') + 1);
}

void ChatGuiController::ShowChannel(const std::string& channel, bool isPrivateChannel) {
    // With nothing to show, the present selection stays.
    if (channel.empty()) return;
    // Name and kind are set before anything else, because FriendId, UpdateFriends and ShowText
    // below read them.
    selectedChannelName = channel;
    isPrivate = isPrivateChannel;
    // The window's own reply belongs to the channel where the command was typed.
    notice.clear();
    if (channelName) {
        const bool isRoom = channel == PhotonChatManager::RoomChatChannelName();
        channelName->text = isPrivate ? ToUpper(PlayFabManager::Instance()->FriendName(FriendId()))
                                      : TitleOf(isRoom ? "menu.chat.room" : channel);
    }
    UpdateFriends();
    ShowText();
    currentChannelText->SetNormalizedPosition({0, 0});
}

// Nobody in a room hears whoever has left it.
void ChatGuiController::LeaveChannel() {
    selectedChannelName.clear();
    SetText(channelName, "");
    ShowFirstChannel();
    // ShowChannel has drawn the text already if another channel was found. Otherwise the old lines
    // still have to go.
    if (selectedChannelName.empty()) ShowText();
}

// Friends before strangers.
void ChatGuiController::ShowFirstChannel() {
    const std::vector<std::string>& inPublic = PhotonChatManager::Instance()->PublicChannels();
    // Besides giving the first friend, this call puts the rows in order.
    const std::string first = OrderFriendsList();
    if (!first.empty()) ShowChannel(PhotonChatManager::GetPrivateChannelName(first), true);
    else if (!inPublic.empty()) ShowChannel(inPublic.front(), false);
}

void ChatGuiController::ShowText() {
    SceneObject& lines = currentChannelText->content->Object();
    for (int i = 0; i < lines.ChildCount(); ++i) {
        lines.Child(i).SetActive(false);  // it takes no place any more
        Destroy(&lines.Child(i));
    }
    // A channel without a history shows at most the notice.
    const ChatChannelHistory* talk = PhotonChatManager::Instance()->History().Find(selectedChannelName);
    if (talk) {
        for (const std::string& line : talk->Messages) ShowLine(line);
        for (const UnsaidLine& line : talk->Unsaid) AddBubble(*unsaidLine, line.Text);
    }
    if (!notice.empty()) AddBubble(*othersLine, notice);
}

// Lines begin with who said them. Where only two talk, their sides tell it.
void ChatGuiController::ShowLine(const std::string& line) {
    const std::string own = VorlanManager::PlayerName() + ": ";
    // In public the prefix is empty, so every line matches and nothing is cut: strangers keep
    // their names. In private "Ann: hi" from the friend Ann becomes "hi".
    const std::string others = isPrivate ? PlayFabManager::Instance()->FriendName(FriendId()) + ": " : "";
    if (line.starts_with(own)) AddBubble(*ownLine, line.substr(own.size()));
    else AddBubble(*othersLine, line.starts_with(others) ? line.substr(others.size()) : line);
}

void ChatGuiController::AddBubble(const SceneObject& original, const std::string& text) {
    SceneObject& bubble = Instantiate(original, &currentChannelText->content->Object());
    bubble.GetComponentInChildren<Label>(true)->text = text;
    bubble.SetActive(true);
}

bool ChatGuiController::IsHeard() const {
    return selectedChannelName == PhotonChatManager::RoomChatChannelName() ||
           PhotonChatManager::Instance()->HearsInPublic(selectedChannelName);
}

bool ChatGuiController::CanChat() const {
    const PhotonChatManager& chat = *PhotonChatManager::Instance();
    if (selectedChannelName.empty()) return false;
    // The room is asked about first and needs neither the chat's connection nor a friend's status.
    if (selectedChannelName == PhotonChatManager::RoomChatChannelName()) return true;
    if (!isPrivate) return chat.IsConnected() && IsHeard();
    return chat.IsConnected() && chat.IsChattableStatus(chat.StatusOf(FriendId()).playerStatus);
}

void ChatGuiController::OnClickSend() {
    const std::string line = inputFieldChat->text;
    // Checked here again, since the button's state is only as new as the last frame.
    if (!CanChat() || OneLine(line).empty()) return;
    PhotonChatManager& chat = *PhotonChatManager::Instance();
    // A line that was a command is not sent to anybody.
    if (!Do(line)) {
        if (isPrivate) chat.SendPrivateMessage(FriendId(), line);
        else chat.PublishMessage(selectedChannelName, line);
    }
    inputFieldChat->SetText("");
    // The input stays active, so the next line can be typed right away.
    inputFieldChat->Activate();
}

// Lines that begin with a backslash are for the window itself.
bool ChatGuiController::Do(const std::string& line) {
    // Reads the first character, so the line must not be empty; OnClickSend has made sure of that.
    if (line.front() != '\\') return false;
    PhotonChatManager& chat = *PhotonChatManager::Instance();
    // The command ends at the first space: "\clear now" gives "\clear". Without a space the whole
    // line is taken.
    const std::string command = line.substr(0, line.find(' '));
    notice.clear();
    if (command == "\\clear") chat.ClearHistory(selectedChannelName);
    else if (command == "\\help") notice = LocalizationManager::GetLocalizedValue(chat.helpText);
    else notice = Format("The command '{0}' is invalid.", {command});
    // Draws the emptied history or the notice, which stands below all lines.
    ShowText();
    // Unknown commands count as handled too, so a mistyped one doesn't reach the others.
    return true;
}

}  // namespace vorlan
