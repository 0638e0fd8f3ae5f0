#pragma once

#include "sim/frame/Frame.h"

#include <functional>
#include <string>
#include <vector>

// What a player goes by in one tick.
struct View {
    const vorlan::sim::Frame& Frame;
    const vorlan::sim::Character& Self;
    const vorlan::sim::Character& Seen;  // the other one, as he was 200 ms ago
    vorlan::sim::Fixed Edge;             // how far from the arena's middle its ground ends
    int Tick;

    vorlan::sim::FixedVector2 PlaceByNow() const;  // if he has gone on like that
};
using Player = std::function<vorlan::sim::Input(const View&)>;

struct Score {
    int Wins = 0, Matches = 0;
    int Lives = 0;   // taken, less those lost
    int Stalls = 0;  // matches in which nobody was struck for half a minute

    Score& operator+=(const Score& other);
};

// Against each bot on each arena in turn. A duel's number decides about everything in it, so that it can be played anew.
struct Duels {
    std::vector<std::string> Fighters;  // of the player, in turn
    std::string Difficulty;
    int Count, First = 0;
    vorlan::sim::PlayerEmpowerments Talents{};  // of the player
    std::vector<std::string> Arenas{"ruin", "shrine", "fang", "lake"};
};
Score Play(const Duels& duels, const std::function<Player()>& makePlayer);
