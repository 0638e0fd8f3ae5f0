/*
 * Runs the chat window: a list of friends and the text of one selected channel. The name of that
 * channel is the key to the rest, for the history, the recipient and the right to write all follow
 * from it. PhotonChatManager keeps the histories and reports messages through one callback, which
 * is set while the window is enabled.
 */
#include "rooms/chat/ChatGuiController.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"
#include "rooms/chat/PhotonChatManager.h"

#include <algorithm>
#include <tuple>

namespace vorlan {

VORLAN_COMPONENT(ChatGuiController, Component,
    (channelWrapper, channelItem, channelName, currentChannelText, inputFieldChat, sendButton), (OnClickSend))

void ChatGuiController::OnEnable() {
    const bool isOwn = !isPrivate || PhotonChatManager::GetPrivateChannelName(FriendId()) == selectedChannelName;
    if (!isOwn) selectedChannelName.clear();  // of the account that was here before
    PhotonChatManager::Instance()->OnMessage = [this](const std::string& channel) {
        // The order of friends can change with a message in any channel, the text only with one in
        // the selected channel. The result tells the caller whether the message is on view.
        OrderFriendsList();
        if (channel == selectedChannelName) ShowText();
        return channel == selectedChannelName;
    };
    PlayFabManager::Instance()->GetFriendsList(
        true,
        [self = Ref(*this)](const auto& friends) {
            // The list arrives later, when the window may be gone, hence the check of self.
            std::map<std::string, std::string> names;
            for (const auto& [id, info] : friends) names[id] = info.TitleDisplayName;
            if (self) self->ShowFriends(names);
        },
        [](const accounts::Error& error) {
            LogError("Error while retrieving the FriendsList: {0}", error.GenerateErrorReport());
        });
}

// The callback holds a bare this and must not outlive the window's time on screen.
void ChatGuiController::OnDisable() { PhotonChatManager::Instance()->OnMessage = {}; }

void ChatGuiController::OnFrame() {
    inputFieldChat->interactable = CanChat();
    const bool isBlank = inputFieldChat->text.find_first_not_of(" \t") == std::string::npos;
    sendButton->interactable = CanChat() && !isBlank;
}

void ChatGuiController::ShowFriends(const std::map<std::string, std::string>& names) {
    // The map is emptied before the rows are destroyed, so no entry is left that refers to an old
    // row.
    for (auto& [id, row] : std::exchange(channelSelectors, {})) {
        if (row) Destroy(&row->Object());
    }
    for (const auto& [id, name] : names) {
        FriendListRecord& row = Instantiate(*channelItem, channelWrapper.Get());
        row.Initialise(
            id, name, 0, [this, id = id] { ShowChannel(PhotonChatManager::GetPrivateChannelName(id), true); });
        row.UpdateFriendStatus(PhotonChatManager::Instance()->StatusOf(id));
        row.Object().SetActive(true);
        channelSelectors[id] = row;
    }
    const std::string first = OrderFriendsList();
    // A channel chosen earlier is kept; only without one does the first friend open.
    if (selectedChannelName.empty() && !first.empty())
        ShowChannel(PhotonChatManager::GetPrivateChannelName(first), true);
}

// With whom the player has talked last stands first.
std::string ChatGuiController::OrderFriendsList() {
    std::vector<std::tuple<int64_t, std::string, FriendListRecord*>> rows;
    for (auto& [id, row] : channelSelectors) {
        const auto* talk = PhotonChatManager::Instance()->History().Find(PhotonChatManager::GetPrivateChannelName(id));
        // The negated date sorts the newest first: talks at 200 and 100 become -200 and -100, and
        // a friend without a talk comes after them with 0. Equal dates are ordered by name.
        if (row) rows.emplace_back(talk ? -talk->LastMessageDate.value : 0, row->playerName->text, row.Get());
    }
    std::ranges::sort(rows);  // friends keep an order of their own where nobody has talked
    for (size_t i = 0; i < rows.size(); ++i) std::get<FriendListRecord*>(rows[i])->Object().SetSiblingIndex(int(i));
    return rows.empty() ? "" : std::get<FriendListRecord*>(rows.front())->recordId;
}

void ChatGuiController::OnShowPopup(const std::string& channel, bool isPrivateChannel) {
    // A private channel's name contains a colon, a bare friend id is taken to have none.
    const bool isFriendId = isPrivateChannel && channel.find(':') == channel.npos;
    ShowChannel(isFriendId ? PhotonChatManager::GetPrivateChannelName(channel) : channel, isPrivateChannel);
    // Comes after ShowChannel, so that the friends list finds a selected channel and doesn't open
    // the first friend instead.
    Object().SetActive(true);
}

std::string ChatGuiController::FriendId() const {
    // "a:b" gives "b". Without a colon npos + 1 wraps to 0 and the whole name is returned.
    return selectedChannelName.substr(selectedChannelName.find(':') + 1);
}

void ChatGuiController::ShowChannel(const std::string& channel, bool isPrivateChannel) {
    if (channel.empty()) return;
    selectedChannelName = channel;
    isPrivate = isPrivateChannel;
    // The notice answers a command given in the channel that is now left.
    notice.clear();
    if (channelName) {
        channelName->text = ToUpper(isPrivate ? PlayFabManager::Instance()->FriendName(FriendId())
                                              : LocalizationManager::GetLocalizedValue("menu.room.title"));
    }
    ShowText();
}

void ChatGuiController::ShowText() {
    const ChatChannelHistory* talk = PhotonChatManager::Instance()->History().Find(selectedChannelName);
    std::string text = talk ? talk->Content() : "";
    if (!text.empty() && !notice.empty()) text += "\n";
    currentChannelText->text = text + notice;
}

bool ChatGuiController::CanChat() const {
    const PhotonChatManager& chat = *PhotonChatManager::Instance();
    if (selectedChannelName.empty() || !chat.IsConnected()) return false;
    // A room's channel needs only the connection; a friend must also have a status in which he can
    // be written to.
    return !isPrivate || chat.IsChattableStatus(chat.StatusOf(FriendId()).playerStatus);
}

void ChatGuiController::OnClickSend() {
    const std::string line = inputFieldChat->text;
    if (!CanChat() || line.find_first_not_of(" \t") == line.npos) return;
    PhotonChatManager& chat = *PhotonChatManager::Instance();
    // Commands stay here and aren't sent, not even invalid ones.
    if (!Do(line)) {
        if (isPrivate) chat.SendPrivateMessage(FriendId(), line);
        else chat.PublishMessage(selectedChannelName, line);
    }
    inputFieldChat->SetText("");
    inputFieldChat->Activate();
}

// Lines that begin with a backslash are for the window itself.
bool ChatGuiController::Do(const std::string& line) {
    // The line must not be empty; OnClickSend has already turned blank ones away.
    if (line.front() != '\\') return false;
    PhotonChatManager& chat = *PhotonChatManager::Instance();
    // Only the first word counts. Without a space find returns npos and the whole line is the
    // command.
    const std::string command = line.substr(0, line.find(' '));
    notice.clear();
    if (command == "\\clear") chat.ClearHistory(selectedChannelName);
    else if (command == "\\help") notice = LocalizationManager::GetLocalizedValue(chat.helpText);
    else notice = Format("The command '{0}' is invalid.", {command});
    ShowText();
    return true;
}

}  // namespace vorlan
