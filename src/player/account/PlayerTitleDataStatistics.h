#pragma once

#include "sim/frame/Characters.h"

#include "base/Json.h"

#include <optional>
#include <string>
#include <vector>

namespace vorlan {

namespace sim {
struct Character;
}  // namespace sim

// One match of a player in numbers.
struct MatchStatistics {
    int kills = 0;
    int deaths = 0;
    float totalDamage = 0;
    float totalDamageRecieved = 0;
    sim::Characters CharacterChosen = sim::Characters::Random;

    static MatchStatistics CreateFromCharacter(const sim::Character* character);  // all 0 without one
};
VORLAN_DESCRIBE(MatchStatistics, (), (kills, deaths, totalDamage, totalDamageRecieved, CharacterChosen))

struct MatchOutcome {
    bool isRanked = false;
    bool isOffline = false;
    bool won = false;
    bool lost = false;
    bool draw = false;

    bool operator==(const MatchOutcome&) const = default;
};

struct PlayerTitleDataStatisticsValues {
    int Online = 0;
    int Ranked = 0;
    int Offline = 0;
    int Won = 0;
    int Lost = 0;
    int Draw = 0;
    int Kills = 0;
    int Deaths = 0;
    float DamageDone = 0;
    float DamageRecieved = 0;

    void IncrementStatistics(const MatchOutcome& outcome, const MatchStatistics& match);
    void CorrectResult(const MatchOutcome& counted, const MatchOutcome& real);
    void TakeBackLoss(const MatchStatistics& match, bool isRanked);

private:
    void CountOnline(const MatchOutcome& outcome);
};
VORLAN_DESCRIBE(PlayerTitleDataStatisticsValues, (),
    (Online, Ranked, Offline, Won, Lost, Draw, Kills, Deaths, DamageDone, DamageRecieved))

struct PlayerTitleDataCharacterStatisticValues : PlayerTitleDataStatisticsValues {
    std::string Character;  // a name of `Characters`
};
VORLAN_DESCRIBE(PlayerTitleDataCharacterStatisticValues, (PlayerTitleDataStatisticsValues), (Character))

// All matches of a player, together and with each fighter.
struct PlayerTitleDataStatistics {
    int MP = 0, MW = 0, ML = 0, MD = 0, RP = 0;  // played, won, lost, drawn, ranked: as old versions counted them
    std::optional<PlayerTitleDataStatisticsValues> Values;
    std::vector<PlayerTitleDataCharacterStatisticValues> CharacterValues;

    PlayerTitleDataStatisticsValues& SyncToNewStructure();  // takes over the old counters
    void IncrementStatistics(const MatchOutcome& outcome, const MatchStatistics& match);
    void CorrectResult(const MatchOutcome& counted, const MatchOutcome& real, sim::Characters character);
    void TakeBackLoss(const MatchStatistics& match, bool isRanked);  // with what was counted at the time
    sim::Characters PrimaryLegend() const;                           // the fighter of most online matches
    // With one fighter; all 0 without a match.
    PlayerTitleDataCharacterStatisticValues GetCharacterValues(sim::Characters character) const;
};
VORLAN_DESCRIBE(PlayerTitleDataStatistics, (), (MP, MW, ML, MD, RP, Values, CharacterValues))

}  // namespace vorlan
