#include "engine/drawing/ModelRenderer.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"
#include "match/view/CharacterEffectsController.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace vorlan {
namespace {

// Whoever runs faster takes quicker steps, so it is enough to look at the speed that the clips are made for.
constexpr float RunSpeed = 9.6f;  // units a second

// How fast a foot that stands slips over the ground, on average.
float SlipOf(const Model& model, const ModelClip& run) {
    constexpr int Moments = 120;
    constexpr float Planted = 0.03f;                // above the lowest place of a sole
    constexpr glm::vec4 Sole(0, -0.12f, 0.05f, 1);  // seen from the foot's joint
    std::array<std::vector<glm::vec3>, 2> feet;
    float ground = 9;
    for (int i = 0; i <= Moments; ++i) {
        ModelPose pose = model.RestPose();
        run.Sample(run.length * float(i) / Moments, pose);
        const std::vector<glm::mat4> places = model.JointPlaces(pose);
        for (size_t side : {0u, 1u}) {
            feet[side].emplace_back(places[size_t(model.FindJoint(side == 0 ? "FootL" : "FootR"))] * Sole);
            ground = std::min(ground, feet[side].back().y);
        }
    }
    float slip = 0;
    int planted = 0;
    for (const std::vector<glm::vec3>& foot : feet)
        for (size_t i = 1; i < foot.size(); ++i) {
            if (std::max(foot[i].y, foot[i - 1].y) > ground + Planted) continue;
            slip += std::abs((foot[i].z - foot[i - 1].z) * Moments / run.length + RunSpeed);
            ++planted;
        }
    EXPECT_GT(planted, 0) << model.name;
    return slip / float(std::max(planted, 1));
}

TEST(StepsTest, FeetHoldToTheGround) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    for (const char* name : {"spartacus", "thor", "anubis", "cupid", "wukongjunior", "amaterasu", "fenrir", "tonatiuh",
             "athena", "raijin", "fujin"}) {  // the others have no feet
        const auto* model = AssetLibrary::Current().Load<Model>(std::string("models/fighters/") + name);
        ASSERT_TRUE(model && model->FindClip("Run")) << name;
        EXPECT_LT(SlipOf(*model, *model->FindClip("Run")), RunSpeed / 3) << name;
    }
}

// They glide.
TEST(StepsTest, NobodyWithoutFeetIsHeardWalking) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    for (const Template* view : AssetLibrary::Current().LoadAll<Template>("views/Characters")) {
        const auto* effects = view->object->GetComponent<CharacterEffectsController>();
        const std::string& model = view->object->GetComponentInChildren<ModelRenderer>(true)->model->name;
        const bool hasFeet = model.find("djinn") == model.npos && model.find("imoogi") == model.npos;
        EXPECT_EQ(!effects->bankWalkingAudio.empty(), hasFeet) << view->name;
    }
}

}  // namespace
}  // namespace vorlan
