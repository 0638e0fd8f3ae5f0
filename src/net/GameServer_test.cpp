/*
 * Runs a real server with two workers and real clients over loopback in one process, and checks
 * what the clients hear and what the service has counted. Some functions of the C library are
 * defined anew, so that tests can shift the machine's clock, measure packets, count looks at the
 * network and give one name two addresses. A test mostly connects through the fixture, sends, and
 * waits in Hear or WaitFor, as the answers come from other threads. Raw ENet hosts and sockets
 * play the peers that don't behave like a game. The seal is tested apart, without a network.
 */
#include "net/GameServer.h"

#include "base/Log.h"
#include "net/GameNetwork.h"

#include <enet/enet.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <dlfcn.h>
#include <netdb.h>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <sys/time.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>
#include <thread>

using namespace vorlan;

static std::atomic<int> hoursAhead = 0;

// The machine's clock, which ENet would go by.
extern "C" int gettimeofday(timeval* time, void*) noexcept {
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    *time = {now.tv_sec + hoursAhead * 3600, now.tv_nsec / 1000};
    return 0;
}

// In bytes, without the heads of IP and UDP, over all sockets of the process that send this way.
static std::atomic<size_t> longestPacket = 0;

// What both ends and ENet itself send.
extern "C" ssize_t sendmsg(int socket, const msghdr* message, int flags) {
    size_t bytes = 0;
    // A packet may be gathered from several buffers, so its length is their sum.
    for (size_t i = 0; i < message->msg_iovlen; ++i) bytes += message->msg_iov[i].iov_len;
    longestPacket = std::max(longestPacket.load(), bytes);
    // Straight to the kernel, since a call of sendmsg would end up in this function again.
    return syscall(SYS_sendmsg, socket, message, flags);
}

static std::mutex listening;
static std::map<int, int> timesListened;  // by socket

extern "C" ssize_t recvmsg(int socket, msghdr* message, int flags) {
    {
        std::lock_guard lock(listening);
        // Counted before the call, so a look that finds nothing counts as well.
        ++timesListened[socket];
    }
    return syscall(SYS_recvmsg, socket, message, flags);
}

// This name has two addresses, and nobody is at the first.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* wanted, addrinfo** found) {
    // The next definition after this program's own, which is the C library's.
    static const auto ask = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!name || std::string_view(name) != "two.test") return ask(name, service, wanted, found);
    // Joins two answers into one chain with the dead address in front. Whoever has asked frees
    // both at once, as freeaddrinfo follows ai_next.
    ask("127.0.0.99", service, wanted, found);
    return ask("127.0.0.1", service, wanted, &(*found)->ai_next);
}

namespace {

// Steps of 4 leave each process the ports up to Port + 3: two for the fixture's workers, one for a
// second server and one for Frozen. For process 3001, 12004 % 12000 is 4, which gives 20004 to
// 20007. Processes whose numbers lie 3000 apart would share them.
const uint16_t Port = uint16_t(20000 + getpid() * 4 % 12000);  // tests run side by side
const ConnectionKey Key{1, 2, 3};

// Says everything back, with the name of who has said it.
struct Echo : GameService {
    // Both workers may call at once. Answers are sent under it too, which is possible because a
    // line only queues them.
    std::mutex Mutex;
    std::map<int, std::pair<std::string, Line>> Clients;
    bool IsLoud = false;  // everybody hears the answers
    int Heard = 0, Last = 0;

