#pragma once

#include "engine/canvas/Label.h"
#include "engine/controls/Selectable.h"

#include <string>
#include <vector>

namespace vorlan {

// The controller's button that does an action, as it looks on the player's own. Whoever plays without one never sees it.
class ControllerSign : public Component {
public:
    std::string action;  // as the input bindings call it
    Ref<SceneObject> cap;
    Ref<Label> button;

private:
    void OnFrame() override;
};

// Puts such signs at the controls that a controller's buttons press now: the selected one, the way back, and shortcuts.
class ControllerSigns : public Component {
public:
    Ref<ControllerSign> sign;  // copied for each

private:
    void OnLateFrame() override;
    void Mark(const Selectable* control, const std::string& action, glm::vec2 part);

    struct Marked {
        Ref<ControllerSign> sign;
        glm::vec2 place;  // on the screen
    };
    std::vector<Marked> marks;  // those in use come first
    size_t used = 0;
};

}  // namespace vorlan
