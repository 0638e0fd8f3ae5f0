#pragma once

#include "sim/frame/Frame.h"

#include <string_view>
#include <vector>

// One press that a player can learn.
struct Move {
    const char* Name;
    vorlan::sim::SimButton vorlan::sim::Input::* Button;
    vorlan::sim::FixedVector2 Stick;  // X points to the opponent
    bool FromAir = false;
    int Height = 1;  // above him that it still hits somebody
};
extern const std::vector<Move> AllMoves;  // in an order that the codes of habits count on
const Move& FindMove(std::string_view name);

// Runs after the other one and makes the move whenever he is that near.
vorlan::sim::Input Chase(const vorlan::sim::Character& self, const vorlan::sim::Character& prey, const Move& move,
    vorlan::sim::Fixed reach, int tick);

bool IsStriking(const vorlan::sim::Character& fighter);

// Pressed now, it would only look like it.
bool IsResting(const vorlan::sim::Frame& frame, const vorlan::sim::Character& fighter, const Move& move);

// Back to an arena whose ground ends so far from its middle, with all jumps there are.
bool IsOutside(const vorlan::sim::Character& self, vorlan::sim::Fixed edge);
vorlan::sim::Input ComeBack(const vorlan::sim::Character& self, int tick);

// How far from its middle an arena's ground ends, and how high it is there.
vorlan::sim::FixedVector2 EdgeOf(const vorlan::sim::Frame& frame);