    int Connect(const std::string& userId, Line line) override {
        std::lock_guard lock(Mutex);
        // Numbers begin with 1 and only go up, so Last is whoever came last, even after others
        // have left.
        Clients[++Last] = {userId, std::move(line)};
        return Last;
    }
    void Disconnect(int client) override {
        std::lock_guard lock(Mutex);
        Clients.erase(client);
    }
    bool Receive(int client, const GameMessage& message, double) override {
        std::lock_guard lock(Mutex);
        const std::string& name = Clients.at(client).first;
        // False makes the server hang up, so an empty message serves as one that no game sends.
        if (message.bytes.empty()) return false;
        GameMessage answer{message.channel, {name.begin(), name.end()}};
        answer.bytes.insert(answer.bytes.end(), message.bytes.begin(), message.bytes.end());
        ++Heard;
        for (auto& [id, other] : Clients)
            if (IsLoud || id == client) other.second.Send(answer);
        return true;
    }
    bool Update(double, Share) override { return false; }
    size_t Count() {
        std::lock_guard lock(Mutex);
        return Clients.size();
    }
};

struct GameServerTest : testing::Test {
    // Members end from the last to the first: the network before the server, and the server before
    // the echo that it calls.
    LogCapture log;
    Echo echo;
    GameServer server{{.Address = "127.0.0.1", .Port = Port, .Workers = 2, .ConnectionsOfOneAddress = 3}, {{7, &echo}},
        [](std::string_view pass) -> std::optional<GameServer::Guest> {
            if (pass == "forged") return std::nullopt;
            // The name of the pass becomes the user's id, so clients of the same name share one
            // patience.
            return GameServer::Guest{std::string(pass), Key};
        }};
    GameNetwork network;

    std::unique_ptr<GameConnection> Connect(const std::string& pass, int worker = 0, uint32_t service = 7) {
        // The worker is simply added to the port, so 2 and 3 reach the further hosts that some
        // tests open.
        return network.Connect("127.0.0.1:" + std::to_string(Port + worker), service, {pass, Key});
    }

