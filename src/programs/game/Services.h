#pragma once

#include <chrono>
#include <string>

namespace vorlan {

// Says where the game finds the services of its players: at an address that `server` prints, or without one in the game
// itself, with everything in the data folder.
void UseServices(const std::string& server);

// For this device, and for the services if they are in the game.
void LetTimePass(std::chrono::seconds time);

}  // namespace vorlan
