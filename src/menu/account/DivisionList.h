#pragma once

#include "engine/objects/SceneObject.h"

namespace vorlan {

// All divisions side by side, each with its cup and where it begins.
class DivisionList : public Component {
public:
    Ref<SceneObject> division;  // what each is copied from, with an image "Cup" and a label "From"

private:
    void OnEnable() override;
};

}  // namespace vorlan
