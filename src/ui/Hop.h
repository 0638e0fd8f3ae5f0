#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Lets its rectangle hop on the spot, one time after the other.
class Hop : public Component {
public:
    float height = 16;
    float duration = 0.4f;  // seconds in the air
    float pause = 0.3f;     // on the ground
    float delay = 0;        // of the first one, so that several follow each other

private:
    void OnCreate() override;
    void OnFrame() override;

    float ground = 0;
};

}  // namespace vorlan
