#pragma once

#include "services/rooms/RoomMessages.h"

namespace vorlan {

// Whether a game could have sent this. Whoever builds other messages gets no room to do harm with them.
bool IsSound(const RoomRequest& request);

// Whether a table is small enough to be shown to others.
bool IsSound(const PropertyTable& table);

}  // namespace vorlan
