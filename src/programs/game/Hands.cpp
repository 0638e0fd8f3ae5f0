/*
 * Acts as the player's hands by making SDL events and passing them to Devices, or by moving a
 * virtual controller. Named controls go through Hold and LetGo to Turn, which chooses a controller
 * button or a key; places go out as touches on phones and as the mouse elsewhere. What is held is
 * remembered, so that a control is not pressed twice or let go without having been pressed. Places
 * come in with y growing upwards and are turned over for SDL.
 */
#include "programs/game/Hands.h"

#include "engine/devices/InputMap.h"
#include "engine/devices/VirtualController.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"

#include <SDL.h>

#include <algorithm>
#include <map>
#include <random>

namespace vorlan {

static std::optional<VirtualController> controller;  // one for the whole program, as it would lie on the table

// Phones number the fingers that lie on the screen, and give a number anew as soon as its finger has left.
static int64_t NumberOf(int64_t finger, bool isLeaving) {
    // Fingers 1 and 2 get the numbers 0 and 1. When finger 1 leaves, 0 is free, and the next new
    // finger gets it.
    static std::map<int64_t, int64_t> numbers;
    auto isTaken = [](int64_t number) {
        return std::ranges::any_of(numbers, [=](const auto& each) { return each.second == number; });
    };
    int64_t number = 0;
    while (isTaken(number)) ++number;
    // A finger already down keeps its number; the free one found above is then ignored.
    number = numbers.try_emplace(finger, number).first->second;
    // Forgotten only after the number is read, so that the finger leaves under the number it came
    // with.
    if (isLeaving) numbers.erase(finger);
    return number;
}

static void Touch(uint32_t type, int64_t finger, glm::vec2 place) {
    const Screen& screen = Engine::Current().screen;
    SDL_Event event{.type = type};
    event.tfinger.fingerId = NumberOf(finger, type == SDL_FINGERUP);
    // SDL gives touches as shares of the window: on a screen 720 high, a y of 180 becomes 0.75.
    event.tfinger.x = place.x / float(screen.width);
    event.tfinger.y = 1 - place.y / float(screen.height);
    Devices::Current().Handle(event);
}

static void Point(glm::vec2 place, uint32_t finger, uint32_t mouse) {
    if (Platform::Current().isMobile) return Touch(finger, 0, place);
    const int height = Engine::Current().screen.height;
    SDL_Event event{.type = mouse};
    if (mouse == SDL_MOUSEMOTION) {
        event.motion.x = int(place.x);
        event.motion.y = height - int(place.y);
    } else {
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = int(place.x);
        event.button.y = height - int(place.y);
    }
    Devices::Current().Handle(event);
}

static SDL_Scancode KeyOf(const std::string& control) {
    if (Platform::Current().isMobile && (control == "Cancel" || control == "Pause")) return SDL_SCANCODE_AC_BACK;
    // A control without a bound key is taken for the name of a key itself.
    const std::string bound = InputMap::Current().Bound(control, ControlKind::Key);
    return InputMap::KeyNamed(bound.empty() ? control : bound);
}

static void TurnKey(SDL_Scancode key, bool isDown) {
    SDL_Event event{.type = isDown ? SDL_KEYDOWN : SDL_KEYUP};
    event.key.keysym.scancode = key;
    event.key.keysym.sym = SDL_GetKeyFromScancode(key);
    Devices::Current().Handle(event);
}

static void TurnButton(const std::string& name, bool isDown) {
    // Triggers are axes to SDL and not buttons, so the name is tried as an axis first. Let go is
    // -1, the far end, and not 0, the middle. Needs a controller, which Turn makes sure of.
    const SDL_GameControllerAxis trigger = SDL_GameControllerGetAxisFromString(name.c_str());
    if (trigger != SDL_CONTROLLER_AXIS_INVALID) controller->Push(trigger, isDown ? 1 : -1);
    else controller->Press(SDL_GameControllerGetButtonFromString(name.c_str()), isDown);
}

static void Turn(const std::string& control, bool isDown) {
    // The way is chosen anew at each call, so a control should be let go under the same controller
    // and bindings as it was pressed.
    const std::string button = controller ? InputMap::Current().Bound(control, ControlKind::Button) : "";
    if (!button.empty()) TurnButton(button, isDown);
    else TurnKey(KeyOf(control), isDown);
}

void Hands::TakeController() { controller.emplace(); }

// Nobody's sticks rest in the middle, nor ever quite still.
void Hands::LetSticksTremble() {
    if (!controller) return;
    constexpr std::pair<SDL_GameControllerAxis, float> Rests[] = {{SDL_CONTROLLER_AXIS_LEFTX, 0.14f},
        {SDL_CONTROLLER_AXIS_LEFTY, -0.06f}, {SDL_CONTROLLER_AXIS_RIGHTX, -0.1f}, {SDL_CONTROLLER_AXIS_RIGHTY, 0.16f}};
    // Starts from the default seed, so the trembling is the same in every run of the program.
    static std::minstd_rand random;
    for (const auto& [axis, rest] : Rests) {
        // The left stick's x, for instance, stays between 0.12 and 0.16.
        const float place = rest + std::uniform_real_distribution(-0.02f, 0.02f)(random);
        controller->Push(axis, place);
    }
}

bool Hands::HoldController() { return controller.has_value(); }

void Hands::PointDown(glm::vec2 place) { Point(place, SDL_FINGERDOWN, SDL_MOUSEBUTTONDOWN); }
void Hands::PointMove(glm::vec2 place) { Point(place, SDL_FINGERMOTION, SDL_MOUSEMOTION); }
void Hands::PointUp(glm::vec2 place) { Point(place, SDL_FINGERUP, SDL_MOUSEBUTTONUP); }

void Hands::Scroll(glm::vec2 place, glm::vec2 lines) {
    // The wheel event made below carries no place, so the pointer has to be moved there first.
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
    // Control and A, the usual keys for selecting all, so that the text can replace what was
    // there.
    SDL_Event all{.type = SDL_KEYDOWN};
    all.key.keysym.scancode = SDL_SCANCODE_A;
    all.key.keysym.mod = KMOD_CTRL;
    Devices::Current().Handle(all);
    all.type = SDL_KEYUP;
    Devices::Current().Handle(all);
    for (size_t start = 0; start < text.size();) {
        // Leaves one byte for the terminator, then backs up to the start of a letter. If a
        // two-byte letter lies at bytes 30 and 31, the cut moves from 31 to 30 and the letter goes
        // into the next piece. Expects UTF-8.
        size_t end = std::min(text.size(), start + SDL_TEXTINPUTEVENT_TEXT_SIZE - 1);
        while (end < text.size() && (text[end] & 0xC0) == 0x80) --end;
        SDL_Event typed{.type = SDL_TEXTINPUT};
        text.copy(typed.text.text, end - start, start);
        Devices::Current().Handle(typed);
        start = end;
    }
}

bool Hands::Knows(const std::string& control) {
    const bool isButton = controller && !InputMap::Current().Bound(control, ControlKind::Button).empty();
    return isButton || KeyOf(control) != SDL_SCANCODE_UNKNOWN;
}

void Hands::Hold(const std::string& control) {
    if (held.insert(control).second) Turn(control, true);
}

void Hands::LetGo(const std::string& control) {
    if (held.erase(control)) Turn(control, false);
}

void Hands::HoldOnly(const std::set<std::string>& controls) {
    // Goes through a copy, since LetGo erases from held. Letting go comes before pressing, so that
    // a change from left to right never has both down.
    for (const std::string& control : std::set(held))
        if (!controls.contains(control)) LetGo(control);
    for (const std::string& control : controls) Hold(control);
}

void Hands::HoldThumb(int64_t finger, std::optional<glm::vec2> place) {
    const bool wasDown = thumbs.contains(finger);
    if (!place && !wasDown) return;
    // A thumb already down sends a motion at each call, even to the same place. It leaves at (0,
    // 0), as its last place is not kept.
    Touch(!place ? SDL_FINGERUP : wasDown ? SDL_FINGERMOTION : SDL_FINGERDOWN, finger, place.value_or(glm::vec2(0)));
    if (place) thumbs.insert(finger);
    else thumbs.erase(finger);
}

}  // namespace vorlan
