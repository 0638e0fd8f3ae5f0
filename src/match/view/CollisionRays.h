#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// The rays by which fighters and attacks have felt the arena in the last tick, for developers, as long as the match's
// SystemLogger has its "CharacterSystem" on. They are drawn one unit long, however far they reached.
class CollisionRays : public Component {
private:
    void OnCreate() override;
    void OnGui(DeveloperGui& gui) override;
};

}  // namespace vorlan
