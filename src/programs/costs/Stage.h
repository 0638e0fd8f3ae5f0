#pragma once

#include "net/GameService.h"
#include "net/Patience.h"

#include <array>
#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

double ThreadSeconds();  // of the processor, for this thread alone

// A service and its guests, whom it hears as a server would let it, by a clock that is set by hand. It weighs what they are
// sent, and measures the processor's time.
class Stage {
public:
    // A notice of the farewell's kind tells a guest that he is out of the room where his way has led.
    Stage(GameService& service, std::optional<uint8_t> farewell, double now)
        : service(service), farewell(farewell), now(now) {}
    ~Stage();
    Stage(const Stage&) = delete;

    struct Guest {
        std::string UserId;
        std::vector<GameMessage> Way;  // what he says to get where he wants to be; first, his greeting
        std::optional<int> Line{};
        vorlan::Patience Patience{};
        bool IsOut = true;
        size_t HeardBytes = 0;        // of what he said last, by all others
        int Said = 0;                 // so often, beside his way
        std::array<int, 256> Told{};  // how often he was told each kind of notice
    };
    Guest& Invite(std::string userId, std::vector<GameMessage> way);  // he comes at once
    std::deque<Guest>& Guests() { return guests; }

    // Whether the server would hear him by now. Whoever is hung up on comes back when he speaks again.
    bool MaySay(const Guest& guest, Channel channel) const;
    void Say(Guest& guest, const GameMessage& message);
    // Then the service looks after itself. Returns the seconds that this takes, with the longest call since the last time.
    double Pass(double seconds);

    double Now() const { return now; }
    bool IsHurried() const { return isHurried; }    // the service, since matches run
    size_t SentBytes() const { return sentBytes; }  // beside what is told when somebody comes
    bool IsAnybodyAnswered = false;                 // the same
    double MatchBegan = 0;                          // none has at 0

private:
    void Come(Guest& guest);
    void Call(Guest& guest, const GameMessage& message);
    void HangUp(Guest& guest);

    GameService& service;
    const std::optional<uint8_t> farewell;
    std::deque<Guest> guests;
    Guest* speaker = nullptr;
    bool isAnybodyComing = false;
    double now;
    bool isHurried = false;
    size_t sentBytes = 0;
    double longestCall = 0;
};

}  // namespace vorlan
