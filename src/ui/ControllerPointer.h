#pragma once

#include "engine/objects/Component.h"

#include <vector>

namespace vorlan {

class InputPlayer;

// On a cursor that a player's controller moves, over the whole screen. What the cursor does there is CursorInputModule's.
class ControllerPointer : public Component {
public:
    static ControllerPointer* Instance() { return instance.Get(); }  // of the menus

    std::vector<Ref<SceneObject>> defaultUiElements;  // shown with it
    int playerID = 0;
    bool rosterPointer = false;  // belongs to one page alone, and isn't shown before somebody moves it

    void ShowCursor();
    void HideCursor(bool updateEnabled);  // and controllers may move a selection again

private:
    void OnStart() override;
    void OnFrame() override;
    void Move(const InputPlayer& player, float speed);

    static inline Ref<ControllerPointer> instance;
    bool initialized = false;
};

}  // namespace vorlan
