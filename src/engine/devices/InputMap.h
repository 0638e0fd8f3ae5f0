#pragma once

#include "base/Describe.h"
#include "base/Listeners.h"
#include "engine/devices/Devices.h"
#include "engine/objects/Asset.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

// What does an action, as SDL names keys ("Space", "Left Shift") and controls of a game controller ("a", "righttrigger").
// Keys without a name there, such as the "<" of European keyboards, are "#" and their number.
struct ActionBinding {
    std::string name;
    int category = 0;  // 0 play, 1 menus
    std::vector<std::string> keys;
    std::vector<std::string> buttons;
};
VORLAN_DESCRIBE(ActionBinding, (), (name, category, keys, buttons))

struct AxisBinding {
    std::string name;
    int category = 0;
    std::vector<std::string> negativeKeys;
    std::vector<std::string> positiveKeys;
    std::vector<std::string> negativeButtons;
    std::vector<std::string> positiveButtons;
    std::string stick;  // "leftx"
};
VORLAN_DESCRIBE(AxisBinding, (), (name, category, negativeKeys, positiveKeys, negativeButtons, positiveButtons, stick))

class InputBindings : public Asset {
public:
    std::vector<ActionBinding> actions;
    std::vector<AxisBinding> axes;
    float restingZone = 0.12f;  // sticks never rest exactly in the middle
};

enum class ControlKind { Key, Button };

// The controls of one category on a player's game controllers, which can be switched off.
struct JoystickMap {
    int category;
    bool enabled = true;
};

// Whoever plays on this device, with its keys and with any controller that he takes up. What the bindings don't know reads as
// released and 0.
class InputPlayer {
public:
    float Axis(std::string_view name) const;  // a resting stick reads exactly 0
    float RawAxis(std::string_view name) const;
    bool Held(std::string_view name) const { return State(name).isHeld; }
    bool WentDown(std::string_view name) const { return State(name).wentDown; }

    bool HasKeyboard() const { return Devices::Current().HasKeyboard(); }
    int JoystickCount() const { return int(Devices::Current().Controllers().size()); }
    std::vector<JoystickMap> joystickMaps{{0}, {1}};

private:
    ButtonState State(std::string_view name) const;
    bool IsMapEnabled(int category) const;
};

struct ChosenBindings;

// The game's named actions and axes. It begins with the bindings of the asset "input/bindings" and is ready once they are
// loaded; what the player changes is kept in the preferences.
class InputMap {
public:
    InputMap();
    static InputMap& Current();

    bool IsReady() const;

    // `name` is an action, or one way of an axis: "Horizontal-", "Horizontal+".
    std::string Bound(std::string_view name, ControlKind kind) const;  // the first one, or empty
    // Puts a control in the place of the first one, which whatever else of its category had the new one gets for it.
    // Those that lead out of everywhere stay what they are.
    static bool IsFixed(std::string_view control) { return control == "Escape" || control == "AC Back"; }
    void Bind(std::string_view name, ControlKind kind, const std::string& control);
    void Reset();
    Listeners<> BindingsChanged;
    static SDL_Scancode KeyNamed(const std::string& name);
    // What goes down in this frame, by its name; empty when nothing does.
    static std::string PressedControl(ControlKind kind);

    // The one who plays on this device. A system player, who hears the same, comes last.
    int PlayerCount() const { return int(players.size()); }
    InputPlayer& Player(int index) { return players.at(size_t(index)); }

private:
    friend class InputPlayer;
    InputBindings* Bindings() const;  // as they are now
    void TakeOver(ChosenBindings chosen) const;

    std::vector<InputPlayer> players;
    mutable std::unique_ptr<InputBindings> bindings;
};

}  // namespace vorlan
