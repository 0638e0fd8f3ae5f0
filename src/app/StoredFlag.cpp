/*
 * Reads and writes the switch through Preferences: "True" in any case is on, any other stored text
 * is off, and a missing key gives the default.
 */
#include "app/StoredFlag.h"

#include "engine/platform/Preferences.h"

#include <boost/algorithm/string/predicate.hpp>

namespace vorlan {

bool StoredFlag::Get() const {
    const Preferences& preferences = Preferences::Current();
    return preferences.HasKey(key) ? boost::iequals(preferences.GetString(key), "True") : otherwise;
}

void StoredFlag::Set(bool value) const { Preferences::Current().SetString(key, value ? "True" : "False"); }

}  // namespace vorlan
