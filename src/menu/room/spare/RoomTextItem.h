#pragma once

#include "engine/canvas/Label.h"

namespace vorlan {

// Beside a label that is about a team, and wears its colour.
class RoomTextItem : public Component {
public:
    int teamId = 0;

private:
    void OnStart() override;
};

}  // namespace vorlan
