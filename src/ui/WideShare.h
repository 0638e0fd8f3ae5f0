#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Becomes wider by its share of what a wide screen has more than the designed one.
class WideShare : public Component {
public:
    float share = 1;

private:
    void OnEnable() override { Widen(); }
    void OnFrame() override { Widen(); }
    void Widen();

    float added = 0;
};

}  // namespace vorlan
