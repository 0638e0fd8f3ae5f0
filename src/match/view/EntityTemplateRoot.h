#pragma once

#include "base/Describe.h"
#include "engine/objects/Component.h"
#include "match/view/CustomSimAnimator.h"
#include "sim/frame/Entities.h"

#include <string>

namespace vorlan {

// From which frame the view of an entity is made: the verified one never flickers, the predicted one shows it at once.
enum class EntityTemplateCreateBehaviour { NonVerified, Verified };
VORLAN_DESCRIBE_ENUM(EntityTemplateCreateBehaviour, NonVerified, Verified)

// Stands on the top object of every view of an entity.
class EntityTemplateRoot : public Component {
public:
    std::string AssetGuid;       // of the template the view was made from
    sim::EntityRef EntityRef{};  // what it shows
    EntityTemplateCreateBehaviour CreateBehaviour = EntityTemplateCreateBehaviour::NonVerified;
    Ref<vorlan::CustomSimAnimator> CustomSimAnimator;  // none for views without animation

    // The entity in the current frame: none when no match runs, when it is gone or of another type. They hold until the
    // next tick.
    const sim::Attack* Attack() const;
    const sim::Character* Character() const;
    const sim::Item* Item() const;
};

class EntityTemplateRootVorlan : public EntityTemplateRoot {
public:
    // Seconds that the view lags behind its entity. At 0 it doesn't.
    float InterpolatePositionSpeed = 0.1f;
    float InterpolateRotationSpeed = 0.1f;
};

}  // namespace vorlan
