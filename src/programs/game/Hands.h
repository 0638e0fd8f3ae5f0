#pragma once

#include "engine/devices/InputMap.h"

#include <SDL_events.h>
#include <SDL_joystick.h>

#include <optional>
#include <set>
#include <string>

namespace vorlan {

// Presses keys, mouse buttons and, on a phone, the screen. The game hears of it in its next frame, as if SDL had told it.
class Hands {
public:
    void PointDown(glm::vec2 place);  // in pixels from the lower left corner of the screen
    void PointMove(glm::vec2 place);
    void PointUp(glm::vec2 place);
    void HoldThumb(int64_t finger, std::optional<glm::vec2> place);  // puts it there, moves it or lifts it
    void Scroll(glm::vec2 place, glm::vec2 lines);                   // turns the wheel there; up is positive
    void Type(const std::string& text);                              // in place of what the field holds that listens

    void KeyDown(SDL_Scancode key);
    void KeyUp(SDL_Scancode key);
    void HoldOnly(const std::set<SDL_Scancode>& keys);  // and lets go of all others

    void PadDown(const std::string& button);  // "a", "dpleft"; connects a controller first if there is none
    void PadUp(const std::string& button);

    // Of an action ("Cancel", "Horizontal-") or a key by SDL's name ("Escape"); SDL_SCANCODE_UNKNOWN when there is neither.
    static SDL_Scancode KeyOf(const std::string& name);

private:
    void SetPad(const std::string& button, bool isDown);

    std::set<SDL_Scancode> held;
    std::set<int64_t> thumbs;
    SDL_Joystick* pad = nullptr;
};

}  // namespace vorlan
