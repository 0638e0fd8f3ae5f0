#pragma once

#include "services/rooms/HostedRoom.h"

#include <unordered_map>

namespace vorlan {

// Whom the hosts of friends' rooms have put out. Until a host invites him again he stays out of that room, and of the one
// where its members meet after their match.
class Exclusions {
public:
    void Add(const HostedRoom& room, const std::string& userId, double now);
    bool Has(const HostedRoom& room, const std::string& userId) const;
    void Begin(const HostedRoom& room, double now);  // whoever is out of it stays out of the one after it, too
    // Hosts tell in JSON whom they have invited. Says whether that changes anything.
    bool Forgive(const HostedRoom& room, const std::string& invited);
    void ForgetOld(double now, const std::function<bool(const std::string&)>& isThere);  // rooms by their names

private:
    struct Exclusion {
        std::string Room, Next;  // their names, the second may be empty
        double Deadline = 0;     // unless one of them is there
        bool Concerns(const HostedRoom& room) const;
    };
    std::unordered_map<std::string, std::vector<Exclusion>> exclusions;  // by the ids of players
};

}  // namespace vorlan
