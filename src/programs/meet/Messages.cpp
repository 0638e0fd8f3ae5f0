/*
 * Packs records and messages into single packets for another process and unpacks them there. A
 * packet starts with one byte for its kind and four for the line number; the rest is the bare
 * bytes of a Turn, an Answer or a GameMessage, so both ends must agree on how these types lie in
 * memory, as a process and its fork do.
 */
#include "programs/meet/Messages.h"

#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

namespace vorlan {

constexpr size_t HeadSize = 1 + sizeof(int32_t);  // the kind and the line

// A process that was halted for a while finds its calls interrupted.
template <class Call>
static ssize_t Persist(Call call) {
    ssize_t result = 0;
    do result = call();
    while (result < 0 && errno == EINTR);
    return result;
}

Pipe::~Pipe() {
    if (socket >= 0) close(socket);
}

void Pipe::Write(char kind, int32_t line, const void* data, size_t size) const {
    std::vector<char> packet(HeadSize + size, kind);
    std::memcpy(packet.data() + 1, &line, sizeof line);
    if (size > 0) std::memcpy(packet.data() + HeadSize, data, size);
    // Without the flag, a send to a process that is gone would raise SIGPIPE and end this one. The
    // result is dropped; Receive is what reports the loss.
    Persist([&] { return send(socket, packet.data(), packet.size(), MSG_NOSIGNAL); });
}

void Pipe::Send(const LineMessage& message) const {
    if (!message.Message) return Write('e', message.Line, nullptr, 0);
    const auto& [channel, bytes] = *message.Message;
    Write(channel == Channel::Fast ? 'f' : 'o', message.Line, bytes.data(), bytes.size());
}
void Pipe::Send(const Turn& turn) const { Write('t', 0, &turn, sizeof turn); }
void Pipe::Send(const Answer& answer) const { Write('a', 0, &answer, sizeof answer); }

std::optional<Pipe::Packet> Pipe::Receive() const {
    static std::vector<uint8_t> buffer(256 * 1024);
    const ssize_t size = Persist([&] { return recv(socket, buffer.data(), buffer.size(), 0); });
    // A closed pipe yields 0 and an error -1, both below the five bytes that even an 'e' packet
    // has.
    if (size < ssize_t(HeadSize)) return std::nullopt;
    const uint8_t kind = buffer[0];
    Packet packet;
    auto read = [&](auto& record) { std::memcpy(&record.emplace(), buffer.data() + HeadSize, sizeof *record); };
    if (kind == 't') {
        read(packet.NextTurn);
    } else if (kind == 'a') {
        read(packet.Answer);
    } else {
        LineMessage& message = packet.Message.emplace();
        std::memcpy(&message.Line, buffer.data() + 1, sizeof message.Line);
        if (kind != 'e')
            message.Message = {
                kind == 'f' ? Channel::Fast : Channel::Ordered, {buffer.begin() + HeadSize, buffer.begin() + size}};
    }
    return packet;
}

}  // namespace vorlan
