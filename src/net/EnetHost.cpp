#include "net/EnetHost.h"

#include "base/Log.h"
#include "base/Time.h"
#include "net/LineTrouble.h"
#include "net/LongestPacket.h"

#include <enet/time.h>
#include <netdb.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <charconv>
#include <cstring>
#include <stdexcept>
#include <unordered_map>

// ENet's own clock is the machine's, and whoever sets that would cut all lines. The library finds these in its place.
static std::atomic<enet_uint32> clockAhead = 0;
extern "C" enet_uint32 enet_time_get() { return enet_uint32(vorlan::TimeSinceBoot().count()) + clockAhead; }
extern "C" void enet_time_set(enet_uint32 time) { clockAhead += time - enet_time_get(); }

// A server may have several addresses, as with cable and Wi-Fi, and callers only hear what comes from the one that they have
// asked. ENet leaves it to the system, so the library finds these in place of its own, too.
static thread_local std::unordered_map<uint64_t, in_addr> askedAddresses;  // by caller
constexpr size_t MostAskedAddresses = 10'000;  // then all are forgotten. Whoever is still there calls again at once

static uint64_t NumberOf(const ENetAddress& caller) { return uint64_t(caller.host) << 16 | caller.port; }

extern "C" int enet_socket_receive(ENetSocket socket, ENetAddress* caller, ENetBuffer* buffers, size_t count) {
    sockaddr_in from{};
    alignas(cmsghdr) char notes[CMSG_SPACE(sizeof(in_pktinfo))];
    msghdr message{&from, sizeof from, reinterpret_cast<iovec*>(buffers), count, notes, sizeof notes, 0};
    const ssize_t length = recvmsg(socket, &message, 0);
    if (length < 0) return errno == EWOULDBLOCK ? 0 : -1;
    *caller = {from.sin_addr.s_addr, ntohs(from.sin_port)};
    if (const cmsghdr* note = CMSG_FIRSTHDR(&message)) {
        in_pktinfo way{};
        std::memcpy(&way, CMSG_DATA(note), sizeof way);
        if (askedAddresses.size() >= MostAskedAddresses) askedAddresses.clear();
        askedAddresses[NumberOf(*caller)] = way.ipi_spec_dst;
    }
    return int(length);
}

extern "C" int enet_socket_send(ENetSocket socket, const ENetAddress* caller, const ENetBuffer* buffers, size_t count) {
    sockaddr_in to{.sin_family = AF_INET, .sin_port = htons(caller->port), .sin_addr = {caller->host}, .sin_zero = {}};
    alignas(cmsghdr) char notes[CMSG_SPACE(sizeof(in_pktinfo))] = {};
    msghdr message{&to, sizeof to, reinterpret_cast<iovec*>(const_cast<ENetBuffer*>(buffers)), count, nullptr, 0, 0};
    if (const auto asked = askedAddresses.find(NumberOf(*caller)); asked != askedAddresses.end()) {
        message.msg_control = notes;
        message.msg_controllen = sizeof notes;
        cmsghdr* note = CMSG_FIRSTHDR(&message);
        *note = {.cmsg_len = CMSG_LEN(sizeof(in_pktinfo)), .cmsg_level = IPPROTO_IP, .cmsg_type = IP_PKTINFO};
        const in_pktinfo way{.ipi_ifindex = 0, .ipi_spec_dst = asked->second, .ipi_addr = {}};
        std::memcpy(CMSG_DATA(note), &way, sizeof way);
    }
    // What finds no way is lost, as on any line. ENet would take an error for its own, and leave everybody else waiting.
    return int(std::max<ssize_t>(0, sendmsg(socket, &message, MSG_NOSIGNAL)));
}

