/*
 * Moves animated models on by one frame at a time. AnimationStep calls Advance() on each running
 * Animator, which gets its pose either from a playing graph of nodes or from the current state of
 * its controller, and puts it into the renderer. Blends go through Nothing(), Add() and
 * Normalise(), in this order.
 */
#include "engine/drawing/Animation.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_ASSET(AnimatorController, Asset, (states))
VORLAN_COMPONENT(Animator, Component, (controller, startState), (Play))

class AnimationStep {
public:
    explicit AnimationStep(Engine& engine)
        : eachFrame(engine.At(FrameStage::Animation).Add([&engine] {
              for (Animator* animator : engine.Running<Animator>()) animator->Advance(engine.time.delta);
          })) {}

private:
    Subscription eachFrame;
};
// The value doesn't matter: its initialiser enters the step among the engine's parts.
[[maybe_unused]] static const bool takesPart = Engine::AddPart<AnimationStep>();

static void Add(ModelPose& sum, const ModelPose& pose, float weight) {
    for (size_t i = 0; i < std::min(sum.size(), pose.size()); ++i) {
        // Of the two quaternions for one turn, the one on the same side.
        float side = glm::dot(sum[i].rotation, pose[i].rotation) < 0 ? -weight : weight;
        sum[i].position += pose[i].position * weight;
        sum[i].rotation = sum[i].rotation + pose[i].rotation * side;
        sum[i].scale += pose[i].scale * weight;
    }
}

// A start for sums, not a pose to show: its rotations are no turns at all until something is added
// and Normalise() has run.
static ModelPose Nothing(size_t joints) {
    return ModelPose(joints, {glm::vec3(0), glm::quat(0, 0, 0, 0), glm::vec3(0)});
}

// Mends the rotations alone. Positions and scales stay as summed, so the weights should add up to
// 1: 0.5 and 0.25 would leave a model at three quarters of its size.
static void Normalise(ModelPose& pose) {
    for (JointPose& joint : pose) {
        bool isTurned = glm::dot(joint.rotation, joint.rotation) > 1e-12f;
        joint.rotation = isTurned ? glm::normalize(joint.rotation) : glm::quat(1, 0, 0, 0);
    }
}

void ClipNode::Sample(ModelPose& pose) const {
    if (!clip) return;
    clip->Sample(time, pose);
    if (rootShare == glm::vec3(1) || clip->poses.empty() || pose.empty() || clip->poses[0].empty()) return;
    // The share says, for each axis, how much of the root's movement stays. With a start at 2, a
    // position of 6 now and a share of 0.5 it comes to 4; a share of 0 holds it at the clip's
    // first pose.
    pose[0].position = glm::mix(clip->poses[0][0].position, pose[0].position, rootShare);
}

void MixerNode::Sample(ModelPose& pose) const {
    ModelPose sum = Nothing(pose.size());
    for (const Input& input : inputs) {
        if (!input.node || input.weight == 0) continue;
        // Each input starts from the pose that came in, so what it leaves alone keeps that value
        // and not another input's.
        ModelPose part = pose;
        input.node->Sample(part);
        Add(sum, part, input.weight);
    }
    Normalise(sum);
    pose = std::move(sum);
}

void MixerNode::Advance(float seconds) {
    // Inputs of weight 0 move on too, so they are in step when they are blended in.
    for (Input& input : inputs)
        if (input.node) input.node->Advance(seconds);
}

ModelRenderer* Animator::Shown() const { return Object().GetComponentInChildren<ModelRenderer>(true); }

const ModelClip* Animator::ClipOf(const AnimatorState& of) const {
    const ModelRenderer* renderer = Shown();
    return renderer && renderer->model ? renderer->model->FindClip(of.clip) : nullptr;
}

void Animator::OnEnable() {
    state = nullptr;
    if (controller && !controller->states.empty())
        Play(startState.empty() ? controller->states.front().name : startState);
}

void Animator::CrossFade(std::string_view name, float seconds) {
    if (!controller) return;
    for (const AnimatorState& candidate : controller->states) {
        if (candidate.name != name) continue;
        ModelRenderer* renderer = Shown();
        // The pose as it is shown now, even in the middle of another fade, so the new one starts
        // without a jump. It stands still while it fades out.
        fadingFrom = renderer ? renderer->pose : ModelPose();
        fade = fadeLength = fadingFrom.empty() ? 0 : seconds;
        state = &candidate;
        time = 0;
        // Comes last, when the new state is complete, so a listener may ask for it or start
        // another fade.
        return StateEntered.Call(candidate);
    }
}

std::string Animator::StateName() const { return controller && state ? state->name : ""; }

float Animator::NormalisedTime() const {
    const ModelClip* clip = controller && state ? ClipOf(*state) : nullptr;
    // Not wrapped for loops: 2.5 means halfway through the third round.
    return clip && clip->length > 0 ? float(time / clip->length) : 0;
}

float Animator::FloatOf(std::string_view name) const {
    const auto parameter = parameters.find(name);
    return parameter == parameters.end() ? 0 : parameter->second;
}

void Animator::Follow() {
    for (const AnimatorTransition& transition : state->transitions) {
        bool isOver = NormalisedTime() >= 1 || !ClipOf(*state);
        // Without a parameter the transition waits for the end of the clip, or goes at once if
        // there is none. `isNot` turns the comparison round, so it then holds up to and including
        // `above`.
        bool holds =
            transition.when.empty() ? isOver : (FloatOf(transition.when) > transition.above) != transition.isNot;
        // The first that holds wins. The loop must end here, as `state` may now be another one
        // than the list belongs to.
        if (holds) return CrossFade(transition.to, transition.fade);
    }
}

void Animator::Advance(float seconds) {
    ModelRenderer* renderer = Shown();
    if (!renderer || !renderer->model) return;
    // A playing graph goes first; the state's time stands still meanwhile.
    if (graph.isPlaying) {
        if (!graph.source) return;
        graph.source->Advance(seconds);
        ModelPose pose = renderer->model->RestPose();
        graph.source->Sample(pose);
        renderer->pose = std::move(pose);
        return;
    }
    // `state` points into the controller's list and must not outlive it.
    if (!controller) state = nullptr;
    if (!state) return;
    time += seconds * state->speed;
    // A parameter can set the time instead of the clock: 0.25 of a clip of 2 seconds shows it at
    // 0.5.
    if (const ModelClip* clip = state->timeFrom.empty() ? nullptr : ClipOf(*state))
        time = FloatOf(state->timeFrom) * clip->length;
    Follow();
    // Looked up again, because Follow() may have changed the state.
    const ModelClip* clip = ClipOf(*state);
    if (!clip) return;
    // Time from a parameter isn't wrapped, or 1 would show the start instead of the end.
    const bool isRepeated = state->loops && state->timeFrom.empty() && clip->length > 0;
    ModelPose pose = renderer->model->RestPose();
    clip->Sample(float(isRepeated ? std::fmod(time, clip->length) : time), pose);
    if (fade > 0) {
        // The old pose's share falls from 1 to 0: with 0.05 of 0.2 seconds left it is 0.25, and
        // the new pose has 0.75.
        float old = fade / fadeLength;
        ModelPose mix = Nothing(pose.size());
        Add(mix, fadingFrom, old);
        Add(mix, pose, 1 - old);
        Normalise(mix);
        pose = std::move(mix);
        fade -= seconds;
    }
    renderer->pose = std::move(pose);
}

}  // namespace vorlan
