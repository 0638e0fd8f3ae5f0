#include "engine/drawing/ModelRenderer.h"

#include "engine/objects/AuthoredType.h"

#include <glm/gtc/matrix_transform.hpp>

#include <cmath>

namespace vorlan {

VORLAN_ASSET(Material, Asset, (floats, colours))
VORLAN_ASSET(Palette, Asset, (colours))
VORLAN_COMPONENT(ModelRenderer, Component, (model, castsShadow, hasOutline, isScenery, turnsToViewer, flash, floor), ())
VORLAN_COMPONENT(JointFollower, Component, (joint), ())

std::vector<std::shared_ptr<Material>>& ModelRenderer::Materials() {
    if (materialsOf == model && !materials.empty()) return materials;
    materialsOf = model;
    materials.clear();
    if (!model) return materials;
    for (const ModelMaterial& original : model->materials) {
        auto copy = std::make_shared<Material>();
        copy->name = original.name;
        copy->SetColour("_Color", original.colour);
        if (original.wind > 0) copy->SetFloat("_Wind", original.wind);
        materials.push_back(std::move(copy));
    }
    return materials;
}

void ModelRenderer::Wear(const Palette& palette) {
    for (const auto& material : Materials()) {
        auto colour = palette.colours.find(material->name);
        if (colour != palette.colours.end()) material->SetColour("_Color", colour->second);
    }
}

glm::mat4 ModelRenderer::ModelToWorld() const {
    glm::mat4 place = Object().transform.WorldMatrix();
    float length = glm::length(glm::vec3(place[2]));
    if (turnsToViewer == 0 || length == 0) return place;
    float sideways = place[2].x / length;
    if (sideways < 0) place = glm::scale(place, glm::vec3(-1, 1, 1));
    return glm::rotate(place, glm::radians(turnsToViewer * std::abs(sideways)), glm::vec3(0, 1, 0));
}

glm::mat4 ModelRenderer::JointToWorld(std::string_view name) const {
    glm::mat4 place = ModelToWorld();
    int joint = model ? model->FindJoint(name) : -1;
    return joint < 0 ? place : place * model->JointPlaces(pose)[size_t(joint)];
}

void JointFollower::OnLateFrame() {
    const SceneObject* parent = Object().Parent();
    auto* renderer = parent ? parent->GetComponentInParents<ModelRenderer>() : nullptr;
    if (!renderer) return;
    glm::mat4 place = renderer->JointToWorld(joint);
    Object().transform.SetPosition(glm::vec3(place[3]));
    glm::vec3 forward(place[2]), up(place[1]);
    if (glm::dot(forward, forward) > 0) Object().transform.LookAt(glm::vec3(place[3]) + forward, up);
}

}  // namespace vorlan
