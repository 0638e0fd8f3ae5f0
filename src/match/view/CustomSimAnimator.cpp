#include "match/view/CustomSimAnimator.h"

#include "base/Log.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(CustomSimAnimator, Component, (), ())

void CustomSimAnimator::OnEnable() { animator = Object().GetComponentInChildren<Animator>(true); }

void CustomSimAnimator::OnDisable() {
    if (animator) animator->graph = {};
}

void CustomSimAnimator::Animate(const sim::CustomAnimator& component) {
    auto* graph = sim::SimAssetDB::Find<sim::CustomAnimatorGraph>(component.id);
    if (graph) SetAnimationData(*graph, graph->GenerateBlendList(component));
}

void CustomSimAnimator::SetAnimationData(const sim::CustomAnimatorGraph& graph, const sim::BlendList& blendList) {
    if (!animator) {
        LogError(
            "No Animator component attached to '{0}' or one of it's children, cant play animations", Object().name);
        return;
    }
    if (blendList.Count == 0) return;  // the last pose stays
    const auto* renderer = animator->Object().GetComponentInChildren<ModelRenderer>(true);
    if (!renderer || !renderer->model) return;

    auto mixer = std::make_shared<MixerNode>(0);
    for (const sim::AnimatorRuntimeBlendData& entry : blendList) {
        const sim::CustomAnimatorState* state = graph.GetState(entry.stateId);
        const auto place = size_t(entry.animationIndex);
        const sim::AnimatorMotion* motion = state && place < state->motions.size() ? &state->motions[place] : nullptr;
        const ModelClip* clip = motion ? renderer->model->FindClip(motion->animatorData.clipName) : nullptr;
        if (!clip) continue;
        auto node = std::make_shared<ClipNode>(*clip);
        node->time = entry.normalTime.ToFloat() * clip->length;
        node->isPaused = true;
        mixer->inputs.push_back({std::move(node), entry.weight.ToFloat()});
    }
    if (mixer->inputs.size() == 1) mixer->inputs[0].weight = 1;
    animator->graph = {mixer, !mixer->inputs.empty()};
}

}  // namespace vorlan
