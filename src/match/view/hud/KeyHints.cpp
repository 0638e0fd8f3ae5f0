#include "match/view/hud/KeyHints.h"

#include "app/LocalizationManager.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "input/InputControlManager.h"
#include "match/flow/GameManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(KeyHints, Component, (label, hints, keyColour, seconds), ())

// A control as players read it on theirs.
static std::string NameOf(std::string control) {
    constexpr std::pair<std::string_view, std::string_view> names[] = {{"lefttrigger", "LT"}, {"righttrigger", "RT"},
        {"leftshoulder", "LB"}, {"rightshoulder", "RB"}, {"Left Shift", "Shift"}, {"Escape", "Esc"}};
    for (auto [raw, name] : names)
        if (control == raw) return std::string(name);
    if (control.size() == 1) control[0] = char(std::toupper(control[0]));
    return control;
}

std::string BoundControl(const std::string& action) {
    const auto* bindings = AssetLibrary::Current().Load<InputBindings>("input/bindings");
    if (!bindings) return "";
    const bool withController = InputControlManager::GetInputType() == InputControlType::Controller;
    auto first = [](const std::vector<std::string>& controls) { return controls.empty() ? "" : controls.front(); };
    for (const ActionBinding& bound : bindings->actions)
        if (bound.name == action) return NameOf(first(withController ? bound.buttons : bound.keys));
    for (const AxisBinding& axis : bindings->axes)
        if (axis.name == action)
            return withController ? "Stick" : first(axis.negativeKeys) + std::string(" ") + first(axis.positiveKeys);
    return "";
}

static bool CanPause() {
    return !GameManager::SimRunning() || !GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
}

std::string KeyHints::Describe() const {
    std::string text;
    for (const KeyHint& hint : hints) {
        const std::string control = BoundControl(hint.action);
        if (control.empty() || (hint.action == "Pause" && !CanPause())) continue;
        if (!text.empty()) text += "    ";
        text += "<color=" + keyColour + ">" + control + "</color> " + LocalizationManager::GetLocalizedValue(hint.text);
    }
    return text;
}

void KeyHints::OnFrame() {
    const bool isNeeded = GameManager::GetLocalPlayer() &&
                          GameManager::CurrentFrame()->Global().GameState.IsPlaying() &&
                          InputControlManager::GetInputType() != InputControlType::Touch;
    if (isNeeded) shownFor += Time().delta;
    if (label) label->text = Describe();
    if (auto* group = Object().GetComponent<CanvasGroup>())
        group->alpha = isNeeded ? std::clamp((seconds - shownFor) * 2, 0.0f, 1.0f) : 0;
    if (shownFor > seconds) Object().SetActive(false);
}

}  // namespace vorlan
