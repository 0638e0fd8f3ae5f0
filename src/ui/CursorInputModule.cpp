/*
 * Turns cursor objects and each player's Submit button into mouse events. OnFrame goes through the
 * cursors by player, Follow reports a movement, and SetPressed reports the button only when it
 * changes. All of it hangs on followsKeys of the EventSystem: while that is true the cursors are
 * let go, and keys move a selection instead.
 */
#include "ui/CursorInputModule.h"

#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CursorInputModule, Component, (isVisible, cursorObjects, cursorSpeed), ())

void CursorInputModule::SetIsEnabled(bool value) {
    if (VorlanManager::ControllerConnected()) EventSystem::Current().followsKeys = !value;
}

// The button goes up one frame later than the cursor lets go.
bool CursorInputModule::IsPressing() const {
    return std::ranges::any_of(
        cursors, [&](const Cursor& cursor) { return cursor.isPressed || cursor.changed == Time().frame; });
}

void CursorInputModule::OnFrame() {
    bool& followsKeys = EventSystem::Current().followsKeys;
    // Gives the selection back when a controller is pulled out in cursor mode, as SetIsEnabled
    // does nothing without one.
    if (!isVisible || !VorlanManager::ControllerConnected()) followsKeys = true;
    InputMap& inputs = InputMap::Current();
    cursors.resize(cursorObjects.size());
    for (int player = 0; player < std::min(int(cursors.size()), inputs.PlayerCount() - 1); ++player) {
        const Ref<SceneObject>& object = cursorObjects[size_t(player)];
        // A cursor that vanishes while pressed is let go below, or the button would stay down.
        const bool isThere = !followsKeys && object && object->IsActiveInHierarchy();
        if (isThere) Follow(cursors[size_t(player)], *object, inputs.Player(player).Held("Submit"));
        else SetPressed(cursors[size_t(player)], false);
    }
}

void CursorInputModule::Follow(Cursor& cursor, SceneObject& object, bool isHeld) {
    const glm::vec2 place = object.transform.Position();
    // The movement goes out before the button, so that a press happens at the new place. A cursor
    // starts at -1, so one on the screen is reported in its first frame.
    if (std::exchange(cursor.place, place) != place) {
        SDL_Event moved{.type = SDL_MOUSEMOTION};
        moved.motion.x = int(place.x);
        // SDL counts from the top: on a height of 1080 a cursor at 200 is at 880.
        moved.motion.y = int(float(Engine::Current().screen.height) - place.y);
        Devices::Current().Handle(moved);
    }
    // Must be read before SetPressed overwrites isPressed, so that holding the button grabs only
    // once.
    const bool isNew = isHeld && !cursor.isPressed;
    SetPressed(cursor, isHeld);
    const SceneObject* grabbed = isNew ? EventSystem::ObjectAt(place) : nullptr;
    if (!grabbed) return;
    LogInfo("A controller grabs {0}", grabbed->Path());
    if (auto* receiver = grabbed->GetComponent<ControllerGrabReceiver>()) receiver->OnControllerGrabbed(object);
}

void CursorInputModule::SetPressed(Cursor& cursor, bool value) {
    if (std::exchange(cursor.isPressed, value) == value) return;
    cursor.changed = Time().frame;
    SDL_Event event{.type = value ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP};
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = int(cursor.place.x);
    event.button.y = int(float(Engine::Current().screen.height) - cursor.place.y);
    Devices::Current().Handle(event);
}

}  // namespace vorlan
