#pragma once

#include "engine/drawing/ModelRenderer.h"
#include "match/view/EntityTemplateRoot.h"
#include "match/view/MoveToGlobal.h"

namespace vorlan {

// Lets an item that has been put down flash and swell, faster and faster, until it goes off.
class Fuse : public Component {
public:
    Ref<ModelRenderer> model;
    Ref<MoveToGlobal> blast;                  // outlives the item
    glm::vec4 colour{1, 0.3f, 0.15f, 0.85f};  // of the flashes
    float growth = 0.3f;                      // in the flashes

private:
    void OnFrame() override;
    void OnDestroy() override;
    float SecondsLeft() const;  // 0 as long as it doesn't burn

    bool isBurning = false;
};

}  // namespace vorlan
