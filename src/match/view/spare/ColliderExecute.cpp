/*
 * Invokes the bound methods when a collider enters whose object has one of the listed tags,
 * compared exactly.
 */
#include "match/view/spare/ColliderExecute.h"

#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Collider.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ColliderExecute, Component, (tags, methodToExecute), ())

void ColliderExecute::OnTriggerEnter(Collider& other) {
    if (std::ranges::find(tags, other.Object().tag) == tags.end()) return;
    // Asked after the tags, so only a matching object brings up the warning.
    if (methodToExecute.bindings.empty())
        return LogWarning("There is no method assigned on the Collider: {0}", Object().name);
    methodToExecute.Invoke();
}

}  // namespace vorlan
