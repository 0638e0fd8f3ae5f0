#pragma once

#include "hud/Hints.h"

#include <optional>
#include <string_view>

namespace vorlan::sim {
class Frame;
struct Character;
}  // namespace vorlan::sim

namespace vorlan {

// One line of the lessons: the key of its text, and the action whose sign and key stand in it.
struct LessonLine {
    std::string_view text;
    std::string_view action;
    bool isCounted = false;  // how often it has been done
    bool isUpwards = false;  // done while one leads upwards
    Urgency urgency = Urgency::General;
};

// What the running lesson asks for, or else what helps a player who can't do that from where he is. He may be none.
LessonLine WhatToDo(const sim::Frame& frame, const sim::Character* player);

// Whoever has just done what the last lesson asks for wants to see where his enemy flies.
bool WatchesHisEnemyFly(const sim::Frame& frame, const sim::Character& player);

// Whoever has fallen and used the special that can bring him back.
bool RisesFromFall(const sim::Frame& frame, const sim::Character& player);

// What somebody in his first match has to know at this moment: how to come back, how to win, or why he was lost.
std::optional<LessonLine> TipFor(const sim::Frame& frame, const sim::Character& player);

}  // namespace vorlan
