#pragma once

#include "Duels.h"

#include "sim/kernel/SimCollider.h"

// A platform that somebody goes up to whenever he isn't there, and never leaves by himself.
enum class Perch { None, Lowest, Highest };
VORLAN_DESCRIBE_ENUM(Perch, None, Lowest, Highest)

// Of several that are as high, the nearest. None of those that hang beyond the ground.
const vorlan::sim::SimStaticCollider* FindPerch(const View& view, Perch wanted);
bool IsOn(const vorlan::sim::SimStaticCollider& perch, const vorlan::sim::Character& self);

// From below, with both jumps if one isn't enough.
vorlan::sim::Input ClimbTo(const vorlan::sim::SimStaticCollider& perch, const vorlan::sim::Character& self, int tick);

// The same, but if he is there he walks no farther than to its end.
vorlan::sim::Input StayOn(
    const vorlan::sim::SimStaticCollider& perch, const vorlan::sim::Character& self, vorlan::sim::Input input);
