#include "services/rooms/Exclusions.h"

#include "base/JsonText.h"
#include "base/Log.h"

#include <algorithm>
#include <array>

namespace vorlan {

// Its own and that of the one after it, if there is to be one.
static std::array<std::string, 2> NamesOf(const HostedRoom& room) {
    return {room.Name(), room.NextName().empty() ? room.Name() : room.NextName()};
}

void Exclusions::Begin(const HostedRoom& room, double now) {
    const auto known = entries.find(room.Name());
    if (known == entries.end()) return;
    for (const std::string& userId : std::set(known->second.UserIds)) Add(room, userId, now);
}

void Exclusions::Add(const HostedRoom& room, const std::string& userId, double now) {
    for (const std::string& name : NamesOf(room)) entries[name].UserIds.insert(userId);
    Keep(room, now);
}

bool Exclusions::Has(const HostedRoom& room, const std::string& userId) const {
    return std::ranges::any_of(NamesOf(room), [&](const std::string& name) {
        const auto entry = entries.find(name);
        return entry != entries.end() && entry->second.UserIds.contains(userId);
    });
}

bool Exclusions::Forgive(const HostedRoom& room, const std::string& invited) try {
    if (invited.empty() || !entries.contains(room.Name())) return false;
    size_t forgiven = 0;
    for (const ExpectedPlayer& player : ParseRecord<std::vector<ExpectedPlayer>>("invited", invited))
        for (const std::string& name : NamesOf(room)) forgiven += entries[name].UserIds.erase(player.UserId);
    return forgiven > 0;
} catch (const JsonError& error) {
    LogWarning("It can't be read whom a host has invited: {0}", error.what());
    return false;
}

void Exclusions::Keep(const HostedRoom& room, double now) {
    constexpr double SecondsToRemember = 1800;
    for (const std::string& name : NamesOf(room))
        if (const auto entry = entries.find(name); entry != entries.end())
            entry->second.Deadline = now + SecondsToRemember;
}

void Exclusions::ForgetOld(double now) {
    std::erase_if(entries, [=](const auto& entry) { return entry.second.Deadline < now; });
}

}  // namespace vorlan
