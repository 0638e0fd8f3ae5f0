/*
 * Describes the component with the two parameters that it holds.
 */
#include "app/BankAudioManager.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(BankAudioManager, Component, (healthPercentageParameter, hurryParameter), ())

}  // namespace vorlan
