#pragma once

#include "net/Cable.h"
#include "net/PacketSeal.h"

#include <enet/enet.h>

#include <string>
#include <thread>

namespace vorlan {

// How both ends use ENet: an ordered and a fast channel, with packets that are sealed once the two know each other.
// Its use is confined to one thread.
class EnetHost {
public:
    // Port 0 takes any; an empty address all of this machine.
    EnetHost(const std::string& address, uint16_t port, size_t peerCount);
    ~EnetHost() { enet_host_destroy(host); }
    EnetHost(const EnetHost&) = delete;
    EnetHost& operator=(const EnetHost&) = delete;

    // "name:port"; none when there is no such place.
    ENetPeer* Connect(const std::string& address, uint32_t service);
    // Waits that long for the first event.
    bool Next(ENetEvent& event, int milliseconds) {
        if (Cable::IsPulled) {
            std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
            return false;
        }
        return enet_host_service(host, &event, uint32_t(milliseconds)) > 0;
    }

    void Flush() { enet_host_flush(host); }
    void LimitConnectionsOfOneAddress(size_t count) { host->duplicatePeers = count; }

    static void Send(ENetPeer* peer, Channel channel, std::span<const uint8_t> bytes);
    static void KeepPace(ENetPeer* peer);  // to be called for each new connection

private:
    ENetHost* host;
};

}  // namespace vorlan
