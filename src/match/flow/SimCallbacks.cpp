/*
 * Declares SimCallbacks to the engine as a kind of Component.
 */
#include "match/flow/SimCallbacks.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(SimCallbacks, Component, (), ())

}  // namespace vorlan
