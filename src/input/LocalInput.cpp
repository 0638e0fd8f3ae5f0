#include "input/LocalInput.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(LocalInput, Component, (inputControlManager), ())

sim::Input LocalInput::GetInput(int) const {
    const InputControlManager* manager =
        inputControlManager ? inputControlManager.Get() : InputControlManager::Instance();
    return manager ? manager->DeliverInput() : sim::Input{};
}

}  // namespace vorlan