namespace vorlan {

constexpr size_t MaxMessageBytes = 128 * 1024;
constexpr size_t MaxWaitingBytes = 1024 * 1024;
constexpr size_t MaxUnsentBytes = 4 * 1024 * 1024;    // to one that takes in less than he is sent
constexpr uint32_t Silence = 10'000;                  // ms after which the other end counts as gone
constexpr uint32_t LongestWayIn = 7'000;              // ms for the first answer
constexpr uint32_t BetweenCensuses = 1'000;           // ms
constexpr size_t FreePlaces = 256;                    // ENet takes in no more messages at once
constexpr uint32_t PacketBytes = LongestPacket - 28;  // the heads of IP and UDP take the rest

// Whoever calls says how long packets to him and from him may be, and ENet agrees. Older games want longer ones.
static int ShortenPackets(ENetHost* host, ENetEvent*) {
    struct Call {
        ENetProtocolHeader Header;
        ENetProtocolConnect Connect;
    };
    auto* call = reinterpret_cast<Call*>(host->receivedData);
    constexpr uint16_t FromNobodyYet = uint16_t(ENET_PROTOCOL_MAXIMUM_PEER_ID) | ENET_PROTOCOL_HEADER_FLAG_SENT_TIME;
    if (host->receivedDataLength >= sizeof(Call) && ntohs(call->Header.peerID) == FromNobodyYet)
        call->Connect.mtu = htonl(PacketBytes);
    return 0;
}

static ENetHost* Open(const std::string& address, uint16_t port, size_t peerCount) {
    static const int started = enet_initialize();
    if (started != 0) throw std::runtime_error("The network can't be used.");
    ENetAddress local{ENET_HOST_ANY, port};
    if (!address.empty() && enet_address_set_host(&local, address.c_str()) != 0)
        throw std::runtime_error("This machine has no address " + address + ".");
    ENetHost* host = enet_host_create(&local, peerCount, 2, 0, 0);
    if (!host) throw std::runtime_error("UDP port " + std::to_string(port) + " can't be opened.");
    const int isServer = port != 0;  // a device may move to another network, and its address with it
    setsockopt(host->socket, IPPROTO_IP, IP_PKTINFO, &isServer, sizeof isServer);
    for (ENetPeer& peer : std::span(host->peers, host->peerCount)) peer.mtu = PacketBytes;
    host->mtu = PacketBytes;  // of whoever takes their places
    host->intercept = ShortenPackets;
    host->maximumPacketSize = MaxMessageBytes;
    host->maximumWaitingData = MaxWaitingBytes;
    return host;
}

EnetHost::EnetHost(const std::string& address, uint16_t port, size_t peerCount)
    : arrivals(peerCount), host(Open(address, port, peerCount)), mostPlaces(peerCount) {
    KeepFewPlaces();
}

EnetHost::~EnetHost() {
    HangUp();
    enet_host_destroy(host);
}

void EnetHost::HangUp() {
    for (ENetPeer& peer : std::span(host->peers, host->peerCount)) enet_peer_disconnect_now(&peer, 0);
}

std::vector<ENetAddress> EnetHost::Find(const std::string& place) {
    const size_t colon = std::min(place.rfind(':'), place.size());
    uint16_t port = 0;
    std::from_chars(place.data() + std::min(colon + 1, place.size()), place.data() + place.size(), port);
    const addrinfo wanted{.ai_family = AF_INET, .ai_socktype = SOCK_DGRAM};
    addrinfo* first = nullptr;
    if (port == 0 || getaddrinfo(place.substr(0, colon).c_str(), nullptr, &wanted, &first) != 0) return {};
    std::vector<ENetAddress> addresses;
    for (const addrinfo* each = first; each; each = each->ai_next)
        addresses.push_back({reinterpret_cast<const sockaddr_in*>(each->ai_addr)->sin_addr.s_addr, port});
    freeaddrinfo(first);
    return addresses;
}

ENetPeer* EnetHost::Connect(const ENetAddress& address, uint32_t service) {
    ENetPeer* peer = enet_host_connect(host, &address, 2, service);
    if (peer) enet_peer_timeout(peer, 0, LongestWayIn, LongestWayIn);
    return peer;
}

static size_t UnsentBytes(const ENetPeer& peer) {
    size_t bytes = 0;
    const ENetListNode& end = peer.outgoingCommands.sentinel;
    for (const ENetListNode* each = end.next; each != &end; each = each->next)
        bytes += reinterpret_cast<const ENetOutgoingCommand*>(each)->fragmentLength;
    return bytes;
}

// Both ends answer each other at least twice a second. ENet itself looks only when it sends something again, which it
// does less and less often.
std::vector<ENetPeer*> EnetHost::TakeCensus() {
    std::vector<ENetPeer*> lost;
    if (ENET_TIME_DIFFERENCE(host->serviceTime, censusTime) < BetweenCensuses) return lost;
    censusTime = host->serviceTime;
    for (ENetPeer& peer : std::span(host->peers, host->peerCount)) {
        if (peer.state == ENET_PEER_STATE_DISCONNECTED) continue;
        const uint32_t silence = ENET_TIME_DIFFERENCE(host->serviceTime, peer.lastReceiveTime);
        const bool isSilent = peer.lastReceiveTime != 0 && silence > Silence;
        if (isSilent || UnsentBytes(peer) > MaxUnsentBytes) lost.push_back(&peer);
    }
    return lost;
}

std::vector<ENetPeer*> EnetHost::MakeWay() {
    if (host->peerCount < mostPlaces / 2) return {};
    std::vector<size_t> owing;
    size_t free = mostPlaces;
    for (size_t place = 0; place < host->peerCount; ++place) {
        const ENetPeer& peer = host->peers[place];
        if (peer.state == ENET_PEER_STATE_DISCONNECTED) continue;
        --free;
        const bool isConnected = peer.state == ENET_PEER_STATE_CONNECTED;
        if (peer.state != ENET_PEER_STATE_ACKNOWLEDGING_CONNECT && !(isConnected && !peer.data)) continue;
        if (arrivals[place].Connection != peer.connectID) arrivals[place] = {peer.connectID, host->serviceTime};
        owing.push_back(place);
    }
    if (free >= FreePlaces) return {};
    std::ranges::sort(owing, {}, [this](size_t place) {
        const uint32_t age = ENET_TIME_DIFFERENCE(host->serviceTime, arrivals[place].Time);
        return std::pair(-int64_t(age), place);
    });
    owing.resize(std::min(owing.size(), FreePlaces - free));
    std::vector<ENetPeer*> gone;
    for (const size_t place : owing) gone.push_back(&host->peers[place]);
    return gone;
}

// ENet goes through all places several times whenever it is asked, so it knows only of those taken and some behind them.
void EnetHost::KeepFewPlaces() {
    size_t taken = host->peerCount;
    while (taken > 0 && host->peers[taken - 1].state == ENET_PEER_STATE_DISCONNECTED) --taken;
    host->peerCount = std::min(mostPlaces, taken + FreePlaces);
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
    enet_peer_timeout(peer, 0, Silence, Silence);
}

bool EnetHost::IsSilent(const ENetPeer& peer) {
    const uint32_t now = enet_time_get();
    const uint32_t silence = ENET_TIME_DIFFERENCE(now, peer.lastReceiveTime);  // each end asks twice a second
    return peer.state == ENET_PEER_STATE_CONNECTED && silence > LineTrouble::SecondsOfPatience * 1000u;
}

}  // namespace vorlan
