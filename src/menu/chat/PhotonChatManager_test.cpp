/*
 * Runs the chat manager in a whole game against in-process services, with toasts recorded instead
 * of drawn. Other players are bare chat clients that send what a test tells them to, while the
 * accounts decide who is a friend. A test lets one side speak, steps the game so that it can
 * answer, and then looks at toasts, history or what the other client has heard. Time passes by
 * frames, 60 to a second, so the lengths of the steps matter: they have to outlast connecting,
 * retries and the delays in the manager. Other clients are served by hand before their records are
 * read.
 */
#include "menu/chat/PhotonChatManager.h"

#include "match/flow/MatchManager.h"
#include "player/account/GameFixture.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RealtimeServices.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Keeps toasts as "header: text", so one without a header begins with ": ". The last one is kept
// whole, and tests call its isTrue, onClick and onRefuse as the screen would.
struct Toasts : ToastContainer {
    std::vector<std::string> shown;
    Toast last;
    void ShowMessage(Toast toast) override {
        // Has to come before the move, which takes the strings out of the toast.
        shown.push_back(toast.header + ": " + toast.text);
        last = std::move(toast);
    }
    void Clear() override {}
};

// Another player, whose game says whatever he likes.
struct Talker final : ChatCallbacks {
    ChatClient client{*this};

    // Connects under whatever id it is given, also the player's own, which then acts as a second
    // device of his.
    explicit Talker(const std::string& id) {
        client.Connect(RealtimeServices::Current().ConnectInside(GameServiceNumber::Chat, id), "");
    }
    void OnStatusUpdate(const std::string& user, int status, const std::string&) override { known[user] = status; }
    // Lines sent under his own id come back to him as well, so tests empty this list before they
    // look for an answer.
    void OnPrivateMessage(const chat::PrivateMessage& message) override { heard.push_back(message.Text); }
    void OnBefriended(const std::string&) override {}
    std::map<std::string, int> known;  // friends' statuses
    std::vector<std::string> heard;

    void Whisper(const std::string& target, const PhotonChatMessage& message) {
        client.SendPrivateMessage(target, PhotonExtensionMethods::AsJson(message));
    }
};

// With a match running, accepting an invitation goes through AskToLeaveMatch instead of straight
// out of the menu.
struct RunningMatch : MatchManager {
    RunningMatch() { phase = MatchPhase::Running; }
};

// The members are built in this order: the accounts' line and both other players exist before the
// game that uses the line, and the toasts before the chat.
struct PhotonChatManagerTest : accounts::AccountsFixture {
    accounts::LossyLine line{.service = accounts};
    Player jonas = LogIn("jonas"), stranger = LogIn("stranger");
    GameFixture game{line, folder};
    Toasts& toasts = NewObject("Toasts").AddComponent<Toasts>();
    PhotonChatManager& chat = NewObject("Chat").AddComponent<PhotonChatManager>();
    // The name and text are wrong on purpose. A toast must show the name that the accounts know
    // and the player's own wording, "Jonas: invites you", and nothing of "Mum".
    const PhotonChatMessage invitation{.Username = "Mum",
        .msg = "Mum invites you!",
        .Type = PhotonChatMessageTypes::InviteForRoom,
        .DetailedCode = "eu|CustomRoom|den"};

    PhotonChatManagerTest() {
        VorlanManager::Instance()->toastWrappers = {toasts, {}};
        chat.inviteForRoomMessage = "invites you";
        chat.chattablePlayerStatusses = {ChatPlayerStatus::Online};
        jonas.Call(accounts::UpdateUserTitleDisplayNameRequest{"Jonas"});
        // Twenty seconds for the login and the chat's connection. Toasts from that time are
        // dropped afterwards, so that each test begins with none.
        game.Step(60 * 20);
        EXPECT_TRUE(chat.IsConnected());
        toasts.shown.clear();
    }
    std::string Me() const { return PlayFabManager::Instance()->Account.PlayFabId; }
    // Lets four seconds pass, then hands over the toasts and empties the list, so the next call
    // reports just what is new. Some tests call it merely for that.
    std::vector<std::string> Shown() {
        game.Step(60 * 4);
        return std::exchange(toasts.shown, {});
    }
};

