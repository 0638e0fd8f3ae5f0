#pragma once

#include "services/rooms/PropertyTable.h"

#include <string_view>

namespace vorlan {

// Whether a room's table passes a filter such as "C0 = 3 AND (C3 <= 250 OR 'den' == C5)". Names stand for values of
// the table; a comparison with one that is absent, or of two different kinds, is false. An empty filter lets all
// pass, one that can't be read none.
bool PassesFilter(const PropertyTable& table, std::string_view filter);

}  // namespace vorlan
