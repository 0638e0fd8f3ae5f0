/*
 * Plays a small four-state graph tick by tick and checks which state is reached, how clips are
 * weighted and how far the root moves. Before each test the fixture builds the graph, hands it to
 * the asset database and only then binds an animator to it. Most tests set variables, let Run
 * advance the animator, then read its fields, a blend list or the root motion, none of which moves
 * time on.
 */
#include "sim/tuning/CustomAnimatorGraph.h"

#include "base/Log.h"

#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

constexpr Fixed Tick = Fixed::FromRaw(1092);

AnimatorMotion Clip(std::string name, Fixed length, bool looped = false) {
    AnimatorMotion motion;
    motion.name = name;
    motion.animatorData.clipName = std::move(name);
    motion.animatorData.length = length;
    motion.animatorData.frameCount = 2;
    // Over one clip the root goes from the origin to 4 along X; the root tests count on it.
    motion.animatorData.frames = {{}, {1, length, {4, 0, 0}, {}, 0}};
    motion.animatorData.looped = looped;
    return motion;
}

// As built here it has no fade and no exit time, and without conditions it holds at once.
AnimatorTransition To(int32_t state, std::vector<AnimatorCondition> conditions = {}) {
    AnimatorTransition transition;
    transition.destinationStateId = state;
    transition.conditions = std::move(conditions);
    return transition;
}

AnimatorCondition Requests(int32_t value) {
    AnimatorCondition condition;
    condition.variableName = "Request";
    condition.mode = AnimatorCondition::Modes::Equals;
    condition.thresholdInt = value;
    return condition;
}

// Ids start at 1, as 0 stands for no state; a state's place in the layer is its id less one.
enum States : int32_t { Any = 1, Idle, Punch, Walk };

// Idle, from which a request leads to a punch of half a second; hits from anywhere lead back to idle.
class CustomAnimatorGraphTest : public testing::Test {
protected:
    void SetUp() override {
        auto asset = std::make_unique<CustomAnimatorGraph>();
        asset->Guid = "graph";
        asset->variables = {{.name = "Request"}, {.name = "Speed", .type = AnimatorVariable::VariableType::FP}};
        CustomAnimatorLayer layer;
        layer.id = 7;
        layer.states = {{.id = Any, .name = "Any", .isAny = true}, {.id = Idle, .name = "Idle", .isDefault = true},
            {.id = Punch, .name = "Punch"}, {.id = Walk, .name = "Walk"}};
        layer.states[0].transitions = {To(Idle, {Requests(9)})};
        layer.states[1].motions = {Clip("idle", 1, true)};
        layer.states[1].transitions = {To(Punch, {Requests(1)}), To(Walk, {Requests(1)}), To(Walk, {Requests(2)})};
        layer.states[1].transitions[2].duration = 0.25_fp;
        layer.states[2].motions = {Clip("punch", 0.5_fp)};
        layer.states[2].transitions = {To(Idle)};
        layer.states[2].transitions[0].hasExitTime = true;
        // One step under the clip's length, so that a punch at its very end is already past it.
        layer.states[2].transitions[0].exitTime = 0.5_fp - Fixed::Epsilon();
        layer.states[3].motions = {WalkTree(), Clip("walk", 1, true), Clip("run", 2, true)};
        asset->layers = {layer};
        // Taken before the move below empties the unique_ptr; from then on the database owns the
        // graph.
        graph = asset.get();
        std::vector<std::unique_ptr<SimAsset>> assets;
        assets.push_back(std::move(asset));
        SimAssetDB::Init(std::move(assets));
        graph->Initialise(animator);
    }
    void TearDown() override { SimAssetDB::Dispose(); }

    // Walks at -1, runs at 1.
    static AnimatorMotion WalkTree() {
        AnimatorMotion tree;
        tree.isAnimation = false;
        tree.blendParameterIndex = tree.blendParameterIndexY = 1;
        tree.resolution = 4;
        // Each row holds the shares of walk and run; FindFault objects unless the rows match the
        // resolution.
        tree.weightTable = {{{1, 0}}, {{0.5_fp, 0.5_fp}}, {{0, 1}}, {{0, 1}}};
        tree.childCount = 2;
        tree.indexOfFirstChild = 1;
        return tree;
    }
    void Run(int ticks) {
        for (int i = 0; i < ticks; ++i) graph->UpdateGraphState(animator, Tick);
    }

    CustomAnimatorGraph* graph = nullptr;
    CustomAnimator animator{};
};

TEST_F(CustomAnimatorGraphTest, TakesTheFirstTransitionThatHoldsWithinTheTick) {
    Run(1);
    EXPECT_EQ(animator.current_state_id, Idle);
    SetInteger(animator, "Request", 1);
    Run(1);
    EXPECT_EQ(animator.current_state_id, Punch);
    EXPECT_EQ(animator.time, Tick) << "a later state is advanced in the same pass";
    SetInteger(animator, "Request", 0);
    // The punch already has one tick behind it, so this makes thirty, just short of its exit time;
    // the next passes it.
    Run(29);
    EXPECT_EQ(animator.current_state_id, Punch);
    Run(1);
    EXPECT_EQ(animator.current_state_id, Idle);
}

