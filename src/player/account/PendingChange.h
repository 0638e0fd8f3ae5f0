#pragma once

#include <optional>
#include <string>

namespace vorlan {

// An amount that a player has earned and the service hasn't confirmed, kept on the device until it has. It goes out under
// the same id again, so that it counts once although the first answer was lost.
struct PendingChange {
    int Amount = 0;
    std::string RequestId;
    std::string Owner;

    explicit PendingChange(int amount);  // of the player who is here

    static std::optional<PendingChange> Load(const std::string& key);  // what is the player's, if anything
    void Store(const std::string& key) const;                          // in place of any other
    void Delete(const std::string& key) const;                         // unless there is another one by now
};

}  // namespace vorlan
