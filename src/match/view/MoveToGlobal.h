#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Leaves a copy of its object behind when the object goes, so that sparks fly on where an arrow has burst.
class MoveToGlobal : public Component {
public:
    bool moveOnDisable = false;
    bool moveOnDestroy = false;
    bool playEffects = false;

    void MoveObject();

private:
    void OnEnable() override { hasLeftCopy = false; }
    void OnDisable() override;
    void OnDestroy() override;

    bool moved = false;  // is a copy itself
    bool hasLeftCopy = false;
};

}  // namespace vorlan
