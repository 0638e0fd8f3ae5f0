#include "services/rooms/Exclusions.h"

#include "base/JsonText.h"
#include "base/Log.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr double SecondsToRemember = 120;  // a room that is gone, or where it has led
constexpr double SecondsBetweenSweeps = 10;
constexpr int MostBefore = 50;  // lists of other hosts

}  // namespace

bool Exclusions::List::Has(const std::string& userId) const {
    for (const List* list = this; list; list = list->Before.get())
        if (const auto found = list->IsOut.find(userId); found != list->IsOut.end()) return found->second;
    return false;
}

// A rematch has a name of its own, but leads where the match before it has led.
std::shared_ptr<Exclusions::List> Exclusions::Before(const HostedRoom& room) const {
    for (const std::string& name : {room.Name(), room.NextName()})
        if (const auto way = ways.find(name); way != ways.end() && !room.IsOfStrangers()) return way->second.Out;
    return nullptr;
}

bool Exclusions::Begin(const HostedRoom& room, const std::string& maker, double now) {
    const auto way = ways.find(room.Name());
    if (way != ways.end() && (room.IsOfStrangers() || !way->second.Out->Guests.contains(maker))) return false;
    std::shared_ptr<List> list = Before(room);
    if (list && list->Has(maker)) return false;
    if (!list || list->Depth == MostBefore) list = std::make_shared<List>(List{.Hosts = {maker}});
    else if (!list->Hosts.contains(maker))
        list = std::make_shared<List>(List{.Hosts = {maker}, .Before = list, .Depth = list->Depth + 1});
    lists[room.Number()] = std::move(list);
    Remember(room, now);
    return true;
}

// He may make them anew, and where they lead, also by another line.
void Exclusions::Enter(const HostedRoom& room, const std::string& guest) {
    lists.at(room.Number())->Guests.insert(guest);
    std::vector<std::string> names = room.Ways();
    names.push_back(room.Name());
    for (const std::string& name : names)
        if (const auto way = ways.find(name); way != ways.end()) way->second.Out->Guests.insert(guest);
}

void Exclusions::Lead(const HostedRoom& room, const std::string& host) { lists.at(room.Number())->Hosts.insert(host); }

bool Exclusions::HasLed(const std::string& userId, const std::string& name) const {
    const auto way = ways.find(name);
    return way != ways.end() && way->second.Out->Hosts.contains(userId);
}

void Exclusions::End(const HostedRoom& room, double now) {
    Remember(room, now);
    lists.erase(room.Number());
}

void Exclusions::Remember(const HostedRoom& room, double now) {
    const std::shared_ptr<List>& list = lists.at(room.Number());
    ways.try_emplace(room.Name(), list).first->second.Deadline = now + SecondsToRemember;
    for (const std::string& name : room.Ways())
        ways.try_emplace(name, list).first->second.Deadline = now + SecondsToRemember;
}

void Exclusions::ForgetOld(const Rooms& rooms, double now) {
    if (now < sweptTime + SecondsBetweenSweeps) return;
    sweptTime = now;
    for (const auto& [name, room] : rooms) Remember(*room, now);
    std::erase_if(ways, [=](const auto& way) { return way.second.Deadline < now; });
}

void Exclusions::Add(const HostedRoom& room, const std::string& userId) {
    lists.at(room.Number())->IsOut[userId] = true;
}

bool Exclusions::Has(const HostedRoom& room, const std::string& userId) const {
    return !room.IsOfStrangers() && lists.at(room.Number())->Has(userId);
}

bool Exclusions::Forgive(const HostedRoom& room, const std::string& invited) try {
    if (invited.empty()) return false;
    bool isAnybodyForgiven = false;
    for (const ExpectedPlayer& player : ParseRecord<std::vector<ExpectedPlayer>>("invited", invited))
        if (Has(room, player.UserId)) {
            lists.at(room.Number())->IsOut[player.UserId] = false;
            isAnybodyForgiven = true;
        }
    return isAnybodyForgiven;
} catch (const JsonError& error) {
    LogWarning("It can't be read whom a host has invited: {0}", error.what());
    return false;
}

}  // namespace vorlan
