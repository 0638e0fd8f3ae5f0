#include "match/view/EntityTemplateRoot.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(EntityTemplateRoot, Component, (CreateBehaviour, CustomSimAnimator), ())
VORLAN_COMPONENT(EntityTemplateRootVorlan, EntityTemplateRoot, (InterpolatePositionSpeed, InterpolateRotationSpeed), ())

}  // namespace vorlan
