/*
 * At its start, finds the character that the attack names as its source and hands this object to
 * his view, which does the throwing.
 */
#include "match/view/ThrownWeapon.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/EntityTemplateRoot.h"

namespace vorlan {

VORLAN_COMPONENT(ThrownWeapon, Component, (), ())

void ThrownWeapon::OnStart() {
    const sim::Attack* attack = Object().GetComponent<EntityTemplateRoot>()->Attack();
    const GameManager* manager = GameManager::Instance();
    if (!attack || !manager) return;
    const auto thrower = manager->Characters.find(attack->Fields.Source);
    // A source without an entry, or with an empty one, throws nothing.
    if (thrower != manager->Characters.end() && thrower->second) thrower->second->ThrowWeapon(Object());
}

}  // namespace vorlan
