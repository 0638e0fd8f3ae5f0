#pragma once

#include "Duels.h"
#include "Habit.h"

#include <cstdint>

// Looks for habits that win, by changing and crossing the best of those tried so far. The same seed finds the same ones,
// on however many threads, if it is given as much time.
struct Evolution {
    std::vector<std::string> Fighters, Arenas;  // of whoever has the habit, in turn
    std::string Difficulty;
    vorlan::sim::TalentTreeGroupType Talent;
    uint32_t Seed;
    int MostAnswers;  // how many different ones he may have, besides walking
    int Seconds, Threads;
    std::vector<Habit> Known{};  // which it begins with

    std::vector<Habit> FindBest(size_t count) const;
};
