/*
 * Writes a line of hints that pairs the controls of the current device with localised texts, and
 * fades it out after some seconds of play. The text is built anew every frame, so it follows a
 * change of device or bindings. BoundControl does the lookup and serves other displays too.
 */
#include "match/view/hud/KeyHints.h"

#include "app/LocalizationManager.h"
#include "engine/objects/AssetLibrary.h"
#include "app/VorlanManager.h"
#include "engine/devices/InputMap.h"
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
    // Only single characters are raised, so "e" reads "E" while longer names stay as they are. The
    // size check also lets an empty name through.
    if (control.size() == 1) control[0] = char(std::toupper(control[0]));
    return control;
}

std::string BoundControl(const std::string& action) {
    const InputControlType device = InputControlManager::GetInputType();
    if (device == InputControlType::Touch)
        return action == "Horizontal" ? "Stick" : VorlanManager::CamelCaseToWhiteSpaces(action);
    const auto kind = device == InputControlType::Controller ? ControlKind::Button : ControlKind::Key;
    const InputMap& inputs = InputMap::Current();
    if (const std::string control = inputs.Bound(action, kind); !control.empty()) return NameOf(control);
    // An action without a control of its own may be an axis, bound as two halves. With "a" on
    // "Horizontal-" and "d" on "Horizontal+" the result is "A D", or "Stick" on a controller.
    const std::string less = inputs.Bound(action + "-", ControlKind::Key),
                      more = inputs.Bound(action + "+", ControlKind::Key);
    if (less.empty() && more.empty()) return "";
    return kind == ControlKind::Button ? "Stick" : NameOf(less) + " " + NameOf(more);
}

static bool CanPause() {
    // The configuration is read only while a simulation runs; without one pausing counts as
    // possible.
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
    // Time counts only while the hints are needed, so waiting before play does not use it up.
    if (isNeeded) shownFor += Time().delta;
    if (label) label->text = Describe();
    if (auto* group = Object().GetComponent<CanvasGroup>())
        group->alpha = isNeeded ? std::clamp((seconds - shownFor) * 2, 0.0f, 1.0f) : 0;
    if (shownFor > seconds) Object().SetActive(false);
}

}  // namespace vorlan
