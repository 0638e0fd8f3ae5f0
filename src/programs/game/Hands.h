#pragma once

#include "engine/devices/InputMap.h"

#include <SDL_events.h>

#include <set>
#include <string>

namespace vorlan {

// Presses keys, mouse buttons and, on a phone, the screen. The game hears of it in its next frame, as if SDL had told it.
class Hands {
public:
    void PointDown(glm::vec2 place);  // in pixels from the lower left corner of the screen
    void PointUp(glm::vec2 place);

    void KeyDown(SDL_Scancode key);
    void KeyUp(SDL_Scancode key);
    void HoldOnly(const std::set<SDL_Scancode>& keys);  // and lets go of all others

    // Of an action ("Cancel") or a key by SDL's name ("Escape"); SDL_SCANCODE_UNKNOWN when there is neither.
    static SDL_Scancode KeyOf(const std::string& name);
    // The first key that moves the axis that way.
    static SDL_Scancode KeyOf(const std::string& axis, int way);

private:
    std::set<SDL_Scancode> held;
};

}  // namespace vorlan
