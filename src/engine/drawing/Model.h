#pragma once

#include "engine/objects/Asset.h"

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

struct AssetFile;

struct JointPose {
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
    glm::vec3 scale{1};

    glm::mat4 Matrix() const;
};

struct ModelJoint {
    std::string name;
    int parent = -1;  // always before its children
    JointPose rest;
    glm::mat4 fromModel{1};  // brings vertices of the model at rest into the joint's own space
};

struct ModelVertex {
    glm::vec3 position;
    glm::vec3 normal;
    glm::vec3 hull;  // where the outline pushes it: the normal without hard edges, shorter for finer lines
    uint8_t joints[2];
    uint8_t secondShare;  // of the second joint, 0..255
    uint8_t slot;         // in the model's materials
    uint8_t open;         // to the sky: dark in creases, 255 outside
    uint8_t tint;         // brightness, 128 is neutral
    uint8_t unused[2];
};

struct ModelMaterial {
    std::string name;
    glm::vec4 colour{1};  // with gloss in place of opacity: 0 matt, 0.5 satin, 1 metal, 2 glowing
    float wind = 0;       // how far the wind moves it, in units: leaves, paper
};

// Something that glows, as a whole: scenery gets a halo round it.
struct ModelLamp {
    glm::vec3 low, high;  // corners of a box round it
    glm::vec3 colour;
};

// Where all joints are at some moment, one entry for each.
using ModelPose = std::vector<JointPose>;

class ModelClip : public Asset {
public:
    static constexpr int Rate = 30;  // poses a second
    float length = 0;
    std::vector<ModelPose> poses;

    // The pose at `seconds`. Times beyond the ends stay at the ends.
    void Sample(float seconds, ModelPose& pose) const;
};

// A mesh with its materials, skeleton and clips, from a glTF 2.0 file. What is special to Vorlan are the vertex colours:
// red is openness, green brightness (half is neutral), blue the width of the outline, and opaque parts throw shadows.
// A material's own property "wind" moves scenery, and the asset's own "clipsOf" names a model that has the clips.
class Model : public Asset {
public:
    static constexpr size_t MostJoints = 40;
    static constexpr size_t MostMaterials = 16;

    std::vector<ModelVertex> vertices;
    std::vector<uint32_t> indices;
    uint32_t castingCount = 0;   // the first indices throw shadows
    uint32_t outlinedCount = 0;  // the first indices have an outline
    std::vector<ModelMaterial> materials;
    std::vector<ModelJoint> joints;  // none for things that don't bend
    std::vector<ModelLamp> lamps;
    std::vector<std::unique_ptr<ModelClip>> clips;
    std::string clipsOf;  // a model with the same joints, whose clips serve for this one, too

    int FindJoint(std::string_view name) const;  // -1 when there is none
    ModelClip* FindClip(std::string_view name) const;
    ModelPose RestPose() const;
    std::vector<glm::mat4> JointPlaces(const ModelPose& pose) const;  // in the model's space
};

std::unique_ptr<Model> ReadModel(const AssetFile& file);  // throws with the reason

}  // namespace vorlan
