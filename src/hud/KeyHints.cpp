#include "hud/KeyHints.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "input/ControlNames.h"
#include "input/InputControlManager.h"
#include "match/flow/GameManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(KeyHints, Component, (label, hints, keyColour, seconds), ())

// Lessons listen to keys and to a controller alike, and speak of what the player has in his hands.
std::string BoundControl(const std::string& action) {
    const auto kind = VorlanManager::ControllerConnected() ? ControlKind::Button : ControlKind::Key;
    const InputMap& inputs = InputMap::Current();
    if (const std::string control = inputs.Bound(action, kind); !control.empty()) return ControlName(control);
    const std::string less = inputs.Bound(action + "-", ControlKind::Key),
                      more = inputs.Bound(action + "+", ControlKind::Key);
    if (less.empty() && more.empty()) return "";
    return kind == ControlKind::Button ? "Stick" : ControlName(less) + " " + ControlName(more);
}

std::string KeyHints::Describe() const {
    std::string text;
    for (const KeyHint& hint : hints) {
        const std::string control = BoundControl(hint.action);
        if (control.empty()) continue;
        if (!text.empty()) text += "    ";
        text += "<color=" + keyColour + ">" + control + "</color> " + LocalizationManager::GetLocalizedValue(hint.text);
    }
    return text;
}

// In lessons each key has its own.
void KeyHints::OnFrame() {
    const bool isNeeded = GameManager::GetLocalPlayer() &&
                          !GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled() &&
                          GameManager::CurrentFrame()->Global().GameState.IsPlaying() &&
                          InputControlManager::GetInputType() != InputControlType::Touch;
    if (isNeeded) shownFor += Time().delta;
    if (label) label->text = Describe();
    if (auto* group = Object().GetComponent<CanvasGroup>())
        group->alpha = isNeeded ? std::clamp((seconds - shownFor) * 2, 0.0f, 1.0f) : 0;
    if (shownFor > seconds) Object().SetActive(false);
}

}  // namespace vorlan
