/*
 * Builds the game's own identity and compares two: `Content` has to be equal, while an empty
 * `Sources` on either side fits any other.
 */
#include "sim/kernel/SimIdentity.h"

#include "sim/kernel/SimAssetDB.h"

namespace vorlan::sim {

extern const char* const HashOfSources;  // made by cmake/HashOfSources.cmake

SimIdentity SimIdentity::Own() { return {SimAssetDB::ContentHash(), HashOfSources}; }

bool SimIdentity::Fits(const SimIdentity& other) const {
    return Content == other.Content && (Sources == other.Sources || Sources.empty() || other.Sources.empty());
}

}  // namespace vorlan::sim
