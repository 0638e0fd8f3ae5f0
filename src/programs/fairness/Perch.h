#pragma once

#include "Duels.h"

#include "sim/kernel/SimCollider.h"

// A platform that somebody goes up to whenever he isn't there, and never leaves by himself.
enum class Perch { None, Lowest, Highest, Outermost };
VORLAN_DESCRIBE_ENUM(Perch, None, Lowest, Highest, Outermost)

// Of several that are as good, the nearest. One that hangs beyond the ground only if the outermost is wanted.
const vorlan::sim::SimStaticCollider* FindPerch(const View& view, Perch wanted);
bool IsOn(const vorlan::sim::SimStaticCollider& perch, const vorlan::sim::Character& self);

// From below or from where the ground ends, with both jumps if one isn't enough.
vorlan::sim::Input ClimbTo(const vorlan::sim::SimStaticCollider& perch, const View& view);

// The way to its outer end, where nobody comes from behind; 0 once he is there.
int WayOutwards(const vorlan::sim::SimStaticCollider& perch, const vorlan::sim::Character& self);

// The same, but if he is there he walks no farther than to its end.
vorlan::sim::Input StayOn(
    const vorlan::sim::SimStaticCollider& perch, const vorlan::sim::Character& self, vorlan::sim::Input input);
