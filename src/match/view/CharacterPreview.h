#pragma once

#include "app/DebuggableComponent.h"
#include "engine/drawing/Animation.h"

#include <glm/glm.hpp>

namespace vorlan {

class CharacterConfig;

// A fighter as menus show him: his model on its own, standing and breathing. The origin lies between his feet.
class CharacterPreview : public DebuggableComponent {
public:
    Ref<Animator> animator;  // the one of his model without
    bool forceApplyScaling = false;
    glm::vec3 offset{0};            // from the middle of his place; he keeps to the ground
    glm::vec3 rotation{0, 125, 0};  // in degrees; models look away from the viewer
    glm::vec3 scale{1};             // where previews are scaled

    void Stand(bool applyScaling);
    void DropIn();  // from above, and lands with a squash
    bool IsIdle() const;
    // The player's own colours of a fighter, or with `showLocked` any.
    void UpdateColorPalette(const CharacterConfig& config, int colorPalette, bool showLocked);

private:
    void OnCreate() override;
    void OnFrame() override;

    glm::vec3 size{1};
    float dropping = 0;  // for so many seconds more
};

}  // namespace vorlan
