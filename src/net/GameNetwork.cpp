/*
 * Carries sealed game messages over ENet on a thread apart from the game's. Connect makes a
 * LinkState that the game's Link and the thread's Carrier share, and a passing thread looks up the
 * address before it hands the state over through NewLinks. From then on Link fills Outgoing and
 * empties Incoming under the state's mutex, while the Carrier sends, waits for the socket or the
 * bell, and handles what ENet reports. ENet itself is touched by the network's thread alone once
 * that runs, so Link only leaves marks and rings.
 */
#include "net/GameNetwork.h"

#include "net/Bell.h"
#include "net/EnetHost.h"
#include "net/LineTrouble.h"
#include "net/Route.h"

#include <algorithm>
#include <chrono>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>
#include <vector>

namespace vorlan {
namespace {

constexpr size_t MaxConnections = 1024;
constexpr int LongestRest = 30;  // ms; ENet may have to say something again
// With three addresses that stay silent, the second is asked after about 500 ms and the third
// after 1000, while the first may still answer.
constexpr std::chrono::milliseconds TimeBetweenTries{500};

// One connection as both threads see it. The game's thread fills `Outgoing`, the other one empties it.
struct LinkState {
    // Filled by the thread that looks up the name, before the link goes into NewLinks, and then
    // used by the network's thread alone. So it needs no lock.
    std::vector<ENetAddress> Untried;  // of the server's addresses; some may lead nowhere
    uint32_t Service = 0;
    GameNetwork::Pass Pass;

    std::mutex Mutex;  // for what follows
    std::deque<GameMessage> Outgoing, Incoming;
    GameConnection::State State = GameConnection::State::Connecting;
    bool IsCutOff = false;
    bool IsAbandoned = false;  // by the game

    // Of the network's thread alone.
    std::vector<ENetPeer*> Asked;  // until one of them answers
    std::chrono::steady_clock::time_point LastTry;
    ENetPeer* Peer = nullptr;  // who has
    Route Way;
    std::optional<PacketSeal> Seal;
};

}  // namespace

struct GameNetwork::Shared {
    Bell SomethingToDo;
    std::mutex Mutex;  // for what follows
    std::vector<std::shared_ptr<LinkState>> NewLinks;
    bool IsEnding = false;
    std::jthread Thread;
};

class GameNetwork::Link : public GameConnection {
public:
    Link(std::shared_ptr<Shared> itsNetwork, std::shared_ptr<LinkState> itsState)
        : network(std::move(itsNetwork)), state(std::move(itsState)) {}
    ~Link() override {
        std::lock_guard lock(state->Mutex);
        // Only a mark, since ENet belongs to the other thread. Carrier::Send sees it, sends what
        // can still be sent, and hangs up.
        state->IsAbandoned = true;
        network->SomethingToDo.Ring();
    }
    State CurrentState() const override {
        std::lock_guard lock(state->Mutex);
        return state->Incoming.empty() ? state->State : State::Open;  // what came before the end is still to be read
    }
    bool IsCutOff() const override {
        std::lock_guard lock(state->Mutex);
        return state->IsCutOff;
    }
    void Send(GameMessage message) override {
        std::lock_guard lock(state->Mutex);
        // Before the line is open, messages wait in Outgoing for the seal. After its loss nobody
        // would fetch them.
        if (state->State == State::Lost) return;
        state->Outgoing.push_back(std::move(message));
        network->SomethingToDo.Ring();
    }
    std::optional<GameMessage> Receive() override {
        std::lock_guard lock(state->Mutex);
        if (state->Incoming.empty()) return std::nullopt;
        GameMessage message = std::move(state->Incoming.front());
        state->Incoming.pop_front();
        return message;
    }

private:
    std::shared_ptr<Shared> network;
    std::shared_ptr<LinkState> state;
};

namespace {

// What the network's thread does.
class Carrier {
public:
    explicit Carrier(const std::string& localAddress) : host(localAddress, 0, MaxConnections) {}

