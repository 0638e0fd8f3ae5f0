#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// A big word over the match: it slams in whenever it is shown and shrinks away by itself. It is never see-through: the
// outlines of its letters would show where they overlap.
class Banner : public Component {
public:
    float seconds = 0;  // until it is gone; 0 keeps it
    float slam = 0.18f;
    float leave = 0.25f;

private:
    void OnEnable() override {
        shownFor = 0;
        OnFrame();
    }
    void OnFrame() override;

    float shownFor = 0;
};

}  // namespace vorlan
