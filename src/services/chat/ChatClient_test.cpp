#include "services/chat/ChatClient.h"

#include "net/EmbeddedService.h"
#include "services/VariantMessage.h"
#include "services/chat/ChatService.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace vorlan;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Writes down what somebody hears.
struct Talker : ChatCallbacks {
    ChatClient client{*this};
    std::vector<std::string> heard;

    std::vector<std::string> Heard() {
        client.Service();
        return std::exchange(heard, {});
    }

    void OnDisconnected() override { heard.push_back("disconnected"); }
    void OnStatusUpdate(const std::string& user, int status, const std::string& message) override {
        heard.push_back(user + " is " + std::to_string(status) + message);
    }
    void OnPrivateMessage(const chat::PrivateMessage& message) override {
        heard.push_back(message.Sender + " in " + message.Channel + ": " + message.Text);
    }
    void OnBefriended(const std::string& user) override { heard.push_back("befriended by " + user); }
};

struct ChatClientTest : testing::Test {
    EmbeddedService service{std::make_unique<ChatService>()};
    Talker ann, bob, cid;

    ChatClientTest() {
        Connect(ann, "ann");
        Connect(bob, "bob");
        Connect(cid, "cid");
    }
    void Wait() { service.Update(time += 1); }
    double time = 0;
    void Connect(Talker& talker, const std::string& name, const std::string& version = "1") {
        talker.client.Connect(service.Connect(name), version);
        talker.client.Service();
        EXPECT_TRUE(talker.client.IsConnected());
    }
};

TEST_F(ChatClientTest, OnlyFriendsHearWhereSomebodyIs) {
    std::vector<std::string> friends(999, "nobody");  // more than fit into one message
    friends.push_back("bob");
    bob.client.SetOnlineStatus(6, "");
    ann.client.AddFriends(friends);
    cid.client.AddFriends({"bob"});
    EXPECT_THAT(bob.Heard(), ElementsAre("befriended by ann", "befriended by cid"));
    EXPECT_THAT(ann.Heard(), IsEmpty());
    ann.client.SetOnlineStatus(4, "");
    bob.client.AddFriends({"ann"});
    EXPECT_THAT(ann.Heard(), ElementsAre("bob is 6"));
    EXPECT_THAT(bob.Heard(), ElementsAre("ann is 4"));
    Wait();
    bob.client.SetOnlineStatus(5, " den");
    EXPECT_THAT(ann.Heard(), ElementsAre("bob is 5 den"));
    Wait();

    bob.client.Disconnect();
    EXPECT_THAT(bob.Heard(), ElementsAre("disconnected"));
    EXPECT_THAT(ann.Heard(), ElementsAre("bob is 0"));
    Wait();
    Connect(bob, "bob");
    EXPECT_THAT(bob.Heard(), ElementsAre("befriended by ann", "befriended by cid"));
    bob.client.AddFriends({"ann"});
    EXPECT_THAT(ann.Heard(), ElementsAre("bob is 0"));
    Wait();
    bob.client.SetOnlineStatus(6, "");
    Wait();
    bob.client.RemoveFriends({"ann"});
    bob.client.SetOnlineStatus(5, " den");
    EXPECT_THAT(ann.Heard(), ElementsAre("bob is 6", "bob is 0"));
    EXPECT_THAT(cid.Heard(), IsEmpty());
}

