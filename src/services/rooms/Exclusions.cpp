#include "services/rooms/Exclusions.h"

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

std::shared_ptr<Exclusions::Decisions> Exclusions::DecisionsAfter(
    std::shared_ptr<Decisions> earlier, const std::string& host) {
    if (earlier->EarlierCount == MostEarlierDecisions) earlier = std::make_shared<Decisions>();
    const int count = earlier->EarlierCount + 1;
    return std::make_shared<Decisions>(Decisions{.Host = host, .Earlier = std::move(earlier), .EarlierCount = count});
}

// It may be somebody else's since it was looked at last.
Exclusions::OpenRoom& Exclusions::Find(const HostedRoom& room) {
    OpenRoom& its = openRooms.at(room.Number());
    if (!room.Host().empty() && its.ItsDecisions->Host != room.Host())
        its.ItsDecisions = DecisionsAfter(std::move(its.ItsDecisions), room.Host());
    return its;
}

// Whoever has been in a room may open it anew, since all in it may lose their lines at once.
bool Exclusions::Open(HostedRoom& room, const std::string& maker, double now) {
    std::set<std::string> friends;
    if (const auto name = reservedNames.find(room.Name()); name != reservedNames.end()) {
        const bool isHis = name->second.Guests.contains(maker) || name->second.IsFor(maker);
        if (room.IsOfStrangers() || !isHis) return false;
        friends = name->second.ItsFriends->Fighters;
    } else if (IsRematchToCome(room.Name())) {
        return false;
    }
    std::shared_ptr<Decisions> its = DecisionsBefore(room);
    if (its && its->KeepOut(maker)) return false;
    if (!its) its = std::make_shared<Decisions>(Decisions{.Host = maker});
    room.BelongTo(its->Host, std::move(friends), now);
    const auto next = reservedNames.find(room.NextName());
    const bool isRematch = next != reservedNames.end();
    openRooms[room.Number()] = {
        std::move(its), isRematch ? next->second.ItsFriends : std::make_shared<Friends>(Friends{{maker}})};
    // Nobody goes on to a rematch of the room that had this name before, unless they have fought there.
    const auto rematch = reservedNames.find(room.SpareName());
    const bool isForNobody =
        rematch != reservedNames.end() && rematch->second.Rivals && rematch->second.Rivals->empty();
    if (isForNobody) reservedNames.erase(rematch);
    ReserveNames(room, now);
    return true;
}

void Exclusions::Enter(const HostedRoom& room, const std::string& guest) {
    reservedNames.at(room.Name()).Guests.insert(guest);
}

void Exclusions::BeginMatch(const HostedRoom& room) {
    for (const std::string& fighter : room.Fighting()) AddFighter(room, fighter);
}

void Exclusions::AddFighter(const HostedRoom& room, const std::string& fighter) {
    const OpenRoom& its = openRooms.at(room.Number());
    for (std::set<std::string>* each : {&its.ItsFriends->Ids, &its.ItsFriends->Fighters, its.ItsFighters.get()})
        each->insert(fighter);
}

// Each of them tells it when he sees it, and one might tell it too early.
void Exclusions::EndMatch(const HostedRoom& room, const std::string& teller) {
    std::set<std::string>& friends = openRooms.at(room.Number()).ItsFriends->Ids;
    if (!friends.contains(teller)) return;
    for (const std::string& userId : room.Present()) friends.insert(userId);
}

void Exclusions::PutOut(const HostedRoom& room, const std::string& userId) {
    Find(room).ItsDecisions->StayOut[userId] = true;
}

bool Exclusions::Forgive(const HostedRoom& room) {
    bool isAnybodyForgiven = false;
    for (const ExpectedPlayer& player : room.Invited())
        if (IsOut(room, player.UserId)) {
            Find(room).ItsDecisions->StayOut[player.UserId] = false;
            isAnybodyForgiven = true;
        }
    return isAnybodyForgiven;
}

void Exclusions::ReserveNames(const HostedRoom& room, double now) {
    const OpenRoom& its = Find(room);
    std::vector<std::string> names = room.Ways();
    names.push_back(room.Name());
    for (const std::string& name : names) {
        if (name != room.SpareName() && IsRematchToCome(name)) continue;  // it would be kept from those who fight there
        const bool isRematch = name != room.Name() && name != room.NextName();
        const auto rivals = isRematch ? its.ItsFighters : nullptr;
        ReservedName& reserved =
            reservedNames.try_emplace(name, room.Number(), its.ItsDecisions, its.ItsFriends, rivals).first->second;
        if (name == room.Name() || reserved.Room == room.Number()) reserved.ItsDecisions = its.ItsDecisions;
        reserved.Deadline = now + SecondsReserved;
    }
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
    return found == reservedNames.end() ? !IsRematchToCome(name) : found->second.IsFor(userId);
}

bool Exclusions::IsRematchToCome(const std::string& name) const {
    return !reservedNames.contains(name) && reservedNames.contains(name.substr(0, name.find_last_not_of('+') + 1));
}

void Exclusions::ForgetOldNames(const Rooms& rooms, double now) {
    if (now < sweptTime + SecondsBetweenSweeps) return;
    sweptTime = now;
    for (const auto& [name, room] : rooms) ReserveNames(*room, now);
    std::erase_if(reservedNames, [=](const auto& name) { return name.second.Deadline < now; });
}

}  // namespace vorlan
