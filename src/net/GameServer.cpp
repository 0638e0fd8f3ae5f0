/*
 * Carries sealed messages between ENet clients and services. In one turn a worker takes in what
 * has arrived, lets the services take a step, seals and sends what they have queued, and drops
 * whoever has to go. A client passes from Welcome, which sends a challenge, through Admit, which
 * takes its pass and makes its seal, to Receive. ENet and the table of clients belong to the
 * worker's thread; services write to a client through a queue and a flag under its mutex. The
 * patience with a player is shared by all workers.
 */
#include "net/GameServer.h"

#include "base/EraseGradually.h"
#include "base/Log.h"
#include "base/Outlive.h"
#include "net/EnetHost.h"
#include "net/Patience.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <mutex>
#include <numeric>
#include <thread>
#include <utility>

namespace vorlan {
namespace {

using SteadyTime = std::chrono::steady_clock::time_point;

constexpr int MillisecondsBetweenLooksAtMatches = 1;
constexpr int MillisecondsBetweenLooksAtClients = 20;  // what they send is heard at once
constexpr double SecondsToShowPass = 5;
constexpr size_t MaxPassBytes = 1024;
constexpr size_t MaxClients = ENET_PROTOCOL_MAXIMUM_PEER_ID;

// Whose message a service takes in on this thread, and what others have been sent meanwhile: that is his doing.
thread_local const void* speaker = nullptr;
thread_local size_t heardBytes = 0;

std::string AddressOf(const ENetPeer& peer) {
    char text[64] = "?";
    enet_address_get_host_ip(&peer.address, text, sizeof(text));
    return text;
}

// How long fast messages wait to be sent. They fall due at any time while a worker looks around, and one worker may
// prepare what another one sends, so the time of two looks is counted for each.
class Delays {
public:
    // A wait of 0.0011 s falls into slot 4, as 0.0011 / 0.00025 is 4.4. From 0.09975 s on,
    // everything shares the last slot, 399.
    void Add(double seconds, int messages) {
        counts[std::min(size_t(seconds / SlotSeconds), counts.size() - 1)] += messages;
    }
    void AddTo(std::vector<int64_t>& sum) const {
        sum.resize(counts.size());
        for (size_t i = 0; i < counts.size(); ++i) sum[i] += counts[i];
    }
    // Walks down from the slowest slot until it has passed more than a hundredth of all messages,
    // and returns the upper edge of the slot it has come to. Of 1000 messages the eleventh slowest
    // decides: if it lies in slot 4, the result is 5 * 0.00025 = 0.00125 s. Without messages the
    // walk ends at slot 0 and gives 0.00025.
    static double Percentile99(const std::vector<int64_t>& sum) {
        int64_t rest = std::accumulate(sum.begin(), sum.end(), int64_t(0)) / 100;
        size_t slot = sum.size();
        while (slot > 0 && rest >= 0) rest -= sum[--slot];
        return double(slot + 1) * SlotSeconds;
    }

private:
    static constexpr double SlotSeconds = 0.00025;
    // Atomic, since other threads sum them up while the worker counts.
    std::array<std::atomic<int64_t>, 400> counts{};
};

}  // namespace

// The patience with each player, whose lines may lead to several workers.
class GameServer::Patiences {
public:
    struct Entry {
        std::mutex Mutex;
        vorlan::Patience Patience;
    };
    std::shared_ptr<Entry> Find(const std::string& userId, double now) {
        const std::lock_guard lock(mutex);
        // Under the mutex, a use count of 1 means that the map alone holds the entry, so its
        // Patience can be read without its own lock. An entry that a client still holds must stay,
        // or the player's next line would be judged by a fresh one.
        EraseGradually(entries, next,
            [now](const auto& each) { return each.second.use_count() == 1 && each.second->Patience.IsRested(now); });
        std::shared_ptr<Entry>& entry = entries[userId];
        if (!entry) entry = std::make_shared<Entry>();
        return entry;
    }

private:
    std::mutex mutex;
    std::map<std::string, std::shared_ptr<Entry>> entries;
    std::map<std::string, std::shared_ptr<Entry>>::iterator next = entries.end();  // to be forgotten
};

// A port, the clients that have come to it, and the thread that serves them. Each worker calls all
// services, so these must bear calls from several threads at once.
class GameServer::Worker {
public:
    Delays delays;

    Worker(const Settings& settings, int number, const std::map<uint32_t, GameService*>& itsServices,
        const Doorkeeper& itsDoorkeeper, Patiences& itsPatiences, SteadyTime itsStart)
        : host(settings.Address, uint16_t(settings.Port + number), MaxClients),
          services(itsServices),
          doorkeeper(itsDoorkeeper),
          patiences(itsPatiences),
          start(itsStart),
          connectionsOfOneAddress(settings.ConnectionsOfOneAddress),
          share{number, settings.Workers} {
        host.LimitConnectionsOfOneAddress(size_t(settings.ConnectionsOfOneAddress));
    }

    void Start() {
        thread = std::jthread([this](const std::stop_token& stop) {
            while (!stop.stop_requested()) Work();
            // The jthread's destructor asks for the stop and waits, so this still runs on the
            // thread that has used the host.
            host.HangUp();
        });
    }