    void Take(std::vector<std::shared_ptr<LinkState>> newLinks) {
        for (auto& link : newLinks) {
            // A name without addresses is lost right here. It doesn't count as unanswered, so
            // IsCutOff stays false.
            if (!TryNext(*link)) Lose(*link);
            links.push_back(std::move(link));
        }
    }

    void Work(Bell& somethingToDo) {
        // Sending and flushing come before the rest, or new messages would lie here for up to 30
        // ms more.
        std::erase_if(links, [this](const auto& link) { return !Send(*link); });
        host.Flush();
        somethingToDo.Wait(host.Socket(), LongestRest);
        // Doesn't wait by itself, because the bell couldn't wake it there.
        host.Service(0, [this](const ENetEvent& event) { Handle(event); });
        const auto now = std::chrono::steady_clock::now();
        for (const auto& link : links) {
            if (link->Peer && EnetHost::IsSilent(*link->Peer)) Doubt(*link);
            if (!link->Untried.empty() && now >= link->LastTry + TimeBetweenTries) TryNext(*link);
        }
    }

private:
    // False when nobody is left who may answer. Those before still may.
    bool TryNext(LinkState& link) {
        link.LastTry = std::chrono::steady_clock::now();
        if (link.Untried.empty()) return !link.Asked.empty();
        ENetPeer* peer = host.Connect(link.Untried.front(), link.Service);
        link.Untried.erase(link.Untried.begin());
        // ENet has no free place for the call. Each round takes one address away, so this comes to
        // an end.
        if (!peer) return TryNext(link);
        // This is how Handle finds the link of an event. It has to be cleared before the link is
        // dropped.
        peer->data = &link;
        link.Asked.push_back(peer);
        return true;
    }

    static void Choose(LinkState& link, ENetPeer* peer) {
        link.Peer = peer;
        link.Way = RouteTo(*peer);
        link.Untried.clear();
        // The chosen peer must leave the list first, or it would be hung up on together with the
        // others.
        std::erase(link.Asked, peer);
        HangUpOnAsked(link);
    }

    static void HangUpOnAsked(LinkState& link) {
        for (ENetPeer* peer : std::exchange(link.Asked, {})) {
            // Whatever these peers still report then finds no link, and can't disturb the one that
            // was chosen.
            peer->data = nullptr;
            enet_peer_disconnect(peer, 0);
        }
    }

    static Route RouteTo(const ENetPeer& peer) {
        char address[INET_ADDRSTRLEN] = "";
        enet_address_get_host_ip(&peer.address, address, sizeof address);
        return Route::To(address);
    }

    // What is silent may speak again, unless the device has gone elsewhere.
    void Doubt(LinkState& link) {
        // Counts each round in which the silence lasts, not each silence.
        ++LineTrouble::Count;
        if (!link.Way.IsOver()) return;
        // ENet reports nothing after a reset, so the link has to be marked as lost here.
        enet_peer_reset(link.Peer);
        Lose(link);
    }

    void Lose(LinkState& link, bool isUnanswered = false) {
        ++LineTrouble::Count;
        link.Peer = nullptr;
        const auto isHeard = [](const auto& each) { return each->Peer && !EnetHost::IsSilent(*each->Peer); };
        std::lock_guard lock(link.Mutex);
        link.State = GameConnection::State::Lost;
        // Cut off means that this link's last call went unanswered and no other link hears its
        // server either. If one of two links is still heard, the fault isn't the device's.
        link.IsCutOff = isUnanswered && std::ranges::none_of(links, isHeard);
        link.Outgoing.clear();
    }

    // False when nobody needs the link any more.
    bool Send(LinkState& link) {
        std::unique_lock lock(link.Mutex);
        // A lost link may keep its seal without a peer, but then there is nothing to send: Lose
        // has emptied Outgoing, and Link::Send adds no more.
        if (link.Seal)
            for (const GameMessage& message : std::exchange(link.Outgoing, {}))
                EnetHost::Send(link.Peer, message.channel, link.Seal->Close(message));
        if (!link.IsAbandoned) return true;
        HangUpOnAsked(link);
        if (link.Peer) {
            link.Peer->data = nullptr;
            enet_peer_disconnect_later(link.Peer, 0);  // when all of it has arrived
        }
        return false;
    }