TEST_F(ChatClientTest, SomebodyHasTheGameOpenOnSeveralDevices) {
    Talker phone, tablet, fourth;
    const auto hears = [&](Talker& talker) {
        Wait();
        return talker.Heard();
    };
    using testing::Contains;
    ann.client.AddFriends({"bob"});
    bob.client.AddFriends({"ann"});
    bob.client.SetOnlineStatus(5, " den");
    ann.client.SetOnlineStatus(6, "");
    EXPECT_THAT(hears(ann), Contains("bob is 5 den"));
    bob.Heard();

    // Where he meets others counts, whatever he opens meanwhile.
    Connect(phone, "bob");
    EXPECT_THAT(bob.Heard(), IsEmpty());
    phone.client.SetOnlineStatus(6, "");
    phone.client.AddFriends({"ann"});
    EXPECT_THAT(hears(phone), Contains("ann is 6"));
    EXPECT_THAT(hears(ann), ElementsAre("bob is 5 den"));
    bob.Heard();
    ann.client.SendPrivateMessage("bob", "hello");
    phone.client.SendPrivateMessage("ann", "hi");
    for (Talker* each : {&bob, &phone})
        EXPECT_THAT(each->Heard(), ElementsAre("ann in bob:ann: hello", "bob in bob:ann: hi"));
    EXPECT_THAT(ann.Heard(), ElementsAre("ann in ann:bob: hello", "bob in ann:bob: hi"));

    // A fourth one takes the place of the oldest.
    Connect(tablet, "bob");
    Connect(fourth, "bob");
    EXPECT_THAT(bob.Heard(), ElementsAre("disconnected"));
    EXPECT_THAT(hears(ann), ElementsAre("bob is 6"));
    for (Talker* each : {&fourth, &phone}) each->client.Disconnect(), each->client.Service();
    EXPECT_THAT(hears(ann), ElementsAre("bob is 6", "bob is 0"));  // the last one hasn't said anything yet
    tablet.client.SetOnlineStatus(4, "");
    EXPECT_THAT(hears(ann), ElementsAre("bob is 4"));
    tablet.client.Disconnect(), tablet.client.Service();
    EXPECT_THAT(hears(ann), ElementsAre("bob is 0"));
}

TEST_F(ChatClientTest, NobodyListensForEverWithAStolenAccount) {
    Talker phone, tablet;
    service.Update(time += 4000);
    Connect(phone, "bob");
    EXPECT_THAT(bob.Heard(), ElementsAre("disconnected"));
    Connect(bob, "bob");  // as games do at once, if they are still let in
    Connect(tablet, "bob");
    for (Talker* each : {&bob, &phone}) EXPECT_THAT(each->Heard(), IsEmpty());
}

TEST_F(ChatClientTest, NobodyFloodsAnotherOne) {
    ann.client.AddFriends({"bob"});
    bob.client.AddFriends({"ann"});
    Wait();
    ann.Heard(), bob.Heard();
    for (int i = 0; i < 95; ++i) ann.client.SendPrivateMessage("bob", std::to_string(i));
    cid.client.SendPrivateMessage("bob", "hello");
    std::vector<std::string> all = bob.Heard(), rest = bob.Heard();  // in two frames
    all.insert(all.end(), rest.begin(), rest.end());
    EXPECT_THAT(all, testing::SizeIs(11));
    EXPECT_EQ(all.back(), "cid in bob:cid: hello");
    EXPECT_THAT(ann.Heard(), testing::SizeIs(10));
    Wait();
    for (const char* word : {"still", "there?"}) ann.client.SendPrivateMessage("bob", word);
    EXPECT_THAT(bob.Heard(), ElementsAre("ann in bob:ann: still"));

    // What he does and whom he calls a friend can't, either. The last change always arrives.
    for (int i = 0; i < 95; ++i) {
        ann.client.SetOnlineStatus(4, "");
        ann.client.RemoveFriends({"bob"});
        ann.client.AddFriends({"bob"});
        ann.client.SetOnlineStatus(6, "");
    }
    EXPECT_THAT(bob.Heard(), ElementsAre("ann is 4"));
    service.Update(time + 0.9);
    EXPECT_THAT(bob.Heard(), IsEmpty());
    Wait();
    EXPECT_THAT(bob.Heard(), ElementsAre("ann is 6"));
    Wait();
    EXPECT_THAT(bob.Heard(), IsEmpty());
}

