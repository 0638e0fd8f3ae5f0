#pragma once

#include "engine/drawing/ModelRenderer.h"
#include "engine/objects/Component.h"

#include <vector>

namespace vorlan {

// Shows an attack in the colour of the team it comes from, where its models have a material for that.
class AttackOverlayController : public Component {
public:
    float overlayColorAlpha = 0.7f;
    std::vector<Ref<ModelRenderer>> renderers;

private:
    void OnStart() override;
};

}  // namespace vorlan
