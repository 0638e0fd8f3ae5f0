#pragma once

namespace vorlan {

// What the players may do once a match is over.
struct GameEndData {
    bool showRematchTimer = false;
    bool rematchEnabled = false;
};

}  // namespace vorlan
