#pragma once

#include "engine/canvas/Canvas.h"

namespace vorlan {

// A big word over the match: it slams in whenever it is shown and fades out by itself.
class Banner : public Component {
public:
    float seconds = 0;  // until it fades; 0 keeps it
    float slam = 0.18f;
    float fade = 0.25f;

private:
    void OnEnable() override {
        shownFor = 0;
        OnFrame();
    }
    void OnFrame() override;

    float shownFor = 0;
};

}  // namespace vorlan