    template <class Condition>
    static bool WaitFor(Condition condition) {
        // Gives up after 20'000 naps of a millisecond, 20 s or a little more. The condition runs
        // on the test's own thread and may do work that has to go on meanwhile.
        for (int i = 0; i < 20000; ++i) {
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    static std::string Hear(GameConnection& connection) {
        std::optional<GameMessage> message;
        // Asks for a message before it looks at the state, so one that is there still counts on a
        // lost line. "nothing" means that the line was lost or that WaitFor gave up.
        WaitFor([&] {
            return (message = connection.Receive()) || connection.CurrentState() == GameConnection::State::Lost;
        });
        return message ? std::string(message->bytes.begin(), message->bytes.end()) : "nothing";
    }
};

TEST_F(GameServerTest, CarriesMessagesOfEachClientBothWays) {
    auto ann = Connect("ann:"), bob = Connect("bob:", 1);
    for (int i = 0; i < 100; ++i) {
        ann->Send({Channel::Ordered, {uint8_t('0' + i % 10)}});
        bob->Send({Channel::Fast, std::vector<uint8_t>(2000, 'x')});
    }
    // The digits show the order: a missing or swapped message would break the row.
    for (int i = 0; i < 100; ++i) ASSERT_EQ(Hear(*ann), "ann:" + std::to_string(i % 10));
    // Fast messages may get lost or overtake each other, so bob's are all alike and one of them is
    // enough.
    EXPECT_EQ(Hear(*bob), "bob:" + std::string(2000, 'x'));
    ann.reset();
    EXPECT_TRUE(WaitFor([&] { return echo.Count() == 1; }));
}

TEST_F(GameServerTest, SendsAwayWhoHasNoBusinessHere) {
    auto guest = Connect("guest:");
    EXPECT_EQ(Hear(*Connect("forged")), "nothing");
    EXPECT_EQ(Hear(*Connect("lost", 0, 8)), "nothing");
    auto stranger = network.Connect("127.0.0.1:" + std::to_string(Port), 7, {"guest:", ConnectionKey{9}});
    // The server lets the name in but can't open this message, as the seals at the two ends were
    // made from different keys.
    stranger->Send({Channel::Ordered, {1}});
    EXPECT_EQ(Hear(*stranger), "nothing");  // knows the name, but not the key
    auto fool = Connect("fool");
    fool->Send({Channel::Ordered, {}});
    EXPECT_EQ(Hear(*fool), "nothing");
    for (Channel channel : {Channel::Ordered, Channel::Fast}) {
        // A name for each channel, so that the second begins with a patience the first hasn't used
        // up. Each message is sound in itself; their number is what ends the line.
        auto chatterbox = Connect("chatterbox " + std::to_string(int(channel)));
        EXPECT_TRUE(WaitFor([&] {
            for (int i = 0; i < 20; ++i) chatterbox->Send({channel, {1}});
            while (chatterbox->Receive()) {}
            return chatterbox->CurrentState() == GameConnection::State::Lost;
        })) << int(channel);
    }
    // An address without a port has to give a lost connection, not an exception.
    EXPECT_EQ(Hear(*network.Connect("127.0.0.1", 7, {})), "nothing");
    guest->Send({Channel::Ordered, {'!'}});
    EXPECT_EQ(Hear(*guest), "guest:!");
}

TEST_F(GameServerTest, AdmitsNobodyAgainAndAgain) {
    const auto begun = std::chrono::steady_clock::now();
    int admitted = 0;
    for (int visit = 0; visit < 60; ++visit) {
        // One name, two workers in turn. If each had a patience of its own, more visits would
        // succeed than the upper bound below is meant to allow.
        auto pest = Connect("pest:", visit % 2);
        pest->Send({Channel::Ordered, {'!'}});
        admitted += Hear(*pest) == "pest:!";
    }
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - begun;
    EXPECT_GE(admitted, 15);
    // The bound grows by two visits a second: after 3 s it is 27.
    EXPECT_LE(admitted, 21 + 2 * passed.count());
}

TEST_F(GameServerTest, GivesNoAddressAllItsPlaces) {
    std::vector<std::unique_ptr<GameConnection>> crowd;
    for (int i = 0; i < 10; ++i) crowd.push_back(Connect("crowd"));
    EXPECT_TRUE(WaitFor([&] { return echo.Count() == 3; }));
    GameNetwork elsewhere("127.0.0.2");
    auto guest = elsewhere.Connect("127.0.0.1:" + std::to_string(Port), 7, {"guest:", Key});
    guest->Send({Channel::Ordered, {'!'}});
    EXPECT_EQ(Hear(*guest), "guest:!");
    // Just one more than before, so none of the other seven has slipped in meanwhile.
    EXPECT_EQ(echo.Count(), 4u);
    EXPECT_THAT(log.text, testing::HasSubstr("127.0.0.1 has all the connections that one address may have."));
}

// Whatever it is asked to do is too much for it.
struct Faulty : GameService {
    std::atomic<int> Disconnected = 0, Received = 0, Updated = 0;

    int Connect(const std::string&, Line) override { return 1; }
    void Disconnect(int) override { Fail(Disconnected); }
    bool Receive(int, const GameMessage&, double) override { Fail(Received); }
    bool Update(double, Share) override { Fail(Updated); }
    [[noreturn]] static void Fail(std::atomic<int>& count) {
        ++count;
        throw std::out_of_range("map::at");
    }
};

TEST_F(GameServerTest, AFaultOfAServiceEndsNothingElse) {
    Faulty faulty;
    // One worker serves both, so a fault that ended its thread would silence the echo too. It is
    // declared after faulty, which has to outlive it.
    const GameServer both({.Address = "127.0.0.1", .Port = uint16_t(Port + 2)}, {{1, &faulty}, {7, &echo}},
        [](std::string_view pass) { return GameServer::Guest{std::string(pass), Key}; });
    auto guest = Connect("guest:", 2), unlucky = Connect("unlucky", 2, 1);
    for (int i = 1; i <= 3; ++i) {
        unlucky->Send({Channel::Ordered, {'?'}});
        // One message at a time: the next can only arrive if the line has survived the fault
        // before.
        EXPECT_TRUE(WaitFor([&] { return faulty.Received == i; })) << "his line is still open";
    }
    unlucky.reset();
    EXPECT_TRUE(WaitFor([&] { return faulty.Disconnected == 1 && faulty.Updated > 0; }));
    guest->Send({Channel::Ordered, {'!'}});
    EXPECT_EQ(Hear(*guest), "guest:!");
    EXPECT_THAT(log.errors, testing::HasSubstr("map::at"));
}

// Asks for connections from ever new addresses, which never answer.
struct Phantoms {
    // Declared before Thread, which starts at once and counts here.
    std::atomic<int> Count = 0;
    std::jthread Thread{[this](const std::stop_token& stop) {
        const sockaddr_in server{.sin_family = AF_INET, .sin_port = htons(Port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        const std::vector<uint8_t> question = Question();
        for (uint32_t number = 0; !stop.stop_requested(); ++number) {
            const int phantom = socket(AF_INET, SOCK_DGRAM, 0);
            const sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(0x7f100000 + number % 0xfffff)}};
            bind(phantom, reinterpret_cast<const sockaddr*>(&address), sizeof address);
            sendto(phantom, question.data(), question.size(), 0, reinterpret_cast<const sockaddr*>(&server),
                sizeof server);
            close(phantom);
            ++Count;
            // A nap after every fifth keeps them below some 5000 a second.
            if (number % 5 == 4) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }};

    // As ENet asks it.
    static std::vector<uint8_t> Question() {
        // A plain socket takes the server's place and catches the request of a real ENet host,
        // whose bytes can then be sent from any address. The kernel chooses the port, and
        // getsockname tells which.
        const int ear = socket(AF_INET, SOCK_DGRAM, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        bind(ear, reinterpret_cast<const sockaddr*>(&address), sizeof address);
        socklen_t size = sizeof address;
        getsockname(ear, reinterpret_cast<sockaddr*>(&address), &size);
        ENetHost* host = enet_host_create(nullptr, 1, 2, 0, 0);
        const ENetAddress target{.host = address.sin_addr.s_addr, .port = ntohs(address.sin_port)};
        enet_host_connect(host, &target, 2, 7);
        enet_host_flush(host);
        std::vector<uint8_t> question(1000);
        question.resize(size_t(recv(ear, question.data(), question.size(), 0)));
        enet_host_destroy(host);
        close(ear);
        return question;
    }
};

TEST_F(GameServerTest, GivesPlacesToThoseWhoAnswer) {
    auto guest = Connect("guest:");
    guest->Send({Channel::Ordered, {'!'}});
    EXPECT_EQ(Hear(*guest), "guest:!");
    const Phantoms phantoms;
    // Nearly twice the 4095 peers that an ENet host can have, and more keep coming while the late
    // ones knock.
    ASSERT_TRUE(WaitFor([&] { return phantoms.Count > 8000; }));
    for (int i = 0; i < 5; ++i) {
        auto late = Connect("late:");
        late->Send({Channel::Ordered, {'?'}});
        EXPECT_EQ(Hear(*late), "late:?");
    }
    guest->Send({Channel::Ordered, {'!'}});
    EXPECT_EQ(Hear(*guest), "guest:!");
}

// A program that takes part until it freezes: as a server's guest, and as the server of a client.
struct Frozen {
    ENetHost* Host = nullptr;
    size_t Heard = 0;     // bytes
    bool HasPass = true;  // which it hasn't shown yet

    explicit Frozen(uint16_t port) {
        const ENetAddress address{ENET_HOST_ANY, port};
        Host = enet_host_create(&address, 8, 2, 0, 0);
    }
    ~Frozen() { enet_host_destroy(Host); }

    void VisitServer() {
        ENetAddress address{.host = ENET_HOST_ANY, .port = Port};
        enet_address_set_host(&address, "127.0.0.1");
        enet_host_connect(Host, &address, 2, 7);
    }
    void Work() {
        ENetEvent event;
        // Returns once a millisecond passes without an event. The program freezes when the test
        // stops calling this.
        while (enet_host_service(Host, &event, 1) > 0) {
            // The other's port tells the two roles apart: Port is the server that was visited,
            // anything else a client that has come here.
            const bool isGuest = event.peer->address.port == Port;
            const std::string says = isGuest ? "ghost" : std::string(sizeof(Challenge), 'x');
            // As a guest it answers the first packet, the server's challenge, with its pass, and
            // only once. As a server it greets a client with as many bytes as a challenge has.
            if (isGuest ? event.type == ENET_EVENT_TYPE_RECEIVE && std::exchange(HasPass, false)
                        : event.type == ENET_EVENT_TYPE_CONNECT)
                enet_peer_send(event.peer, 0, enet_packet_create(says.data(), says.size(), ENET_PACKET_FLAG_RELIABLE));
            if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
            Heard += event.packet->dataLength;
            enet_packet_destroy(event.packet);
        }
    }
};

// ENet's clock goes on by a second whenever the network and both workers have looked at it.
TEST_F(GameServerTest, BothEndsNoticeSoonThatTheOtherIsGone) {
    Frozen frozen(Port + 3);
    frozen.VisitServer();
    const auto client = Connect("guest", 3);
    ASSERT_TRUE(WaitFor([&] {
        frozen.Work();
        return echo.Count() == 1 && client->CurrentState() == GameConnection::State::Open;
    }));
    // Work isn't called any more, so late gets no answer at all, and client none to its message.
    const auto late = Connect("late", 3);
    client->Send({Channel::Ordered, {'?'}});
    const auto isLost = [](const auto& line) { return line->CurrentState() == GameConnection::State::Lost; };
    const enet_uint32 begun = enet_time_get();
    const auto seconds = [begun] { return (enet_time_get() - begun) / 1000.0; };
    const auto haveAllLooked = [] {
        std::lock_guard lock(listening);
        // Three sockets: the network's and one for each worker. Frozen has one too, but nobody
        // serves it now.
        return std::ranges::count_if(timesListened, [](const auto& each) { return each.second >= 4; }) == 3;
    };
    while (seconds() < 60 && !(echo.Count() == 0 && isLost(client) && isLost(late))) {
        // Goes on in small leaps and lets all three look in between, so both ends can ask again
        // and count the silence as they would in real time, only faster.
        enet_time_set(enet_time_get() + 950);
        {
            std::lock_guard lock(listening);
            timesListened.clear();
        }
        ASSERT_TRUE(WaitFor(haveAllLooked));
    }
    EXPECT_GE(seconds(), 9);
    EXPECT_LE(seconds(), 15);
}

TEST_F(GameServerTest, NobodySendsPacketsThatSomeLinesLose) {
    const std::string text(20'000, 'x');
    longestPacket = 0;
    auto ann = Connect("ann:");
    for (const Channel channel : {Channel::Ordered, Channel::Fast}) {
        ann->Send({channel, {text.begin(), text.end()}});
        EXPECT_EQ(Hear(*ann), "ann:" + text);
    }
    Frozen older(Port + 3);  // ENet by itself sends longer ones, and so do games that haven't been updated
    older.VisitServer();
    ASSERT_TRUE(WaitFor([&] { return older.Work(), echo.Count() == 2; }));
    // The raw guest came last, so Last is his number.
    echo.Clients.at(echo.Last).second.Send({Channel::Ordered, {text.begin(), text.end()}});
    EXPECT_TRUE(WaitFor([&] { return older.Work(), older.Heard >= text.size(); }));
    // The first peer of Host is its line to the server. The text isn't sealed, so the server can't
    // open it and hangs up.
    enet_peer_send(older.Host->peers, 0, enet_packet_create(text.data(), text.size(), ENET_PACKET_FLAG_RELIABLE));
    EXPECT_TRUE(WaitFor([&] { return older.Work(), echo.Count() == 1; })) << "he says what no game says";
    // Everything in this process is measured, the older program's packets too. IP takes 20 bytes
    // and UDP 8, which leaves 972 for ENet.
    EXPECT_GT(longestPacket, 900);
    EXPECT_LE(longestPacket + 28, 1000) << "with the heads of IP and UDP";
}

TEST_F(GameServerTest, IsFoundWhenTheFirstAddressOfItsNameIsDead) {
    const auto begun = std::chrono::steady_clock::now();
    for (int visit = 0; visit < 2; ++visit) {
        auto guest = network.Connect("two.test:" + std::to_string(Port), 7, {"guest:", Key});
        guest->Send({Channel::Ordered, {'!'}});
        EXPECT_EQ(Hear(*guest), "guest:!");
    }
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(7)) << "as long as it waits for an answer";
}

TEST_F(GameServerTest, AnswersFromTheAddressThatWasAskedUntilItEnds) {
    const auto begun = std::chrono::steady_clock::now();
    for (const std::string address : {"127.0.0.1:", "127.0.0.2:"}) {
        std::optional<GameServer> everywhere;
        // Without an address it listens on all of them, so the one to answer from has to follow
        // from the one that was asked.
        everywhere.emplace(GameServer::Settings{.Port = uint16_t(Port + 2)},
            std::map<uint32_t, GameService*>{{7, &echo}},
            [](std::string_view pass) { return GameServer::Guest{std::string(pass), Key}; });
        auto guest = network.Connect(address + std::to_string(Port + 2), 7, {"guest:", Key});
        guest->Send({Channel::Ordered, {'!'}});
        EXPECT_EQ(Hear(*guest), "guest:!") << address;
        // The second round opens the same port, so the first server must have let go of it by the
        // end of this line.
        everywhere.reset();
        EXPECT_EQ(Hear(*guest), "nothing");
    }
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(7)) << "before silence tells them";
}

TEST_F(GameServerTest, KeepsItsGuestsWhenSomebodySetsTheMachinesClock) {
    auto guest = Connect("guest:");
    // Leaps of one hour forward, two back and one forward. A worker waits 20 ms at most for a
    // packet, so the nap leaves time for several looks after each.
    for (int hours : {0, 1, -1, 0}) {
        hoursAhead = hours;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        guest->Send({Channel::Ordered, {'!'}});
        ASSERT_EQ(Hear(*guest), "guest:!") << hours;
    }
}

TEST_F(GameServerTest, HangsUpOnWhoeverFillsTheLinesOfOthers) {
    // Set before anybody connects, so no worker reads it at the same time.
    echo.IsLoud = true;
    auto flood = Connect("flood"), guest = Connect("guest:"), other = Connect("other:", 1);
    ASSERT_TRUE(WaitFor([&] { return echo.Count() == 3; }));
    EXPECT_TRUE(WaitFor([&] {
        // With "flood" in front, 50'005 bytes go to each of guest and other, so the message is
        // charged with 100'010. The other one sits at the second worker but counts all the same,
        // as the echo writes to it on the first one's thread.
        flood->Send({Channel::Ordered, std::vector<uint8_t>(50'000)});
        for (const auto* each : {&flood, &guest, &other})
            while ((*each)->Receive()) {}
        return flood->CurrentState() == GameConnection::State::Lost;
    }));
    EXPECT_LT(echo.Heard, 200);
    EXPECT_TRUE(WaitFor([&] { return echo.Count() == 2; }));
}

TEST(PacketSeal, RefusesWhatWasChangedOrSentAgain) {
    const Challenge challenge = PacketSeal::NewChallenge();
    PacketSeal client(Key, challenge, PacketSeal::End::Client), server(Key, challenge, PacketSeal::End::Server);
    const std::vector<uint8_t> first = client.Close({Channel::Ordered, {1}}),
                               second = client.Close({Channel::Ordered, {2}});
    std::vector<uint8_t> changed = first;
    changed.back() ^= 1;
    // These refusals must leave the server's seal as it was: first still opens afterwards.
    EXPECT_FALSE(server.Open(Channel::Ordered, changed));
    EXPECT_FALSE(server.Open(Channel::Ordered, second));  // out of order
    EXPECT_FALSE(server.Open(Channel::Fast, first));
    EXPECT_FALSE(client.Open(Channel::Ordered, first));  // sent back
    // A seal from another challenge refuses it, so a message taken from one connection is of no
    // use on the next.
    EXPECT_FALSE(PacketSeal(Key, PacketSeal::NewChallenge(), PacketSeal::End::Server).Open(Channel::Ordered, first));
    EXPECT_EQ(server.Open(Channel::Ordered, first), std::vector<uint8_t>{1});
    EXPECT_FALSE(server.Open(Channel::Ordered, first));

    std::vector<std::vector<uint8_t>> fast;
    for (uint8_t i = 0; i < 100; ++i) fast.push_back(client.Close({Channel::Fast, {i}}));
    // Fast messages open in any order, but once. After 99, number 40 still opens at 59 behind,
    // while 2 is refused at 97 behind although it was never opened.
    for (int i : {3, 1, 99, 40}) {
        EXPECT_TRUE(server.Open(Channel::Fast, fast[size_t(i)])) << i;
        EXPECT_FALSE(server.Open(Channel::Fast, fast[size_t(i)])) << i;
    }
    EXPECT_FALSE(server.Open(Channel::Fast, fast[2]));  // so late that nobody remembers
}

}  // namespace
