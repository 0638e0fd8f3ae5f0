#pragma once

#include "engine/drawing/ModelRenderer.h"
#include "match/view/EntityTemplateRoot.h"

namespace vorlan {

// Lets an item that has been put down flash and swell, faster and faster, until it goes off.
class Fuse : public Component {
public:
    Ref<ModelRenderer> model;
    glm::vec4 colour{1, 0.3f, 0.15f, 0.85f};  // of the flashes
    float growth = 0.3f;                      // in the flashes

private:
    void OnFrame() override;
    float SecondsLeft() const;  // 0 as long as it doesn't burn
};

}  // namespace vorlan
