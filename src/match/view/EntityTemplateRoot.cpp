/*
 * Lets the components of a view reach the entity they show. Each getter looks it up again in the
 * current frame through EntityRef and keeps no pointer.
 */
#include "match/view/EntityTemplateRoot.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"

namespace vorlan {

// AssetGuid and EntityRef are not listed here: the view updater sets them on every view it makes.
VORLAN_COMPONENT(EntityTemplateRoot, Component, (CreateBehaviour, CustomSimAnimator), ())
VORLAN_COMPONENT(EntityTemplateRootVorlan, EntityTemplateRoot, (InterpolatePositionSpeed, InterpolateRotationSpeed), ())

static bool CanFind(const sim::EntityRef& entity, sim::EntityTypes type) {
    // Checked before a getter touches CurrentFrame, so that no frame is asked for without a
    // running match, nor for a reference of another type.
    return entity._type == type && GameManager::SimRunning();
}

const sim::Attack* EntityTemplateRoot::Attack() const {
    return CanFind(EntityRef, sim::EntityTypes::Attack) ? GameManager::CurrentFrame()->GetAttack(EntityRef) : nullptr;
}

const sim::Character* EntityTemplateRoot::Character() const {
    return CanFind(EntityRef, sim::EntityTypes::Character) ? GameManager::CurrentFrame()->GetCharacter(EntityRef)
                                                           : nullptr;
}

const sim::Item* EntityTemplateRoot::Item() const {
    return CanFind(EntityRef, sim::EntityTypes::Item) ? GameManager::CurrentFrame()->GetItem(EntityRef) : nullptr;
}

}  // namespace vorlan
