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
    void OnPrivateMessage(const std::string& sender, const std::string& message, const std::string& channel) override {
        heard.push_back(sender + " in " + channel + ": " + message);
    }
    void OnGetMessages(const std::string& channel, const std::vector<std::string>& senders,
        const std::vector<std::string>& messages) override {
        for (size_t i = 0; i < messages.size(); ++i) OnPrivateMessage(senders[i], messages[i], channel);
    }
};

struct ChatClientTest : testing::Test {
    EmbeddedService service{std::make_unique<ChatService>()};
    Talker ann, bob, cid;

    ChatClientTest() {
        Connect(ann, "ann");
        Connect(bob, "bob");
        Connect(cid, "cid");
    }
    void Connect(Talker& talker, const std::string& name, const std::string& version = "1") {
        talker.client.Connect(service.Connect(name), version);
        talker.client.Service();
        EXPECT_TRUE(talker.client.IsConnected());
    }
};

TEST_F(ChatClientTest, FriendsHearWhereSomebodyIs) {
    bob.client.SetOnlineStatus(6, "");
    std::vector<std::string> friends(999, "nobody");  // more than fit into one message
    friends.push_back("bob");
    ann.client.AddFriends(friends);
    EXPECT_EQ(ann.Heard().back(), "bob is 6");
    bob.client.SetOnlineStatus(5, " den");
    EXPECT_THAT(ann.Heard(), ElementsAre("bob is 5 den"));

    Talker back;  // bob on another device
    Connect(back, "bob");
    EXPECT_THAT(bob.Heard(), ElementsAre("disconnected"));
    EXPECT_THAT(ann.Heard(), ElementsAre("bob is 0"));
    ann.client.RemoveFriends({"bob"});
    back.client.SetOnlineStatus(6, "");
    EXPECT_THAT(ann.Heard(), IsEmpty());
    EXPECT_THAT(cid.Heard(), IsEmpty());
}

TEST_F(ChatClientTest, OnlyThoseHearWhomItConcerns) {
    ann.client.SendPrivateMessage("bob", "psst");
    EXPECT_THAT(ann.Heard(), ElementsAre("ann in ann:bob: psst"));
    EXPECT_THAT(bob.Heard(), ElementsAre("ann in bob:ann: psst"));
    EXPECT_THAT(cid.Heard(), IsEmpty());

    ann.client.Subscribe({"den"}, 0);
    cid.client.PublishMessage("den", "I'm not in there");
    for (int i = 0; i < 12; ++i) ann.client.PublishMessage("den", std::to_string(i));
    EXPECT_EQ(ann.Heard().size(), 12u);
    bob.client.Subscribe({"den"}, 11);  // hears what was said before
    const std::vector<std::string> before = bob.Heard();
    ASSERT_EQ(before.size(), 11u);
    EXPECT_EQ(before[0], "ann in den: 1");
    ann.client.Unsubscribe({"den"});
    bob.client.PublishMessage("den", "anybody?");
    EXPECT_THAT(ann.Heard(), IsEmpty());
    EXPECT_THAT(bob.Heard(), ElementsAre("bob in den: anybody?"));

    Talker newer;
    Connect(newer, "dan", "2");
    newer.client.SendPrivateMessage("bob", "hello");
    newer.client.Subscribe({"den"}, 9);
    EXPECT_THAT(newer.Heard(), ElementsAre("dan in dan:bob: hello"));
    EXPECT_THAT(bob.Heard(), IsEmpty());
}

TEST(ChatService, HangsUpOnWhatNoGameSends) {
    ChatService service;
    const std::vector<uint8_t> greeting = WriteMessage(chat::Request(chat::Greet{"1"})),
                               line = WriteMessage(chat::Request(chat::Publish{"den", "hello"})),
                               longLine = WriteMessage(chat::Request(chat::Publish{"den", std::string(9000, 'x')}));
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
