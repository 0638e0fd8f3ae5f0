#pragma once

#include <string>
#include <vector>

// Somebody who only walks up and always presses the same button, or the same two in turn. He sees everything late.
struct Habit {
    std::string Name;
    int Matches = 0;
    int Wins = 0;
};

// Against each bot on each arena, until so many matches are played.
Habit PlayHabit(size_t habit, int matches, const std::string& difficulty);
size_t HabitCount();
