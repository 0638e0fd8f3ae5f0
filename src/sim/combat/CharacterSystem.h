#pragma once

#include "sim/frame/Frame.h"

namespace vorlan::sim {

// Runs the fighters: what happens to them in a tick, and what the rest of the match tells them.
//
// Each job has a source file of its own: one character's tick in CharacterUpdate, hits in Hits, Shields and Holds,
// deaths in Deaths, buttons in CharacterInputEditing and CharacterActions.
class CharacterSystem : public SimSystemBase {
public:
    void OnInit(Frame& frame) override;
    void Update(Frame& frame) override;

    void OnPlayerDataSet(Frame& frame, SimPlayerRef player);
    void OnCharacterDestroy(Frame& frame, Character& character);

    void OnStateChange(Frame& frame, CharacterStateChange stateChange);
    void OnCharacterEffect(Frame& frame, EntityRefCharacter character, AssetRefEffectConfig effect);
    void OnCharacterEffectExit(Frame& frame, EntityRefCharacter character, AssetRefEffectConfig effect);
    void OnCharacterSpecialAbilityChange(Frame& frame, EntityRefCharacter character, Fixed value, Fixed maxValue);
    void OnCharacterModifiersChanged(Frame& frame, EntityRefCharacter character,
        const CharacterModifier& currentActiveModifiers, const CharacterModifier& newModifiers, bool addModifier);
    void OnTriggerDynamicCharacterEdgeGrab(
        Frame& frame, Character& character, EdgeGrab& edgeGrab, SimDynamicCollisionInfo info);

    void OnHit(Frame& frame, const AttackInfo& attackInfo, Character& defender, Attack& attack);
    void OnCharacterBlocked(
        Frame& frame, EntityRefCharacter character, EntityRefCharacter attacker, EntityRefAttack attack, Fixed damage);

    void OnCharacterDeath(Frame& frame, EntityRefCharacter character);
    void OnCharacterKill(Frame& frame, EntityRefCharacter killer, EntityRefCharacter killed);
    void OnCharacterReleaseAll(Frame& frame, EntityRefCharacter character);
    void OnCharacterRespawn(Frame& frame, EntityRefCharacter character);
    void OnCharacterGameOver(Frame& frame, EntityRefCharacter character);
    void OnCharacterGameEnded(Frame& frame, EntityRefCharacter character);
};

}  // namespace vorlan::sim
