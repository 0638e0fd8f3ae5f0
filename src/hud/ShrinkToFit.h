#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Makes a row smaller as a whole while its content wants more width than there is around it.
class ShrinkToFit : public Component {
public:
    float margin = 16;  // on both sides
    float marginOnPhones = 16;

private:
    void OnLateFrame() override;
};

}  // namespace vorlan
