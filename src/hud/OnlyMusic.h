#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// While it is there, nothing of what happens behind it is heard.
class OnlyMusic : public Component {
private:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace vorlan
