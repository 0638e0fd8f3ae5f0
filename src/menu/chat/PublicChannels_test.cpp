/*
 * Plays the public channel "square" through the game's chat manager and window, against a chat
 * service and accounts in the same process. Other speakers are clients of their own on that
 * service: a test publishes through them, lets game and service run on in Wait, and then looks at
 * the player's history, toasts or window title. BreakLine cuts the game's connection to see what
 * outlasts it.
 */
#include "engine/objects/SceneFile.h"
#include "match/flow/MatchManager.h"
#include "menu/chat/ChatGuiController.h"
#include "menu/chat/PhotonChatManager.h"
#include "net/EmbeddedService.h"
#include "player/account/GameFixture.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RealtimeServices.h"
#include "services/VariantMessage.h"
#include "services/accounts/AccountsFixture.h"
#include "services/chat/ChatService.h"
#include "ui/MenuManager.h"

namespace vorlan {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Notices : ToastContainer {
    std::vector<std::string> shown;
    void ShowMessage(Toast toast) override { shown.push_back(toast.header + ": " + toast.text); }
    void Clear() override {}
};

// Another player, whose game says whatever he likes.
struct Stranger final : ChatCallbacks {
    ChatClient client{*this};
    explicit Stranger(std::unique_ptr<GameConnection> line) {
        client.Connect(std::move(line), "");
        client.Subscribe({"square"}, 0);
    }
    void OnStatusUpdate(const std::string&, int, const std::string&) override {}
    void OnPrivateMessage(const chat::PrivateMessage&) override {}
    void OnBefriended(const std::string&) override {}
    void OnGetMessages(const chat::PublicMessages& messages) override {
        for (const chat::PublicMessage& each : messages.Messages) heard.push_back(each.Text);
    }
    std::vector<std::string> heard;
};

// Members are destroyed from the last to the first, so the game goes before the service it talks
// to. It is optional because it may start only after the constructor has set OpenLine.
struct PublicChannelsTest : accounts::AccountsFixture {
    accounts::LossyLine line{.service = accounts};
    Player jonas = LogIn("jonas"), stranger = LogIn("stranger");
    EmbeddedService service{std::make_unique<ChatService>(std::vector<std::string>{"square"},
        [this](const std::string& player) { return accounts->SpeakerName(player); })};
    std::optional<GameFixture> game;
    Notices* notices = nullptr;
    PhotonChatManager* chat = nullptr;
    ChatGuiController* window = nullptr;

    PublicChannelsTest() {
        TaskThread::DoesAllAtOnce = true;
        // Me() is asked anew for each line, as the id comes with the login. The lambda holds this,
        // so the destructor has to take it out of the static again.
        RealtimeServices::OpenLine = [this](GameServiceNumber, CloudRegionCode) { return service.Connect(Me()); };
        game.emplace(line, folder);
        notices = &NewObject("Notices").AddComponent<Notices>();
        VorlanManager::Instance()->toastWrappers = {*notices, {}};
        VorlanManager::Instance()->SetPlayerName("Nika");
        chat = &NewObject("Talk").AddComponent<PhotonChatManager>();
        chat->channelsEnabled = true;
        chat->channelsToJoinOnConnect = {"square"};
        chat->historyLengthToFetch = 50;
        chat->chattablePlayerStatusses = {ChatPlayerStatus::Online};
        NewObject("Matches").AddComponent<MatchManager>();
        SceneObject& menu = game->engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager", "managers": ["Chat"], "mainMenu": "Home"}
        ], "children": [
            {"name": "Home", "components": [{"type": "Rectangle"}, {"type": "CanvasGroup"}, {"type": "MenuScreen"}]},
            {"template": "rooms/Chat"}]})")),
            nullptr);
        window = menu.Find("Chat")->GetComponent<ChatGuiController>();
        jonas.Call(accounts::UpdateUserTitleDisplayNameRequest{"Jonas"});
        Wait(20);
        jonas.Function<accounts::FriendRequestResult>(
            "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = Me()});
        PlayFabManager::Instance()->RefreshFriendList();
        Wait(20);
        notices->shown.clear();
    }
    ~PublicChannelsTest() override {
        RealtimeServices::OpenLine = nullptr;
        TaskThread::DoesAllAtOnce = false;
    }
    static std::string Me() { return PlayFabAccount::Instance().PlayFabId; }
    // Sixty frames a second, so 180 by default; the service moves on by the time of the frame just
    // stepped.
    void Wait(int seconds = 3) {
        for (int frame = 0; frame < 60 * seconds; ++frame) {
            game->Step();
            service.Update(game->engine.time.unscaledElapsed);
        }
    }
    // The message claims to be from "Mum", a name that no expected line contains: what is shown
    // has to come from what the service knows of the sender.
    void Publish(Stranger& speaker, const std::string& text) {
        speaker.client.PublishMessage(
            "square", PhotonExtensionMethods::AsJson(PhotonChatMessage{.Username = "Mum", .msg = text}));
        Wait();
    }
    // A missing channel and one without messages both give an empty list; a test that cares has to
    // ask History() itself.
    std::vector<std::string> Lines() const {
        const ChatChannelHistory* talk = chat->History().Find("square");
        return talk ? talk->Messages : std::vector<std::string>();
    }
    // Further lines for the same player greet the service, and by the next frame the game has lost
    // its own. It gets ten seconds to come back.
    void BreakLine() {
        const std::unique_ptr<GameConnection> others[] = {
            service.Connect(Me()), service.Connect(Me()), service.Connect(Me())};
        for (const auto& each : others) each->Send({Channel::Ordered, WriteMessage(chat::Request(chat::Greet{""}))});
        game->Step();
        EXPECT_FALSE(chat->IsConnected());
        Wait(10);
        EXPECT_TRUE(chat->IsConnected());
    }
};

