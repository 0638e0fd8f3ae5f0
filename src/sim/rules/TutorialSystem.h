#pragma once

#include "sim/frame/Signals.h"

namespace vorlan::sim {

// Leads through the steps of the tutorial that the match names, and counts what the player does in them.
struct TutorialSystem : SimSystemBase {
    void OnInit(Frame& frame) override;
    void Update(Frame& frame) override;

    void OnPlayerDataSet(Frame& frame, SimPlayerRef player);
    void OnTriggerDynamicCharacterTutorialWaypoint(
        Frame& frame, Character& character, TutorialWaypoint& waypoint, SimDynamicCollisionInfo info);
    void OnCharacterDeath(Frame& frame, EntityRefCharacter character);
    void OnHit(Frame& frame, AttackInfo attackInfo, Character& defender, Attack& attack);
    void OnHeal(Frame& frame, Character& character);
    void OnCharacterDodged(Frame& frame, EntityRefCharacter character);
    void OnTriggerStaticCharacter(Frame& frame, Character& character, SimStaticCollisionInfo info);
};

}  // namespace vorlan::sim
