/*
 * Turns the raw name of a key or button into what players read on it: fixed names come first, then
 * single characters and names with a dot as they are, and the rest goes through localization.
 */
#include "input/ControlNames.h"

#include "app/LocalizationManager.h"

#include <cctype>
#include <string_view>
#include <utility>

namespace vorlan {

std::string ControlName(std::string control) {
    constexpr std::pair<std::string_view, std::string_view> names[] = {{"lefttrigger", "LT"}, {"righttrigger", "RT"},
        {"leftshoulder", "LB"}, {"rightshoulder", "RB"}, {"leftstick", "LS"}, {"rightstick", "RS"}, {"dpup", "⬆"},
        {"dpdown", "⬇"}, {"dpleft", "⬅"}, {"dpright", "➡"}, {"start", "Start"}, {"back", "Back"}, {"guide", "Guide"},
        {"Left Shift", "Shift"}, {"Escape", "Esc"}};
    // The match is exact and heeds case: "Escape" is found, "escape" isn't.
    for (auto [raw, name] : names)
        if (control == raw) return std::string(name);
    // The key "e" reads "E"; digits and signs stay unchanged.
    if (control.size() == 1) control[0] = char(std::toupper(control[0]));
    const bool isSign = control.size() == 1 || control.find('.') != control.npos;  // and no word to translate
    return isSign ? control : LocalizationManager::GetLocalizedValueWithPrefix("match.key_names", control, control);
}

}  // namespace vorlan
