#pragma once

#include "engine/objects/Engine.h"
#include "programs/meet/Messages.h"

namespace vorlan {

// Lives as a player's game until the referee hangs up. He has a past already.
void LiveAsClient(Engine& engine, const Pipe& referee, const std::string& userId, unsigned seed, bool isHeard);

}  // namespace vorlan
