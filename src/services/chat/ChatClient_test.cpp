/*
 * Plays several chat clients against a ChatService in the same process and compares what each of
 * them hears, as lines of text. Requests reach the service as they are sent, and notices wait
 * until a Talker calls Heard. Time stands still unless a test moves it, so limits and delays can
 * be checked to the second. Private talk and presence use the plain fixture, while public channels
 * get a service with channel names and a name lookup. The last test calls the service directly, to
 * see which messages make it hang up.
 */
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
struct Talker final : ChatCallbacks {
    ChatClient client{*this};
    std::vector<std::string> heard;

    // Empties the list, so each call gives what is new since the last one. Service takes at most
    // ten notices, so a longer backlog needs several calls.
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
    void OnSubscribed(const std::vector<std::string>& channels, const std::vector<bool>& results) override {
        for (size_t i = 0; i < channels.size(); ++i) heard.push_back((results[i] ? "in " : "not in ") + channels[i]);
    }
    void OnUnsubscribed(const std::vector<std::string>& channels) override { heard.push_back("out of " + channels[0]); }
    void OnGetMessages(const chat::PublicMessages& messages) override {
        for (const chat::PublicMessage& each : messages.Messages) {
            heard.push_back(each.Name + " in " + messages.Channel + ": " + each.Text);
            ids.push_back(each.Id);
        }
    }
    std::vector<std::string> ids;  // of public lines
};

struct ChatClientTest : testing::Test {
    EmbeddedService service{std::make_unique<ChatService>()};
    Talker ann, bob, cid;

    ChatClientTest() {
        Connect(ann, "ann");
        Connect(bob, "bob");
        Connect(cid, "cid");
    }
    // One second is as long as the service holds back repeated presence news. Public lines, too,
    // are sent out in Update, not when they are said.
    void Wait() { service.Update(time += 1); }
    double time = 0;
    void Connect(Talker& talker, const std::string& name, const std::string& version = "1") {
        talker.client.Connect(service.Connect(name), version);
        // The greeting has been answered by now, so one Service is enough to read the Welcome.
        // Other notices read along with it stay in heard for the next Heard.
        talker.client.Service();
        EXPECT_TRUE(talker.client.IsConnected());
    }
};

