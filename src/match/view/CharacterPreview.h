#pragma once

#include "app/DebuggableComponent.h"
#include "engine/drawing/Animation.h"

#include <glm/glm.hpp>

namespace vorlan {

class CharacterConfig;

// A fighter as menus show him: his model on its own, standing and breathing, and now and then he shows what he can do. The
// origin lies between his feet.
class CharacterPreview : public DebuggableComponent {
public:
    Ref<Animator> animator;  // the one of his model without
    bool forceApplyScaling = false;
    glm::vec3 offset{0};            // from the middle of his place; he keeps to the ground
    glm::vec3 rotation{0, 125, 0};  // in degrees; models look away from the viewer
    glm::vec3 scale{1};             // where previews are scaled

    void Stand(bool applyScaling);
    void DropIn();    // from above, and lands with a squash
    void Flourish();  // strikes at nobody, or cheers
    void Cheer();     // and then shows again and again how he has won
    bool IsIdle() const;
    // The player's own colours of a fighter, or with `showLocked` any.
    void UpdateColorPalette(const CharacterConfig& config, int colorPalette, bool showLocked);

private:
    void OnCreate() override;
    void OnFrame() override;
    void Fall();
    float SomePatience() const;

    glm::vec3 size{1};
    float dropping = 0;  // for so many seconds more
    float patience = 0;  // until he can't stand still any longer, in seconds
    bool hasWon = false;
};

}  // namespace vorlan
