/*
 * Turns the states and times of the simulation's animator into a graph of paused clips for the
 * view's Animator. Animate corrects the time and passes a blend list to SetAnimationData, which
 * builds a new mixer on each call that finds clips; Soften may then mix in the pose seen before.
 * As the clips are paused, time moves on only through further calls.
 */
#include "match/view/CustomSimAnimator.h"

#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(CustomSimAnimator, Component, (), ())

void CustomSimAnimator::OnEnable() { animator = Object().GetComponentInChildren<Animator>(true); }

void CustomSimAnimator::OnDisable() {
    if (animator) animator->graph = {};
}

void CustomSimAnimator::Animate(const sim::CustomAnimator& component, bool isJustStruck, float pace) {
    constexpr sim::Fixed Tick = sim::Fixed(1) / 60;
    auto* graph = sim::SimAssetDB::Find<sim::CustomAnimatorGraph>(component.id);
    if (!graph) return;
    // At pace 1.5 a frame of 0.02 seconds gains 0.01; pace 1 keeps what was gained. A state other
    // than the one shown starts at 0. This must come before Soften, which changes shownState.
    ahead = component.current_state_id == shownState ? ahead + (pace - 1) * Time().delta : 0;
    // Only this copy goes a tick further for one who is struck; the simulation's own animator
    // stays as it is.
    sim::CustomAnimator shown = component;
    if (isJustStruck) graph->UpdateGraphState(shown, Tick);
    SetAnimationData(*graph, graph->GenerateBlendList(shown));
}

// The simulation moves him the way that his root goes in the clip: forward by X, up by Z.
static glm::vec3 RootShare(const sim::CustomAnimatorGraph& graph, const sim::AnimatorData& clip) {
    // 1 keeps the root's movement along an axis, 0 drops it. One frame off zero is enough to drop
    // it for the whole clip, or he would travel twice: by the simulation and by the clip.
    glm::vec3 share(1);
    if (!graph.rootMotion) return share;
    for (const sim::AnimatorFrame& frame : clip.frames) {
        if (frame.position.X != 0) share.z = 0;
        if (frame.position.Z != 0) share.y = 0;
    }
    return share;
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
        // A negative index becomes a huge number here, so the one comparison with the size catches
        // it as well.
        const auto place = size_t(entry.animationIndex);
        const sim::AnimatorMotion* motion = state && place < state->motions.size() ? &state->motions[place] : nullptr;
        const ModelClip* clip = motion ? renderer->model->FindClip(motion->animatorData.clipName) : nullptr;
        if (!clip) continue;
        auto node = std::make_shared<ClipNode>(*clip);
        node->time = entry.normalTime.ToFloat() * clip->length;
        if (ahead != 0) {
            node->time += ahead * state->speed.ToFloat();
            // Wraps the time into the clip, backwards too: in a clip of one second 1.2 becomes 0.2
            // and -0.1 becomes 0.9. This is skipped when nothing is ahead, so that a clip at its
            // very end isn't sent back to its start.
            node->time -= std::floor(node->time / clip->length) * clip->length;
        }
        node->isPaused = true;
        node->rootShare = RootShare(graph, motion->animatorData);
        mixer->inputs.push_back({std::move(node), entry.weight.ToFloat()});
    }
    // A lone clip counts fully, even if its partners in the blend were not found.
    if (mixer->inputs.size() == 1) mixer->inputs[0].weight = 1;
    if (mixer->inputs.empty()) return;
    Soften(blendList, renderer->pose, mixer);
    animator->graph = {mixer, true};
}

void CustomSimAnimator::Soften(
    const sim::BlendList& blendList, const ModelPose& shown, std::shared_ptr<MixerNode>& mixer) {
    constexpr float FadeSeconds = 0.06f;
    // The heaviest entry decides which state is shown. The list can't be empty here, as the caller
    // has returned by then.
    const int state = std::ranges::max_element(blendList, {}, &sim::AnimatorRuntimeBlendData::weight)->stateId;
    fade = std::max(fade - Time().delta, 0.0f);
    if (state != shownState) {
        shownState = state;
        // Taken from what is on screen, so a change in the middle of a fade goes on from the mixed
        // pose without a jump.
        lastPose = shown;
        fade = lastPose.empty() ? 0 : FadeSeconds;
    }
    if (fade == 0) return;
    auto softened = std::make_shared<MixerNode>(2);
    // With 0.03 of the 0.06 seconds left, both poses weigh one half. In the call that brings the
    // new state the old pose still has all the weight.
    softened->inputs[0] = {std::make_shared<PoseNode>(lastPose), fade / FadeSeconds};
    softened->inputs[1] = {mixer, 1 - fade / FadeSeconds};
    mixer = std::move(softened);
}

}  // namespace vorlan
