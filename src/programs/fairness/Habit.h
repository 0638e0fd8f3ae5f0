#pragma once

#include "Perch.h"

#include "base/Describe.h"
#include "sim/tuning/TalentTreeGroupType.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

// What somebody may see of the other one. The first that holds counts.
enum class Situation { Outside, OnLedge, Above, Blocks, Strikes, IsStruck, Close, Near, Far, Invulnerable };
VORLAN_DESCRIBE_ENUM(Situation, Outside, OnLedge, Above, Blocks, Strikes, IsStruck, Close, Near, Far, Invulnerable)

// What he can do besides the moves.
enum class Manner {
    Approach,
    Stand,
    StepBack,
    Shield,
    ShieldAndGrab,
    ShieldAndSmashUp,
    JumpOver,
    JumpAway,
    RollForward,
    RollBack,
    ToMiddle,
    Dance
};
VORLAN_DESCRIBE_ENUM(Manner, Approach, Stand, StepBack, Shield, ShieldAndGrab, ShieldAndSmashUp, JumpOver, JumpAway,
    RollForward, RollBack, ToMiddle, Dance)

// How he goes up, to strike on the way down.
enum class Ascent { None, Jump, Rise };
VORLAN_DESCRIBE_ENUM(Ascent, None, Jump, Rise)

// Somebody who fights in one way all evening: he has one answer to each situation.
struct Habit {
    static constexpr size_t Situations = 10;

    std::array<int, Situations> Answers{};  // places in AllMoves; those after its end are Manners
    int Close = 15, Near = 40;              // up to where the other one is that, in tenths of a unit
    bool Leads = true;                      // looks for him where he must be by now, not where he was seen
    int Other = -1;                         // place in AllMoves of what he does every second time, if anything
    int Pause = 0;                          // ticks after each blow in which he makes no move
    bool Waits = false;                     // for specials that rest, in place of pressing them for nothing
    Manner Meanwhile = Manner::Stand;
    vorlan::sim::TalentTreeGroupType Talent{};
    Ascent GoesUp{};       // before each move
    int Falls = 0;         // ticks since then until he makes it
    bool IsBlind = false;  // never looks where the other one is: answers as if he stood close
    Perch StaysOn{};

    int& operator[](Situation situation) { return Answers[size_t(situation)]; }
    bool operator==(const Habit&) const = default;

    std::string Name() const;                    // in words
    std::string Code() const;                    // in numbers that `Decode` takes
    static Habit Decode(std::string_view code);  // which may leave out the last ones if they are 0
};

int AnswerOf(Manner manner);
int CountAnswers();

// Runs up and makes one move as soon as he is that near, in tenths of a unit.
Habit AlwaysPressing(size_t move, int reach);

// The worst that `search` has found. They are played whenever the game is tested.
std::vector<Habit> KnownHabits();
