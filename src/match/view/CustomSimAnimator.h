#pragma once

#include "engine/drawing/Animation.h"
#include "engine/objects/Component.h"
#include "sim/tuning/CustomAnimatorGraph.h"

namespace vorlan {

// Shows exactly the pose that the simulation's animator has reached. The simulation keeps states and times; here they
// become clips and weights. It holds whoever is struck in his old pose for a moment: that he is hurt is seen at once.
class CustomSimAnimator : public Component {
public:
    void Animate(const sim::CustomAnimator& component, bool isJustStruck);
    void SetAnimationData(const sim::CustomAnimatorGraph& graph, const sim::BlendList& blendList);

private:
    void OnEnable() override;
    void OnDisable() override;

    // The simulation changes states at once; in the view the old pose lingers for some frames.
    void Soften(const sim::BlendList& blendList, const ModelPose& shown, std::shared_ptr<MixerNode>& mixer);

    Ref<Animator> animator;
    int shownState = 0;
    ModelPose lastPose;
    float fade = 0;  // seconds until it is gone
};

}  // namespace vorlan
