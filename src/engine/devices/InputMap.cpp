/*
 * Answers questions about named actions and axes from the state of the keys and controllers. The
 * names are looked up in a private copy of the asset "input/bindings", over which the player's
 * stored choices are laid; it is made at the first question after the asset has loaded.
 * InputPlayer then turns the control names into SDL's numbers and asks Devices, at each question
 * anew, so a changed binding works at once. Bind() changes the copy, stores it and tells the
 * listeners; Reset() drops both copy and choices, and the next question builds it again.
 */
#include "engine/devices/InputMap.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/platform/StoredRecord.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace vorlan {

VORLAN_ASSET(InputBindings, Asset, (actions, axes, restingZone))

// What the preferences keep. Names that the game no longer has are forgotten, new ones keep their authored controls.
struct ChosenBindings {
    std::vector<ActionBinding> actions;
    std::vector<AxisBinding> axes;
};
VORLAN_DESCRIBE(ChosenBindings, (), (actions, axes))

static constexpr const char* BindingsKey = "InputBindings";

// The pointer leads into the vector itself and ends with it, for example when Reset() drops the
// bindings, so callers use it at once and don't keep it.
template <class Binding>
static Binding* Find(std::vector<Binding>& bindings, std::string_view name) {
    auto found = std::ranges::find_if(bindings, [&](const Binding& binding) { return binding.name == name; });
    return found == bindings.end() ? nullptr : &*found;
}

// The inverse of KeyNamed(): scancode 100 becomes "#100" if SDL has no name for it. The unknown
// key keeps its empty name, which Bind() ignores.
static std::string NameOf(SDL_Scancode key) {
    const std::string name = SDL_GetScancodeName(key);
    return name.empty() && key != SDL_SCANCODE_UNKNOWN ? "#" + std::to_string(key) : name;
}

SDL_Scancode InputMap::KeyNamed(const std::string& name) {
    // A lone "#" can be the name of a key itself, so a number is only read when something follows
    // it.
    if (name.size() < 2 || name[0] != '#') return SDL_GetScancodeFromName(name.c_str());
    const int number = std::atoi(name.c_str() + 1);
    // std::atoi gives 0 for what isn't a number, and that falls out here together with numbers
    // beyond SDL's range.
    return number > 0 && number < SDL_NUM_SCANCODES ? SDL_Scancode(number) : SDL_SCANCODE_UNKNOWN;
}

// While the player writes text, keys read as released, so that letters don't play the game.
// Controllers go on working, as ButtonNamed() doesn't ask this.
static ButtonState StateOf(const std::string& key) {
    const Devices& devices = Devices::Current();
    return devices.IsTyping() ? ButtonState{} : devices.Key(InputMap::KeyNamed(key));
}