TEST_F(CustomAnimatorGraphTest, AnyStateLeadsOutOfEveryState) {
    SetInteger(animator, "Request", 1);
    Run(2);
    EXPECT_EQ(animator.current_state_id, Punch);
    // Two ticks in, the punch is far from its own exit time, so only the any state can lead out.
    SetInteger(animator, "Request", 9);
    Run(1);
    EXPECT_EQ(animator.current_state_id, Idle);
}

TEST_F(CustomAnimatorGraphTest, LoopsKeepTheirPhase) {
    // Sixty ticks fall just short of the one-second loop, so it wraps on the next and keeps the
    // remainder, about three ticks in the end.
    Run(63);
    EXPECT_LT(animator.time, Tick * 4);
    EXPECT_LT(animator.last_time, animator.time);
    EXPECT_LT(animator.normliased_time, Fixed(1));
}

TEST_F(CustomAnimatorGraphTest, BlendsByTheVariablesAndTheTransition) {
    SetInteger(animator, "Request", 2);
    SetFixedPoint(animator, "Speed", 0);
    Run(5);
    BlendList list = graph->GenerateBlendList(animator);
    ASSERT_EQ(list.Count, 3u);  // idle fades into walk and run
    EXPECT_EQ(list.Entries[0].stateId, Idle);
    Fixed total = 0;
    for (const auto& entry : list) total += entry.weight;
    EXPECT_NEAR(total.raw, Fixed::One, 4);
    // Five ticks are a third of the quarter-second fade: idle keeps two thirds, walk and run get a
    // sixth each.
    EXPECT_NEAR(list.Entries[0].weight.ToFloat(), 1 - 5 * Tick.ToFloat() / 0.25f, 0.01);
    EXPECT_EQ(list.Entries[1].weight, list.Entries[2].weight);

    Run(20);
    // The fade is over by now. The list reads Speed afresh without a tick and leaves out clips
    // without weight.
    SetFixedPoint(animator, "Speed", -5);  // as slow as it goes
    list = graph->GenerateBlendList(animator);
    ASSERT_EQ(list.Count, 1u);
    EXPECT_EQ(list.Entries[0].animationIndex, 1);
}

TEST_F(CustomAnimatorGraphTest, AnUnboundViewShowsTheDefaultStateAndChangesNothing) {
    const CustomAnimator before = animator;
    BlendList list = graph->GenerateBlendList(animator);
    ASSERT_EQ(list.Count, 1u);
    EXPECT_EQ(list.Entries[0].stateId, Idle);
    EXPECT_EQ(std::memcmp(&before, &animator, sizeof animator), 0);
}

TEST_F(CustomAnimatorGraphTest, SamplesTheRootOverSeveralLoops) {
    AnimatorData clip = Clip("walk", 1).animatorData;
    // Two whole loops give 8 and the half loop 2, though the clip is not marked as looped.
    EXPECT_EQ(clip.GetFrameAtTime(2.5_fp).position.X, Fixed(10));
    EXPECT_EQ(clip.GetFrameAtTime(-1).position.X, Fixed(0));
}

TEST_F(CustomAnimatorGraphTest, AClipThatFollowsATreeKeepsItsRootStill) {
    animator.current_state_id = Walk;
    SetFixedPoint(animator, "Speed", 0);
    Run(5);
    // Both clips carry the root 4 units a loop; the one of two seconds goes half as fast.
    const double walked = 4 * Tick.ToDouble() * (0.5 + 0.25);
    EXPECT_NEAR(graph->CalculateRootMotion(animator).position.X.ToDouble(), walked, 0.001);

    CustomAnimatorState slide{.id = 9, .name = "Slide"};
    slide.motions = {Clip("slide", 1)};
    graph->layers[0].states.push_back(slide);
    // Added after the graph was loaded, so it has no conditions: they would still lack the place
    // of their variable.
    graph->layers[0].states[3].transitions = {To(9)};
    graph->layers[0].states[3].transitions[0].duration = 10 * Tick;
    Run(5);
    // Halfway through the fade the tree gives half its movement. The slide's clip would move the
    // root as well, but must add nothing.
    EXPECT_NEAR(graph->CalculateRootMotion(animator).position.X.ToDouble(), walked / 2, 0.001);
}

TEST_F(CustomAnimatorGraphTest, RefusesGraphsThatCannotBePlayed) {
    CustomAnimatorGraph broken = *graph;
    broken.layers[0].states[1].transitions[0].destinationStateId = 99;
    EXPECT_NE(broken.FindFault().find("leads to"), std::string::npos);
    broken = *graph;
    broken.layers[0].states[3].motions[0].weightTable.pop_back();
    EXPECT_NE(broken.FindFault().find("weights"), std::string::npos);
    broken = *graph;
    // Place 0 is the tree itself, which would become its own child.
    broken.layers[0].states[3].motions[0].indexOfFirstChild = 0;
    EXPECT_NE(broken.FindFault().find("motions"), std::string::npos);
    broken = *graph;
    broken.layers[0].states[2].id = Idle;
    EXPECT_NE(broken.FindFault().find("id"), std::string::npos);
}

}  // namespace
}  // namespace vorlan::sim
