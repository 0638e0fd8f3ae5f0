#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// A page that would leave the right side of wide screens empty: it grows, as far as its height allows, and stands in the
// middle of what is still left. Whatever runs on to the right does so up to the edge.
class WideStage : public Component {
public:
    float largest = 1;  // how many times its size it may become

private:
    void OnFrame() override;

    float shift = 0;  // to the right
};

}  // namespace vorlan
