#pragma once

#include "programs/art/Clips.h"
#include "programs/art/Fighters.h"

#include <filesystem>

namespace vorlan::art {

// Both write binary glTF 2.0 with Vorlan's vertex colours, see engine/drawing/Model.h.
void WriteFighter(
    const Fighter& fighter, const std::vector<Clip>& clips, float fineness, const std::filesystem::path& file);
// Moves by the clips of the fighter's own model.
void WriteCostume(const Fighter& fighter, const Costume& costume, float fineness, const std::filesystem::path& file);
void WriteScenery(const std::vector<Part>& parts, const Palette& palette, const std::filesystem::path& file,
    const std::array<float, ColourCount>& wind = {});

void WritePalette(const Palette& palette, const std::filesystem::path& file);

}  // namespace vorlan::art
