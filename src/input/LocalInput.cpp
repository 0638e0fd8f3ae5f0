#include "input/LocalInput.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(LocalInput, Component, (inputControlManager), ())

sim::Input LocalInput::GetInput(int) const {
    return inputControlManager ? inputControlManager->DeliverInput() : sim::Input{};
}

}  // namespace vorlan
