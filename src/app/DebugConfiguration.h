#pragma once

#include "app/StoredFlag.h"
#include "base/Describe.h"
#include "engine/drawing/Material.h"

namespace vorlan {

// What developers may have shown over a match. The switches are kept on the device, in any build.
struct DebugConfiguration {
    static constexpr StoredFlag DebugAttackBoxes{"DebugAttackBoxes"};
    static constexpr StoredFlag AnimationDataWindow{"ShowAnimationDataWindow"};

    Ref<Material> hitboxMaterial;
    Ref<Material> blockBoxMaterial;
    Ref<Material> invurnableBoxMaterial;
};
VORLAN_DESCRIBE(DebugConfiguration, (), (hitboxMaterial, blockBoxMaterial, invurnableBoxMaterial))

}  // namespace vorlan