    void Handle(const ENetEvent& event) {
        auto* link = static_cast<LinkState*>(event.peer->data);
        if (event.type == ENET_EVENT_TYPE_CONNECT) {
            EnetHost::KeepPace(event.peer);
            if (link) Choose(*link, event.peer);
        } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
            if (link) Receive(*link, Channel(event.channelID), {event.packet->data, event.packet->dataLength});
            // The packet is ours to free, even when its link is gone.
            enet_packet_destroy(event.packet);
        } else if (event.type == ENET_EVENT_TYPE_DISCONNECT && link) {
            // An asked peer that fails gives way to the next address. A chosen one is no longer in
            // Asked and has left no others to try, so its end is the link's.
            const bool isUnanswered = std::erase(link->Asked, event.peer) > 0;
            if (!TryNext(*link)) Lose(*link, isUnanswered);
        }
    }

    // The first message is the server's challenge; the answer is the name of the pass, and all else is sealed.
    static void Receive(LinkState& link, Channel channel, std::span<const uint8_t> bytes) {
        if (!link.Seal) {
            Challenge challenge;
            if (bytes.size() != challenge.size()) return enet_peer_disconnect(link.Peer, 0);
            std::ranges::copy(bytes, challenge.begin());
            const std::string& name = link.Pass.Name;
            // Goes out before there is a seal, and so ahead of all ordered messages that have been
            // waiting in Outgoing.
            EnetHost::Send(link.Peer, Channel::Ordered, {reinterpret_cast<const uint8_t*>(name.data()), name.size()});
            link.Seal.emplace(link.Pass.Key, challenge, PacketSeal::End::Client);
            std::lock_guard lock(link.Mutex);
            link.State = GameConnection::State::Open;
            return;
        }
        std::optional<std::vector<uint8_t>> message = link.Seal->Open(channel, bytes);
        // What can't be opened is dropped, and the line stays up.
        if (!message) return;
        std::lock_guard lock(link.Mutex);
        link.Incoming.push_back({channel, std::move(*message)});
    }

    EnetHost host;
    std::vector<std::shared_ptr<LinkState>> links;
};

}  // namespace

GameNetwork::GameNetwork(const std::string& localAddress) : shared(std::make_shared<Shared>()) {
    // The Carrier is made in the caller's thread, so a port that can't be opened throws out of
    // this constructor. The plain pointer is enough, since the destructor joins the thread while
    // it still holds Shared.
    shared->Thread = std::jthread([shared = shared.get(), carrier = std::make_unique<Carrier>(localAddress)] {
        while (true) {
            std::unique_lock lock(shared->Mutex);
            if (shared->IsEnding) return;
            std::vector<std::shared_ptr<LinkState>> newLinks = std::exchange(shared->NewLinks, {});
            // Work may rest for 30 ms, and neither a new link nor the destructor should have to
            // wait for that.
            lock.unlock();
            carrier->Take(std::move(newLinks));
            carrier->Work(shared->SomethingToDo);
        }
    });
}

GameNetwork::~GameNetwork() {
    {
        std::lock_guard lock(shared->Mutex);
        shared->IsEnding = true;
    }
    // Ends the rest at once, so that the thread sees IsEnding at the start of its next round.
    shared->SomethingToDo.Ring();
    shared->Thread.join();
}

std::unique_ptr<GameConnection> GameNetwork::Connect(const std::string& address, uint32_t service, Pass pass) {
    auto link = std::make_shared<LinkState>();
    link->Service = service;
    link->Pass = std::move(pass);
    // Nobody waits for a slow name server but whoever wants to go there, not even the end of the program.
    std::thread([shared = shared, link, address] {
        // Done before the lock is taken, as it may last long. The thread holds its own shares of
        // both states, so it may finish after the network is gone.
        link->Untried = EnetHost::Find(address);
        std::lock_guard lock(shared->Mutex);
        shared->NewLinks.push_back(link);
        shared->SomethingToDo.Ring();
    }).detach();
    return std::make_unique<Link>(shared, std::move(link));
}

}  // namespace vorlan
