#pragma once

#include <string>

// Blows that follow each other so fast that whoever was met by the first can't leave before the last.
struct Combo {
    double Damage = 0;
    std::string Moves;
    bool Kills = false;
};

struct ComboStart {
    std::string Fighter, Victim = "Spartacus";
    int Damage = 0;       // that the victim has suffered already
    bool AtEdge = false;  // in the middle of the arena otherwise
    std::string First{};  // the move that it begins with, or any
};

// The worst one, whichever way the victim holds his stick.
Combo FindCombo(const ComboStart& start);
