#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/objects/SceneObject.h"

namespace vorlan {

// Says on a fighter's card what one of his powers does for him, as long as it works.
class EmpowermentHudElement : public Component {
public:
    Ref<Image> icon;
    Ref<Label> word;

    void PlayStartAnimation() { Object().SetActive(true); }
    void PlayStopAnimation() { Object().SetActive(false); }
};

}  // namespace vorlan
