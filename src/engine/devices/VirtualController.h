#pragma once

#include <SDL.h>

namespace vorlan {

// A game controller that isn't there, for whoever plays without hands. The game finds it as any other, some frames later.
class VirtualController {
public:
    VirtualController();
    ~VirtualController();  // unplugs it
    VirtualController(const VirtualController&) = delete;
    VirtualController& operator=(const VirtualController&) = delete;

    void Press(SDL_GameControllerButton button, bool isDown);
    void Push(SDL_GameControllerAxis axis, float to);  // -1 to 1; triggers rest at -1

private:
    int device;
    SDL_Joystick* joystick = nullptr;
};

}  // namespace vorlan
