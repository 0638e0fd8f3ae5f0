#pragma once

#include "sim/frame/Frame.h"

namespace vorlan::sim {

// Advances the attacks, and decides what it means when one touches a character or another attack.
class AttackSystem : public SimSystemBase {
public:
    void Update(Frame& frame) override;

    void OnTriggerDynamicAttackCharacter(
        Frame& frame, Attack& attack, Character& defender, SimDynamicCollisionInfo info);
    void OnTriggerDynamicAttackAttack(Frame& frame, Attack& source, Attack& other, SimDynamicCollisionInfo info);
};

}  // namespace vorlan::sim
