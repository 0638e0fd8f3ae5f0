#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace vorlan {

// What fighters cost in silver on a way that somebody takes again and again, beside what the store for fighters asks for
// them: 1 is as much. Chests bring several of them by and by.
struct WayToFighters {
    std::string Name;
    double FirstThree = 0, FirstSeven = 0;
};

std::vector<WayToFighters> MeasureWays(int players, const std::filesystem::path& folder);

}  // namespace vorlan
