#include "app/VorlanManager.h"

#include "app/StoredFlag.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(VorlanManager, Component, (cinematicMode, MenuConfig, debugConfig, teamConfiguration), ())

static constexpr StoredFlag UsesController{VorlanManager::CONTROLLER_SUPPORT_PREF_KEY};

void VorlanManager::OnCreate() {
    if (instance) return Destroy(&Object());  // the first one stays
    instance = *this;
    KeepAcrossScenes(Object());
}

TeamConfiguration VorlanManager::TeamConfigurationOf(int teamId) {
    if (!instance || instance->teamConfiguration.empty()) return {};
    return instance->teamConfiguration[size_t(std::max(teamId, 0)) % instance->teamConfiguration.size()];
}

bool VorlanManager::ControllerSupport() { return UsesController.Get(); }
void VorlanManager::UpdateControllerSupport(bool value) { UsesController.Set(value); }

bool VorlanManager::ControllerConnected() {
    InputMap& inputs = InputMap::Current();
    return ControllerSupport() && inputs.IsReady() && inputs.Player(0).JoystickCount() > 0;
}

void VorlanManager::UpdateGamepadInputSettings(bool inGame) {
    constexpr int PlayCategory = 0;
    InputMap& inputs = InputMap::Current();
    for (int i = 0; i < inputs.PlayerCount(); ++i) {
        for (JoystickMap& map : inputs.Player(i).joystickMaps) map.enabled = (map.category == PlayCategory) == inGame;
    }
}

}  // namespace vorlan
