/*
 * Reads the ground of four arenas from JSON files named after them and gives it to their builders;
 * the result keeps this order.
 */
#include "programs/art/Arenas.h"

#include "programs/art/ArenaParts.h"

namespace vorlan::art {

std::vector<Arena> MakeArenas(const std::filesystem::path& folder) {
    auto ground = [&](const char* name) { return arenas::ReadGround(folder / (std::string(name) + ".json")); };
    return {arenas::MakeRuin(ground("ruin")), arenas::MakeShrine(ground("shrine")), arenas::MakeFang(ground("fang")),
        arenas::MakeLake(ground("lake"))};
}

}  // namespace vorlan::art
