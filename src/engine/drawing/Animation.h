#pragma once

#include "base/Describe.h"
#include "base/Listeners.h"
#include "engine/drawing/ModelRenderer.h"

#include <memory>
#include <string>
#include <vector>

namespace vorlan {

// A source of poses. Nodes are held by whoever uses them and cost nothing while nobody asks them.
class AnimationNode {
public:
    virtual ~AnimationNode() = default;
    virtual void Sample(ModelPose& pose) const = 0;
    virtual void Advance(float) {}
};

class ClipNode : public AnimationNode {
public:
    explicit ClipNode(const ModelClip& clip) : clip(const_cast<ModelClip*>(&clip)) {}
    void Sample(ModelPose& pose) const override;
    void Advance(float seconds) override {
        if (!isPaused) time += seconds;
    }

    Ref<ModelClip> clip;
    float time = 0;  // in seconds
    bool isPaused = false;
    glm::vec3 rootShare{1};  // how much of its root's way is shown; none where somebody else moves the model that way
};

class PoseNode : public AnimationNode {
public:
    explicit PoseNode(ModelPose held) : held(std::move(held)) {}
    void Sample(ModelPose& pose) const override {
        if (held.size() == pose.size()) pose = held;
    }

    ModelPose held;
};

// Adds up the poses of its inputs by their weights, whatever those sum to. An input without a node counts as nothing.
class MixerNode : public AnimationNode {
public:
    struct Input {
        std::shared_ptr<AnimationNode> node;
        float weight = 0;
    };
    explicit MixerNode(size_t count) : inputs(count) {}
    void Sample(ModelPose& pose) const override;
    void Advance(float seconds) override;

    std::vector<Input> inputs;
};

// Shows on a model what its source says, as long as it is playing. When it stops, the last pose stays.
class AnimationGraph {
public:
    std::shared_ptr<AnimationNode> source;
    bool isPlaying = false;
};

struct AnimatorTransition {
    std::string to;
    std::string when;  // a bool or float of the animator: true, or above `above`; empty: at the end of the clip
    bool isNot = false;
    float above = 0.5f;
    float fade = 0.1f;
};
VORLAN_DESCRIBE(AnimatorTransition, (), (to, when, isNot, above, fade))

struct AnimatorState {
    std::string name;
    std::string clip;
    bool loops = true;
    float speed = 1;
    std::vector<AnimatorTransition> transitions;
    std::string timeFrom;  // a float of the animator, from 0 to 1: where in its clip it is, in place of the clock
};
VORLAN_DESCRIBE(AnimatorState, (), (name, clip, loops, speed, transitions, timeFrom))

class AnimatorController : public Asset {
public:
    std::vector<AnimatorState> states;  // the first one is where it begins
};

// Moves the model on its object or below: by a controller of its own, or by a graph that somebody else feeds.
class Animator : public Component {
public:
    Ref<AnimatorController> controller;
    std::string startState;  // the controller's first one without
    AnimationGraph graph;    // where it plays, the controller rests

    void Play(std::string_view state) { CrossFade(state, 0); }
    void CrossFade(std::string_view state, float seconds);  // unknown names change nothing
    void SetFloat(std::string_view name, float value) { parameters.insert_or_assign(std::string(name), value); }
    std::string StateName() const;
    float NormalisedTime() const;  // 1 at the end of the clip, 2 after its second round

    // Told when a state begins.
    Listeners<const AnimatorState&> StateEntered;

private:
    friend class AnimationStep;
    void OnEnable() override;
    void Advance(float seconds);
    const ModelClip* ClipOf(const AnimatorState& state) const;
    ModelRenderer* Shown() const;
    float FloatOf(std::string_view name) const;  // 0 until somebody has set it
    void Follow();

    std::map<std::string, float, std::less<>> parameters;
    const AnimatorState* state = nullptr;
    double time = 0;  // since it began: a game may be left open for days
    ModelPose fadingFrom;
    float fade = 0, fadeLength = 0;  // what is left of the fade, and all of it
};

}  // namespace vorlan