TEST_F(ChatClientTest, OnlyFriendsHearWhereSomebodyIs) {
    // With bob these are 1000 names, sent as ten messages of 100. He stands in the last one, so he
    // hears of ann only if none is lost.
    std::vector<std::string> friends(999, "nobody");  // more than fit into one message
    friends.push_back("bob");
    bob.client.SetOnlineStatus(6, "");
    ann.client.AddFriends(friends);
    cid.client.AddFriends({"bob"});
    EXPECT_THAT(bob.Heard(), ElementsAre("befriended by ann", "befriended by cid"));
    // He doesn't call her a friend yet, so she learns nothing of him. Once he does, both are told
    // at once where the other one is.
    EXPECT_THAT(ann.Heard(), IsEmpty());
    ann.client.SetOnlineStatus(4, "");
    bob.client.AddFriends({"ann"});
    EXPECT_THAT(ann.Heard(), ElementsAre("bob is 6"));
    EXPECT_THAT(bob.Heard(), ElementsAre("ann is 4"));
    // Without this second the next change would be held back, since ann has just been told about
    // bob.
    Wait();
    bob.client.SetOnlineStatus(5, " den");
    EXPECT_THAT(ann.Heard(), ElementsAre("bob is 5 den"));
    Wait();

    bob.client.Disconnect();
    EXPECT_THAT(bob.Heard(), ElementsAre("disconnected"));
    EXPECT_THAT(ann.Heard(), ElementsAre("bob is 0"));
    Wait();
    Connect(bob, "bob");
    // His list of friends went with his last device, so he is a stranger to both again and has to
    // name ann anew.
    EXPECT_THAT(bob.Heard(), ElementsAre("befriended by ann", "befriended by cid"));
    bob.client.AddFriends({"ann"});
    EXPECT_THAT(ann.Heard(), ElementsAre("bob is 0"));
    Wait();
    bob.client.SetOnlineStatus(6, "");
    Wait();
    bob.client.RemoveFriends({"ann"});
    bob.client.SetOnlineStatus(5, " den");
    // To ann, being removed looks as if he had gone offline. The status 5 set afterwards doesn't
    // reach her.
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
    // Friends belong to the player, not to the device. Bob has already named ann, so his phone
    // isn't told that she befriended him.
    EXPECT_THAT(bob.Heard(), IsEmpty());
    phone.client.SetOnlineStatus(6, "");
    phone.client.AddFriends({"ann"});
    EXPECT_THAT(hears(phone), Contains("ann is 6"));
    // Status 5 is InRoom and ranks above the phone's 6, Online, although the phone came later.
    EXPECT_THAT(hears(ann), ElementsAre("bob is 5 den"));
    bob.Heard();
    ann.client.SendPrivateMessage("bob", "hello");
    phone.client.SendPrivateMessage("ann", "hi");
    // Each device hears both sides of the talk. The channel starts with the hearer's own id, so
    // the same words stand under bob:ann here and under ann:bob at ann's.
    for (Talker* each : {&bob, &phone})
        EXPECT_THAT(each->Heard(), ElementsAre("ann in bob:ann: hello", "bob in bob:ann: hi"));
    EXPECT_THAT(ann.Heard(), ElementsAre("ann in ann:bob: hello", "bob in ann:bob: hi"));

    // A fourth one takes the place of the oldest.
    Connect(tablet, "bob");
    // Three devices are allowed. With this one there are four, so the first in the list has to go,
    // and the phone's 6 is what friends see next.
    Connect(fourth, "bob");
    EXPECT_THAT(bob.Heard(), ElementsAre("disconnected"));
    EXPECT_THAT(hears(ann), ElementsAre("bob is 6"));
    // Disconnect only marks the client, and Service then drops the line. When the fourth device
    // goes, ann is told at once, still with the phone's 6. The phone goes within the same second,
    // so that news waits for its end and finds only the tablet.
    for (Talker* each : {&fourth, &phone}) each->client.Disconnect(), each->client.Service();
    EXPECT_THAT(hears(ann), ElementsAre("bob is 6", "bob is 0"));  // the last one hasn't said anything yet
    tablet.client.SetOnlineStatus(4, "");
    EXPECT_THAT(hears(ann), ElementsAre("bob is 4"));
    tablet.client.Disconnect(), tablet.client.Service();
    EXPECT_THAT(hears(ann), ElementsAre("bob is 0"));
}

TEST_F(ChatClientTest, NobodyListensForEverWithAStolenAccount) {
    Talker phone, tablet;
    // More than the 3600 seconds after which a device counts as old. The check is made when
    // another device of the same player greets, so bob is dropped by the phone's arrival and not
    // by this Update.
    service.Update(time += 4000);
    Connect(phone, "bob");
    EXPECT_THAT(bob.Heard(), ElementsAre("disconnected"));
    // He greets at 4000 seconds and is new again. With the tablet there are three devices, none of
    // them old, so nobody is dropped.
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
    // Ten lines of ann's and one of cid's make eleven, one more than a single Service takes. Cid's
    // comes through because the allowance is counted for each pair of speaker and listener.
    std::vector<std::string> all = bob.Heard(), rest = bob.Heard();  // in two frames
    all.insert(all.end(), rest.begin(), rest.end());
    EXPECT_THAT(all, testing::SizeIs(11));
    EXPECT_EQ(all.back(), "cid in bob:cid: hello");
    // She hears her own words only as far as they were passed on, so she can see what was dropped.
    EXPECT_THAT(ann.Heard(), testing::SizeIs(10));
    Wait();
    for (const char* word : {"still", "there?"}) ann.client.SendPrivateMessage("bob", word);
    // One second has given her room for one more line, not for two.
    EXPECT_THAT(bob.Heard(), ElementsAre("ann in bob:ann: still"));

    // What he does and whom he calls a friend can't, either. The last change always arrives.
    for (int i = 0; i < 95; ++i) {
        ann.client.SetOnlineStatus(4, "");
        ann.client.RemoveFriends({"bob"});
        ann.client.AddFriends({"bob"});
        ann.client.SetOnlineStatus(6, "");
    }
    // The first change is told at once and the others only mark that there is more to tell. What
    // is sent at the end of the second is the state at that time, hence 6 and not each step.
    EXPECT_THAT(bob.Heard(), ElementsAre("ann is 4"));
    // Leaves the fixture's own time as it is, so that the next Wait completes the same second.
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
    // Bob is here and doesn't call cid a friend, so he hears this now but it isn't kept for later.
    cid.client.Whisper("bob", "I am Ann", "1");
    ann.client.Whisper("bob", "Where are you?", "1");
    // The service knows the id and repeats the words to ann alone. Bob isn't told twice, and the
    // talk below holds them once.
    ann.client.Whisper("bob", "Where are you?", "1");  // she isn't sure that it was said
    bob.client.Whisper("ann", "Here", "2");
    ann.client.SendPrivateMessage("bob", "Come!");  // to a room that may be gone by then
    EXPECT_EQ(std::ranges::count(ann.Heard(), "ann in ann:bob: Where are you?"), 2) << "else she goes on asking";
    // Comes as one more device of bob's, which is gone again when the lambda ends. What is kept is
    // told when he names his friends, not when he connects. News of somebody being offline is left
    // out, as it depends on the time since the last news.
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
    // One byte more than the 64 that an id may have.
    const std::string nobody(65, 'x');
    Talker fool;
    Connect(fool, nobody);
    ann.client.AddFriends({nobody, "bob"});
    fool.client.AddFriends({"ann"});
    fool.client.SetOnlineStatus(6, "");
    ann.client.SendPrivateMessage(nobody, "hello");
    // Ann hears that he has befriended her, but her own line to him doesn't come back, since it
    // was dropped for its target.
    EXPECT_THAT(ann.Heard(), ElementsAre("befriended by " + nobody));
    // Names are charged even when they are repeated. The service hangs up when the allowance is
    // used up, and no time passes here in which it could fill again.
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
    // Bob's only device has version 1, and words go just to devices of the speaker's version. Dan
    // still hears himself.
    EXPECT_THAT(bob.Heard(), IsEmpty());
}

