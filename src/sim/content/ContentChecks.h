#pragma once

#include "sim/kernel/SimAsset.h"

#include <string>

// Content that would break a match, or that never does what its author means by it.
namespace vorlan::sim {

// What is wrong with an asset by itself, with its field; nothing when it is fine.
std::string FindFault(const SimAsset& asset);

// What is wrong between the assets in the database, one fault a line, each with the asset's GUID.
std::string FindFaults();

// Why an arena can't be played in one of the modes. Needs the whole content.
std::string FindMatchFaults();

}  // namespace vorlan::sim
