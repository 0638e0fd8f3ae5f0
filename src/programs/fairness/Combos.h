#pragma once

#include <string>

// Blows that follow each other so fast that whoever was met by the first can't leave before the last.
struct Combo {
    double Damage = 0;
    std::string Moves;
    bool Kills = false;
};

// The worst one for somebody who has suffered so much already, whichever way he holds his stick. With `first` only
// those that begin with that move.
Combo FindCombo(const std::string& fighter, int damage, const std::string& first = "");
