#pragma once

#include "sim/kernel/SimAssetDB.h"

#include <span>

namespace vorlan::sim {

// All assets of the simulation in one file, as the game loads it. The same assets give the same bytes.
std::vector<uint8_t> WriteAssetPack(std::span<const std::unique_ptr<SimAsset>> assets);
std::vector<uint8_t> WriteLoadedAssets();  // those in the database

// Throws when the bytes are damaged, or written by a program that knows other types of assets.
std::vector<std::unique_ptr<SimAsset>> ReadAssetPack(std::span<const uint8_t> bytes);

}  // namespace vorlan::sim
