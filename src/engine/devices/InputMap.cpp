#include "engine/devices/InputMap.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_ASSET(InputBindings, Asset, (actions, axes, restingZone))

static const InputBindings* Bindings() { return Engine::Current().assets.Load<InputBindings>("input/bindings"); }

template <class Binding>
static const Binding* Find(const std::vector<Binding>& bindings, std::string_view name) {
    auto found =
        std::find_if(bindings.begin(), bindings.end(), [&](const auto& binding) { return binding.name == name; });
    return found == bindings.end() ? nullptr : &*found;
}

static const ButtonState& KeyNamed(const std::string& name) {
    return Devices::Current().Key(SDL_GetScancodeFromName(name.c_str()));
}

static ButtonState ButtonNamed(const GameController& controller, const std::string& name) {
    if (name == "lefttrigger") return controller.triggers[0];
    if (name == "righttrigger") return controller.triggers[1];
    SDL_GameControllerButton button = SDL_GameControllerGetButtonFromString(name.c_str());
    if (button != SDL_CONTROLLER_BUTTON_INVALID) return controller.buttons[size_t(button)];
    return {};
}

static float AxisNamed(const GameController& controller, const std::string& name) {
    SDL_GameControllerAxis axis = SDL_GameControllerGetAxisFromString(name.c_str());
    return axis == SDL_CONTROLLER_AXIS_INVALID ? 0 : controller.axes[size_t(axis)];
}

InputMap::InputMap() : players(5) {
    for (int i = 0; i < PlayerCount(); ++i) players[size_t(i)].seat = i;
    players.front().hasKeyboard = players.back().hasKeyboard = true;
    players.back().isSystem = true;
}

InputMap& InputMap::Current() { return Engine::Current().Part<InputMap>(); }

bool InputMap::IsReady() const { return Bindings(); }

std::vector<const GameController*> InputPlayer::Joysticks() const {
    std::vector<const GameController*> own;
    int place = 0;
    for (const auto& [id, controller] : Devices::Current().Controllers()) {
        if (isSystem || place++ == seat) own.push_back(&controller);
    }
    return own;
}

bool InputPlayer::IsMapEnabled(int category) const {
    for (const JoystickMap& map : joystickMaps) {
        if (map.category == category) return map.enabled;
    }
    return true;
}

ButtonState InputPlayer::State(std::string_view name) const {
    ButtonState all;
    const InputBindings* bindings = Bindings();
    const ActionBinding* action = bindings ? Find(bindings->actions, name) : nullptr;
    if (!action) return all;
    auto add = [&](const ButtonState& state) {
        all = {all.isHeld || state.isHeld, all.wentDown || state.wentDown, all.wentUp || state.wentUp};
    };
    if (hasKeyboard) {
        for (const std::string& key : action->keys) add(KeyNamed(key));
    }
    if (IsMapEnabled(action->category)) {
        for (const GameController* controller : Joysticks()) {
            for (const std::string& button : action->buttons) add(ButtonNamed(*controller, button));
        }
    }
    return all;
}

float InputPlayer::RawAxis(std::string_view name) const {
    const InputBindings* bindings = Bindings();
    const AxisBinding* axis = bindings ? Find(bindings->axes, name) : nullptr;
    if (!axis) return 0;
    float value = 0;
    if (hasKeyboard) {
        auto isHeld = [](const std::string& key) { return KeyNamed(key).isHeld; };
        value += std::any_of(axis->positiveKeys.begin(), axis->positiveKeys.end(), isHeld);
        value -= std::any_of(axis->negativeKeys.begin(), axis->negativeKeys.end(), isHeld);
    }
    if (IsMapEnabled(axis->category)) {
        for (const GameController* controller : Joysticks()) {
            float stick = AxisNamed(*controller, axis->stick);
            if (std::abs(stick) > std::abs(value)) value = stick;
        }
    }
    return value;
}

float InputPlayer::Axis(std::string_view name) const {
    const InputBindings* bindings = Bindings();
    float value = RawAxis(name), length = std::abs(value);
    if (!bindings || length <= bindings->restingZone) return 0;
    return std::copysign((length - bindings->restingZone) / (1 - bindings->restingZone), value);
}

bool InputPlayer::IsAnyButtonHeld() const {
    const InputBindings* bindings = Bindings();
    if (!bindings) return false;
    return std::any_of(
        bindings->actions.begin(), bindings->actions.end(), [&](const auto& action) { return Held(action.name); });
}

VirtualButtons& VirtualButtons::Current() { return Engine::Current().Part<VirtualButtons>(); }

bool VirtualButtons::Held(std::string_view name) const { return std::count(held.begin(), held.end(), name) > 0; }

void VirtualButtons::SetDown(std::string_view name) {
    if (!Held(name)) held.emplace_back(name);
}

void VirtualButtons::SetUp(std::string_view name) { std::erase(held, name); }

}  // namespace vorlan
