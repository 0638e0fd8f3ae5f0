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
    void PointMove(glm::vec2 place);
    void PointUp(glm::vec2 place);
    void Scroll(glm::vec2 place, glm::vec2 lines);  // turns the wheel there; up is positive
    void Type(const std::string& text);             // in place of what the field holds that listens

    void KeyDown(SDL_Scancode key);
    void KeyUp(SDL_Scancode key);
    void HoldOnly(const std::set<SDL_Scancode>& keys);  // and lets go of all others

    // Of an action ("Cancel", "Horizontal-") or a key by SDL's name ("Escape"); SDL_SCANCODE_UNKNOWN when there is neither.
    static SDL_Scancode KeyOf(const std::string& name);

private:
    std::set<SDL_Scancode> held;
};

}  // namespace vorlan
