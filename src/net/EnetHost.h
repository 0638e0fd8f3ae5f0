#pragma once

#include "net/PacketSeal.h"

#include <enet/enet.h>

#include <string>
#include <vector>

namespace vorlan {

// How both ends use ENet: an ordered and a fast channel, with packets that are sealed once the two know each other.
// Its use is confined to one thread.
class EnetHost {
public:
    // Port 0 takes any; an empty address all of this machine.
    EnetHost(const std::string& address, uint16_t port, size_t peerCount);
    ~EnetHost();
    EnetHost(const EnetHost&) = delete;
    EnetHost& operator=(const EnetHost&) = delete;

    // All addresses of "name:port", none when there is no such place. It may have to ask a name server, and wait for long.
    static std::vector<ENetAddress> Find(const std::string& place);
    ENetPeer* Connect(const ENetAddress& address, uint32_t service);
    // Waits that long for something to happen, and hands over all that has happened by then. What comes meanwhile is left
    // for the next time: with thousands of players there would be no end.
    template <class Handler>
    void Service(int milliseconds, Handler handle) {
        ENetEvent event;
        int found = enet_host_service(host, &event, uint32_t(milliseconds));
        for (; found > 0; found = enet_host_check_events(host, &event)) handle(event);
        std::vector<ENetPeer*> gone = TakeCensus(), inTheWay = MakeWay();
        gone.insert(gone.end(), inTheWay.begin(), inTheWay.end());
        for (ENetPeer* lost : gone) {
            handle(ENetEvent{.type = ENET_EVENT_TYPE_DISCONNECT, .peer = lost});
            enet_peer_reset(lost);
        }
        KeepFewPlaces();
    }

    void HangUp();  // on all, in the thread that has heard them: it knows which address they have asked
    void Flush() { enet_host_flush(host); }
    int Socket() const { return host->socket; }
    void LimitConnectionsOfOneAddress(size_t count) { host->duplicatePeers = count; }

    static void Send(ENetPeer* peer, Channel channel, std::span<const uint8_t> bytes);
    static void KeepPace(ENetPeer* peer);        // to be called for each new connection
    static bool IsSilent(const ENetPeer& peer);  // it should have said something by now
    // Who comes in may be nobody until he has answered. When places get rare, those go first.
    static void SetAnswered(ENetPeer* peer, bool hasAnswered) { peer->data = hasAnswered ? peer : nullptr; }

private:
    std::vector<ENetPeer*> TakeCensus();  // who says nothing any more, or doesn't listen; now and then
    std::vector<ENetPeer*> MakeWay();     // who has owed his first answer for longest, when places are rare
    void KeepFewPlaces();

    struct Arrival {
        uint32_t Connection = 0, Time = 0;
    };
    std::vector<Arrival> arrivals;  // by place, of those who owe an answer
    ENetHost* host;
    const size_t mostPlaces;
    uint32_t censusTime = 0;
};

}  // namespace vorlan
