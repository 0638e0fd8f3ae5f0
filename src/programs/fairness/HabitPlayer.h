#pragma once

#include "Duels.h"
#include "Habit.h"

#include <deque>

// Presses what a habit answers, each answer to its end. A new one fights each duel.
class HabitPlayer {
public:
    explicit HabitPlayer(const Habit& habit) : habit(habit) {}

    vorlan::sim::Input Play(const View& view);

private:
    vorlan::sim::Input Choose(const View& view, const vorlan::sim::SimStaticCollider* perch);
    void CountBlows(const vorlan::sim::Character& self);
    int ChooseMove(const View& view, int usual) const;
    Situation Judge(const View& view, vorlan::sim::FixedVector2 way) const;
    vorlan::sim::Input Answer(const View& view, Situation situation, vorlan::sim::FixedVector2 way);
    void Begin(int answer, const View& view, int side);
    void GoUp(int side);
    void BeginMove(size_t move, const View& view, int side);
    void Begin(Manner manner, const View& view, int side);

    void Hold(size_t ticks, const vorlan::sim::Input& input) { plan.insert(plan.end(), ticks, input); }
    vorlan::sim::Input Next();

    const Habit habit;
    std::deque<vorlan::sim::Input> plan;  // tick by tick
    int ticksOnLedge = 0;
    bool strikes = false;
    int blows = 0;      // so far
    int pauseLeft = 0;  // ticks
};

// All of them by somebody who has the habit, and its talent.
Score Play(Duels duels, const Habit& habit);
