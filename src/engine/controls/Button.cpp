/*
 * Registers Button as a component whose onClick a scene file can fill.
 */
#include "engine/controls/Button.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(Button, Selectable, (onClick), ())

}  // namespace vorlan
