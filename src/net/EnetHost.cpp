#include "net/EnetHost.h"

#include "base/Log.h"
#include "net/LineTrouble.h"

#include <charconv>
#include <chrono>
#include <stdexcept>
#include <thread>
#include <utility>

namespace vorlan {

constexpr size_t MaxMessageBytes = 128 * 1024;
constexpr size_t MaxWaitingBytes = 1024 * 1024;
constexpr int SecondsOfSilence = 10;  // after which the other end counts as gone

static ENetHost* Open(const std::string& address, uint16_t port, size_t peerCount) {
    static const int started = enet_initialize();
    if (started != 0) throw std::runtime_error("The network can't be used.");
    ENetAddress local{ENET_HOST_ANY, port};
    if (!address.empty() && enet_address_set_host(&local, address.c_str()) != 0)
        throw std::runtime_error("This machine has no address " + address + ".");
    ENetHost* host = enet_host_create(&local, peerCount, 2, 0, 0);
    if (!host) throw std::runtime_error("Port " + std::to_string(port) + " can't be opened.");
    host->maximumPacketSize = MaxMessageBytes;
    host->maximumWaitingData = MaxWaitingBytes;
    return host;
}

EnetHost::EnetHost(const std::string& address, uint16_t port, size_t peerCount)
    : host(Open(address, port, peerCount)) {}

EnetHost::~EnetHost() {
    for (ENetPeer& peer : std::span(host->peers, host->peerCount)) enet_peer_disconnect_now(&peer, 0);
    enet_host_destroy(host);
}

ENetPeer* EnetHost::Connect(const std::string& place, uint32_t service) {
    ENetAddress address{};
    const size_t colon = place.rfind(':');
    if (colon == place.npos) return nullptr;
    std::from_chars(place.data() + colon + 1, place.data() + place.size(), address.port);
    if (address.port == 0 || enet_address_set_host(&address, place.substr(0, colon).c_str()) != 0) return nullptr;
    return enet_host_connect(host, &address, 2, service);
}

void EnetHost::Send(ENetPeer* peer, Channel channel, std::span<const uint8_t> bytes) {
    if (bytes.size() > MaxMessageBytes) return LogError("A message of {0} bytes can't be sent.", bytes.size());
    const uint32_t kind = channel == Channel::Ordered ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNSEQUENCED;
    ENetPacket* packet = enet_packet_create(bytes.data(), bytes.size(), kind);
    if (packet && enet_peer_send(peer, uint8_t(channel), packet) != 0) enet_packet_destroy(packet);
}

void EnetHost::KeepPace(ENetPeer* peer) {
    // Otherwise fast messages are thrown away as soon as the line gets slower.
    enet_peer_throttle_configure(peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, ENET_PEER_PACKET_THROTTLE_SCALE, 0);
    enet_peer_timeout(peer, 0, SecondsOfSilence * 1000, SecondsOfSilence * 1000);
}

bool EnetHost::IsSilent(const ENetPeer& peer) {
    const uint32_t silence = enet_time_get() - peer.lastReceiveTime;  // each end asks twice a second
    return peer.state == ENET_PEER_STATE_CONNECTED && silence > LineTrouble::SecondsOfPatience * 1000u;
}

}  // namespace vorlan
