#pragma once

#include "services/rooms/HostedRoom.h"

#include <set>
#include <unordered_map>

namespace vorlan {

// Decides who may come into friends' rooms, who may open them, and whose they are. Whomever a host has put out stays out until
// a host invites him again: of that room, and of those that follow it, for a rematch or where its members meet after their
// match. Strangers who look in read the names of those, so only friends who belong together open them; and whoever of them does
// so first, they are still their host's.
class Exclusions {
public:
    using Rooms = std::map<std::string, std::unique_ptr<HostedRoom>, std::less<>>;  // by their names

    // What happens in a room, from its first moment to its last.
    bool Open(HostedRoom& room, const std::string& maker, double now);  // false when he may not
    void Enter(const HostedRoom& room, const std::string& guest);
    void BeginMatch(const HostedRoom& room);  // all who have seats are friends, also whoever loses his line now
    void AddFighter(const HostedRoom& room, const std::string& fighter);
    void EndMatch(const HostedRoom& room, const std::string& teller);  // nothing if he isn't one of them
    void PutOut(const HostedRoom& room, const std::string& userId);
    bool Forgive(const HostedRoom& room);                   // whom its host invites; whether that lets anybody in
    void ReserveNames(const HostedRoom& room, double now);  // its own, and those of the rooms where it leads
    void Close(const HostedRoom& room, double now);

    bool IsOut(const HostedRoom& room, const std::string& userId) const;
    bool MayLeadTo(const std::string& name, const std::string& userId) const;  // from another room

    void ForgetOldNames(const Rooms& rooms, double now);  // but none that these rooms need
    bool IsEmpty() const { return reservedNames.empty(); }

private:
    // What a host has decided on players. All his rooms that follow each other share it. Whoever has one of them after him
    // decides for his own alone, and for those that follow it.
    struct Decisions {
        std::string Host;
        std::unordered_map<std::string, bool> StayOut{};  // by the ids of players; false for whoever was invited back
        std::shared_ptr<const Decisions> Earlier{};       // of other hosts, on everybody who isn't named here
        int EarlierCount = 0;
        bool KeepOut(const std::string& userId) const;
    };
    // Those who have opened a room, fought there, or seen the end of its match. Rooms that lead to the same next one, like a
    // match and its rematch, share them.
    struct Friends {
        std::set<std::string> Ids;
        std::set<std::string> Fighters{};  // some of them
    };
    struct OpenRoom {
        std::shared_ptr<Decisions> ItsDecisions;
        std::shared_ptr<Friends> ItsFriends;
        std::shared_ptr<std::set<std::string>> ItsFighters = std::make_shared<std::set<std::string>>();  // here alone
    };
    // Of a room that is there or was a moment ago, or of one where friends go next.
    struct ReservedName {
        int Room = 0;                             // the first one that has reserved it
        std::shared_ptr<Decisions> ItsDecisions;  // of that one, or of the room itself once it is there
        std::shared_ptr<Friends> ItsFriends;
        std::shared_ptr<const std::set<std::string>> Rivals;  // whose rematch it is; nobody else opens that
        std::set<std::string> Guests{};                       // whoever has been in the room of that name
        double Deadline = 0;
        bool IsFor(const std::string& userId) const { return (Rivals ? *Rivals : ItsFriends->Ids).contains(userId); }
    };
    std::shared_ptr<Decisions> DecisionsBefore(const HostedRoom& room) const;
    static std::shared_ptr<Decisions> DecisionsAfter(std::shared_ptr<Decisions> earlier, const std::string& host);
    OpenRoom& Find(const HostedRoom& room);
    bool IsRematchToCome(const std::string& name) const;  // of a room that friends are still on their way to

    std::unordered_map<int, OpenRoom> openRooms;  // by their numbers
    std::unordered_map<std::string, ReservedName> reservedNames;
    double sweptTime = 0;
};

}  // namespace vorlan
