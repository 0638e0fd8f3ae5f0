#pragma once

#include "Observer.h"

// The duels of everybody against everybody.
struct Pairings {
    int DuelsOfEach;  // two
    std::vector<std::string> Fighters;
    std::map<std::pair<size_t, size_t>, Tally> Duels;  // the first one comes earlier among the fighters

    // Prints the table, and what breaks the limits that the game sets itself. Few duels prove little, so they are given
    // room. Returns whether all is well.
    bool Print() const;

private:
    void PrintTable() const;
    std::vector<std::string> FindFaults() const;

    // In percent
    double WinsOf(size_t fighter, size_t opponent) const;
    double WinsOf(size_t fighter) const;
    double FallsOf(size_t fighter) const;  // of his deaths those that nobody caused
    double ShareInTime() const;
    double WinsOfFirstSeat() const;
    std::map<std::string, double> SharesOf(const std::string& fighter) const;  // of his hits, by attack
};
