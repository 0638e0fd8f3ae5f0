#pragma once

#include "services/rooms/HostedRoom.h"

namespace vorlan {

// Whom the hosts of friends' rooms have put out. Until a host invites him again he stays out of that room, and of the one
// where its members meet after their match.
class Exclusions {
public:
    void Begin(const HostedRoom& room, double now);  // whoever is out of it stays out of the one after it, too
    void Add(const HostedRoom& room, const std::string& userId, double now);
    bool Has(const HostedRoom& room, const std::string& userId) const;
    // Hosts tell in JSON whom they have invited. Says whether that changes anything.
    bool Forgive(const HostedRoom& room, const std::string& invited);

    void Keep(const HostedRoom& room, double now);  // now and then
    void ForgetOld(double now);                     // of rooms that have been gone for long

private:
    struct Entry {
        std::set<std::string> UserIds;
        double Deadline = 0;
    };
    std::map<std::string, Entry> entries;  // by the names of rooms
};

}  // namespace vorlan
