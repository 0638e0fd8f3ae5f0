#include "programs/game/Hands.h"

#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"

#include <SDL_hints.h>
#include <SDL_joystick.h>
#include <SDL_keyboard.h>

#include <algorithm>
#include <stdexcept>

namespace vorlan {

static void Point(glm::vec2 place, uint32_t finger, uint32_t mouse) {
    const Screen& screen = Engine::Current().screen;
    SDL_Event event{};
    if (Platform::Current().isMobile) {
        event.type = finger;
        event.tfinger.x = place.x / float(screen.width);
        event.tfinger.y = 1 - place.y / float(screen.height);
    } else if (mouse == SDL_MOUSEMOTION) {
        event.type = mouse;
        event.motion.x = int(place.x);
        event.motion.y = screen.height - int(place.y);
    } else {
        event.type = mouse;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = int(place.x);
        event.button.y = screen.height - int(place.y);
    }
    Devices::Current().Handle(event);
}

static void Key(SDL_Scancode key, uint32_t type) {
    SDL_Event event{.type = type};
    event.key.keysym.scancode = key;
    event.key.keysym.sym = SDL_GetKeyFromScancode(key);
    Devices::Current().Handle(event);
}

void Hands::PointDown(glm::vec2 place) { Point(place, SDL_FINGERDOWN, SDL_MOUSEBUTTONDOWN); }
void Hands::PointMove(glm::vec2 place) { Point(place, SDL_FINGERMOTION, SDL_MOUSEMOTION); }
void Hands::PointUp(glm::vec2 place) { Point(place, SDL_FINGERUP, SDL_MOUSEBUTTONUP); }

void Hands::HoldThumb(int64_t finger, std::optional<glm::vec2> place) {
    const bool wasDown = thumbs.contains(finger);
    if (!place && !wasDown) return;
    const Screen& screen = Engine::Current().screen;
    SDL_Event event{.type = !place ? SDL_FINGERUP : wasDown ? SDL_FINGERMOTION : SDL_FINGERDOWN};
    event.tfinger.fingerId = finger;
    event.tfinger.x = place.value_or(glm::vec2(0)).x / float(screen.width);
    event.tfinger.y = 1 - place.value_or(glm::vec2(0)).y / float(screen.height);
    Devices::Current().Handle(event);
    if (place) thumbs.insert(finger);
    else thumbs.erase(finger);
}

void Hands::Scroll(glm::vec2 place, glm::vec2 lines) {
    SDL_Event event{.type = SDL_MOUSEMOTION};
    event.motion.x = int(place.x);
    event.motion.y = Engine::Current().screen.height - int(place.y);
    Devices::Current().Handle(event);
    event = {.type = SDL_MOUSEWHEEL};
    event.wheel.preciseX = lines.x;
    event.wheel.preciseY = lines.y;
    Devices::Current().Handle(event);
}

// SDL hands a long text over in pieces, each of whole letters.
void Hands::Type(const std::string& text) {
    SDL_Event all{.type = SDL_KEYDOWN};
    all.key.keysym.scancode = SDL_SCANCODE_A;
    all.key.keysym.mod = KMOD_CTRL;
    Devices::Current().Handle(all);
    all.type = SDL_KEYUP;
    Devices::Current().Handle(all);
    for (size_t start = 0; start < text.size();) {
        size_t end = std::min(text.size(), start + SDL_TEXTINPUTEVENT_TEXT_SIZE - 1);
        while (end < text.size() && (text[end] & 0xC0) == 0x80) --end;
        SDL_Event typed{.type = SDL_TEXTINPUT};
        text.copy(typed.text.text, end - start, start);
        Devices::Current().Handle(typed);
        start = end;
    }
}

void Hands::KeyDown(SDL_Scancode key) {
    if (held.insert(key).second) Key(key, SDL_KEYDOWN);
}

void Hands::KeyUp(SDL_Scancode key) {
    if (held.erase(key)) Key(key, SDL_KEYUP);
}

void Hands::HoldOnly(const std::set<SDL_Scancode>& keys) {
    for (SDL_Scancode key : std::set(held)) {
        if (!keys.contains(key)) KeyUp(key);
    }
    for (SDL_Scancode key : keys) KeyDown(key);
}

// SDL takes a controller that doesn't exist for a real one.
void Hands::SetPad(const std::string& button, bool isDown) {
    const SDL_GameControllerButton number = SDL_GameControllerGetButtonFromString(button.c_str());
    if (number == SDL_CONTROLLER_BUTTON_INVALID) throw std::invalid_argument(button);
    if (!pad) {
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
        pad = SDL_JoystickOpen(SDL_JoystickAttachVirtual(
            SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0));
    }
    SDL_JoystickSetVirtualButton(pad, number, isDown);
}

void Hands::PadDown(const std::string& button) { SetPad(button, true); }
void Hands::PadUp(const std::string& button) { SetPad(button, false); }

SDL_Scancode Hands::KeyOf(const std::string& name) {
    const std::string bound = InputMap::Current().Bound(name, ControlKind::Key);
    return SDL_GetScancodeFromName((bound.empty() ? name : bound).c_str());
}

}  // namespace vorlan
