#include "services/rooms/Exclusions.h"

#include "base/JsonText.h"
#include "base/Log.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr double SecondsReserved = 120;  // for a name, once its room is gone, or the one that leads there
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

// Nobody takes a name where others go if he hasn't been with them, or is out himself.
bool Exclusions::Open(const HostedRoom& room, const std::string& maker, double now) {
    const auto name = reservedNames.find(room.Name());
    const bool isReserved = name != reservedNames.end();
    if (isReserved && (room.IsOfStrangers() || !name->second.ItsDecisions->Guests.contains(maker))) return false;
    std::shared_ptr<Decisions> its = DecisionsBefore(room);
    if (its && its->KeepOut(maker)) return false;
    if (!its || its->EarlierCount == MostEarlierDecisions)
        its = std::make_shared<Decisions>(Decisions{.Hosts = {maker}});
    else if (!its->Hosts.contains(maker))
        its = std::make_shared<Decisions>(
            Decisions{.Hosts = {maker}, .Earlier = its, .EarlierCount = its->EarlierCount + 1});
    decisions[room.Number()] = std::move(its);
    ReserveNames(room, now);
    return true;
}

// He may open it anew, and the rooms where it leads, also by another line.
void Exclusions::Enter(const HostedRoom& room, const std::string& guest) {
    decisions.at(room.Number())->Guests.insert(guest);
    std::vector<std::string> names = room.Ways();
    names.push_back(room.Name());
    for (const std::string& name : names)
        if (const auto found = reservedNames.find(name); found != reservedNames.end())
            found->second.ItsDecisions->Guests.insert(guest);
}

void Exclusions::AddHost(const HostedRoom& room, const std::string& host) {
    decisions.at(room.Number())->Hosts.insert(host);
}

void Exclusions::PutOut(const HostedRoom& room, const std::string& userId) {
    decisions.at(room.Number())->StayOut[userId] = true;
}

bool Exclusions::Forgive(const HostedRoom& room, const std::string& invited) try {
    if (invited.empty()) return false;
    bool isAnybodyForgiven = false;
    for (const ExpectedPlayer& player : ParseRecord<std::vector<ExpectedPlayer>>("invited", invited))
        if (IsOut(room, player.UserId)) {
            decisions.at(room.Number())->StayOut[player.UserId] = false;
            isAnybodyForgiven = true;
        }
    return isAnybodyForgiven;
} catch (const JsonError& error) {
    LogWarning("It can't be read whom a host has invited: {0}", error.what());
    return false;
}

void Exclusions::ReserveNames(const HostedRoom& room, double now) {
    const std::shared_ptr<Decisions>& its = decisions.at(room.Number());
    std::vector<std::string> names = room.Ways();
    names.push_back(room.Name());
    for (const std::string& name : names)
        reservedNames.try_emplace(name, its).first->second.Deadline = now + SecondsReserved;
}

void Exclusions::Close(const HostedRoom& room, double now) {
    ReserveNames(room, now);
    decisions.erase(room.Number());
}

bool Exclusions::IsOut(const HostedRoom& room, const std::string& userId) const {
    return !room.IsOfStrangers() && decisions.at(room.Number())->KeepOut(userId);
}

bool Exclusions::HasLedTo(const std::string& name, const std::string& userId) const {
    const auto found = reservedNames.find(name);
    return found != reservedNames.end() && found->second.ItsDecisions->Hosts.contains(userId);
}

void Exclusions::ForgetOldNames(const Rooms& rooms, double now) {
    if (now < sweptTime + SecondsBetweenSweeps) return;
    sweptTime = now;
    for (const auto& [name, room] : rooms) ReserveNames(*room, now);
    std::erase_if(reservedNames, [=](const auto& name) { return name.second.Deadline < now; });
}

}  // namespace vorlan
