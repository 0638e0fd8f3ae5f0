#pragma once

#include <glm/glm.hpp>

namespace vorlan {

class SceneObject;
class Selectable;

// Components derive from these to hear what happens on or below their object, controls or not. An event climbs from where
// it happens through the parents and ends at the first object that has such a component.

class SelectReceiver {
public:
    virtual ~SelectReceiver() = default;
    virtual void OnSelect(SceneObject& selected) = 0;
    virtual void OnDeselect(SceneObject&) {}
};

// The player wants to go back. With nothing selected the uppermost receiver on the screen hears it.
class CancelReceiver {
public:
    virtual ~CancelReceiver() = default;
    virtual void OnCancel() = 0;
    virtual const Selectable* CancelControl() const { return nullptr; }  // that does the same, if there is one
};

// What lies over the screen wants an answer. The uppermost one gives it to whoever confirms without a selection.
class AnswerReceiver {
public:
    virtual ~AnswerReceiver() = default;
    virtual Selectable* Answer() const = 0;  // the control to click, if one stands out
};

// The mouse wheel was turned above it.
class ScrollReceiver {
public:
    virtual ~ScrollReceiver() = default;
    virtual void OnScroll(glm::vec2 lines) = 0;
};

// A pointer that moves while it is pressed, in pixels of the screen.
struct Drag {
    glm::vec2 start;  // where it was pressed
    glm::vec2 place;
    glm::vec2 step;  // since the last frame
};

class DragReceiver {
public:
    virtual ~DragReceiver() = default;
    virtual bool OnBeginDrag(const Drag&) { return true; }  // false leaves it to whoever is above
    virtual void OnDrag(const Drag& drag) = 0;
    virtual void OnEndDrag(const Drag&) {}
};

// Something that was dragged has been let go above it.
class DropReceiver {
public:
    virtual ~DropReceiver() = default;
    virtual void OnDrop(SceneObject& dragged) = 0;
};

}  // namespace vorlan