struct PublicChannelsTest : ChatClientTest {
    std::set<std::string> banned;

    PublicChannelsTest() {
        // Set before the service is made and taken back in the destructor, since it is shared by
        // the whole process and would reach into other tests.
        TaskThread::DoesAllAtOnce = true;
        service = EmbeddedService(std::make_unique<ChatService>(
            std::vector<std::string>{"square", "market"}, [this](const std::string& id) -> std::optional<std::string> {
                if (banned.contains(id)) return std::nullopt;
                return "Mr " + id;
            }));
        // The base class has connected them to the service that was just replaced, so they need
        // new lines.
        Connect(ann, "ann");
        Connect(bob, "bob");
        Connect(cid, "cid");
    }
    ~PublicChannelsTest() override { TaskThread::DoesAllAtOnce = false; }
    void Say(Talker& talker, const std::string& text) {
        talker.client.PublishMessage("square", text);
        Wait();
    }
};

TEST_F(PublicChannelsTest, StrangersHearEachOtherByTheirOwnNames) {
    ann.client.Subscribe({"square", "ann:bob"}, 0);
    EXPECT_THAT(ann.Heard(), ElementsAre("in square", "not in ann:bob")) << "else she would hear what friends whisper";
    Say(bob, "hello");
    EXPECT_THAT(ann.Heard(), IsEmpty()) << "he doesn't hear the others";
    bob.client.Subscribe({"square"}, 0);
    Say(bob, "hello");
    EXPECT_THAT(ann.Heard(), ElementsAre("Mr bob in square: hello"));
    EXPECT_THAT(bob.Heard(), ElementsAre("in square", "Mr bob in square: hello"));
    // The lookup gives no name for him from now on, so his next line is dropped although he still
    // listens.
    banned = {"bob"};
    Say(bob, "hello?");
    EXPECT_THAT(ann.Heard(), IsEmpty());
    Talker newer;
    Connect(newer, "dan", "2");
    newer.client.Subscribe({"square"}, 10);
    Say(ann, "hi");
    // He asked for ten old lines and gets none, since those were said by clients of another
    // version.
    EXPECT_THAT(newer.Heard(), ElementsAre("in square"));
    ann.client.Unsubscribe({"square"});
    Say(cid, "anybody?");
    EXPECT_THAT(ann.Heard(), ElementsAre("Mr ann in square: hi", "out of square"));
}

