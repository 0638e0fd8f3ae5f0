#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Image.h"

namespace vorlan {

// How the interface shows what is on and what is off.
class UITheme : public Asset {
public:
    static UITheme* Instance();  // the game's own

    glm::vec4 enabledBackgroundColor{0, 1, 0, 1};
    Ref<Sprite> enabledSprite;
    glm::vec4 disabledBackgroundColor{1, 0, 0, 1};
    Ref<Sprite> disabledSprite;
};

class ThemedEnabledIndicator : public DebuggableComponent {
public:
    Ref<Image> background;
    Ref<Image> icon;
    bool isEnabled = false;

    void UpdateUsingTheme(bool isOn);
};

}  // namespace vorlan
