#pragma once

#include "services/accounts/ServiceContent.h"
#include "services/accounts/Sql.h"

namespace vorlan::accounts {

constexpr int64_t MillisecondsOfDay = 24 * 3'600'000;

inline int64_t DayOf(UtcTime time) { return std::chrono::floor<std::chrono::days>(time).time_since_epoch().count(); }

// One player's call while it is being answered: all it reads belongs together, and all it writes stays or goes together.
struct Transaction {
    Sql& Db;
    const ServiceContent& Content;
    BuildEnvironment Environment{};
    UtcTime Now{};
    std::string Player;    // who calls
    std::string Reason{};  // what for, as the ledger tells it
    std::string RequestId{};
    int64_t Change = 0;              // the player's count of changes
    bool BelievesPlayer = false;     // who plays alone on his device may as well say how his matches ended
    bool IsRefused = false;          // whoever answers "no" leaves nothing behind
    std::vector<std::string> Log{};  // what became of the player's own things, for his game alone
    // Once it was asked for: all of this belongs to one, whatever begins meanwhile.
    std::optional<int32_t> Season{};

    // Builds for tests may name theirs, but not where real players are.
    void SetEnvironment(const std::string& name) {
        const auto wanted = ToEnum<BuildEnvironment>(name);
        if (Environment != BuildEnvironment::Production && wanted && Content.Has(*wanted)) Environment = *wanted;
    }
    const Configuration& Config() const { return Content.For(Environment); }
    int64_t Milliseconds() const { return Now.time_since_epoch().count(); }
    int64_t Day() const { return DayOf(Now); }
};

inline UtcTime TimeOf(int64_t milliseconds) { return UtcTime(std::chrono::milliseconds(milliseconds)); }

// Both ends are possible.
int32_t DrawNumber(int32_t from, int32_t to);
bool DrawChance(float chance);

template <class List>
const auto& DrawWeighted(const List& entries) {  // not from an empty list
    int32_t total = 0;
    for (const auto& entry : entries) total += entry.Weight;
    int32_t drawn = DrawNumber(1, total);
    for (const auto& entry : entries)
        if ((drawn -= entry.Weight) <= 0) return entry;
    return entries.back();
}

}  // namespace vorlan::accounts
