#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Stands on a ground without holes. While it fills the whole screen, nobody draws the scene behind it.
class SceneCover : public Component {
public:
    bool IsClosed() const;
};

}  // namespace vorlan
