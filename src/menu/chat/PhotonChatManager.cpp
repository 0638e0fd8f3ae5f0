/*
 * Looks after the line to the chat service and what passes over it: friends' statuses, whispers,
 * invitations and the player's own presence. OnFrame drives it: it drops a line that no longer
 * fits the account, connects when a try is due, lets the client work, follows the room and saves,
 * and once connected tells presence and sends waiting lines. A whisper that is written goes into
 * history first; SayUnsaid sends it, and its echo comes back through HandleWhisper, which shows it
 * and starts CRTrust. Talk in a room bypasses the service and travels by the room's own calls. The
 * set friends decides whose status is kept and to whom waiting lines go.
 */
#include "menu/chat/PhotonChatManager.h"

#include "app/LocalizationManager.h"
#include "app/SplashScreenManager.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/canvas/Utf8.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "menu/chat/ChatGuiController.h"
#include "menu/chat/FriendsController.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RealtimeServices.h"
#include "ui/MenuManager.h"
#include "ui/PopupScreen.h"
#include "ui/UnreadRoutineChecker.h"

#include <algorithm>
#include <ranges>

namespace vorlan {

using namespace PhotonExtensionMethods;

VORLAN_COMPONENT(PhotonChatManager, Component,
    (debug, chatEnabled, chatRegion, maxMessageInMemory, minRetryWaitTime, chattablePlayerStatusses,
        inviteForRoomMessage, helpText, channelsEnabled, channelsToJoinOnConnect, historyLengthToFetch, maxMessages),
    (Subscribe, UnSubscribe))

static constexpr const char* RoomTalk = "RoomTalk";  // the call that carries a line to the others in the room

bool ChatFriendStatus::CanInviteFriends() { return VorlanManager::onlineMode && Realtime().InRoom(); }

// Friends who have each opened a room meet in one of them.
bool ChatFriendStatus::CanFollowFriends() {
    // The first half also guards the second: CurrentRoom is used only when the player is in a room
    // online. A count of 1 is the player alone.
    return !CanInviteFriends() || Realtime().CurrentRoom()->Players.size() == 1;
}

bool ChatFriendStatus::Invitable() const {
    // Outside a room an invitation is possible too, since one is opened for it. What rules it out
    // is being in a room without online mode.
    return playerStatus == ChatPlayerStatus::Online && (CanInviteFriends() || !Realtime().InRoom());
}

// Empty as long as nobody is logged in. OnFrame takes that as a reason not to connect, and to drop
// a line that belonged to somebody.
static std::string PlayerId() {
    const PlayFabManager* backend = PlayFabManager::Instance();
    return backend && backend->LoggedIn() ? backend->Account.PlayFabId : "";
}

void PhotonChatManager::OnCreate() {
    if (instance) return;  // the first one stays, with its object
    instance = this;
    history = vorlan::ChatHistory::Load();
    // Of the room, of any friend, or of one.
    UnreadRoutineChecker::HasUnreadMessage[UnreadMessageType::Talk] = [](const std::string& whose) {
        // The order sorts out what whose means: the word "room", then a public channel, then a
        // friend's id, and at last "friends" for any one of them.
        if (!instance) return false;
        if (whose == "room") return instance->IsUnread(RoomChatChannelName());
        if (instance->HearsInPublic(whose)) return instance->IsUnread(whose);
        if (whose != "friends") return instance->HasUnread(whose);
        return std::ranges::any_of(instance->friends, [](const std::string& id) { return instance->HasUnread(id); });
    };
    subscriptions.push_back(Realtime().Add(*this));
    PlayFabManager* backend = PlayFabManager::Instance();
    if (!backend) return;
    // SyncFriends has to come first, as ForgetUnsaid reads the new set. With an empty friend the
    // channel name is just the player's id and a colon, the beginning that his private channels
    // share.
    subscriptions.push_back(backend->OnFriendsRetrieved.Add([this](const PlayFabManager::Friends& known) {
        const auto ids = std::views::keys(known);
        SyncFriends({ids.begin(), ids.end()});
        // What a former friend was still to be told isn't for the day on which they make it up.
        isHistoryNew |= history.ForgetUnsaid(GetPrivateChannelName(""), friends);
    }));
    // What was pending belongs to the old account and would otherwise be looked up among the new
    // one's friends. The empty ownName keeps FollowName from renaming old lines: it takes the next
    // name as a start, not as a change.
    subscriptions.push_back(backend->OnAccountChanged.Add([this] {
        client.Disconnect();  // first, since the last one keeps his friends at his other devices
        SyncFriends({});      // the new one's are on their way
        newFriends.clear();
        ofStrangers.clear();
        ownName.clear();
        ForgetPublicChannels();
    }));
    subscriptions.push_back(VorlanManager::Instance()->OnPlayerNameChanged.Add([this] { FollowName(); }));
    ownName = VorlanManager::PlayerName();
    // The change is made in a copy because SyncFriends finds out who is gone by comparing with
    // friends itself.
    subscriptions.push_back(backend->OnFriendRemoved.Add([this](const std::string& id) {
        std::set<std::string> left = friends;
        left.erase(id);
        SyncFriends(left);
    }));
}

// His old lines stay his own.
void PhotonChatManager::FollowName() {
    // The exchange comes before the checks, so ownName is up to date even when nothing is renamed,
    // and the next change starts from the right name.
    const std::string before = std::exchange(ownName, VorlanManager::PlayerName());
    if (before.empty() || before == ownName || PlayerId().empty()) return;
    // The player's private channels begin with his id and a colon, so one call reaches them; the
    // room and the public channels are named differently and follow one by one.
    history.Rename(PlayerId() + ":", before, ownName);
    if (!roomChannel.empty()) history.Rename(roomChannel, before, ownName);
    for (const std::string& channel : publicChannels) history.Rename(channel, before, ownName);
    isHistoryNew = true;
}

// --- The connection ---

void PhotonChatManager::OnFrame() {
    const std::string player = PlayerId();
    const bool isStarting = SplashScreenManager::Instance();  // only those with the same content meet
    // HasLine is asked rather than IsConnected, so that a line still being set up for the wrong
    // account is dropped as well.
    if (client.HasLine() && (player != connectedAs || isStarting)) client.Disconnect();
    // Counted from the start of the last try, so a service that fails at once is still tried no
    // more often than this.
    const bool isDue = Time().unscaledElapsed >= triedTime + minRetryWaitTime;
    if (chatEnabled && !isStarting && !client.HasLine() && !player.empty() && isDue) Connect();
    // Has to be reset before Service, during which messages arrive and Announce counts them.
    noticesInFrame = 0;
    client.Service();
    FollowRoom();
    FollowInvitations();
    // Comes after the steps that may change history, so that a room just left is gone from the
    // saved copy in the same frame. It also runs without a connection.
    SaveHistory();
    if (!client.IsConnected()) return;
    TellPresence();
    SayUnsaid();
    LookForNewFriends();
}

// However many changes a frame brings, they cost one save. The flag is cleared as it is read.
void PhotonChatManager::SaveHistory() {
    if (std::exchange(isHistoryNew, false)) history.Save();
}

// No further frame will save what is new, so it is done here.
void PhotonChatManager::OnQuit() {
    SaveHistory();
    client.Disconnect();
}

// Noting the account lets OnFrame see later that the line belongs to somebody else.
void PhotonChatManager::Connect() {
    triedTime = Time().unscaledElapsed;
    connectedAs = PlayerId();
    client.Connect(RealtimeServices::Current().Connect(GameServiceNumber::Chat, chatRegion),
        VorlanManager::Instance()->PhotonGameVersion());
    client.AddFriends({friends.begin(), friends.end()});  // so that what they said before comes before all else
}

// A new connection knows nothing of the player, so forgetting toldPresence makes TellPresence send
// it again even if it hasn't changed.
void PhotonChatManager::OnConnected() {
    Log("Connected to the Photon Chat Server!");
    toldPresence.reset();
    connectedTime = Time().unscaledElapsed;
    JoinWantedChannels();
    // At another device he may have parted from some of them.
    PlayFabManager::Instance()->GetFriendsList(false, [](const auto&) {}, {});
}

void PhotonChatManager::OnDisconnected() {
    Log("Disconnected to the Photon Chat Server!");
    // The assignment inside the call resets the stored status and hands the same empty one to the
    // listeners, so StatusOf agrees with what they were told.
    for (auto& [id, status] : friendsStatus) OnPlayerStatusChange.Call(id, status = {});
}

// --- Where the player is ---

// Whoever reads how his match has ended is in it until he leaves its room.
ChatFriendStatus PhotonChatManager::Presence() const {
    const Room* room = Realtime().CurrentRoom();
    const MatchManager* match = MatchManager::Instance();
    const bool isRunning = match && match->GameRunning();
    const bool hasEnded = room && match && (match->HasEnded() || match->IsLeaving());
    const bool isWithFriends = VorlanManager::onlineMode && room && GetRoomType(room) == RoomTypes::CustomRoom;
    // Asked first, so that a match which has ended still counts as playing, even among friends. No
    // message goes with it, so friends see that he plays but get no way in.
    if (hasEnded || (isRunning && !isWithFriends)) return {.playerStatus = ChatPlayerStatus::Playing};
    if (!isWithFriends) return {.playerStatus = ChatPlayerStatus::Online};
    // Both are needed: a room that has started without a running match is still reported as
    // InRoom.
    const bool isPlaying = IsStarted(room) && isRunning;
    ChatFriendStatus presence{.playerStatus = isPlaying ? ChatPlayerStatus::Playing : ChatPlayerStatus::InRoom};
    // From the countdown on nobody comes in until there is something to watch.
    if (isPlaying || (!GameManager::Instance() && room->Open)) {
        presence.message = {
            ChatFriendStatusMessageType::JoinRoom, MatchManager::GetJoinRoomMessage(RoomTypes::CustomRoom)};
    }
    return presence;
}

// Runs in each connected frame but sends only what differs from the last. An empty toldPresence
// equals no presence, so the first one after connecting goes out.
void PhotonChatManager::TellPresence() {
    ChatFriendStatus presence = Presence();
    if (toldPresence == presence) return;
    client.SetOnlineStatus(int(presence.playerStatus), AsJson(presence.message));
    toldPresence = std::move(presence);
}

// Region "eu" and room "ABCD" give "EU-ABCD", so rooms of the same name in two regions stay apart.
// Empty means there is no such room, and FollowRoom and HearRoom rely on that.
std::string PhotonChatManager::RoomChatChannelName() {
    const Room* room = Realtime().CurrentRoom();
    if (!VorlanManager::onlineMode || !room || GetRoomType(room) != RoomTypes::CustomRoom) return "";
    const std::string region = ToUpper(EnumName(Realtime().CurrentRegion()));
    return region + "-" + room->Name;
}

// What was said in a room is forgotten with it.
void PhotonChatManager::FollowRoom() {
    // Going straight from one room to another counts too: the old channel is removed before the
    // new one is noted.
    const std::string channel = RoomChatChannelName();
    if (channel == roomChannel) return;
    if (!roomChannel.empty()) {
        history.Remove(roomChannel);
        isHistoryNew = true;
    }
    roomChannel = channel;
}

// --- Friends ---

void PhotonChatManager::SyncFriends(const std::set<std::string>& now) {
    // Works out the difference so that the service hears just of changes: from {A, B} to {B, C}
    // gone is {A} and added is {C}. set_difference needs sorted ranges, which std::set provides.
    // The statuses of those gone are dropped, so StatusOf gives the default for them.
    std::vector<std::string> gone, added;
    std::ranges::set_difference(friends, now, std::back_inserter(gone));
    std::ranges::set_difference(now, friends, std::back_inserter(added));
    friends = now;
    for (const std::string& id : gone) friendsStatus.erase(id);
    client.RemoveFriends(std::move(gone));
    client.AddFriends(std::move(added));
}

// Until the list is here everybody may be an old one.
void PhotonChatManager::OnBefriended(const std::string& user) {
    const PlayFabManager& backend = *PlayFabManager::Instance();
    if (backend.KnowsFriends() && !backend.IsFriend(user)) newFriends.insert(user);
}

void PhotonChatManager::Welcome(const std::string& newFriend) const {
    const PlayFabManager& backend = *PlayFabManager::Instance();
    const std::string text = LocalizationManager::GetLocalizedValue(backend.playerAddedMessage);
    VorlanManager::Instance()->ShowToast(
        {.text = Format(text, {backend.FriendName(newFriend)}),
            .onClick = [channel = GetPrivateChannelName(newFriend)] { ShowChatPopup(channel, true); },
            .seconds = 3},
        ToastLocation::Top);
}

// Strangers may claim it too, so the accounts are asked, and not all the time.
void PhotonChatManager::LookForNewFriends() {
    constexpr double SecondsBetweenLooks = 3;
    // Whoever is to be welcomed stays in toWelcome until a toast may be shown, however many frames
    // that takes.
    if (ShowMessageToast())  // whoever fights hears of it afterwards
        for (const std::string& id : std::exchange(toWelcome, {})) Welcome(id);
    const bool isNeeded = !newFriends.empty() || !ofStrangers.empty();
    if (!isNeeded || Time().unscaledElapsed < befriendedTime + SecondsBetweenLooks) return;
    befriendedTime = Time().unscaledElapsed;
    // Both are emptied before asking, so what arrives while the answer is on its way waits for the
    // next look. The callbacks keep copies of what this one is about.
    const auto befriended = std::exchange(newFriends, {});
    const auto whispers = std::exchange(ofStrangers, {});
    PlayFabManager::Instance()->GetFriendsList(
        true,
        [self = Ref(*this), befriended, whispers](const auto& known) {
            if (!self) return;
            // A claim that the list doesn't bear out is dropped here, as are the whispers of
            // whoever isn't in it.
            for (const std::string& id : befriended)
                if (known.contains(id)) self->toWelcome.insert(id);
            for (const chat::PrivateMessage& whisper : whispers)
                if (known.contains(whisper.Sender)) self->HandleWhisper(whisper);
        },
        [self = Ref(*this), player = PlayerId(), befriended, whispers](const accounts::Error& error) {
            // Just an unavailable service is worth another look; another error is an answer and
            // ends the matter. The player is compared because the account may have changed
            // meanwhile, and the old one's whispers mustn't reach the new one.
            const bool isAnswered = error.Code != accounts::ErrorCode::Unavailable;
            if (self && player == PlayerId() && !isAnswered) self->LookAgain(befriended, whispers);
        });
}

// The older whispers go first, then those that came during the request, so their order holds.
// ofStrangers has to be emptied before the loop, because OnPrivateMessage may put the same
// whispers back into it.
void PhotonChatManager::LookAgain(
    const std::set<std::string>& befriended, const std::vector<chat::PrivateMessage>& whispers) {
    newFriends.insert(befriended.begin(), befriended.end());
    const auto later = std::exchange(ofStrangers, {});
    for (const auto* each : {&whispers, &later})
        for (const chat::PrivateMessage& whisper : *each) OnPrivateMessage(whisper);
}

ChatFriendStatus PhotonChatManager::StatusOf(const std::string& friendId) const {
    auto found = friendsStatus.find(friendId);
    return found == friendsStatus.end() ? ChatFriendStatus() : found->second;
}

bool PhotonChatManager::IsChattableStatus(ChatPlayerStatus status) const {
    return std::ranges::count(chattablePlayerStatusses, status) > 0;
}

void PhotonChatManager::OnStatusUpdate(const std::string& user, int status, const std::string& message) {
    if (!friends.contains(user)) return;
    ChatFriendStatus& known = friendsStatus[user];
    // The service sends a bare number. One outside the range of the enum is taken as Offline
    // instead of being cast to a value that doesn't exist.
    const bool isKnownStatus = status >= 0 && status <= int(ChatPlayerStatus::Online);
    known.playerStatus = isKnownStatus ? ChatPlayerStatus(status) : ChatPlayerStatus::Offline;
    // Cleared first, so that a room the friend has left doesn't linger when the new message is
    // empty or can't be read.
    known.message = {};
    if (!message.empty())
        known.message =
            TryGetRecord<ChatFriendStatusMessage>({{"Presence", message}}, "Presence").value_or(known.message);
    OnPlayerStatusChange.Call(user, known);
}

// --- Messages ---

std::string PhotonChatManager::GetPrivateChannelName(const std::string& friendId) {
    return PlayerId() + ":" + friendId;
}

// Up to where the text goes that may be said at once.
static size_t EndOfLine(std::string_view text) {
    // The limit counts characters but the result is an offset in bytes, so a cut falls between
    // characters. In "aé" the two characters end at byte 3.
    size_t place = 0;
    for (size_t letters = 0; letters < PhotonChatManager::MaxLetters && place < text.size(); ++letters)
        NextCharacter(text, place);
    return place;
}

static PhotonChatMessage Say(const std::string& text) {
    return {.Username = VorlanManager::PlayerName(), .msg = text.substr(0, EndOfLine(text))};
}

// Nothing is sent here. The line waits in history under a new id, by which its echo and its
// repeats are recognised, and so outlasts a broken connection.
void PhotonChatManager::SendPrivateMessage(const std::string& target, const std::string& text) {
    const std::string channel = GetPrivateChannelName(target);
    history.AddUnsaid(channel, {accounts::AccountsClient::NewRequestId(), text.substr(0, EndOfLine(text))});
    isHistoryNew = true;
    // Makes the pause in SayUnsaid count as over, so the line can go in the next connected frame
    // instead of up to three seconds later.
    saidTime = -1e9;
    if (OnMessage) OnMessage(channel);
}

// To friends who are there, and in order: a line may break, and the service lets nobody say much at once. What it has heard
// already counts once.
void PhotonChatManager::SayUnsaid() {
    constexpr double SecondsToHear = 3;
    constexpr int MostAtOnce = 10;
    const double now = Time().unscaledElapsed;
    // The pause gives echoes time to come back and take lines off the list. What is still there
    // afterwards is sent again with the same id.
    if (now < saidTime + SecondsToHear) return;
    int left = MostAtOnce;
    for (const ChatChannelHistory& talk : history.History) {
        if (talk.Unsure.empty() && talk.Unsaid.empty()) continue;
        // For player A1 the channel "A1:B2" gives target B2, and the name built again from it
        // matches. "C3:B2", from another account on this device, gives B2 too but doesn't match
        // and is left alone. A name without a colon stays whole, since npos + 1 is 0, and fails as
        // well.
        const std::string target = talk.ChannelName.substr(talk.ChannelName.find(':') + 1);
        const bool isHis = talk.ChannelName == GetPrivateChannelName(target);
        if (!isHis || !friends.contains(target) || !IsChattableStatus(StatusOf(target).playerStatus)) continue;
        // Unsure lines go first, and both kinds share the allowance: with 4 unsure and 9 unsaid
        // lines, the first round sends 4 and 6.
        for (const auto* lines : {&talk.Unsure, &talk.Unsaid}) {
            for (const UnsaidLine& line : *lines) {
                // CRTrust is still watching this line, so repeating it now would be too early.
                if (justSaid.contains(line.Id)) continue;
                if (left-- <= 0) return;
                client.Whisper(target, AsJson(Say(line.Text)), line.Id);
                saidTime = now;
            }
        }
    }
}

// A friend's line may be dead for ten seconds before anybody notices. Whoever is gone by then is told again when he is back,
// and leaves out what he has heard.
Routine PhotonChatManager::CRTrust(std::string friendId, std::string lineId) {
    // The insert doubles as the check: a second echo of the same line finds its id there and
    // starts no second wait.
    if (!justSaid.insert(lineId).second) co_return;
    // Built before the wait, as the account and with it the name could be another one afterwards.
    const std::string channel = GetPrivateChannelName(friendId);
    // A line heard at 100 is trusted at 115 if the friend stays. If he goes offline at 108 the
    // wait ends there without Trust, and with the id out of justSaid the line may be sent again.
    const double end = Time().unscaledElapsed + 15;
    const auto isGone = [&] { return StatusOf(friendId).playerStatus == ChatPlayerStatus::Offline; };
    co_await Until([&] { return isGone() || Time().unscaledElapsed >= end; });
    justSaid.erase(lineId);
    if (isGone()) co_return;
    history.Trust(channel, lineId);
    isHistoryNew = true;
}

// To a room the line goes by the room itself, so only those inside hear it.
void PhotonChatManager::PublishMessage(const std::string& channel, const std::string& text) {
    const std::string message = AsJson(Say(text));
    if (channel != RoomChatChannelName()) return client.PublishMessage(channel, message);
    // The call leaves out the sender, so his own line is put into the history by HearRoom
    // directly, in the same form the others get.
    Realtime().Rpc(RoomTalk, request::AllOthers, {message.begin(), message.end()});
    HearRoom(PlayerId(), message);
}

void PhotonChatManager::ClearHistory(const std::string& channel) {
    history.Clear(channel);
    isHistoryNew = true;
}

bool PhotonChatManager::IsUnread(const std::string& channel) const {
    const ChatChannelHistory* talk = history.Find(channel);
    return talk && talk->IsUnread;
}

// Compares just the friends' private channels. Empty when there has been no talk with them.
std::string PhotonChatManager::NewestTalk() const {
    const ChatChannelHistory* newest = nullptr;
    for (const std::string& id : friends) {
        const ChatChannelHistory* talk = history.Find(GetPrivateChannelName(id));
        if (talk && (!newest || talk->LastMessageDate.value > newest->LastMessageDate.value)) newest = talk;
    }
    return newest ? newest->ChannelName : "";
}

bool PhotonChatManager::HasUnread(const std::string& friendId) const {
    return IsUnread(GetPrivateChannelName(friendId));
}

void PhotonChatManager::MarkUnread(const std::string& channel, bool isUnread) {
    // The |= keeps a change that was noted earlier in the frame; a plain assignment could undo it
    // and the save would be missed.
    isHistoryNew |= history.SetUnread(channel, isUnread);
}

// Gives nothing for text that can't be parsed or is longer than Say would send. A message of
// exactly MaxLetters passes, since EndOfLine then reaches its end.
std::optional<PhotonChatMessage> PhotonChatManager::Read(const std::string& text) {
    auto message = TryGetRecord<PhotonChatMessage>({{"Message", text}}, "Message");
    const bool isTooLong = message && EndOfLine(message->msg) < message->msg.size();
    return isTooLong ? std::nullopt : message;
}

// As the player knows him, whatever he calls himself in a message. Empty for whoever is neither a friend nor in the room.
static std::string NameOf(const std::string& sender) {
    const std::string own = VorlanManager::PlayerName();
    if (sender == PlayerId()) return own;
    // The friends' list is asked before the room, so a friend keeps the same name in both. A
    // player called Ann sees another Ann as "Ann (2)".
    std::string name = PlayFabManager::Instance()->FriendName(sender);
    if (const Room* room = Realtime().CurrentRoom(); room && name.empty()) {
        const auto member = std::ranges::find(room->Players, sender, GetUserId);
        if (member != room->Players.end()) name = GetPlayerName(*member);
    }
    return name == own ? name + " (2)" : name;  // or his lines would pass for the player's own
}

// The result tells whether a listener has shown the lines. HandleWhisper and HearRoom announce a
// message only if not.
bool PhotonChatManager::Remember(const std::string& channel, const std::vector<PhotonChatMessage>& messages) {
    std::vector<std::string> lines;
    for (const PhotonChatMessage& message : messages) lines.push_back(message.ToMessageString());
    history.Add(channel, lines, size_t(maxMessageInMemory));
    isHistoryNew = true;
    return OnMessage && OnMessage(channel);
}

// Only friends may whisper. The list that is known here may lack who has just become one.
void PhotonChatManager::OnPrivateMessage(const chat::PrivateMessage& message) {
    // Whispers from others wait for LookForNewFriends to ask the accounts. Beyond this many, or if
    // unreadable, they are dropped, so the waiting list can't grow without end.
    constexpr size_t MostKept = 100;
    if (message.Sender == PlayerId() || PlayFabManager::Instance()->IsFriend(message.Sender))
        return HandleWhisper(message);
    if (ofStrangers.size() < MostKept && Read(message.Text)) ofStrangers.push_back(message);
}

void PhotonChatManager::HandleWhisper(const chat::PrivateMessage& whisper) {
    const auto& [sender, text, channel, id] = whisper;
    std::optional<PhotonChatMessage> message = Read(text);
    if (!message) return;
    const bool isOwn = sender == PlayerId();
    // Replaces the name the message carries by the one that belongs to the sender's id, before
    // anything shows it.
    message->Username = NameOf(sender);
    if (message->Type == PhotonChatMessageTypes::InviteForRoom) {
        if (!isOwn) HandleInvitation(sender, *message);
        return;
    }
    if (message->Type != PhotonChatMessageTypes::Text) return HandleEndOfInvitation(sender, message->DetailedCode);
    // The player's own whispers come back as well. TakeUnsaid tells those written on this device,
    // which still wait in history, from those of his other devices.
    const bool isWrittenHere = isOwn && history.TakeUnsaid(channel, id);
    if (isWrittenHere) StartRoutine(CRTrust(channel.substr(channel.find(':') + 1), id));
    // A line that was sent twice is shown once. The check comes after TakeUnsaid, so that even a
    // repeated echo takes the line off the waiting list. Lines without an id can't be compared and
    // pass.
    if (!id.empty() && !history.Hear(channel, id)) return;
    const bool isShown = Remember(channel, {*message});
    // Whoever writes from another device has the talk open there, so it counts as read here too.
    if (isOwn && !isWrittenHere) MarkAsRead(channel);  // at another device
    else if (!isOwn && !isShown) Announce(*message, channel, true);
}

void PhotonChatManager::OnRpc(const RoomMember& caller, const std::string& name, std::span<const uint8_t> arguments) {
    // The sender is taken from the room's member who made the call, not from what the text says.
    if (name == RoomTalk) HearRoom(GetUserId(caller), {arguments.begin(), arguments.end()});
}

void PhotonChatManager::HearRoom(const std::string& sender, const std::string& text) {
    const std::string channel = RoomChatChannelName();
    std::optional<PhotonChatMessage> message = Read(text);
    // The line may arrive when the room has already been left, and then there is no channel to put
    // it in.
    if (channel.empty() || !message) return;
    message->Username = NameOf(sender);
    const bool isShown = Remember(channel, {*message});
    if (!isShown && sender != PlayerId()) Announce(*message, channel, false);
}

void PhotonChatManager::ShowChatPopup(const std::string& channel, bool isPrivate) {
    if (auto* window = MenuManager::Get<ChatGuiController>()) window->OnShowPopup(channel, isPrivate);
}

void PhotonChatManager::Announce(const PhotonChatMessage& message, const std::string& channel, bool isPrivate) {
    constexpr int MostNotices = 2;  // of what arrives together; the rest is there to read
    // Has to come before the notice, whose toast lasts only as long as the channel is unread.
    MarkUnread(channel, true);
    // The count goes up only while toasts may be shown. Of three messages in one frame the first
    // two get a notice and the third is just marked unread.
    if (ShowMessageToast() && noticesInFrame++ < MostNotices) ShowNotice(message, channel, isPrivate);
}

void PhotonChatManager::ShowNotice(const PhotonChatMessage& message, const std::string& channel, bool isPrivate) {
    VorlanManager::Instance()->ShowToast(
        {.text = LocalizationManager::ReplaceTags(message.msg),
            .header = message.Username,
            .onClick = [=] { ShowChatPopup(channel, isPrivate); },
            .isTrue = [self = Ref(*this), channel] { return self && self->IsUnread(channel); }},
        ToastLocation::Top);
}

// Allowed in the menu until the rivals are shown, and for spectators, who have no match of their
// own to be disturbed in.
bool PhotonChatManager::ShowMessageToast() const {
    const bool isInMenu = VorlanManager::Instance()->InMenuScene() && !MatchManager::AreRivalsShown();
    return isInMenu || IsSpectator(Realtime().LocalPlayer());
}

}  // namespace vorlan
