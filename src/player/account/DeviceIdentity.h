#pragma once

#include <filesystem>
#include <string>

namespace vorlan {

// What this device proves itself with to the accounts' service: a random secret in a file of its own, made at the first
// start. Whoever has it is in the player's account.
std::string DeviceUniqueIdentifier(const std::filesystem::path& dataFolder);

}  // namespace vorlan
