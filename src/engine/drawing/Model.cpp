/*
 * Turns stored clips into poses and poses into matrices. Sample blends neighbouring poses into one
 * that the caller has sized, as RestPose does, and JointPlaces chains the local places from parent
 * to child.
 */
#include "engine/drawing/Model.h"

#include "engine/objects/AssetLibrary.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>

namespace vorlan {

glm::mat4 JointPose::Matrix() const {
    glm::mat4 matrix = glm::mat4_cast(rotation);
    // Scaling the columns gives rotation times scale, so the scale acts first, along the joint's
    // own axes.
    for (int i = 0; i < 3; ++i) matrix[i] *= scale[i];
    matrix[3] = glm::vec4(position, 1);
    return matrix;
}

void ModelClip::Sample(float seconds, ModelPose& pose) const {
    if (poses.empty()) return;
    // At 30 poses a second, 0.05 seconds is place 1.5, halfway between poses 1 and 2.
    float place = std::clamp(seconds * Rate, 0.0f, float(poses.size() - 1));
    auto first = size_t(place);
    const ModelPose &a = poses[first], &b = poses[std::min(first + 1, poses.size() - 1)];
    float part = place - float(first);
    for (size_t i = 0; i < std::min(pose.size(), a.size()); ++i) {
        pose[i] = {glm::mix(a[i].position, b[i].position, part), glm::slerp(a[i].rotation, b[i].rotation, part),
            glm::mix(a[i].scale, b[i].scale, part)};
    }
}

int Model::FindJoint(std::string_view wanted) const {
    for (size_t i = 0; i < joints.size(); ++i)
        if (joints[i].name == wanted) return int(i);
    return -1;
}

ModelClip* Model::FindClip(std::string_view wanted) const {
    for (const auto& clip : clips)
        if (clip->name == wanted) return clip.get();
    const Model* other = clipsOf.empty() ? nullptr : AssetLibrary::Current().Load<Model>(clipsOf);
    // A lender that borrows clips itself is refused, so two models that name each other can't
    // recurse endlessly.
    return other && other->clipsOf.empty() ? other->FindClip(wanted) : nullptr;
}

ModelPose Model::RestPose() const {
    ModelPose pose;
    for (const ModelJoint& joint : joints) pose.push_back(joint.rest);
    return pose;
}

std::vector<glm::mat4> Model::JointPlaces(const ModelPose& pose) const {
    std::vector<glm::mat4> places(joints.size());
    for (size_t i = 0; i < joints.size(); ++i) {
        glm::mat4 local = (i < pose.size() ? pose[i] : joints[i].rest).Matrix();
        // The parent's place has to be finished by now, hence the order of joints.
        places[i] = joints[i].parent < 0 ? local : places[size_t(joints[i].parent)] * local;
    }
    return places;
}

}  // namespace vorlan
