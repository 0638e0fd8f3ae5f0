#pragma once

#include "services/rooms/HostedRoom.h"

#include <set>
#include <unordered_map>

namespace vorlan {

// Whom the hosts of friends' rooms have put out. Until a host invites him again he stays out of that room, and of those that
// follow it, for a rematch or where its members meet after their match.
class Exclusions {
public:
    using Rooms = std::map<std::string, std::unique_ptr<HostedRoom>, std::less<>>;  // by their names

    // Not where others go if he hasn't been with them, or is out himself.
    bool Begin(const HostedRoom& room, const std::string& maker, double now);
    void Enter(const HostedRoom& room, const std::string& guest);
    void Remember(const HostedRoom& room, double now);           // and where it leads by now
    void Lead(const HostedRoom& room, const std::string& host);  // into a match
    void End(const HostedRoom& room, double now);
    bool Knows(const std::string& name) const { return ways.contains(name); }  // a room, or that one leads there
    bool HasLed(const std::string& userId, const std::string& name) const;     // there, or to there
    void ForgetOld(const Rooms& rooms, double now);                            // but nothing of those that are there

    void Add(const HostedRoom& room, const std::string& userId);
    bool Has(const HostedRoom& room, const std::string& userId) const;
    // Hosts tell in JSON whom they have invited. Says whether that changes anything.
    bool Forgive(const HostedRoom& room, const std::string& invited);

private:
    // Rooms that follow each other share one if they are made by somebody who has led one of them. What anybody else decides
    // in a room that he makes counts for that one, and for those that follow it.
    struct List {
        std::set<std::string> Hosts;
        std::set<std::string> Guests{};                 // whoever has come in, hosts among them
        std::unordered_map<std::string, bool> IsOut{};  // by the ids of players
        std::shared_ptr<const List> Before{};           // decides on all others
        int Depth = 0;
        bool Has(const std::string& userId) const;
    };
    struct Way {
        std::shared_ptr<List> Out;
        double Deadline = 0;
    };
    std::shared_ptr<List> Before(const HostedRoom& room) const;

    std::unordered_map<int, std::shared_ptr<List>> lists;  // by the numbers of the rooms that are there
    std::unordered_map<std::string, Way> ways;             // by the names of rooms; the first one there counts
    double sweptTime = 0;
};

}  // namespace vorlan
