#pragma once

#include "services/accounts/MatchRecords.h"
#include "services/accounts/RankedMatches.h"

#include <map>
#include <mutex>
#include <set>

namespace vorlan {

// The accounts of a round's players, as far as rooms and matches need them.
class Books : public accounts::MatchRecords, public accounts::RankedMatches {
public:
    // Filled before anybody plays.
    std::map<std::string, accounts::MatchRecord> Records;
    std::set<std::string> Unsteady;  // who may leave a match by themselves

    std::string Trouble() const;
    int Judged() const;  // matches between the cheat and somebody honest

    accounts::MatchRecord RecordOf(const std::string& player) override { return Records[player]; }
    void NoteMatch(const std::string&) override {}
    void Begin(const std::string& match, const std::vector<accounts::RankedPlayer>& players) override;
    void End(
        const std::string& match, const std::vector<std::string>& present, std::optional<int32_t> winningTeam) override;

private:
    mutable std::mutex mutex;
    std::map<std::string, std::vector<accounts::RankedPlayer>> matches;
    std::string trouble;
    int judged = 0;
};

}  // namespace vorlan
