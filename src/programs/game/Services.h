#pragma once

#include <string>

namespace vorlan {

// Says where the game finds the services of its players: at an address that `server` prints, or without one in the game
// itself, with everything in the data folder.
void UseServices(const std::string& server);

}  // namespace vorlan