    // Of its thread alone, whatever else the machine has done meanwhile.
    double ComputedSeconds() {
        clockid_t clock{};
        timespec time{};
        if (pthread_getcpuclockid(thread.native_handle(), &clock) == 0) clock_gettime(clock, &time);
        return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
    }

private:
    // A client as this worker sees it. Services may write to it from any thread.
    struct Client {
        ENetPeer* Peer = nullptr;
        GameService* Service = nullptr;
        double ConnectedTime = 0;
        Challenge TheChallenge{};
        std::optional<PacketSeal> Seal;              // once it has shown its pass
        int Id = 0;                                  // with the service
        // Admit sets it before Seal, so it is there whenever Seal is.
        std::shared_ptr<Patiences::Entry> Patience;  // with its player

        // Not held while a service is called, so a service may write to its lines under a lock of
        // its own.
        std::mutex Mutex;  // for what follows
        std::vector<GameMessage> Outgoing;
        bool IsClosed = false;  // by the service
    };

    double Now() const { return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(); }

    void Work() {
        // The start of the turn before. If that was at 5.000 s and this turn's Flush is done at
        // 5.0014 s, the fast messages sent now are counted with 1.4 ms.
        const double lookedBefore = std::exchange(lookedAt, Now());
        host.Service(isHurried ? MillisecondsBetweenLooksAtMatches : MillisecondsBetweenLooksAtClients,
            [this](const ENetEvent& event) { Outlive("A client's message", [&] { Handle(event); }); });
        isHurried = false;
        for (auto& [number, service] : services)
            Outlive("A service's step", [&] { isHurried |= service->Update(Now(), share); });
        fastMessages = 0;
        // Drop takes entries out of clients, so the loop only notes who has to go.
        std::vector<ENetPeer*> unwanted;
        for (auto& [peer, client] : clients)
            if (!Send(*client)) unwanted.push_back(peer);
        for (ENetPeer* peer : unwanted) Drop(peer);
        host.Flush();
        delays.Add(Now() - lookedBefore, fastMessages);
    }

    // False when the client has to go.
    bool Send(Client& client) {
        // Nothing can be queued yet, as the service gets its line only in Admit.
        if (!client.Seal) return Now() < client.ConnectedTime + SecondsToShowPass;
        std::lock_guard lock(client.Mutex);
        for (const GameMessage& message : client.Outgoing) {
            EnetHost::Send(client.Peer, message.channel, client.Seal->Close(message));
            fastMessages += message.channel == Channel::Fast;
        }
        client.Outgoing.clear();
        // Asked after the queue is emptied, so what was written before the close still goes out.
        return !client.IsClosed;
    }

    void Handle(const ENetEvent& event) {
        switch (event.type) {
            case ENET_EVENT_TYPE_CONNECT:
                return Welcome(event.peer, event.data);
            case ENET_EVENT_TYPE_DISCONNECT:
                return Forget(event.peer);
            case ENET_EVENT_TYPE_RECEIVE: {
                const std::unique_ptr<ENetPacket, decltype(&enet_packet_destroy)> packet(
                    event.packet, enet_packet_destroy);
                auto found = clients.find(event.peer);
                const std::span<const uint8_t> bytes(event.packet->data, event.packet->dataLength);
                if (found != clients.end() && !Receive(*found->second, Channel(event.channelID), bytes)) {
                    LogWarning("{0} sent what no game sends and was hung up on.", AddressOf(*event.peer));
                    Drop(event.peer);
                }
                return;
            }
            default:
                return;
        }
    }

    // The client names its service in the data of ENet's connection request, so a wrong number is
    // turned away before there is a challenge or an entry.
    void Welcome(ENetPeer* peer, uint32_t wanted) {
        auto service = services.find(wanted);
        if (service == services.end()) return enet_peer_disconnect(peer, 0);
        EnetHost::KeepPace(peer);
        EnetHost::SetAnswered(peer, false);
        auto client = std::make_shared<Client>();
        client->Peer = peer;
        client->Service = service->second;
        client->ConnectedTime = Now();
        client->TheChallenge = PacketSeal::NewChallenge();
        EnetHost::Send(peer, Channel::Ordered, client->TheChallenge);
        clients[peer] = std::move(client);
        const auto isNeighbour = [&](const auto& each) { return each.first->address.host == peer->address.host; };
        // The new client is counted already: with a limit of 3 the warning comes as the third
        // arrives.
        if (std::ranges::count_if(clients, isNeighbour) == connectionsOfOneAddress)
            LogWarning("{0} has all the connections that one address may have.", AddressOf(*peer));
    }

    template <class Question>
    static bool HasPatience(Client& client, Question question) {
        const std::lock_guard lock(client.Patience->Mutex);
        return question(client.Patience->Patience);
    }

