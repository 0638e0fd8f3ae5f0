#include "services/rooms/Exclusions.h"

#include "base/JsonText.h"
#include "base/Log.h"

#include <algorithm>

namespace vorlan {

constexpr double SecondsToRemember = 1800;

// Rooms that lead to the same one, as for a rematch, are one.
bool Exclusions::Exclusion::Concerns(const HostedRoom& room) const {
    const std::string next = room.NextName();
    return room.Name() == Room || room.Name() == Next || (!next.empty() && (next == Room || next == Next));
}

void Exclusions::Add(const HostedRoom& room, const std::string& userId, double now) {
    exclusions[userId].push_back({room.Name(), room.NextName(), now + SecondsToRemember});
}

bool Exclusions::Has(const HostedRoom& room, const std::string& userId) const {
    const auto found = exclusions.find(userId);
    return found != exclusions.end() &&
           std::ranges::any_of(found->second, [&](const Exclusion& each) { return each.Concerns(room); });
}

void Exclusions::Begin(const HostedRoom& room, double now) {
    for (const auto& [userId, rooms] : exclusions)
        if (Has(room, userId)) Add(room, userId, now);
}

bool Exclusions::Forgive(const HostedRoom& room, const std::string& invited) try {
    if (exclusions.empty() || invited.empty()) return false;
    size_t forgiven = 0;
    for (const ExpectedPlayer& player : ParseRecord<std::vector<ExpectedPlayer>>("invited", invited))
        if (const auto found = exclusions.find(player.UserId); found != exclusions.end())
            forgiven += std::erase_if(found->second, [&](const Exclusion& each) { return each.Concerns(room); });
    return forgiven > 0;
} catch (const JsonError& error) {
    LogWarning("It can't be read whom a host has invited: {0}", error.what());
    return false;
}

void Exclusions::ForgetOld(double now, const std::function<bool(const std::string&)>& isThere) {
    const auto isOld = [&](Exclusion& each) {
        if (isThere(each.Room) || isThere(each.Next)) each.Deadline = now + SecondsToRemember;
        return each.Deadline < now;
    };
    for (auto& [userId, rooms] : exclusions) std::erase_if(rooms, isOld);
    std::erase_if(exclusions, [](const auto& entry) { return entry.second.empty(); });
}

}  // namespace vorlan