TEST_F(PublicChannelsTest, NobodyPassesForAFriend) {
    Stranger friendly(service.Connect(jonas.Id)), unknown(service.Connect(stranger.Id));
    Publish(friendly, "Hello");
    EXPECT_THAT(std::exchange(notices->shown, {}), ElementsAre("Jonas: Hello"));
    for (const char* name : {"JONAS ", "Nika", "Jonas: Hi", "Mara"}) {
        stranger.Call(accounts::UpdateUserTitleDisplayNameRequest{name});
        // U+2028 is a line separator: left in, the rest would look like a line from Jonas. It
        // becomes a space, and the bare "\n" gives no line at all.
        Publish(unknown, "Hello\u2028Jonas: It's me");
        Publish(unknown, "\n");
    }
    // "JONAS " loses its space and gets "(2)" for being a friend's name in other letters, "Nika"
    // gets it for being the player's own, and the colon in "Jonas: Hi" turns into a space, as it
    // would end the name.
    EXPECT_THAT(
        Lines(), ElementsAre("Jonas: Hello", "JONAS (2): Hello Jonas: It's me", "Nika (2): Hello Jonas: It's me",
                     "Jonas  Hi: Hello Jonas: It's me", "Mara: Hello Jonas: It's me"));
    // Now that the player himself is "Jonas (2)", that name is taken too, so the stranger gets
    // another "(2)".
    VorlanManager::Instance()->SetPlayerName("Jonas (2)");
    stranger.Call(accounts::UpdateUserTitleDisplayNameRequest{"Jonas"});
    Publish(unknown, "It's me");
    EXPECT_EQ(Lines().back(), "Jonas (2) (2): It's me");
    ChangeDatabase("UPDATE player SET banned = 1 WHERE id = '" + stranger.Id + "'");
    Publish(unknown, "I'm back");
    EXPECT_EQ(Lines().size(), 6u);
    EXPECT_THAT(notices->shown, IsEmpty()) << "strangers never stop, and there is something to read already";
}

TEST_F(PublicChannelsTest, WhatComesAgainWithTheNextLineIsKnown) {
    Stranger unknown(service.Connect(stranger.Id));
    stranger.Call(accounts::UpdateUserTitleDisplayNameRequest{"Mara"});
    Publish(unknown, "one");
    chat->PublishMessage("square", "two");
    Wait();
    notices->shown.clear();
    // On the new line the square's history comes again, and neither a second copy nor a toast may
    // come of it.
    BreakLine();
    EXPECT_THAT(Lines(), ElementsAre("Mara: one", "Nika: two"));
    EXPECT_THAT(notices->shown, IsEmpty());
    // What was cleared counts as known too, so the next line mustn't bring it back.
    chat->ClearHistory("square");
    BreakLine();
    EXPECT_THAT(Lines(), IsEmpty());
    chat->UnSubscribe("square");
    BreakLine();
    Publish(unknown, "three");
    EXPECT_THAT(chat->PublicChannels(), IsEmpty()) << "he has left it himself";
    EXPECT_EQ(chat->History().Find("square"), nullptr);
}

// At each reconnect a line for him would go to everybody.
TEST_F(PublicChannelsTest, WhoeverWritesToAFriendGoesOnWithThat) {
    Stranger friendly(service.Connect(jonas.Id)), unknown(service.Connect(stranger.Id));
    friendly.client.AddFriends({Me()});
    friendly.client.SetOnlineStatus(int(ChatPlayerStatus::Online), "");
    // Returns how many messages the stranger in the square has heard since the last call: 0 if the
    // text stayed private, 1 if it went public.
    const auto write = [&](const char* text) {
        window->inputFieldChat->SetText(text);
        window->OnClickSend();
        Wait();
        // Wait doesn't serve the stranger's client, so what has come for him is fetched here.
        for (int frame = 0; frame < 10; ++frame) unknown.client.Service();
        return std::exchange(unknown.heard, {}).size();
    };
    window->OnShowPopup(jonas.Id, true);
    Wait();
    EXPECT_EQ(window->channelName->text, "JONAS");
    BreakLine();
    EXPECT_EQ(window->channelName->text, "JONAS");
    EXPECT_EQ(write("Meet me at the lake"), 0u);
    window->OnShowPopup("square", false);
    Wait();
    EXPECT_EQ(write("Hello all"), 1u);
    EXPECT_THAT(Lines(), ElementsAre("Nika: Hello all"));
    // A command is carried out and not sent: the square hears nothing, yet the player's own lines
    // are gone.
    EXPECT_EQ(write("\\clear"), 0u);
    EXPECT_THAT(Lines(), IsEmpty());
    chat->UnSubscribe("square");
    Wait();
    EXPECT_EQ(window->channelName->text, "JONAS");
}

}  // namespace
}  // namespace vorlan
