/*
 * Declares the calls that take a folder for sounds and music.
 */
#pragma once

#include <filesystem>

namespace vorlan::art {

void MakeSounds(const std::filesystem::path& folder);
void MakeMusic(const std::filesystem::path& folder);

}  // namespace vorlan::art
