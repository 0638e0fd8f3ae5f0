#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// On phones thumbs cover the lower half and jumpers need the middle: there its children leave their row and stand in the
// upper corners, the first half of them at the left.
class CornerCards : public Component {
public:
    float size = 1;             // of a card, beside that in the row
    float left = 0, right = 0;  // how far they keep from the sides
    float step = 0;             // from one card to the next one below it

private:
    void OnCreate() override;
    void OnLateFrame() override;
};

}  // namespace vorlan
