#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Model.h"
#include "engine/objects/Component.h"

#include <memory>
#include <set>
#include <string>
#include <vector>

namespace vorlan {

// Shows a model where its object stands. A model that faces the other way is mirrored by a negative scale.
class ModelRenderer : public Component {
public:
    Ref<Model> model;
    bool castsShadow = true;
    bool hasOutline = true;
    bool isScenery = false;  // fades into the haze with distance, has no light from behind
    // Of scenery nothing is drawn above this height and so near to the plane of the fighters; all of it without a depth.
    glm::vec2 clearing{0};
    // Fighters who look to the side are turned this many degrees towards the viewer, and to the left they are their own
    // mirror image: their faces stay in view.
    float turnsToViewer = 0;
    glm::vec4 flash{1, 1, 1, 0};  // covers all of it for a moment, as far as it is opaque
    // Lie over all of it, the last one on top: "_Color" as far as "_Alpha" is opaque, times "_Strength" if it has one.
    std::vector<Ref<Material>> covers;
    // The ground its shadow falls on: height, left and right end, depth. Whoever moves it knows.
    glm::vec4 floor{0, -1000, 1000, 1000};

    std::set<std::string> hiddenJoints;  // aren't drawn, nor what hangs on them alone: a weapon that is put away
    std::string grownJoint;              // what hangs on it alone is this much larger: a weapon that grows
    float growth = 1;

    ModelPose pose;  // set by an animator; the model's rest without one

    // Its own copies of the model's materials, in their order, then of its covers. Others may be put in their place.
    std::vector<std::shared_ptr<Material>>& Materials();
    Material* FindMaterial(std::string_view partOfName);  // the first one, or none

    glm::vec4 Cover();  // all covers and the flash as one colour

    void Wear(const Palette& palette);  // materials it doesn't name keep their colour

    glm::mat4 ModelToWorld() const;
    glm::mat4 JointToWorld(std::string_view joint) const;  // the object's own place when the model has no such joint
    bool IsVisible() const { return wasDrawn; }            // to any camera, in the last frame

private:
    friend class ModelDrawing;
    std::vector<std::shared_ptr<Material>> materials;
    Ref<Model> materialsOf;
    bool wasDrawn = false;
};

// All models below its object are drawn as if they were flat: of figures in one place, one hides the other whole in
// place of being cut through by it.
class DrawingPlane : public Component {
public:
    float nearness = 0;   // the nearest hides the others
    glm::vec4 border{0};  // colour of a line round all of them together; transparent for none
};

// Keeps its object at a joint of the model above it: a weapon in a hand, an icon over a head.
class JointFollower : public Component {
public:
    std::string joint;

private:
    void OnLateFrame() override;
};

}  // namespace vorlan
