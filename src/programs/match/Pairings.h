#pragma once

#include "Observer.h"

// The duels of everybody against everybody.
struct Pairings {
    std::vector<std::string> Fighters;
    std::map<std::pair<size_t, size_t>, Tally> Duels;  // the first one comes earlier among the fighters

    double WinsOf(size_t fighter, size_t opponent) const;                      // in percent,
    double WinsOf(size_t fighter) const;                                       // as is that against everybody
    std::map<std::string, double> SharesOf(const std::string& fighter) const;  // each move's, of his own hits

    // Prints the table, and what breaks the limits that the game sets itself. Few duels prove little, so they are given
    // room. Returns whether all is well.
    bool Print() const;

private:
    void PrintTable() const;
};