    bool Receive(Client& client, Channel channel, std::span<const uint8_t> bytes) {
        // A fast message may overtake the pass and is let go by; an ordered one is taken for the
        // pass itself.
        if (!client.Seal) return channel == Channel::Fast || Admit(client, bytes);
        // Asked before the message is opened, so that those which don't open count as well.
        if (!HasPatience(client, [&](Patience& with) { return with.Hears(channel, Now()); })) return false;
        std::optional<std::vector<uint8_t>> message = client.Seal->Open(channel, bytes);
        if (!message) return channel == Channel::Fast;  // fast ones may come twice
        speaker = &client;
        // Lines add to it during the services' steps too, so it starts anew for each message.
        heardBytes = 0;
        const bool isSound = client.Service->Receive(client.Id, {channel, std::move(*message)}, Now());
        speaker = nullptr;
        // He is charged with what he has sent or what others got for it, whichever is more. If one
        // message makes the service send 50'005 bytes to each of two others, that is 100'010.
        const size_t heard = std::max(heardBytes, bytes.size());
        return isSound && HasPatience(client, [&](Patience& with) { return with.Bears(heard, Now()); });
    }

    bool Admit(Client& client, std::span<const uint8_t> pass) {
        if (pass.size() > MaxPassBytes) return false;
        const std::string_view name(reinterpret_cast<const char*>(pass.data()), pass.size());
        // Workers ask on their own threads, so the doorkeeper must bear calls from several at
        // once.
        const std::optional<Guest> guest = doorkeeper(name);
        if (!guest) return false;
        client.Patience = patiences.Find(guest->UserId, Now());
        if (!HasPatience(client, [&](Patience& with) { return with.Admits(Now()); })) return false;
        // The name alone has led here. Whether the client has the same key shows in Receive, when
        // its next message is opened.
        client.Seal.emplace(guest->Key, client.TheChallenge, PacketSeal::End::Server);
        EnetHost::SetAnswered(client.Peer, true);
        // Weak, since a service may keep its line longer than the client stays; what it writes
        // then goes nowhere.
        const std::weak_ptr<Client> line = clients.at(client.Peer);
        client.Id = client.Service->Connect(guest->UserId, {[line](GameMessage message) {
                                                                auto open = line.lock();
                                                                if (!open) return;
                                                                if (speaker != open.get())
                                                                    heardBytes += message.bytes.size();
                                                                std::lock_guard lock(open->Mutex);
                                                                open->Outgoing.push_back(std::move(message));
                                                            },
                                                               [line] {
                                                                   auto open = line.lock();
                                                                   if (!open) return;
                                                                   std::lock_guard lock(open->Mutex);
                                                                   // Only noted: the worker's thread hangs up, in its
                                                                   // next turn.
                                                                   open->IsClosed = true;
                                                               }});
        return true;
    }

    // ENet sends what is queued before it disconnects, but the service hears of the leave now.
    // When ENet reports the end later, Forget finds no entry and does nothing.
    void Drop(ENetPeer* peer) {
        enet_peer_disconnect_later(peer, 0);
        Forget(peer);
    }

    void Forget(ENetPeer* peer) {
        // Taken out first, so the entry is gone even if the service throws. Without a seal the
        // service was never told of the client.
        auto client = clients.extract(peer);
        if (client && client.mapped()->Seal)
            Outlive("A client's leave", [&] { client.mapped()->Service->Disconnect(client.mapped()->Id); });
    }

    EnetHost host;
    const std::map<uint32_t, GameService*> services;
    const Doorkeeper doorkeeper;
    Patiences& patiences;
    const SteadyTime start;
    const int connectionsOfOneAddress;
    const GameService::Share share;
    std::map<ENetPeer*, std::shared_ptr<Client>> clients;
    double lookedAt = 0;
    bool isHurried = false;  // by a service
    int fastMessages = 0;    // sent since then
    std::jthread thread;     // the last member, so that it ends first
};

GameServer::GameServer(Settings settings, std::map<uint32_t, GameService*> services, Doorkeeper doorkeeper)
    : patiences(std::make_unique<Patiences>()) {
    // One start for all, because their times meet in the shared patiences.
    const SteadyTime start = std::chrono::steady_clock::now();
    for (int i = 0; i < settings.Workers; ++i)
        workers.push_back(std::make_unique<Worker>(settings, i, services, doorkeeper, *patiences, start));
    // Only after all ports are open: if one can't be, the constructor throws before any thread
    // runs.
    for (auto& worker : workers) worker->Start();
}

// Worker and Patiences are complete types only here. The workers are declared last and so end
// first, while the patiences they refer to still exist.
GameServer::~GameServer() = default;

std::vector<int64_t> GameServer::FastMessages() const {
    std::vector<int64_t> byDelay;
    for (const auto& worker : workers) worker->delays.AddTo(byDelay);
    return byDelay;
}

double GameServer::Delay99() const { return Delays::Percentile99(FastMessages()); }

double GameServer::CostOfMessage() const {
    const std::vector<int64_t> messages = FastMessages();
    double seconds = 0;
    for (const auto& worker : workers) seconds += worker->ComputedSeconds();
    // All computing is put down to the fast messages, even the services' steps. The 1 prevents a
    // division by zero.
    return seconds / double(std::max(int64_t(1), std::accumulate(messages.begin(), messages.end(), int64_t(0))));
}

}  // namespace vorlan
