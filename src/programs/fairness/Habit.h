#pragma once

#include <string>
#include <vector>

// Somebody who fights in one way all evening. He sees the other one late.
struct Habit {
    enum class Way { RunsUp, Waits, AtEdge };  // the last one runs up, too, and meets whoever comes back at the ledge
    enum class Then { Nothing, StepsBack, Shields, Jumps };

    std::string One, Other;  // pressed in turn; most have but one
    Way Approach = Way::RunsUp;
    double Reach = 1.4;  // from how far he presses
    Then After = Then::Nothing;
    bool Defends = false;  // shields himself when he sees a blow coming

    std::string Name() const;
    // Against each bot on each arena, until so many matches are played.
    int CountWins(int matches, const std::string& difficulty) const;
};

// Each button in each way, and what `search` has found besides.
std::vector<Habit> KnownHabits();
Habit CarefulHabit();  // of somebody who has fought for some evenings
Habit RandomHabit(int seed);
