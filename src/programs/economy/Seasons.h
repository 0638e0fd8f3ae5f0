#pragma once

#include <filesystem>
#include <vector>

namespace vorlan {

// For each of so many seasons in a row, how far players' trophies agree with how good they are once everybody has played so many
// ranked matches in it: 1 when the better one always has more, 0 when they say nothing.
std::vector<double> MeasureSeasons(int seasons, int matches, const std::filesystem::path& folder);

}  // namespace vorlan
