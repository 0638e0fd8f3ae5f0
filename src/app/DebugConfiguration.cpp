/*
 * Passes the debug switches through to stored flags. No value is held here, so each getter asks
 * its flag again and each setter hands the new value straight to it.
 */
#include "app/DebugConfiguration.h"

#include "app/StoredFlag.h"

namespace vorlan {

static constexpr StoredFlag AttackBoxes{DebugConfiguration::DEBUG_ATTACK_BOXES};
static constexpr StoredFlag AnimationWindow{DebugConfiguration::SHOW_ANIMATION_DATA_WINDOW};

bool DebugConfiguration::DebugAttackBoxes() { return AttackBoxes.Get(); }
void DebugConfiguration::SetDebugAttackBoxes(bool value) { AttackBoxes.Set(value); }
bool DebugConfiguration::AnimationDataWindow() { return AnimationWindow.Get(); }
void DebugConfiguration::SetAnimationDataWindow(bool value) { AnimationWindow.Set(value); }

}  // namespace vorlan
