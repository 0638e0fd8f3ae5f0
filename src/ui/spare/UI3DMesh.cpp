/*
 * Moves the drawing of each listed model from its ModelRenderer to a CanvasMesh on the same
 * object, reusing one already there, so a repeated call only refreshes model and materials.
 */
#include "ui/spare/UI3DMesh.h"

#include "engine/objects/AuthoredType.h"
#include "ui/spare/CanvasMesh.h"

namespace vorlan {

VORLAN_COMPONENT(UI3DMesh, Component, (meshFilters), (ResetData))

void UI3DMesh::ResetData() {
    for (const Ref<ModelRenderer>& renderer : meshFilters) {
        if (!renderer) continue;
        renderer->SetEnabled(false);
        auto* shown = renderer->Object().GetComponent<CanvasMesh>();
        if (!shown) shown = &renderer->Object().AddComponent<CanvasMesh>();
        shown->Mesh = renderer->model;
        shown->materials = renderer->Materials();
    }
}

}  // namespace vorlan
