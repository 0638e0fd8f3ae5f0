/*
 * Turns bound actions into the short names that prompts show. BoundControl asks ControlOf for the
 * action and, if given, the way; ControlOf picks key or button by the device in hand and reads the
 * current InputMap. Keys go through KeyName, which finds their cap on the player's keyboard before
 * ControlName shortens or translates it; buttons go to ControlName directly. Nothing is cached
 * here, so a name fits only the devices and bindings at the time of the call.
 */
#include "app/ControlNames.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/devices/InputMap.h"

#include <SDL_keyboard.h>

#include <cctype>
#include <map>
#include <string_view>

namespace vorlan {

namespace {

using Names = std::map<std::string_view, std::string_view>;

}  // namespace

static const Names& NamesOn(SDL_GameControllerType type) {
    // No entries for "a", "b", "x" and "y", which ControlName capitalises, nor for "start" and
    // "back", which it takes from its common table.
    static const Names xbox = {{"lefttrigger", "LT"}, {"righttrigger", "RT"}, {"leftshoulder", "LB"},
        {"rightshoulder", "RB"}, {"leftstick", "LS"}, {"rightstick", "RS"}};
    static const Names playStation = {{"a", "✕"}, {"b", "○"}, {"x", "□"}, {"y", "△"}, {"lefttrigger", "L2"},
        {"righttrigger", "R2"}, {"leftshoulder", "L1"}, {"rightshoulder", "R1"}, {"leftstick", "L3"},
        {"rightstick", "R3"}, {"start", "Options"}, {"back", "Share"}};
    static const Names nintendo = {{"lefttrigger", "ZL"}, {"righttrigger", "ZR"}, {"leftshoulder", "L"},
        {"rightshoulder", "R"}, {"leftstick", "LS"}, {"rightstick", "RS"}, {"start", "+"}, {"back", "−"}};
    switch (type) {
        case SDL_CONTROLLER_TYPE_PS3:
        case SDL_CONTROLLER_TYPE_PS4:
        case SDL_CONTROLLER_TYPE_PS5:
            return playStation;
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_PRO:
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_LEFT:
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_RIGHT:
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_PAIR:
            return nintendo;
        default:
            return xbox;
    }
}

std::string ControlName(std::string control) {
    static const Names everywhere = {{"dpup", "⬆"}, {"dpdown", "⬇"}, {"dpleft", "⬅"}, {"dpright", "➡"},
        {"start", "Start"}, {"back", "Back"}, {"guide", "Guide"}, {"Left Shift", "Shift"}, {"Escape", "Esc"}};
    const GameController* controller = Devices::Current().LastController();
    // The controller's own table comes first, so "start" is "Options" on a PlayStation one and
    // "Start" only where that table has no entry. Without a controller the type is unknown, which
    // gives the Xbox table.
    for (const Names* names : {&NamesOn(controller ? controller->type : SDL_CONTROLLER_TYPE_UNKNOWN), &everywhere})
        if (const auto known = names->find(control); known != names->end()) return std::string(known->second);
    if (control.size() == 1) control[0] = char(std::toupper(control[0]));
    const bool isSign = control.size() == 1 || control.find('.') != control.npos;  // and no word to translate
    return isSign ? control : LocalizationManager::GetLocalizedValueWithPrefix("match.key_names", control, control);
}

// Every keyboard has its digits in the upper row, and one with other letters has the Latin ones beside them.
std::string KeyCap(const std::string& key, SDL_Keycode letter) {
    constexpr SDL_Keycode Blank = ' ', AfterLatin = 0x250;
    const bool isDigit = key.size() == 1 && std::isdigit(uint8_t(key[0]));
    // Codes from 0x250 up are other alphabets, such as U'ц' (0x446), or keys without a character,
    // to which SDL gives far higher codes. Delete has to be named because its code, 0x7F, lies
    // inside the range.
    const bool isLatin = letter > Blank && letter < AfterLatin && letter != SDLK_DELETE;
    return isLatin && !isDigit ? CapitalOf(SDL_GetKeyName(letter)) : key;
}

std::string KeyName(const std::string& key) {
    // KeyNamed gives the place of the key and SDL the letter that the current layout has there:
    // "W" becomes 'z' on a French keyboard, and so "Z".
    return ControlName(KeyCap(key, SDL_GetKeyFromScancode(InputMap::KeyNamed(key))));
}

bool IsControllerInHand() {
    const DeviceKind used = Devices::Current().LastUsed();
    return VorlanManager::ControllerConnected() && used != DeviceKind::Keyboard && used != DeviceKind::Mouse;
}

static std::string ControlOf(const std::string& action) {
    const auto kind = IsControllerInHand() ? ControlKind::Button : ControlKind::Key;
    const InputMap& inputs = InputMap::Current();
    if (const std::string control = inputs.Bound(action, kind); !control.empty())
        return kind == ControlKind::Key ? KeyName(control) : ControlName(control);
    // An action without a control of its own may be an axis with a key for each direction:
    // "Horizontal-" on A and "Horizontal+" on D give "A D". The keys are looked up for a
    // controller too, but then only tell that the axis exists.
    const std::string less = inputs.Bound(action + "-", ControlKind::Key),
                      more = inputs.Bound(action + "+", ControlKind::Key);
    if (less.empty() && more.empty()) return "";
    return kind == ControlKind::Button ? "Stick" : KeyName(less) + " " + KeyName(more);
}

std::string BoundControl(const std::string& action, const std::string& way) {
    const std::string control = ControlOf(action);
    // With "Vertical+" on W and the action on J this gives "W + J". An unbound action stays empty,
    // without its way, so callers can test for that.
    return way.empty() || control.empty() ? control : ControlOf(way) + " + " + control;
}

}  // namespace vorlan
