#pragma once

#include "sim/frame/Frame.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// What happened in one match or in many.
struct Tally {
    struct Fighter {
        int Matches = 0;
        int Wins = 0;
        int Kills = 0;
        int Deaths = 0;
        int Falls = 0;    // deaths that nobody caused
        int Shields = 0;  // how often it raised its own
        int Dodges = 0;
        int Ledges = 0;  // how often it hung on one
        double DamageTaken = 0;
        int LongestRest = 0;  // ticks without a step while an opponent lived
        int Runs = 0;         // ticks on his way,
        int RunsInVain = 0;   // and those of them that led nowhere
        int Items = 0;        // picked up
    };

    std::map<std::string, Fighter> Fighters;
    std::map<std::string, int> Hits;  // by attack, whose name begins with that of its fighter
    std::vector<double> KnockoutDamage;
    std::vector<double> Seconds;  // how long matches took
    int Unfinished = 0;
    std::map<int, int> WinsOfTeam;    // by its number, which is the seat of whoever fights alone
    std::vector<std::string> Faults;  // that ended one

    int TotalHits() const;
    int TotalDeaths() const;
};

// Listens to a match from within. It is the last of the systems and changes nothing.
class Observer final : public vorlan::sim::SimSystemBase {
public:
    explicit Observer(Tally& tally) : tally(tally) {}

    void Update(vorlan::sim::Frame& frame) override;
    void OnHit(vorlan::sim::Frame& frame, vorlan::sim::AttackInfo info, vorlan::sim::Character& defender,
        vorlan::sim::Attack& attack);
    void OnItemPickup(
        vorlan::sim::Frame& frame, vorlan::sim::EntityRefItem item, vorlan::sim::EntityRefCharacter character);
    void OnCharacterDeath(vorlan::sim::Frame& frame, vorlan::sim::EntityRefCharacter character);
    void OnCharacterKill(
        vorlan::sim::Frame& frame, vorlan::sim::EntityRefCharacter killer, vorlan::sim::EntityRefCharacter killed);

private:
    struct Past {
        vorlan::sim::FixedVector2 RestingPlace{};
        int RestsSince = 0;
        vorlan::sim::Fixed X{};
        const vorlan::sim::CharacterStateData* State = nullptr;
    };

    // Whether it is somebody's creature, not a fighter of its own. Once it is out of the match, only we remember.
    bool IsCalled(const vorlan::sim::Character& character);
    void CountStates(const vorlan::sim::Character& character, Past& past, Tally::Fighter& fighter);
    static void CountRuns(const vorlan::sim::Character& character, Past& past, Tally::Fighter& fighter);

    Tally& tally;
    std::map<std::pair<int, int>, Past> pasts;  // by the character's slot and version
    std::set<std::pair<int, int>> called;
    vorlan::sim::EntityRefCharacter lastKilled = vorlan::sim::EntityRefCharacter::None();
};

std::string NameOf(const vorlan::sim::Frame& frame, const vorlan::sim::Character& character);
