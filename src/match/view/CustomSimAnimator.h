#pragma once

#include "engine/drawing/Animation.h"
#include "engine/objects/Component.h"
#include "sim/tuning/CustomAnimatorGraph.h"

namespace vorlan {

// Shows exactly the pose that the simulation's animator has reached. The simulation keeps states and times; here they
// become clips and weights. It holds whoever is struck in his old pose for a moment: that he is hurt is seen at once.
class CustomSimAnimator : public Component {
public:
    // A runner's steps are as quick as he is: his pace is 1 at his usual speed.
    void Animate(const sim::CustomAnimator& component, bool isJustStruck, float pace);
    void SetAnimationData(const sim::CustomAnimatorGraph& graph, const sim::BlendList& blendList);

private:
    void OnEnable() override;
    void OnDisable() override;

    // The simulation changes states at once; in the view the old pose lingers for some frames.
    void Soften(const sim::BlendList& blendList, const ModelPose& shown, std::shared_ptr<MixerNode>& mixer);

    Ref<Animator> animator;
    int shownState = 0;
    float ahead = 0;  // seconds that his steps have gained on the simulation's clip, or lost
    ModelPose lastPose;
    float fade = 0;  // seconds until it is gone
};

}  // namespace vorlan
