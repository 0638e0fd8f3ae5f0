#pragma once

#include "engine/objects/Routine.h"

#include <filesystem>
#include <string>

namespace vorlan::ZipUtility {

// Unpacks an archive into a folder, at most so many bytes a frame. Entries that point out of the folder are left out. A
// damaged archive or a full disk ends the routine as failed; what was written stays.
Routine ExtractZipFile(std::string archive, std::filesystem::path folder, size_t bytesPerFrame);

}  // namespace vorlan::ZipUtility
