#pragma once

#include <filesystem>

namespace vorlan::art {

// What a desktop shows of the game: the first letter of its name on a platform, as all that can be pressed stands on one.
void PaintIcon(const std::filesystem::path& png);

}  // namespace vorlan::art
