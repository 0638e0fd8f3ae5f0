#pragma once

#include "match/flow/SimRunner.h"

#include <filesystem>

namespace vorlan {

// Writes a match into a file together with the simulation's assets: with other values it would be another match.
bool SaveMatch(const std::filesystem::path& file, const sim::SimReplay& match);

// With what that match is played again, from where the file begins. From then on the simulation has the file's assets. Throws
// std::runtime_error with a sentence for the user when it can't be played just as it was.
SimStartParameters LoadMatch(const std::filesystem::path& file);

}  // namespace vorlan
