#pragma once

#include <filesystem>
#include <string>

namespace vorlan {

// What this device proves itself with to the accounts' service: a random secret in a file of its own, made at the first
// start. Whoever has it is in the player's account.
std::string DeviceUniqueIdentifier(const std::filesystem::path& dataFolder);

// Whether the device will know it at the next start. On a full disk there may have been no room for it.
bool KeepDeviceIdentifier(const std::filesystem::path& dataFolder, const std::string& identifier);

}  // namespace vorlan
