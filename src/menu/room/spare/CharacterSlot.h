#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Image.h"
#include "engine/sound/AudioClip.h"
#include "player/fighters/CharacterConfig.h"

namespace vorlan {

class Rectangle;

// A place that stands for a fighter, for whatever is dropped on it to choose him.
class CharacterSlot : public DebuggableComponent {
public:
    sim::Characters character = sim::Characters::Random;
    Ref<AudioClip> selectAudio;         // for whoever takes the choice
    Ref<Image> portrait;                // dark as long as the player doesn't have him
    Ref<SceneObject> comingSoonPopup;   // likewise, for fighters who aren't there yet
    Ref<Rectangle> rect;                // its own
    Ref<const CharacterConfig> config;  // none for an unknown fighter

private:
    void OnCreate() override;
    void OnEnable() override;
};

}  // namespace vorlan
