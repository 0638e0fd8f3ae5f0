#pragma once

#include "base/Describe.h"
#include "engine/drawing/Material.h"

namespace vorlan {

// What developers may have shown over a match. The switches are kept on the device, in any build.
struct DebugConfiguration {
    static constexpr const char* DEBUG_ATTACK_BOXES = "DebugAttackBoxes";
    static constexpr const char* SHOW_ANIMATION_DATA_WINDOW = "ShowAnimationDataWindow";

    Ref<Material> hitboxMaterial;
    Ref<Material> blockBoxMaterial;
    Ref<Material> invurnableBoxMaterial;

    static bool DebugAttackBoxes();
    static void SetDebugAttackBoxes(bool value);
    static bool AnimationDataWindow();
    static void SetAnimationDataWindow(bool value);
};
VORLAN_DESCRIBE(DebugConfiguration, (), (hitboxMaterial, blockBoxMaterial, invurnableBoxMaterial))

}  // namespace vorlan
