#pragma once

#include "net/GameConnection.h"

#include <functional>
#include <string>

namespace vorlan {

// A service that many clients talk to over game connections. It knows neither sockets nor clocks: whoever runs it
// passes on messages and says what time it is, in seconds. Any thread may call, and several do at once.
class GameService {
public:
    // The service's end of a client's line.
    struct Line {
        std::function<void(GameMessage)> Send;
        std::function<void()> Close;
    };

    virtual ~GameService() = default;
    // The caller has made sure that the client is who it says.
    virtual int Connect(const std::string& userId, Line line) = 0;
    virtual void Disconnect(int client) = 0;  // its line is closed or broken
    // False when the message could not have come from a sound client. Hang up then.
    virtual bool Receive(int client, const GameMessage& message, double now) = 0;
    // Each of so many threads calls this again and again, and does its share of the work. True while it should be soon,
    // as for a running match.
    struct Share {
        int Index = 0;
        int Count = 1;
    };
    virtual bool Update(double now, Share share) = 0;
};

}  // namespace vorlan
