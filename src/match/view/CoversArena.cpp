/*
 * Marks an object and nothing more: the component has no behaviour.
 */
#include "match/view/CoversArena.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(CoversArena, Component, (), ())

}  // namespace vorlan
