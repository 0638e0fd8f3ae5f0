#include "match/view/Fuse.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/GameManager.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(Fuse, Component, (model, blast, colour, growth), ())

// By the verified tick: in a predicted one it may have gone off by mistake.
float Fuse::SecondsLeft() const {
    if (!GameManager::SimRunning()) return 0;
    const auto& frame = static_cast<const sim::Frame&>(GameManager::Game()->Verified());
    const sim::Item* item = frame.GetItem(Object().GetComponent<EntityTemplateRoot>()->EntityRef);
    if (!item || item->Fields.State != sim::ItemState::Activated || item->Fields.DestroyConditions.Executions <= 0)
        return 0;
    return float(std::max(item->Fields.FrameAfterCooldown - frame.Number, 0)) / float(frame.SimulationRate());
}

void Fuse::OnFrame() {
    const float left = SecondsLeft();
    if (isBurning && left == 0) {
        blast->MoveObject();
        SetShown(model, false);
    }
    isBurning = left > 0;
    const float interval = left > 0.8f ? 0.32f : left > 0.4f ? 0.2f : 0.1f;
    const bool isLit = left > 0 && std::fmod(left, interval) < interval / 2;
    model->flash = isLit ? colour : glm::vec4(0);
    model->Object().transform.SetLocalScale(glm::vec3(isLit ? 1 + growth : 1));
}

// Where frames are long, the item may be gone before the next one.
void Fuse::OnDestroy() {
    if (isBurning) blast->MoveObject();
}

}  // namespace vorlan
