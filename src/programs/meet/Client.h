#pragma once

#include "engine/objects/Engine.h"
#include "programs/meet/Messages.h"

namespace vorlan {

// The names of rooms and the ids of fighters come from there, and with them the order in which players find each other.
void DrawRepeatably(unsigned seed);

// Lives as a player's game until the referee hangs up. He has a past already.
void LiveAsClient(Engine& engine, const Pipe& referee, const std::string& userId, unsigned seed, bool isHeard);

}  // namespace vorlan
