#pragma once

#include "engine/drawing/ModelRenderer.h"

#include <vector>

namespace vorlan {

// Shows models on a canvas, each stretched over the rectangle of its object, in place of among the things of the scene.
class UI3DMesh : public Component {
public:
    std::vector<Ref<ModelRenderer>> meshFilters;

    void ResetData();  // after they have got other models or materials

private:
    void OnEnable() override { ResetData(); }
};

}  // namespace vorlan
