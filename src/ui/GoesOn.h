#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"

namespace vorlan {

// Beside a view that slides sideways: a sign for as long as there is more behind its right edge.
class GoesOn : public Component {
public:
    Ref<SceneObject> sign;

private:
    void OnLateFrame() override;
};

}  // namespace vorlan
