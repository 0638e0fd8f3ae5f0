#include "programs/meet/Messages.h"

#include <sys/socket.h>
#include <unistd.h>

#include <cstring>

namespace vorlan {

Pipe::~Pipe() {
    if (socket >= 0) close(socket);
}

void Pipe::Write(char kind, const void* data, size_t size) const {
    std::vector<char> packet(1 + size, kind);
    std::memcpy(packet.data() + 1, data, size);
    send(socket, packet.data(), packet.size(), MSG_NOSIGNAL);
}

void Pipe::Send(const GameMessage& message) const {
    Write(message.channel == Channel::Fast ? 'f' : 'o', message.bytes.data(), message.bytes.size());
}
void Pipe::Send(const Turn& turn) const { Write('t', &turn, sizeof turn); }
void Pipe::Send(const Answer& answer) const { Write('a', &answer, sizeof answer); }

std::optional<Pipe::Packet> Pipe::Receive() const {
    std::vector<uint8_t> buffer(256 * 1024);
    const ssize_t size = recv(socket, buffer.data(), buffer.size(), 0);
    if (size <= 0) return std::nullopt;
    const uint8_t kind = buffer[0];
    Packet packet;
    auto read = [&](auto& record) { std::memcpy(&record.emplace(), buffer.data() + 1, sizeof *record); };
    if (kind == 't') read(packet.NextTurn);
    else if (kind == 'a') read(packet.Answer);
    else packet.Message = {kind == 'f' ? Channel::Fast : Channel::Ordered, {buffer.begin() + 1, buffer.begin() + size}};
    return packet;
}

}  // namespace vorlan
