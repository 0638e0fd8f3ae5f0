#include "services/rooms/Exclusions.h"

#include "base/JsonText.h"
#include "base/Log.h"

#include <algorithm>

namespace vorlan {
namespace {

// For a name, once its room is gone, or the one that leads there. Games try for 180 to find back to their friends.
constexpr double SecondsReserved = 200;
constexpr double SecondsBetweenSweeps = 10;
constexpr int MostEarlierDecisions = 50;

}  // namespace

bool Exclusions::Decisions::KeepOut(const std::string& userId) const {
    for (const Decisions* each = this; each; each = each->Earlier.get())
        if (const auto found = each->StayOut.find(userId); found != each->StayOut.end()) return found->second;
    return false;
}

// A rematch has a name of its own, but leads where the match before it has led.
std::shared_ptr<Exclusions::Decisions> Exclusions::DecisionsBefore(const HostedRoom& room) const {
    if (room.IsOfStrangers()) return nullptr;
    for (const std::string& name : {room.Name(), room.NextName()})
        if (const auto found = reservedNames.find(name); found != reservedNames.end())
            return found->second.ItsDecisions;
    return nullptr;
}

// Where games meet that have lost their host at the end, before he could name another room.
static std::string RematchWithoutHost(const HostedRoom& room) { return room.Name() + "+"; }

// Whoever has been in a room may open it anew, since all in it may lose their lines at once.
bool Exclusions::Open(const HostedRoom& room, const std::string& maker, double now) {
    if (const auto name = reservedNames.find(room.Name()); name != reservedNames.end()) {
        const bool isHis = name->second.Guests.contains(maker) || name->second.ItsFriends->Ids.contains(maker);
        if (room.IsOfStrangers() || !isHis) return false;
    }
    std::shared_ptr<Decisions> its = DecisionsBefore(room);
    if (its && its->KeepOut(maker)) return false;
    if (!its || its->EarlierCount == MostEarlierDecisions)
        its = std::make_shared<Decisions>(Decisions{.Hosts = {maker}});
    else if (!its->Hosts.contains(maker))
        its = std::make_shared<Decisions>(
            Decisions{.Hosts = {maker}, .Earlier = its, .EarlierCount = its->EarlierCount + 1});
    const auto next = reservedNames.find(room.NextName());
    const bool isRematch = next != reservedNames.end();
    openRooms[room.Number()] = {
        std::move(its), isRematch ? next->second.ItsFriends : std::make_shared<Friends>(Friends{{maker}})};
    // Nobody goes on to a rematch of the room that had this name before, unless they have fought there.
    const auto rematch = reservedNames.find(RematchWithoutHost(room));
    if (rematch != reservedNames.end() && !rematch->second.ItsFriends->HaveFought) reservedNames.erase(rematch);
    ReserveNames(room, now);
    return true;
}

void Exclusions::Enter(const HostedRoom& room, const std::string& guest) {
    reservedNames.at(room.Name()).Guests.insert(guest);
}

// When friends have lost their lines in a match, somebody who has only watched leads their room, but not them.
void Exclusions::AddHost(const HostedRoom& room, const std::string& host) {
    const OpenRoom& its = openRooms.at(room.Number());
    if (its.ItsFriends->HaveFought && !its.ItsFriends->Ids.contains(host)) return;
    its.ItsDecisions->Hosts.insert(host);
    its.ItsFriends->Ids.insert(host);
}

void Exclusions::AddFighter(const HostedRoom& room, const std::string& fighter) {
    Friends& friends = *openRooms.at(room.Number()).ItsFriends;
    friends.HaveFought = true;
    friends.Ids.insert(fighter);
}

// Each of them tells it when he sees it, and one might tell it too early.
void Exclusions::EndMatch(const HostedRoom& room, const std::string& teller) {
    std::set<std::string>& friends = openRooms.at(room.Number()).ItsFriends->Ids;
    if (!friends.contains(teller)) return;
    for (const std::string& userId : room.Present()) friends.insert(userId);
}

void Exclusions::PutOut(const HostedRoom& room, const std::string& userId) {
    openRooms.at(room.Number()).ItsDecisions->StayOut[userId] = true;
}

bool Exclusions::Forgive(const HostedRoom& room, const std::string& invited) try {
    if (invited.empty()) return false;
    bool isAnybodyForgiven = false;
    for (const ExpectedPlayer& player : ParseRecord<std::vector<ExpectedPlayer>>("invited", invited))
        if (IsOut(room, player.UserId)) {
            openRooms.at(room.Number()).ItsDecisions->StayOut[player.UserId] = false;
            isAnybodyForgiven = true;
        }
    return isAnybodyForgiven;
} catch (const JsonError& error) {
    LogWarning("It can't be read whom a host has invited: {0}", error.what());
    return false;
}

void Exclusions::ReserveNames(const HostedRoom& room, double now) {
    const OpenRoom& its = openRooms.at(room.Number());
    std::vector<std::string> names = room.Ways();
    names.insert(names.end(), {room.Name(), RematchWithoutHost(room)});
    for (const std::string& name : names)
        reservedNames.try_emplace(name, its.ItsDecisions, its.ItsFriends).first->second.Deadline =
            now + SecondsReserved;
}

void Exclusions::Close(const HostedRoom& room, double now) {
    ReserveNames(room, now);
    openRooms.erase(room.Number());
}

bool Exclusions::IsOut(const HostedRoom& room, const std::string& userId) const {
    return !room.IsOfStrangers() && openRooms.at(room.Number()).ItsDecisions->KeepOut(userId);
}

bool Exclusions::MayLeadTo(const std::string& name, const std::string& userId) const {
    const auto found = reservedNames.find(name);
    return found == reservedNames.end() || found->second.ItsFriends->Ids.contains(userId);
}

void Exclusions::ForgetOldNames(const Rooms& rooms, double now) {
    if (now < sweptTime + SecondsBetweenSweeps) return;
    sweptTime = now;
    for (const auto& [name, room] : rooms) ReserveNames(*room, now);
    std::erase_if(reservedNames, [=](const auto& name) { return name.second.Deadline < now; });
}

}  // namespace vorlan
