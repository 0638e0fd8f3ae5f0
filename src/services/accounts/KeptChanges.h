#pragma once

#include "base/Describe.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace vorlan::accounts {

// A change that the service hasn't answered yet.
struct KeptChange {
    std::string Player;  // whose it is. Made before anybody had logged in here, it belongs to whoever does first
    std::string RequestId;
    std::string Operation;
    std::string Body;
    bool IsSent = false;  // the service may have done it
};
VORLAN_DESCRIBE(KeptChange, (), (Player, RequestId, Operation, Body, IsSent))

// All that waits for the service on this device, for each player by himself and in the order of asking. It outlives the
// game: whoever starts the client hands over what was stored, and stores it anew whenever it changes.
class KeptChanges {
public:
    using Store = std::function<void(const std::vector<KeptChange>&)>;

    void Open(std::string lastPlayer, std::vector<KeptChange> stored, Store store);
    void BeginPlayer(const std::string& player);  // nobody's changes are his now

    // What is asked while nobody is logged in belongs to the last one who was.
    void Add(std::string requestId, std::string operation, std::string body);
    void MarkSent(const std::string& requestId);
    void Forget(const std::string& requestId);
    // Takes back what the player who is here wanted with such an operation, unless the service may have heard of it.
    std::optional<KeptChange> TakeUnsent(const std::string& operation);

    std::vector<KeptChange> OfPlayer() const;  // who is here

private:
    std::string player;
    std::vector<KeptChange> changes;
    Store store = [](const auto&) {};
};

}  // namespace vorlan::accounts
