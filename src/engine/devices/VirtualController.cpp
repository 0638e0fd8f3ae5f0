/*
 * Plugs a made-up controller into SDL for as long as the object lives; Press() and Push() set its
 * state, which SDL then reports like that of a real one.
 */
#include "engine/devices/VirtualController.h"

#include <stdexcept>

namespace vorlan {

VirtualController::VirtualController() {
    // Lets input arrive even when no window has the focus.
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) throw std::runtime_error(SDL_GetError());
    device = SDL_JoystickAttachVirtual(
        SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0);
    if (device >= 0) joystick = SDL_JoystickOpen(device);
    if (!joystick) throw std::runtime_error(SDL_GetError());
    // A new axis stands at 0, which for a trigger is half pressed.
    for (const auto trigger : {SDL_CONTROLLER_AXIS_TRIGGERLEFT, SDL_CONTROLLER_AXIS_TRIGGERRIGHT}) Push(trigger, -1);
}

VirtualController::~VirtualController() {
    SDL_JoystickClose(joystick);
    SDL_JoystickDetachVirtual(device);
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void VirtualController::Press(SDL_GameControllerButton button, bool isDown) {
    SDL_JoystickSetVirtualButton(joystick, button, isDown);
}

void VirtualController::Push(SDL_GameControllerAxis axis, float to) {
    // The lowest value is -32768, but -1 times the highest is only -32767, so a trigger wouldn't
    // rest fully.
    SDL_JoystickSetVirtualAxis(joystick, axis, to <= -1 ? SDL_JOYSTICK_AXIS_MIN : Sint16(to * SDL_JOYSTICK_AXIS_MAX));
}

}  // namespace vorlan
