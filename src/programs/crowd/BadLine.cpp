/*
 * Passes UDP packets between clients and a server on this machine, and loses, delays and reorders
 * them on the way. The constructor opens the listener and asks which port it got before the thread
 * starts with Carry. There, packets that aren't lost wait in a map sorted by arrival until they
 * are due. Destroying the object asks the thread to stop and joins it; what is still flying then
 * is dropped.
 */
#include "programs/crowd/BadLine.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <map>
#include <random>
#include <stdexcept>
#include <vector>

namespace vorlan {
namespace {

sockaddr_in Local(uint16_t port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
}

int OpenSocket() {
    const int handle = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    // Port 0 lets the system choose a free one.
    const sockaddr_in any = Local(0);
    if (handle < 0 || bind(handle, reinterpret_cast<const sockaddr*>(&any), sizeof any) != 0)
        throw std::runtime_error("there is no socket for the bad line");
    return handle;
}

struct Packet {
    int Socket = -1;  // that sends it
    sockaddr_in To{};
    std::vector<char> Bytes;
};

}  // namespace

BadLine::BadLine(uint16_t serverPort, Quality quality) : listener(OpenSocket()) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    thread = std::jthread([=, this](const std::stop_token& stop) { Carry(stop, serverPort, quality); });
}

// Each client has a socket of its own towards the server, which tells them apart by that.
void BadLine::Carry(const std::stop_token& stop, uint16_t serverPort, Quality quality) {
    // The seed is fixed, so each run draws the same numbers, though the timing decides which
    // packet gets which.
    std::mt19937 random(1);
    std::uniform_real_distribution<double> chance(0, 1);
    std::multimap<double, Packet> flying;  // by the second of their arrival
    std::map<uint16_t, int> sockets;       // by the client's port
    std::map<int, sockaddr_in> clients;
    while (!stop.stop_requested()) {
        // Made anew each round, so a client's new socket is listened to from the next round on.
        std::vector<pollfd> waiting{{listener, POLLIN, 0}};
        for (const auto& [clientPort, handle] : sockets) waiting.push_back({handle, POLLIN, 0});
        // Waits 1 ms at most, as packets in flight fall due and a stop may be asked for while
        // nothing arrives.
        poll(waiting.data(), waiting.size(), 1);
        for (const pollfd& each : waiting) {
            char bytes[2048];
            sockaddr_in from{};
            socklen_t size = sizeof from;
            const ssize_t length = each.revents & POLLIN ? recvfrom(each.fd, bytes, sizeof bytes, MSG_DONTWAIT,
                                                               reinterpret_cast<sockaddr*>(&from), &size)
                                                         : -1;
            // Drawn for each direction: with a loss of 0.05, a question and its answer both get
            // through in 0.95 * 0.95, about 90% of cases.
            if (length < 0 || chance(random) < quality.Loss) continue;
            Packet packet{.Socket = listener, .Bytes = {bytes, bytes + length}};
            if (each.fd == listener) {
                // A port that is new to the map starts with 0, which stands for no socket yet.
                int& handle = sockets[ntohs(from.sin_port)];
                if (handle == 0) handle = OpenSocket();
                clients[handle] = from;
                packet.Socket = handle;
                packet.To = Local(serverPort);
            } else {
                // Answers leave through the listener, so clients hear from the same port that they
                // speak to.
                packet.To = clients[each.fd];
            }
            const std::chrono::duration<double> now = std::chrono::steady_clock::now().time_since_epoch();
            double arrival = now.count() + quality.Delay + quality.Jitter * chance(random);
            // Rounds up to the next multiple: with a Burst of 0.1, arrivals at 7.32 and 7.38 both
            // become 7.4. Packets with equal times keep the order in which they were put in.
            if (quality.Burst > 0) arrival = std::ceil(arrival / quality.Burst) * quality.Burst;
            flying.emplace(arrival, std::move(packet));
        }
        const std::chrono::duration<double> now = std::chrono::steady_clock::now().time_since_epoch();
        while (!flying.empty() && flying.begin()->first <= now.count()) {
            const Packet packet = std::move(flying.extract(flying.begin()).mapped());
            sendto(packet.Socket, packet.Bytes.data(), packet.Bytes.size(), 0,
                reinterpret_cast<const sockaddr*>(&packet.To), sizeof packet.To);
        }
    }
    for (const auto& [clientPort, handle] : sockets) close(handle);
    close(listener);
}

}  // namespace vorlan
