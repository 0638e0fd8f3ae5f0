#pragma once

#include "base/Listeners.h"
#include "engine/controls/Selectable.h"

#include <vector>

namespace vorlan {

class Engine;

// Lets players work the controls on the screen's canvases: with the mouse, with all their fingers, or by keys and sticks,
// which move a selection and choose what it is on.
class EventSystem {
public:
    explicit EventSystem(Engine& engine);
    static EventSystem& Current();

    bool enabled = true;

    Selectable* Selected() const { return selected.Get(); }
    void Select(Selectable* control);  // or none

    // The control that a pointer at that place of the screen, in pixels from its lower left corner, would press.
    static Selectable* ControlAt(glm::vec2 place);

private:
    struct Pointer {
        int64_t finger;
        Ref<Selectable> pressed;
        glm::vec2 place;
    };
    void Update();
    void FollowMouse();
    void FollowTouches();
    void FollowKeys();
    void MoveSelection(glm::vec2 way);

    Engine& engine;
    Subscription eachFrame;
    Ref<Selectable> selected;
    Ref<Selectable> hovered;
    std::vector<Pointer> pointers;
    double nextMove = 0;  // when a stick that is still held moves the selection again
    bool isStickHeld = false;
};

}  // namespace vorlan
