#pragma once

#include <filesystem>

namespace vorlan {

// Opens so many chests of all kinds, for players from their first day to their last star, and counts those that bring no
// sculpture which is good for anything, although there are some.
int CountWorthlessChests(int chests, const std::filesystem::path& folder);

}  // namespace vorlan
