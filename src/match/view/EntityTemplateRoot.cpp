#include "match/view/EntityTemplateRoot.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"

namespace vorlan {

VORLAN_COMPONENT(EntityTemplateRoot, Component, (CreateBehaviour, CustomSimAnimator), ())
VORLAN_COMPONENT(EntityTemplateRootVorlan, EntityTemplateRoot, (InterpolatePositionSpeed, InterpolateRotationSpeed), ())

template <class T>
static const T* Find(const sim::EntityRef& entity) {
    if (entity._type != T::EntityType || !GameManager::SimRunning()) return nullptr;
    return static_cast<const T*>(GameManager::CurrentFrame()->GetEntity(entity));
}

const sim::Attack* EntityTemplateRoot::Attack() const { return Find<sim::Attack>(EntityRef); }
const sim::Character* EntityTemplateRoot::Character() const { return Find<sim::Character>(EntityRef); }
const sim::Item* EntityTemplateRoot::Item() const { return Find<sim::Item>(EntityRef); }

}  // namespace vorlan
