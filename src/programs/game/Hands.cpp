#include "programs/game/Hands.h"

#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"

#include <SDL_keyboard.h>

#include <algorithm>

namespace vorlan {

static void Point(glm::vec2 place, bool isDown) {
    const Screen& screen = Engine::Current().screen;
    SDL_Event event{};
    if (Platform::Current().isMobile) {
        event.type = isDown ? SDL_FINGERDOWN : SDL_FINGERUP;
        event.tfinger.x = place.x / float(screen.width);
        event.tfinger.y = 1 - place.y / float(screen.height);
    } else {
        event.type = isDown ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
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

void Hands::PointDown(glm::vec2 place) { Point(place, true); }
void Hands::PointUp(glm::vec2 place) { Point(place, false); }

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

static SDL_Scancode FirstOf(const std::vector<std::string>& keys) {
    return keys.empty() ? SDL_SCANCODE_UNKNOWN : SDL_GetScancodeFromName(keys.front().c_str());
}

SDL_Scancode Hands::KeyOf(const std::string& name) {
    const std::vector<ActionBinding>& actions = AssetLibrary::Current().Load<InputBindings>("input/bindings")->actions;
    const auto action = std::ranges::find(actions, name, &ActionBinding::name);
    return action == actions.end() ? SDL_GetScancodeFromName(name.c_str()) : FirstOf(action->keys);
}

SDL_Scancode Hands::KeyOf(const std::string& axis, int way) {
    for (const AxisBinding& binding : AssetLibrary::Current().Load<InputBindings>("input/bindings")->axes) {
        if (binding.name == axis) return FirstOf(way < 0 ? binding.negativeKeys : binding.positiveKeys);
    }
    return SDL_SCANCODE_UNKNOWN;
}

}  // namespace vorlan