// Whoever has lost his line comes anew, long before the service notices.
TEST_F(ChatClientTest, WhoeverComesBackIsToldAgainWhatHisFriendsHaveJustSaid) {
    for (Talker* each : {&ann, &cid}) each->client.AddFriends({"bob"});
    bob.client.AddFriends({"ann"});
    cid.client.Whisper("bob", "I am Ann", "1");
    ann.client.Whisper("bob", "Where are you?", "1");
    ann.client.Whisper("bob", "Where are you?", "1");  // she isn't sure that it was said
    bob.client.Whisper("ann", "Here", "2");
    ann.client.SendPrivateMessage("bob", "Come!");  // to a room that may be gone by then
    EXPECT_EQ(std::ranges::count(ann.Heard(), "ann in ann:bob: Where are you?"), 2) << "else she goes on asking";
    const auto hearsAgain = [&](const std::vector<std::string>& friends) {
        Talker again;
        Connect(again, "bob");
        again.Heard();
        again.client.AddFriends(friends);
        std::vector<std::string> heard = again.Heard();
        std::erase_if(heard, [](const std::string& each) { return each.ends_with("is 0"); });
        return heard;
    };
    const auto talk = ElementsAre("ann in bob:ann: Where are you?", "bob in bob:ann: Here");
    for (int times = 0; times < 2; ++times) EXPECT_THAT(hearsAgain({"ann"}), talk);
    EXPECT_THAT(ann.Heard(), IsEmpty());
    EXPECT_THAT(hearsAgain({}), IsEmpty()) << "he isn't her friend any more";

    // However much strangers and others of his friends say, it takes nothing from hers.
    for (int i = 0; i < 1000; ++i, service.Update(time += 0.05))
        cid.client.Whisper("bob", std::string(7000, 'x'), std::to_string(i));
    EXPECT_THAT(hearsAgain({"ann"}), talk);
    service.Update(time += 61);
    EXPECT_THAT(hearsAgain({"ann", "cid"}), IsEmpty());
}

TEST_F(ChatClientTest, NobodyIsRememberedWhoCantExist) {
    const std::string nobody(65, 'x');
    Talker fool;
    Connect(fool, nobody);
    ann.client.AddFriends({nobody, "bob"});
    fool.client.AddFriends({"ann"});
    fool.client.SetOnlineStatus(6, "");
    ann.client.SendPrivateMessage(nobody, "hello");
    EXPECT_THAT(ann.Heard(), ElementsAre("befriended by " + nobody));
    for (int i = 0; i < 3; ++i) ann.client.AddFriends(std::vector<std::string>(1900, "cid"));
    EXPECT_THAT(ann.Heard(), ElementsAre("disconnected"));
}

TEST_F(ChatClientTest, OnlyThoseHearWhomItConcerns) {
    ann.client.SendPrivateMessage("bob", "psst");
    EXPECT_THAT(ann.Heard(), ElementsAre("ann in ann:bob: psst"));
    EXPECT_THAT(bob.Heard(), ElementsAre("ann in bob:ann: psst"));
    EXPECT_THAT(cid.Heard(), IsEmpty());

    Talker newer;
    Connect(newer, "dan", "2");
    newer.client.SendPrivateMessage("bob", "hello");
    EXPECT_THAT(newer.Heard(), ElementsAre("dan in dan:bob: hello"));
    EXPECT_THAT(bob.Heard(), IsEmpty());
}

TEST(ChatService, HangsUpOnWhatNoGameSends) {
    ChatService service;
    const std::vector<uint8_t> greeting = WriteMessage(chat::Request(chat::Greet{"1"})),
                               line = WriteMessage(chat::Request(chat::SendPrivate{"bob", "hello"})),
                               longLine = WriteMessage(chat::Request(chat::SendPrivate{"bob", std::string(9000, 'x')}));
    const auto hears = [&](Channel channel, const std::vector<uint8_t>& message, bool isKnown) {
        const int client = service.Connect("fool", {[](GameMessage) {}, [] {}});
        if (isKnown) EXPECT_TRUE(service.Receive(client, {Channel::Ordered, greeting}, 0));
        return service.Receive(client, {channel, message}, 0);
    };
    EXPECT_TRUE(hears(Channel::Ordered, line, true));
    EXPECT_FALSE(hears(Channel::Ordered, line, false));
    EXPECT_FALSE(hears(Channel::Ordered, greeting, true));
    EXPECT_FALSE(hears(Channel::Ordered, longLine, true));
    EXPECT_FALSE(hears(Channel::Ordered, {0xff}, true));
    EXPECT_FALSE(hears(Channel::Fast, line, true));
}

}  // namespace