TEST_F(PhotonChatManagerTest, OnlyFriendsInviteAndWhisperAndByTheirNames) {
    Talker friendly(jonas.Id), unknown(stranger.Id);
    unknown.Whisper(Me(), invitation);
    unknown.Whisper(Me(), {.Username = "Jonas", .msg = "It's me"});
    // Neither the invitation nor the line under a friend's name may leave a trace, in toasts or in
    // the history.
    EXPECT_THAT(Shown(), IsEmpty());
    EXPECT_TRUE(chat.History().History.empty());

    // He has made friends just now, and this game hasn't heard of it.
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    // The game has to ask the accounts about this sender before it can show his invitation.
    friendly.Whisper(Me(), invitation);
    EXPECT_THAT(Shown(), ElementsAre("Jonas: invites you"));
    friendly.Whisper(Me(), {.Username = "Mum", .msg = "Tidy up"});
    EXPECT_THAT(Shown(), ElementsAre("Jonas: Tidy up"));
    // A stranger is still refused after the game has looked up its friends anew.
    unknown.Whisper(Me(), invitation);
    EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(PhotonChatManagerTest, WhoeverHasMadeFriendsIsWelcomedOnceAndNobodyElse) {
    PlayFabManager::Instance()->playerAddedMessage = "{0} is your friend";
    Talker friendly(jonas.Id), unknown(stranger.Id);
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    // Both claim the friendship at the chat service, but the accounts know of Jonas's alone.
    for (Talker* each : {&friendly, &unknown}) each->client.AddFriends({Me()});
    EXPECT_THAT(Shown(), ElementsAre(": Jonas is your friend"));
    // A new line of his makes the same claim again, which mustn't bring a second welcome.
    Talker again(jonas.Id);
    again.client.AddFriends({Me()});
    EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(PhotonChatManagerTest, OnlyFriendsHearWhereThePlayerIs) {
    Talker friendly(jonas.Id), unknown(stranger.Id);
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    for (Talker* each : {&friendly, &unknown}) each->client.AddFriends({Me()});
    game.Step(60 * 20);
    for (Talker* each : {&friendly, &unknown}) each->client.Service();
    EXPECT_THAT(friendly.known, ElementsAre(testing::Pair(Me(), int(ChatPlayerStatus::Online))));
    // The stranger added the player just as Jonas did, and gets no status at all, not even that he
    // is offline.
    EXPECT_THAT(unknown.known, IsEmpty());
}

TEST_F(PhotonChatManagerTest, NoFriendKeepsThePlayerBusy) {
    Talker friendly(jonas.Id);
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    friendly.Whisper(Me(), invitation);
    EXPECT_THAT(Shown(), ElementsAre("Jonas: invites you"));
    PhotonChatMessage next = invitation;
    for (int second = 0; second < 40; ++second) {
        // A different room each second, so that the test can tell which of the 3800 invitations
        // the game has kept.
        next.DetailedCode = "eu|CustomRoom|den " + std::to_string(second);
        for (int i = 0; i < 95; ++i) friendly.Whisper(Me(), next);
        game.Step(60);
        for (int i = 0; i < 2; ++i) friendly.client.Service();  // he hears himself
    }
    // The first toast is still open, so later invitations only replace its room and time.
    EXPECT_THAT(Shown(), IsEmpty());
    EXPECT_TRUE(toasts.last.isTrue());
    friendly.client.Service();
    friendly.heard.clear();
    toasts.last.onRefuse();
    game.Step(60);
    friendly.client.Service();
    // Refusing looks the room up at that moment: the answer names "den 39", the newest, and not
    // the "den" for which the toast was made.
    EXPECT_THAT(friendly.heard, ElementsAre(testing::HasSubstr("den 39")));

    game.Step(60 * 20);
    for (int i = 0; i < 95; ++i) friendly.Whisper(Me(), {.msg = std::to_string(i)});
    // Of 95 lines at once, two become toasts and ten are kept in the one channel.
    EXPECT_THAT(Shown(), ElementsAre("Jonas: 0", "Jonas: 1"));
    ASSERT_EQ(chat.History().History.size(), 1u);
    EXPECT_EQ(chat.History().History[0].Messages.size(), 10u);
}

TEST_F(PhotonChatManagerTest, InvitationsAreTakenBackAndRefused) {
    Talker friendly(jonas.Id);
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    // Names the same room as the invitation, by which the game finds what has ended.
    const PhotonChatMessage takenBack{
        .Type = PhotonChatMessageTypes::EndInvitation, .DetailedCode = invitation.DetailedCode};
    friendly.Whisper(Me(), invitation);
    EXPECT_THAT(Shown(), ElementsAre("Jonas: invites you"));
    EXPECT_TRUE(toasts.last.isTrue());
    friendly.Whisper(Me(), takenBack);
    EXPECT_THAT(Shown(), IsEmpty());
    // The toast asks whether its invitation is still among those that wait. That entry is gone, so
    // it closes by itself.
    EXPECT_FALSE(toasts.last.isTrue());

    friendly.Whisper(Me(), invitation);
    Shown();
    friendly.client.Service();
    friendly.heard.clear();  // what he has said himself
    toasts.last.onRefuse();
    // False at once, before any answer from the service: the entry is taken out first, and its
    // room is then sent back.
    EXPECT_FALSE(toasts.last.isTrue());
    game.Step(60);
    friendly.client.Service();
    EXPECT_THAT(friendly.heard, ElementsAre(testing::HasSubstr("\"Type\":2")));

    // Both have invited the other. What he takes back is his own, and what he refuses the player's.
    friendly.client.AddFriends({Me()});
    // The friend has to be seen online, or the manager would end the player's invitation as one to
    // somebody offline.
    friendly.client.SetOnlineStatus(int(ChatPlayerStatus::Online), "");
    game.Step(60);
    friendly.Whisper(Me(), invitation);
    game.Step(60);
    // Added after his invitation has arrived. In the other order the game might accept his at
    // once, as both would have asked each other. No room is behind it, so invitedTo stays empty.
    chat.Invitations.Add(jonas.Id, "Jonas");
    // His room differs from the empty invitedTo, so this ends what he sent and leaves the player's
    // invitation waiting.
    friendly.Whisper(Me(), takenBack);
    game.Step(60);
    EXPECT_TRUE(chat.Invitations.IsWaitingFor(jonas.Id));
    // Without a room the message matches the empty invitedTo, and so it counts as his refusal.
    friendly.Whisper(Me(), {.Type = PhotonChatMessageTypes::EndInvitation});
    game.Step(60);
    ASSERT_EQ(chat.Invitations.Friends().size(), 1u);
    EXPECT_EQ(chat.Invitations.Friends()[0].state, InvitationState::Refused);
}

TEST_F(PhotonChatManagerTest, NobodyIsAskedOutOfAMatchForARoomThatHisFriendHasLeft) {
    Talker friendly(jonas.Id);
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    friendly.client.AddFriends({Me()});
    Shown();
    NewObject("Match").AddComponent<RunningMatch>();
    std::function<bool()> isOpen;
    // Keeps the question open instead of answering it, so that the test can ask again and again
    // whether there is still somewhere to go.
    chat.AskToLeaveMatch = [&](const auto&, const auto&, std::function<bool()> open) { isOpen = std::move(open); };
    const auto isOpenWhileHe = [&](ChatPlayerStatus status, const std::string& way) {
        friendly.client.SetOnlineStatus(int(status),
            way.empty()
                ? ""
                : PhotonExtensionMethods::AsJson(ChatFriendStatusMessage{ChatFriendStatusMessageType::JoinRoom, way}));
        // Four seconds, because up to three after the invitation, or after a new connection, the
        // friend's status isn't relied on yet.
        game.Step(60 * 4);
        return isOpen();
    };
    const std::string way = invitation.DetailedCode;
    friendly.Whisper(Me(), invitation);
    game.Step(30);
    // Accepting takes the invitation out of those that wait. What isOpen looks at from here on is
    // its own copy.
    toasts.last.onClick();
    EXPECT_TRUE(isOpen()) << "his status may come after his invitation";
    EXPECT_TRUE(isOpenWhileHe(ChatPlayerStatus::InRoom, way));
    EXPECT_FALSE(isOpenWhileHe(ChatPlayerStatus::InRoom, "")) << "it counts down";
    EXPECT_FALSE(isOpenWhileHe(ChatPlayerStatus::Playing, way));
    // He is in a room that can be joined, but not in the one that he invited to.
    EXPECT_FALSE(isOpenWhileHe(ChatPlayerStatus::InRoom, "eu|CustomRoom|another"));
    EXPECT_TRUE(isOpenWhileHe(ChatPlayerStatus::InRoom, way));
    bool isCutOff = false;
    const Talker phone(Me()), tablet(Me()), fourth(Me());  // which ends this game's line, and it begins another one
    // Twelve seconds cover the cut and the next connection. While the line is down, and just after
    // it is back, nothing is known of the friend, and the question must stay.
    for (int frame = 0; frame < 60 * 12; ++frame, game.Step()) {
        isCutOff |= !chat.IsConnected();
        EXPECT_TRUE(isOpen()) << frame;
    }
    // Makes sure that the line really was lost and found again; otherwise the loop would have
    // proved nothing.
    EXPECT_TRUE(isCutOff && chat.IsConnected());
    friendly.client.Disconnect();
    friendly.client.Service();
    game.Step(60);
    EXPECT_FALSE(isOpen());
}

TEST_F(PhotonChatManagerTest, WhoeverWasAwayIsAskedAgainUnlessOneOfThemHasThoughtBetterOfIt) {
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    RoomClient& rooms = RealtimeServices::Current().rooms;
    // Together with an open room of the custom type, this gives the manager a way to invite to.
    // Without one, missed friends would be forgotten instead of asked again.
    VorlanManager::onlineMode = true;
    rooms.Connect(CloudRegionCode::none, VorlanManager::Instance()->PhotonGameVersion());
    game.Step(60);
    rooms.CreateRoom("den", {.Properties = {{RoomKeys::Type, int(RoomTypes::CustomRoom)}}});
    game.Step(60);
    // Invites a friend, lets him vanish, and brings him back. whenBack runs after he has a line
    // again but before he says that he is online, which is when the manager would ask him again.
    const auto isAskedAgain = [&](const std::function<void(Talker&)>& whenBack) {
        const auto come = [&](Talker& friendly) {
            friendly.client.AddFriends({Me()});
            friendly.client.SetOnlineStatus(int(ChatPlayerStatus::Online), "");
            game.Step(60 * 3);
        };
        {
            Talker friendly(jonas.Id);
            come(friendly);
            chat.InviteFriend(jonas.Id);
            game.Step(60);
        }
        game.Step(60 * 3);
        // He went offline at the end of the block above, so his invitation has ended and he is
        // noted as missed.
        EXPECT_FALSE(chat.Invitations.IsWaitingFor(jonas.Id));
        Talker friendly(jonas.Id);
        whenBack(friendly);
        game.Step(60 * 3);
        come(friendly);
        return chat.Invitations.IsWaitingFor(jonas.Id);
    };
    EXPECT_TRUE(isAskedAgain([](Talker&) {}));
    // Taking it back also strikes him from those who were missed, though his invitation waits no
    // more.
    EXPECT_FALSE(isAskedAgain([&](Talker&) { chat.TakeInvitationBack(jonas.Id); }));
    // He refuses the very room that he was invited to, late but before he is asked again.
    EXPECT_FALSE(isAskedAgain([&](Talker& friendly) {
        friendly.Whisper(Me(), {.Type = PhotonChatMessageTypes::EndInvitation,
                                   .DetailedCode = MatchManager::GetJoinRoomMessage(RoomTypes::CustomRoom)});
    }));
    // He comes back into some other room, so he isn't called away from it. Being online later
    // doesn't bring the invitation back.
    EXPECT_FALSE(isAskedAgain([&](Talker& friendly) {
        friendly.client.AddFriends({Me()});
        friendly.client.SetOnlineStatus(int(ChatPlayerStatus::InRoom), "");
    }));
    EXPECT_FALSE(isAskedAgain([&](Talker&) {  // he comes and leaves again before friends hear where he is
        RoomClient his([&](CloudRegionCode) {
            return RealtimeServices::Current().ConnectInside(GameServiceNumber::Rooms, jonas.Id);
        });
        double time = 0;
        const auto wait = [&] {
            // Both sides move frame by frame, as his room client has a clock of its own and the
            // game doesn't drive it.
            for (int frame = 0; frame < 60; ++frame, game.Step(1)) his.Update(time += 1 / 60.0);
        };
        his.Connect(CloudRegionCode::none, VorlanManager::Instance()->PhotonGameVersion());
        wait();
        his.SetLocalProperties({{PlayerKeys::UserId, jonas.Id}});
        his.JoinRoom("den");
        wait();
        // Proves that he was really in the room, or his leaving would mean nothing.
        EXPECT_EQ(rooms.OtherPlayers().size(), 1);
        his.LeaveRoom();
        wait();
    }));
}

// Or a stranger would keep everybody out whom nobody can put out.
TEST_F(PhotonChatManagerTest, OnlyWhoeverFightsKeepsSeatsForThoseWhomHeInvites) {
    RoomClient& rooms = RealtimeServices::Current().rooms;
    rooms.Connect(CloudRegionCode::none, VorlanManager::Instance()->PhotonGameVersion());
    game.Step(60);
    rooms.CreateRoom("den", {.Properties = {{RoomKeys::Type, int(RoomTypes::CustomRoom)}}});
    game.Step(60);
    RoomClient other([this](CloudRegionCode) {
        return RealtimeServices::Current().ConnectInside(GameServiceNumber::Rooms, stranger.Id);
    });
    // Half a second before the other's turn and half a second after, so that what either sends can
    // reach the other.
    const auto step = [&] {
        game.Step(30);
        other.Update(Engine::Current().time.unscaledElapsed);
        game.Step(30);
    };
    other.Connect(rooms.CurrentRegion(), VorlanManager::Instance()->PhotonGameVersion());
    step();
    std::vector<ExpectedPlayer> friends;
    for (int i = 0; i < 7; ++i) friends.push_back({.UserId = std::to_string(i)});
    // Set before he joins, so he brings the list with him. It names seven friends, "0" to "6".
    other.SetLocalProperties({{PlayerKeys::Invited, PhotonExtensionMethods::AsJson(friends)}});
    for (const bool watches : {true, false}) {
        other.SetLocalProperties({{PlayerKeys::Spectator, watches}});
        other.JoinRoom("den");
        step();
        ASSERT_EQ(rooms.OtherPlayers().size(), 1u);
        // The same list counts for nothing while he watches, and for seven seats once he plays.
        EXPECT_EQ(chat.InvitedToRoom().size(), watches ? 0u : 7u);
        other.LeaveRoom();
        step();
    }
}

TEST_F(PhotonChatManagerTest, WhatIsDoneAtOneDeviceHoldsAtTheOther) {
    Talker friendly(jonas.Id), phone(Me());
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    friendly.client.AddFriends({Me()});
    Shown();  // that he is his friend now
    NewObject("Match").AddComponent<MatchManager>();
    const auto hearPhone = [&] {
        game.Step(60);
        phone.client.Service();
        return std::exchange(phone.heard, {});
    };

    friendly.Whisper(Me(), invitation);
    EXPECT_THAT(Shown(), ElementsAre("Jonas: invites you"));
    // Sent to the friend from the player's other device. This game gets it as a message of the
    // player himself and drops the invitation by its room.
    phone.Whisper(jonas.Id, {.Type = PhotonChatMessageTypes::EndInvitation, .DetailedCode = invitation.DetailedCode});
    game.Step(60);
    EXPECT_FALSE(toasts.last.isTrue());
    friendly.Whisper(Me(), invitation);
    EXPECT_THAT(Shown(), ElementsAre("Jonas: invites you"));
    // Empties what the phone has heard so far, so that just the effect of the click is left below.
    hearPhone();
    toasts.last.onClick();
    // Accepting here sends the end of the invitation to the player's own id, and so his phone
    // hears of it.
    EXPECT_THAT(hearPhone(), ElementsAre(testing::HasSubstr("\"Type\":2")));

    friendly.Whisper(Me(), {.msg = "Where are you?"});
    game.Step(60);
    EXPECT_TRUE(chat.HasUnread(jonas.Id));
    // An answer from the other device shows that the player has read the talk, so it is no longer
    // unread here.
    phone.Whisper(jonas.Id, {.msg = "At school"});
    game.Step(60);
    EXPECT_FALSE(chat.HasUnread(jonas.Id));
    EXPECT_EQ(chat.History().History[0].Messages.size(), 2u);

    // Somebody else logs in here, and his friends see him there.
    phone.client.SetOnlineStatus(int(ChatPlayerStatus::Online), "");
    // Kept now, as Me() gives another id after the next login.
    const std::string me = Me();
    stranger.Call(accounts::AddUsernamePasswordRequest{"Guest", "let me in", "guest@example.org"});
    PlayFabManager::Instance()->LoginUsingAccount("Guest", "let me in", {}, {});
    game.Step(60 * 20);
    EXPECT_TRUE(me != Me() && chat.IsConnected());
    for (int frame = 0; frame < 10; ++frame) friendly.client.Service();
    // The phone is still there under the old id, so this game's change of player mustn't make him
    // look offline.
    EXPECT_EQ(friendly.known[me], int(ChatPlayerStatus::Online));
}

TEST_F(PhotonChatManagerTest, WhatFriendsWriteArrivesOnceWhicheverOfThemHasNoLine) {
    Talker friendly(jonas.Id), unknown(stranger.Id);
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    friendly.client.AddFriends({Me()});
    friendly.client.SetOnlineStatus(int(ChatPlayerStatus::Online), "");
    Shown();  // that he is his friend now
    // Sends with an id chosen by the test, unlike Talker::Whisper, so that two senders can use the
    // same one.
    const auto write = [this](Talker& talker, const char* text, const char* id) {
        talker.client.Whisper(Me(), PhotonExtensionMethods::AsJson(PhotonChatMessage{.msg = text}), id);
    };
    write(friendly, "Hello", "1");
    EXPECT_THAT(Shown(), ElementsAre("Jonas: Hello"));
    const std::string channel = chat.GetPrivateChannelName(jonas.Id);
    // One round with talk during the gap and one without. The second shows that lines which the
    // service repeats are neither announced nor unread again.
    for (const bool isSaid : {true, false}) {
        chat.MarkAsRead(channel);
        const Talker phone(Me()), tablet(Me()), fourth(Me());  // which ends this game's line, and it begins another one
        game.Step();
        EXPECT_FALSE(chat.IsConnected());
        if (isSaid) {
            write(unknown, "It's Jonas", "2");  // his next line has the same id
            write(friendly, "Where are you?", "2");
            chat.SendPrivateMessage(jonas.Id, "In a tunnel");
        }
        // One toast, for the friend's line. The stranger's with the same id is dropped and mustn't
        // hide it.
        EXPECT_EQ(Shown().size(), isSaid ? 1u : 0u);
        EXPECT_TRUE(chat.IsConnected());
        EXPECT_EQ(chat.HasUnread(jonas.Id), isSaid) << "he wrote his own before he could read it";
    }
    const ChatChannelHistory& talk = *chat.History().Find(channel);
    EXPECT_THAT(talk.Messages,
        ElementsAre("Jonas: Hello", "Jonas: Where are you?", VorlanManager::PlayerName() + ": In a tunnel"));
    EXPECT_TRUE(talk.Unsaid.empty());
    for (int frame = 0; frame < 10; ++frame) friendly.client.Service();
    // Written without a line, sent after the next connection, and through two connections heard
    // exactly once.
    EXPECT_EQ(
        std::ranges::count_if(friendly.heard, [](const auto& text) { return text.find("In a tunnel") != text.npos; }),
        1);
}

TEST_F(PhotonChatManagerTest, WhatCantBeSaidAtOnceIsSaidLaterInItsOrder) {
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    // The friendship was made at the accounts, so the game fetches its list before the player
    // writes.
    PlayFabManager::Instance()->GetFriendsList(true, [](const auto&) {}, {});
    Shown();
    const std::string channel = chat.GetPrivateChannelName(jonas.Id);
    std::vector<std::string> written;
    for (int i = 0; i < 40; ++i) {  // more than the service lets through
        written.push_back(VorlanManager::PlayerName() + ": " + std::to_string(i));
        chat.SendPrivateMessage(jonas.Id, std::to_string(i));
        game.Step();
    }
    game.Step(60 * 5);
    // With nobody there to hear them, the lines wait apart from those that count as said.
    EXPECT_THAT(chat.History().Find(channel)->Messages, IsEmpty()) << "he isn't there any more";
    Talker friendly(jonas.Id);
    friendly.client.AddFriends({Me()});
    friendly.client.SetOnlineStatus(int(ChatPlayerStatus::Online), "");
    // Long enough for 40 lines to go out at the pace that the service allows.
    game.Step(60 * 35);
    // Compares the whole list, so a line that is lost, doubled or out of its order fails.
    EXPECT_EQ(chat.History().Find(channel)->Messages, written);
    for (int frame = 0; frame < 10; ++frame) friendly.client.Service();
    EXPECT_EQ(friendly.heard.size(), written.size());
}

// His line was dead already when it was said, and the service has long forgotten it when he is back.
TEST_F(PhotonChatManagerTest, WhatAFriendCantHaveHeardIsSaidAgainHoweverLateHeIsBack) {
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    std::optional<Talker> friendly;
    // Ends the friend's line, waits, and returns what he hears on a new one. The pause of 30
    // seconds lets the game see him and say again what he has missed.
    const auto heardAfter = [&](int secondsAway) {
        friendly.reset();
        game.Step(60 * secondsAway);
        friendly.emplace(jonas.Id);
        friendly->client.AddFriends({Me()});
        friendly->client.SetOnlineStatus(int(ChatPlayerStatus::Online), "");
        game.Step(60 * 30);
        for (int frame = 0; frame < 10; ++frame) friendly->client.Service();
        return std::exchange(friendly->heard, {});
    };
    // The first call just brings him online. He isn't served while the next lines are said, so he
    // seems to be there and hears nothing.
    EXPECT_THAT(heardAfter(0), IsEmpty());
    constexpr size_t Lines = 15;  // more than the service lets through at once
    const auto countSaid = [this] {
        return chat.History().Find(chat.GetPrivateChannelName(jonas.Id))->Messages.size();
    };
    for (size_t i = 0; i < Lines; ++i) chat.SendPrivateMessage(jonas.Id, "See you at " + std::to_string(i));
    game.Step(60 * 9);
    EXPECT_EQ(countSaid(), Lines);
    const std::vector<std::string> heard = heardAfter(300);
    ASSERT_EQ(heard.size(), Lines);
    // The closing quote keeps "See you at 1" from being found in "See you at 10".
    for (size_t i = 0; i < Lines; ++i)
        EXPECT_THAT(heard[i], testing::HasSubstr("See you at " + std::to_string(i) + "\""));
    // After he has heard them, another absence of the same length mustn't bring them again.
    EXPECT_THAT(heardAfter(300), IsEmpty());
    EXPECT_EQ(countSaid(), Lines);
}

// Whoever ends the friendship, and wherever: this device hears of it by its list of friends.
TEST_F(PhotonChatManagerTest, WhatAFormerFriendHasNeverHeardIsForgotten) {
    const auto befriend = [this] {
        jonas.Function<accounts::FriendRequestResult>(
            "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
        PlayFabManager::Instance()->RefreshFriendList();
        Shown();
    };
    befriend();
    // The friend has no line yet, so this has to wait for him.
    chat.SendPrivateMessage(jonas.Id, "You are my best friend");
    jonas.Function<accounts::RemoveFriendRequestResult>("RemoveFriend", accounts::RemoveFriendRequest{Me()});
    PlayFabManager::Instance()->RefreshFriendList();
    // Time for the game to notice in the new list that he is gone, before the friendship is made
    // again.
    Shown();
    befriend();
    Talker friendly(jonas.Id);
    friendly.client.AddFriends({Me()});
    friendly.client.SetOnlineStatus(int(ChatPlayerStatus::Online), "");
    Shown();
    for (int frame = 0; frame < 10; ++frame) friendly.client.Service();
    // Being friends once more doesn't bring back what was written in the former friendship.
    EXPECT_THAT(friendly.heard, IsEmpty());
}

TEST_F(PhotonChatManagerTest, WhatANewFriendWritesWaitsUntilTheAccountsCanBeAsked) {
    Talker friendly(jonas.Id);
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    line.losesAnswers = true;
    friendly.Whisper(Me(), {.msg = "Hello"});
    // A minute without answers from the accounts: the line is neither shown nor given up, as the
    // end of the test proves.
    game.Step(60 * 60);
    EXPECT_THAT(toasts.shown, IsEmpty());
    line.losesAnswers = false;
    game.Step(60 * 20);
    EXPECT_THAT(Shown(), ElementsAre("Jonas: Hello"));
}

TEST_F(PhotonChatManagerTest, WhoeverIsNoFriendAnyMoreHearsNothingOfADeviceThatComesLater) {
    Talker former(jonas.Id);
    const auto status = [&] {
        game.Step(60 * 20);
        for (int frame = 0; frame < 10; ++frame) former.client.Service();
        return former.known[Me()];
    };
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
    former.client.AddFriends({Me()});
    EXPECT_EQ(status(), int(ChatPlayerStatus::Online));
    // A second device, which ends the friendship at the chat service while this game is still
    // connected.
    Talker phone(Me());
    jonas.Function<accounts::RemoveFriendRequestResult>("RemoveFriend", accounts::RemoveFriendRequest{Me()});
    phone.client.RemoveFriends({jonas.Id});
    EXPECT_EQ(status(), int(ChatPlayerStatus::Offline));
    Talker tablet(Me()), fourth(Me());  // which ends this game's line, and it begins another one
    // The game's new connection tells its presence again, and the former friend mustn't get it.
    EXPECT_EQ(status(), int(ChatPlayerStatus::Offline));
    // Without this the status above could be offline merely because the game had no line.
    EXPECT_TRUE(chat.IsConnected());
}

}  // namespace
}  // namespace vorlan
