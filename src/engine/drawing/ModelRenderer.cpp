/*
 * Gives a model its own materials and its place in the world. Materials copies those of the model
 * and the covers when first asked, and Cover, FindMaterial and Wear work on these copies, so the
 * shared assets stay as they are. ModelToWorld turns and mirrors the object's place, JointToWorld
 * adds the skeleton to it, and JointFollower moves its object there.
 */
#include "engine/drawing/ModelRenderer.h"

#include "engine/objects/AuthoredType.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <cctype>
#include <cmath>

namespace vorlan {

VORLAN_ASSET(Material, Asset, (floats, colours))
VORLAN_ASSET(Palette, Asset, (colours))
VORLAN_COMPONENT(
    ModelRenderer, Component, (model, castsShadow, hasOutline, isScenery, turnsToViewer, flash, covers, floor), ())
VORLAN_COMPONENT(DrawingPlane, Component, (nearness), ())
VORLAN_COMPONENT(JointFollower, Component, (joint), ())

std::vector<std::shared_ptr<Material>>& ModelRenderer::Materials() {
    // The copies last until the model changes or the list is emptied. Covers that are set later
    // don't appear in it before that.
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
    for (const Ref<Material>& cover : covers) {
        if (!cover) continue;
        auto copy = std::make_shared<Material>();
        copy->name = cover->name;
        copy->floats = cover->floats;
        copy->colours = cover->colours;
        materials.push_back(std::move(copy));
    }
    return materials;
}

// Lays one colour over another without premultiplied alpha. Two of alpha 0.5 give 0.75, in which
// the upper colour has two thirds and the lower one third. Two transparent ones return early, as
// the division would be by zero.
static glm::vec4 Over(glm::vec4 top, glm::vec4 below) {
    const float alpha = top.a + below.a * (1 - top.a);
    if (alpha <= 0) return glm::vec4(0);
    return glm::vec4((glm::vec3(top) * top.a + glm::vec3(below) * (below.a * (1 - top.a))) / alpha, alpha);
}

glm::vec4 ModelRenderer::Cover() {
    glm::vec4 cover(0);
    const auto& all = Materials();
    // Begins behind the model's own materials, where Materials has put the covers. Later ones go
    // over earlier ones, and the flash over the result.
    for (size_t i = model ? model->materials.size() : 0; i < all.size(); ++i) {
        if (!all[i]) continue;
        const float strength = all[i]->HasProperty("_Strength") ? all[i]->Float("_Strength") : 1;
        cover = Over(glm::vec4(glm::vec3(all[i]->Colour("_Color")), all[i]->Float("_Alpha") * strength), cover);
        cover = Over(all[i]->Colour("_TintColor"), cover);
    }
    return Over(flash, cover);
}

// Assets are known by small letters, whatever their files and whoever looks for them say.
static bool HasInName(const Material& material, std::string_view part) {
    // Through unsigned char, because std::tolower is undefined for negative values.
    const auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    // An empty part is found nowhere: the search then returns an empty range.
    return !std::ranges::search(material.name, part, isSame).empty();
}

Material* ModelRenderer::FindMaterial(std::string_view partOfName) {
    for (const auto& material : Materials())
        if (material && HasInName(*material, partOfName)) return material.get();
    return nullptr;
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
    constexpr float Straight = 1e-3f;  // who looks at the viewer isn't mirrored for a rounding error
    // The sine of the angle away from the z axis. At 30 degrees it is 0.5, so half of
    // turnsToViewer is applied; at 90 degrees the whole. Below zero the model looks to the left
    // and is mirrored.
    const float sideways = place[2].x / length;
    if (sideways < -Straight) place = glm::scale(place, glm::vec3(-1, 1, 1));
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
    // The position comes first, as LookAt aims at a point that is reckoned from it.
    Object().transform.SetPosition(glm::vec3(place[3]));
    glm::vec3 forward(place[2]), up(place[1]);
    // A joint scaled to nothing has no direction, and the object keeps its rotation.
    if (glm::dot(forward, forward) > 0) Object().transform.LookAt(glm::vec3(place[3]) + forward, up);
}

}  // namespace vorlan
