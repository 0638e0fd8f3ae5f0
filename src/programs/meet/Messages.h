#pragma once

#include "net/GameConnection.h"

#include <cstdint>
#include <optional>
#include <string>

// What the referee and a client say to each other, one packet each.
namespace vorlan {

enum class Wish : uint8_t { Nothing, QuickMatch, RankedMatch, Friends, Leave };

// Lets a client live on for some time; it answers with what became of it.
struct Turn {
    float Seconds = 0;
    Wish Pressed = Wish::Nothing;
    bool IsCutOff = false;  // all his lines break
};

enum class Whereabouts : uint8_t { Menu, Searching, Match, Between };

struct Answer {
    Whereabouts Place = Whereabouts::Between;
    int32_t Tick = 0;  // of the match
    uint64_t Room = 0;
    uint64_t Fighters = 0;  // all who play in it, as this client sees them
    bool IsHimself = true;  // with the fighter, the look and the levels that he has chosen
    float IdleTime = 0;     // seconds since he last fought, among friends
    char Complaint[64]{};   // about what nobody should meet; empty for none
};

// A client's lines to the room service pass through here. No message stands for the end of a line.
struct LineMessage {
    int32_t Line = 0;
    std::optional<GameMessage> Message;
};

// A line between two processes.
class Pipe {
public:
    explicit Pipe(int itsSocket) : socket(itsSocket) {}
    Pipe(Pipe&& other) noexcept : socket(other.socket) { other.socket = -1; }
    ~Pipe();

    void Send(const LineMessage& message) const;
    void Send(const Turn& turn) const;
    void Send(const Answer& answer) const;

    struct Packet {
        std::optional<LineMessage> Message;
        std::optional<Turn> NextTurn;
        std::optional<vorlan::Answer> Answer;
    };
    std::optional<Packet> Receive() const;  // waits for it; none when the other one is gone

private:
    void Write(char kind, int32_t line, const void* data, size_t size) const;

    int socket;
};

}  // namespace vorlan