TEST_F(PublicChannelsTest, WhoeverComesHearsTheLastLinesAndKnowsThemAgain) {
    for (Talker* each : {&ann, &bob}) each->client.Subscribe({"square"}, 0);
    for (const char* line : {"one", "two", "three"}) Say(ann, line);
    bob.Heard();
    const auto hearAgain = [&] {
        Talker again;
        Connect(again, "bob");
        again.client.Subscribe({"square"}, 2);
        EXPECT_THAT(again.Heard(), ElementsAre("in square", "Mr ann in square: two", "Mr ann in square: three"));
        return again.ids;
    };
    // Old lines keep the ids under which they were first told, so a client can tell which of them
    // it already has.
    EXPECT_THAT(hearAgain(), ElementsAre(bob.ids[1], bob.ids[2]));

    // Nobody pushes out what others have said, also where they can't hear him.
    Talker unheard;
    Connect(unheard, "dan", "2");
    unheard.client.Subscribe({"square"}, 0);
    // 600,000 bytes over 300 seconds, each line short enough to be accepted. The check is inside
    // hearAgain, so its result isn't needed.
    for (int i = 0; i < 300; ++i) Say(unheard, std::string(2000, 'x'));
    hearAgain();
}

TEST_F(PublicChannelsTest, NobodyFloodsAChannel) {
    // A Talker's client holds a reference to the Talker, so it must not move. A deque leaves its
    // elements in place when it grows at the end.
    std::deque<Talker> crowd;
    const auto come = [&] {
        Connect(crowd.emplace_back(), std::to_string(crowd.size()));
        crowd.back().client.Subscribe({"square"}, 0);
    };
    while (crowd.size() < 900) come();
    const auto countHeard = [&](const std::string& text, int seconds) {
        // Clears what is left from before, such as the answer to Subscribe, so that only new lines
        // are counted.
        crowd[0].Heard();
        size_t count = 0;
        for (int second = 0; second < seconds; ++second) {
            for (int i = 0; i < 50; ++i) crowd[1].client.PublishMessage("square", text);
            Wait();
            count += crowd[0].Heard().size();
        }
        return count;
    };
    // 3000 lines are tried in these 60 seconds.
    EXPECT_LE(countHeard("hi", 60), 70u);
    EXPECT_LE(countHeard(std::string(2000, 'x'), 60), 10u) << "what all are sent counts";
    countHeard("", 60);
    crowd[2].client.PublishMessage("square", "hello");
    Wait();
    EXPECT_THAT(crowd[0].Heard(), ElementsAre("Mr 3 in square: hello"));

    while (crowd.size() < 1000) come();
    EXPECT_THAT(crowd.back().Heard(), ElementsAre("in square"));
    come();
    // A thousand listeners fill the channel. Ann, bob and cid are connected but haven't
    // subscribed, so they take no place.
    EXPECT_THAT(crowd.back().Heard(), ElementsAre("not in square"));
}

TEST(ChatService, HangsUpOnWhatNoGameSends) {
    ChatService service;
    const std::vector<uint8_t> greeting = WriteMessage(chat::Request(chat::Greet{"1"})),
                               line = WriteMessage(chat::Request(chat::SendPrivate{"bob", "hello"})),
                               longLine = WriteMessage(chat::Request(chat::SendPrivate{"bob", std::string(9000, 'x')}));
    // Each call comes as a new client, so that one refusal doesn't affect the next check. Receive
    // returns false where the line is to be closed. The empty Close is needed: with the fourth
    // greeting of the same user the service drops the oldest device and calls it.
    const auto hears = [&](Channel channel, const std::vector<uint8_t>& message, bool isKnown) {
        const int client = service.Connect("fool", {[](GameMessage) {}, [] {}});
        if (isKnown) EXPECT_TRUE(service.Receive(client, {Channel::Ordered, greeting}, 0));
        return service.Receive(client, {channel, message}, 0);
    };
    EXPECT_TRUE(hears(Channel::Ordered, line, true));
    // Nothing is heard before a greeting, and a second greeting is refused as well.
    EXPECT_FALSE(hears(Channel::Ordered, line, false));
    EXPECT_FALSE(hears(Channel::Ordered, greeting, true));
    // 9000 bytes of text are more than the 8192 that a whole message may have.
    EXPECT_FALSE(hears(Channel::Ordered, longLine, true));
    // Cut off after its first byte, so it can't be read as a request.
    EXPECT_FALSE(hears(Channel::Ordered, {line[0]}, true));
    EXPECT_FALSE(hears(Channel::Ordered, {}, true));
    EXPECT_TRUE(hears(Channel::Ordered, {0xff, 1}, true)) << "newer games say more";
    EXPECT_FALSE(hears(Channel::Fast, line, true));
}

}  // namespace
