#pragma once

#include <string>
#include <vector>

// From which damage on each move of a fighter throws somebody out who steers well and then tries to come back.
struct KillDamage {
    static constexpr int Never = 250;
    std::string Fighter, Move;
    int FromMiddle = Never;  // on the smallest arena for it
    int AtEdge = Never;      // a step from where the ground ends
    int AtClimber = Never;   // downwards at somebody who comes up beside the ground
};

std::vector<KillDamage> MeasureKills(const std::string& fighter, const std::vector<std::string>& arenas);