static ButtonState ButtonNamed(const GameController& controller, const std::string& name) {
    // SDL knows the triggers as axes and would not find them among the buttons.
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

InputMap::InputMap() : players(2) {}

InputMap& InputMap::Current() { return Engine::Current().Part<InputMap>(); }

// Not just a look: asking also asks for the asset and builds the bindings as soon as it is there.
bool InputMap::IsReady() const { return Bindings(); }

// Null as long as the asset isn't loaded. That isn't remembered, so each call tries again.
InputBindings* InputMap::Bindings() const {
    if (bindings) return bindings.get();
    const auto* authored = Engine::Current().assets.Load<InputBindings>("input/bindings");
    if (!authored) return nullptr;
    // A copy, because Bind() changes it and Reset() needs the authored one untouched. It is made
    // field by field: a new field of InputBindings has to be added here, or it keeps its default.
    bindings = std::make_unique<InputBindings>();
    bindings->actions = authored->actions;
    bindings->axes = authored->axes;
    bindings->restingZone = authored->restingZone;
    // TakeOver() writes into `bindings`, so the authored values must be in place before.
    if (auto chosen = ReadCopy<ChosenBindings>(BindingsKey)) TakeOver(std::move(*chosen));
    return bindings.get();
}

void InputMap::TakeOver(ChosenBindings chosen) const {
    for (ActionBinding& own : chosen.actions) {
        ActionBinding* action = Find(bindings->actions, own.name);
        if (!action) continue;
        // The stored choice replaces the whole entry, but the category is the game's to decide, so
        // an old record can't bring back an old one.
        own.category = action->category;
        *action = std::move(own);
    }
    for (AxisBinding& own : chosen.axes) {
        AxisBinding* axis = Find(bindings->axes, own.name);
        if (!axis) continue;
        own.category = axis->category;
        *axis = std::move(own);
    }
}

// Calls `visit(name, category, controls)` for everything that a key or button can do.
template <class Visitor>
static void ForEachControls(InputBindings& bindings, ControlKind kind, Visitor&& visit) {
    const bool isKey = kind == ControlKind::Key;
    for (ActionBinding& action : bindings.actions)
        visit(action.name, action.category, isKey ? action.keys : action.buttons);
    // An axis counts as two entries, "Horizontal-" and "Horizontal+". The visitor gets the lists
    // themselves, not copies, and Bind() changes them through it.
    for (AxisBinding& axis : bindings.axes) {
        visit(axis.name + "-", axis.category, isKey ? axis.negativeKeys : axis.negativeButtons);
        visit(axis.name + "+", axis.category, isKey ? axis.positiveKeys : axis.positiveButtons);
    }
}

std::string InputMap::Bound(std::string_view name, ControlKind kind) const {
    std::string first;
    if (!Bindings()) return first;
    ForEachControls(*bindings, kind, [&](const std::string& each, int, const std::vector<std::string>& controls) {
        if (each == name && !controls.empty()) first = controls.front();
    });
    return first;
}

// Works in two passes, as the list that loses the control may come before the one that gets it.
// With Jump on Space and the attack on J, binding Jump to J first takes Space out of Jump, then
// puts it where J was and J at the front of Jump.
void InputMap::Bind(std::string_view name, ControlKind kind, const std::string& control) {
    if (!Bindings() || control.empty() || IsFixed(control)) return;
    // No category has this number, so for an unknown name the second pass changes nothing.
    int category = -1;
    std::string last;
    ForEachControls(*bindings, kind, [&](const std::string& each, int own, std::vector<std::string>& controls) {
        if (each != name) return;
        category = own;
        // What already has the control gives nothing up: A and Left become Left and A. `last` then
        // stays empty, and others of the category lose the control without getting one for it.
        const bool hadItToo = std::ranges::find(controls, control) != controls.end();
        // The first control that isn't fixed has to go: of Escape and P it is P.
        const auto replaced = hadItToo ? controls.end() : std::ranges::find_if_not(controls, IsFixed);
        if (replaced != controls.end()) {
            // Copied before the erase, which makes the iterator invalid.
            last = *replaced;
            controls.erase(replaced);
        }
    });
    ForEachControls(*bindings, kind, [&](const std::string& each, int own, std::vector<std::string>& controls) {
        // Other categories may share the control, so that one key can do something in play and
        // something else in menus.
        if (own != category) return;
        if (each != name && !last.empty()) std::ranges::replace(controls, control, last);
        // After the exchange, so that it only clears what got nothing in return, and keeps the
        // control from standing twice in the list it is put into.
        std::erase(controls, control);
        if (each == name) controls.insert(controls.begin(), control);
    });
    WriteCopy(BindingsKey, ChosenBindings{bindings->actions, bindings->axes});
    Preferences::Current().Save();
    BindingsChanged.Call();
}

void InputMap::Reset() {
    Preferences::Current().DeleteKey(BindingsKey);
    Preferences::Current().Save();
    // The stored choices are already gone and the copy goes before the call, so a listener that
    // asks for a control gets the authored one.
    bindings = nullptr;
    BindingsChanged.Call();
}

std::string InputMap::PressedControl(ControlKind kind) {
    const Devices& devices = Devices::Current();
    if (kind == ControlKind::Key) return devices.KeyStrokes().empty() ? "" : NameOf(devices.KeyStrokes().front().key);
    for (const auto& [id, controller] : devices.Controllers()) {
        // Triggers have no SDL button name, so they get the same two names that ButtonNamed()
        // looks for.
        if (controller.triggers[0].wentDown) return "lefttrigger";
        if (controller.triggers[1].wentDown) return "righttrigger";
        for (size_t i = 0; i < controller.buttons.size(); ++i)
            if (controller.buttons[i].wentDown)
                return SDL_GameControllerGetStringForButton(SDL_GameControllerButton(i));
    }
    return "";
}

// A category without a map of its own counts as switched on.
bool InputPlayer::IsMapEnabled(int category) const {
    for (const JoystickMap& map : joystickMaps)
        if (map.category == category) return map.enabled;
    return true;
}

// One held control is enough, whichever key or controller it is on. `press` isn't carried over, so
// WayOfKeys() asks StateOf() for each key itself.
ButtonState InputPlayer::State(std::string_view name) const {
    ButtonState all;
    InputBindings* bindings = InputMap::Current().Bindings();
    const ActionBinding* action = bindings ? Find(bindings->actions, name) : nullptr;
    if (!action) return all;
    auto add = [&](const ButtonState& state) { all = {all.isHeld || state.isHeld, all.wentDown || state.wentDown}; };
    for (const std::string& key : action->keys) add(StateOf(key));
    // The maps switch off controllers alone; the keys above have already counted.
    if (IsMapEnabled(action->category)) {
        for (const auto& [id, controller] : Devices::Current().Controllers())
            for (const std::string& button : action->buttons) add(ButtonNamed(controller, button));
    }
    return all;
}

// Fingers that roll from one key to the opposite one hold both for a moment, and mean the second.
static float WayOfKeys(const AxisBinding& axis) {
    auto lastPress = [](const std::vector<std::string>& keys) {
        // 0 stands for no key held, so two idle sides are equal and give 0. If D has press 5 and A
        // has press 6, the way is -1 until A is let go.
        uint64_t last = 0;
        for (const std::string& key : keys)
            if (const ButtonState state = StateOf(key); state.isHeld) last = std::max(last, state.press);
        return last;
    };
    const uint64_t negative = lastPress(axis.negativeKeys), positive = lastPress(axis.positiveKeys);
    return float(positive > negative) - float(negative > positive);
}

float InputPlayer::RawAxis(std::string_view name) const {
    InputBindings* bindings = InputMap::Current().Bindings();
    const AxisBinding* axis = bindings ? Find(bindings->axes, name) : nullptr;
    if (!axis) return 0;
    float value = WayOfKeys(*axis);
    if (IsMapEnabled(axis->category)) {
        for (const auto& [id, controller] : Devices::Current().Controllers()) {
            auto isHeld = [&](const std::string& button) { return ButtonNamed(controller, button).isHeld; };
            const float pad = float(std::ranges::any_of(axis->positiveButtons, isHeld)) -
                              float(std::ranges::any_of(axis->negativeButtons, isHeld));
            const float stick = AxisNamed(controller, axis->stick);
            // The strongest push wins over all devices and keeps its sign. On a tie the earlier
            // one stays, so a held key beats a stick pushed fully the other way.
            for (float way : {stick, pad})
                if (std::abs(way) > std::abs(value)) value = way;
        }
    }
    return value;
}

float InputPlayer::Axis(std::string_view name) const {
    const float value = RawAxis(name), length = std::abs(value);
    const InputBindings* bindings = InputMap::Current().Bindings();
    if (!bindings || length <= bindings->restingZone) return 0;
    // What is left beyond the resting zone is stretched to the full range, so the value starts at
    // 0 without a jump and still reaches 1. With a zone of 0.12, 0.56 gives 0.44 / 0.88 = 0.5.
    return std::copysign((length - bindings->restingZone) / (1 - bindings->restingZone), value);
}

}  // namespace vorlan
