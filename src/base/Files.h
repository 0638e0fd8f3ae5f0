#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace vorlan {

std::optional<std::string> ReadTextFile(const std::filesystem::path& path);
std::optional<std::vector<uint8_t>> ReadBinaryFile(const std::filesystem::path& path);

// For whoever would write a new one in its place: none only when there is none. Throws when it can't be read just now.
std::optional<std::string> ReadTextFileIfThere(const std::filesystem::path& path);

// Writes a new file and puts it in the place of the old one, so that a crash or a power cut leaves one of
// the two whole. A slow disk needs several frames for that.
bool WriteFile(const std::filesystem::path& path, std::span<const uint8_t> bytes);
bool WriteFile(const std::filesystem::path& path, std::string_view text);

}  // namespace vorlan
