#pragma once

#include "base/Budget.h"
#include "net/GameConnection.h"

#include <array>

namespace vorlan {

// How much a server hears of a player before it hangs up on him, by all his lines and also when he comes back.
class Patience {
public:
    // By a new line, on which a service has patience of its own with him.
    bool Admits(double now) { return messages[size_t(Channel::Ordered)].Take(now, 50); }
    // One message more. After a stall of the line they arrive together.
    bool Hears(Channel channel, double now) { return messages[size_t(channel)].Take(now); }
    // What he has said, counted for each who has heard it. A host may send the frame of the match to a whole room of watchers
    // at once, and nobody more than a slow line takes in.
    bool Bears(size_t heardBytes, double now) { return bytes.Take(now, double(heardBytes)); }
    bool IsRested(double now) const { return bytes.IsFull(now) && messages[0].IsFull(now) && messages[1].IsFull(now); }

private:
    std::array<Budget, 2> messages{Budget(1000, 100), Budget(2000, 200)};  // by channel
    Budget bytes{3 * 1024 * 1024, 200 * 1024};
};

}  // namespace vorlan
