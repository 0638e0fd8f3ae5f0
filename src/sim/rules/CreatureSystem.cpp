/*
 * When a creature dies, lets others release it while it still exists, destroys it, and then
 * updates the teams without it.
 */
#include "sim/rules/CreatureSystem.h"

#include "sim/frame/Frame.h"
#include "sim/frame/Teams.h"

namespace vorlan::sim {

void CreatureSystem::OnCharacterDeath(Frame& frame, EntityRefCharacter characterRef) {
    Character* character = frame.GetCharacter(characterRef);
    if (!character || !character->CreatureInfo.IsCreature) return;
    frame.Signals.OnCharacterReleaseAll(characterRef);
    frame.DestroyCharacter(character);
    UpdateTeams(frame);
}

}  // namespace vorlan::sim
