#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Flies out of the hand of whoever threw it, and leaves that empty.
class ThrownWeapon : public Component {
private:
    void OnStart() override;
};

}  // namespace vorlan
