/*
 * Registers the element as a component with its icon and word.
 */
#include "hud/EmpowermentHudElement.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(EmpowermentHudElement, Component, (icon, word), ())

}  // namespace vorlan
