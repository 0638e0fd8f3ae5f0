#pragma once

#include <filesystem>

namespace vorlan::art {

// Lets the graphics card paint what lies behind an arena. Needs an OpenGL context.
void PaintSky(const char* paint, const std::filesystem::path& file);

}  // namespace vorlan::art
