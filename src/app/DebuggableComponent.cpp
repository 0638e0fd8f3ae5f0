/*
 * Describes the component base to the engine, listing its debug switch.
 */
#include "app/DebuggableComponent.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(DebuggableComponent, Component, (debug), ())

}  // namespace vorlan
