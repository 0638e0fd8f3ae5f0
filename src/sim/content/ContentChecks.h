#pragma once

#include <string>

namespace vorlan::sim {

// What a designer may write but no match can bear: a fighter that stands still for good, an attack that never ends. One
// line for each fault, with the asset's name. The assets must be in the database.
std::string FindContentFaults();

}  // namespace vorlan::sim
