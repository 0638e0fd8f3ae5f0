#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// A fighter's body is wider than his feet: he can stand where they find nothing. This shows him back on the edge.
class EdgeStance : public Component {
private:
    void OnLateFrame() override;
};

}  // namespace vorlan
