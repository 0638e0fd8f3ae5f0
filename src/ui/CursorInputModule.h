#pragma once

#include "engine/objects/Component.h"

#include <glm/glm.hpp>

#include <vector>

namespace vorlan {

// Components derive from it to hear that a cursor was pressed on their object.
class ControllerGrabReceiver {
public:
    virtual ~ControllerGrabReceiver() = default;
    virtual void OnControllerGrabbed(SceneObject& cursor) = 0;
};

// Lets the cursors that controllers move hover, press, click and drag, for menus that a selection can't reach. To
// everything else the one that was used last is the mouse. ControllerPointer moves them.
class CursorInputModule : public Component {
public:
    static CursorInputModule* Instance() { return instance.Get(); }  // the latest

    bool isVisible = false;                       // else there are no cursors at all
    std::vector<Ref<SceneObject>> cursorObjects;  // by player
    float cursorSpeed = 500;                      // units a second

    // Whether controllers move cursors, and no selection. Without a controller that stays as it is.
    static void SetIsEnabled(bool value);
    bool IsPressing() const;  // what else looks like the mouse's button

private:
    struct Cursor {
        glm::vec2 place{-1};  // in pixels
        bool isPressed = false;
        int64_t changed = -1;  // the frame
    };

    void OnCreate() override { instance = this; }
    void OnFrame() override;
    void Follow(Cursor& cursor, SceneObject& object, bool isHeld);
    void SetPressed(Cursor& cursor, bool value);

    static inline Ref<CursorInputModule> instance;
    std::vector<Cursor> cursors;
};

}  // namespace vorlan
