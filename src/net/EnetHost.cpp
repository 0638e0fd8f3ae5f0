#include "net/EnetHost.h"

#include "base/Log.h"
#include "net/Cable.h"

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

bool EnetHost::Wait(ENetEvent& event, int milliseconds) {
    if (!Cable::IsPulled) return enet_host_service(host, &event, uint32_t(milliseconds)) > 0;
    LoseWhatArrives();
    // Nothing leaves either, and both ends notice the silence by themselves.
    const ENetSocket line = std::exchange(host->socket, ENET_SOCKET_NULL);
    const bool hasNews = enet_host_service(host, &event, 0) > 0;
    host->socket = line;
    if (!hasNews) std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
    return hasNews;
}

void EnetHost::LoseWhatArrives() {
    uint8_t bytes[ENET_PROTOCOL_MAXIMUM_MTU];
    ENetBuffer buffer{.data = bytes, .dataLength = sizeof bytes};
    while (enet_socket_receive(host->socket, nullptr, &buffer, 1) > 0) {}
}

void EnetHost::Flush() {
    if (!Cable::IsPulled) enet_host_flush(host);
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

}  // namespace vorlan
