/*
 * Clicks the button on its own object when the action goes down for the last player in the input
 * map.
 */
#include "ui/Shortcut.h"

#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(Shortcut, Component, (action), ())

Button* Shortcut::Target() const {
    auto* button = Object().GetComponent<Button>();
    return button && EventSystem::CanReach(*button) ? button : nullptr;
}

void Shortcut::OnFrame() {
    InputMap& inputs = InputMap::Current();
    if (!wasThere || !inputs.IsReady() || !inputs.Player(inputs.PlayerCount() - 1).WentDown(action)) return;
    if (Button* button = Target()) button->Click();
}

// Kept for the next OnFrame: a button that becomes reachable through a press doesn't answer that
// same press.
void Shortcut::OnLateFrame() { wasThere = VorlanManager::ControllerConnected() && Target(); }

}  // namespace vorlan
