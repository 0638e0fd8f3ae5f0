#pragma once

#include <filesystem>

namespace vorlan::art {

// Lets the graphics card paint what lies behind an arena, at rest or struck by lightning. Needs an OpenGL context.
void PaintSky(const char* paint, const std::filesystem::path& file, bool isStruck = false);

}  // namespace vorlan::art
