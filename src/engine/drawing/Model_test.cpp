/*
 * Tests models, animation, camera, particles and storm with the game's own content, which
 * DrawingTest opens for an engine of its own in each test. AnimatorTest adds a figure with a small
 * controller and compares its pose with one sampled straight from a clip. Time passes through
 * engine.Step, so results don't depend on the speed of the machine.
 */
#include "base/Log.h"
#include "engine/drawing/Animation.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/CornersInView.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/SceneLight.h"
#include "engine/drawing/Storm.h"
#include "engine/objects/ContentSource.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneFile.h"
#include "engine/objects/TextAsset.h"
#include "engine/sound/SoundBank.h"

#include <gmock/gmock.h>

#include <cmath>

namespace vorlan {
namespace {

class DrawingTest : public testing::Test {
protected:
    DrawingTest() { engine.assets.Open(VORLAN_CONTENT); }

    Engine engine;
};

TEST_F(DrawingTest, EveryModelOfTheGameCanBeRead) {
    // Has to be there before the loading starts, as the empty text at the end is what shows that
    // nothing was reported.
    LogCapture log;
    std::vector<Model*> models = engine.assets.LoadAll<Model>("models");
    EXPECT_GT(models.size(), 20u);
    for (const Model* model : models) {
        EXPECT_FALSE(model->indices.empty()) << model->name;
        // Both counts are taken from the start of the same indices, so what throws a shadow has an
        // outline, too.
        EXPECT_LE(model->castingCount, model->outlinedCount) << model->name;
    }
    EXPECT_EQ(log.text, "");
}

TEST_F(DrawingTest, FightersFaceForwardWithTheirLeftHandOnTheLeft) {
    const Model& thor = *engine.assets.Load<Model>("models/fighters/thor");
    std::vector<glm::mat4> joints = thor.JointPlaces(thor.RestPose());
    // The fourth column of a matrix is the joint's position. The names have to exist in the model:
    // -1 would become an index far outside.
    auto placeOf = [&](const char* joint) { return glm::vec3(joints[size_t(thor.FindJoint(joint))][3]); };
    EXPECT_LT(placeOf("HandL").x, placeOf("HandR").x);
    EXPECT_GT(placeOf("Head").y, placeOf("Hips").y);
    // The cape hangs at the back, so a lower z than the chest's means that the model looks along
    // +z.
    EXPECT_LT(placeOf("CapeEnd").z, placeOf("Chest").z);
    EXPECT_TRUE(thor.FindClip("HeavyForward"));
}

TEST_F(DrawingTest, OnlyWhoLooksToTheLeftIsMirrored) {
    auto& fighter = NewObject("Fighter").AddComponent<ModelRenderer>();
    fighter.turnsToViewer = 34;
    // The sines are 1, about 0, about 0 and -1. Both half turns are here because rounding can put
    // their sine slightly below zero, which must not mirror anybody.
    for (const auto& [turn, isMirrored] :
        {std::pair{90.0f, false}, {180.0f, false}, {-180.0f, false}, {270.0f, true}}) {
        fighter.Object().transform.SetRotation(Transform::FromEuler({0, turn, 0}));
        EXPECT_EQ(glm::determinant(glm::mat3(fighter.ModelToWorld())) < 0, isMirrored) << turn;
    }
}

TEST_F(DrawingTest, BrokenModelsAreRefused) {
    const std::unique_ptr<ContentSource> content = OpenContent(VORLAN_CONTENT);
    const std::optional<std::string> whole = content->Read("models/things/arrow.glb");
    ASSERT_TRUE(whole);
    int refused = 0;
    for (size_t i = 0; i < 300; ++i) {
        std::string bytes = *whole;
        // A third of the files are cut short, from nothing at all up to 99 percent. In the others
        // one of the first 3000 bytes is changed, at places scattered by the multiplication. The
        // number for the XOR lies between 1 and 255, so the byte does become another, and each run
        // breaks the same ones.
        if (i % 3 == 0) bytes.resize(bytes.size() * i / 300);
        else bytes[(i * 7919) % std::min<size_t>(bytes.size(), 3000)] ^= char(1 + i % 255);
        try {
            ReadModel({"broken.glb", "broken", std::move(bytes), *content});
        } catch (const std::exception&) { ++refused; }
    }
    // 100 of the 300 are cut short, so some with a changed byte have to be refused as well. Not
    // all must be: a changed byte can leave a readable model. What counts besides is that nothing
    // but an exception comes of it.
    EXPECT_GT(refused, 100);
}

class AnimatorTest : public DrawingTest {
protected:
    AnimatorTest() {
        renderer.model = engine.assets.Load<Model>("models/fighters/thor");
        animator.controller = controller;
    }
    ModelPose PoseOf(const char* clip, float seconds) const {
        // Sample fills no more entries than the pose has, so it needs one of full length to begin
        // with.
        ModelPose pose = renderer.model->RestPose();
        renderer.model->FindClip(clip)->Sample(seconds, pose);
        return pose;
    }
    static float Difference(const ModelPose& a, const ModelPose& b) {
        float sum = 0;
        // The absolute value is needed because a quaternion and its negative are the same
        // rotation. Equal joints add 0, a quarter turn adds about 0.29. Positions and scales
        // aren't compared.
        for (size_t i = 0; i < a.size(); ++i) sum += 1 - std::abs(glm::dot(a[i].rotation, b[i].rotation));
        return sum;
    }

    // Members are initialised in the order of their declaration and before the constructor's body,
    // which needs the controller, renderer and animator. The engine belongs to the base class and
    // exists already.
    AnimatorController& controller = [this]() -> AnimatorController& {
        auto made = std::make_unique<AnimatorController>();
        // Stand goes to Cheer by the parameter "won"; Cheer goes back to Stand without one.
        made->states = {{"Stand", "Idle", true, 1, {{"Cheer", "won", false, 0.5f, 0.2f}}},
            {"Cheer", "Victory", false, 1, {{"Stand", ""}}}};
        return engine.assets.Add("controller", std::move(made));
    }();
    SceneObject& object = NewObject("Thor");
    ModelRenderer& renderer = object.AddComponent<ModelRenderer>();
    Animator& animator = object.AddComponent<Animator>();
};

TEST_F(AnimatorTest, ControllerFadesFromStateToState) {
    std::vector<std::string> entered;
    Subscription subscription =
        animator.StateEntered.Add([&](const AnimatorState& state) { entered.push_back(state.name); });
    animator.Play("Stand");
    engine.Step(0.1f);
    EXPECT_LT(Difference(renderer.pose, PoseOf("Idle", 0.1f)), 1e-4f);
    animator.SetFloat("won", 1);
    engine.Step(0.05f);
    EXPECT_EQ(animator.StateName(), "Cheer");
    // Taken back, or Stand would lead to Cheer again and the list at the end would be longer.
    animator.SetFloat("won", 0);
    engine.Step(0.3f);
    engine.Step(0.1f);
    // The step that entered the state doesn't count for its clip: 0.3 and 0.1 make the 0.4
    // seconds. The fade has to be over by now, as the pose is compared with Victory alone.
    EXPECT_LT(Difference(renderer.pose, PoseOf("Victory", 0.4f)), 1e-3f);
    // Five more seconds let Cheer end and return, and would show a second Cheer if there were one.
    for (int i = 0; i < 50; ++i) engine.Step(0.1f);
    EXPECT_THAT(entered, testing::ElementsAre("Stand", "Cheer", "Stand"));
}

TEST_F(AnimatorTest, ClipsRepeatEvenlyForDays) {
    // At 1048576 a float moves in steps of 0.125, so a clock kept in one would lose the sixtieths
    // of a second added below. Six of them make the 0.1 in the expected time, which is reckoned in
    // double for the same reason.
    constexpr float Days = 1 << 20;  // twelve, in seconds
    controller.states.push_back({.name = "Run", .clip = "Run"});
    animator.Play("Run");
    engine.Step(Days);
    for (int i = 0; i < 6; ++i) engine.Step(1 / 60.0f);
    const double length = renderer.model->FindClip("Run")->length;
    EXPECT_LT(Difference(renderer.pose, PoseOf("Run", float(std::fmod(Days + 0.1, length)))), 1e-3f);
}

TEST_F(AnimatorTest, AStateMayTakeItsTimeFromElsewhere) {
    controller.states.push_back({.name = "Led", .clip = "Run", .timeFrom = "share"});
    animator.Play("Led");
    const float length = renderer.model->FindClip("Run")->length;
    // The last share is smaller than the one before, so time can run backwards, too. A share of 1
    // has to show the clip's end and not its beginning again.
    for (const float share : {0.3f, 1.0f, 0.1f}) {
        animator.SetFloat("share", share);
        engine.Step(0.1f);
        EXPECT_LT(Difference(renderer.pose, PoseOf("Run", share * length)), 1e-4f) << share;
    }
}

TEST_F(AnimatorTest, GraphMixesPausedClipsByWeightAndKeepsThePoseWhenItStops) {
    auto clip = [&](const char* name, float time) {
        auto node = std::make_shared<ClipNode>(*renderer.model->FindClip(name));
        node->time = time;
        node->isPaused = true;
        return node;
    };
    auto mixer = std::make_shared<MixerNode>(3);
    // The second input has no weight and the third no clip: neither may change the pose of the
    // first.
    mixer->inputs = {{clip("Run", 0.1f), 1}, {clip("HeavyForward", 0.2f), 0}, {}};
    animator.graph = {mixer, true};
    engine.Step();
    EXPECT_LT(Difference(renderer.pose, PoseOf("Run", 0.1f)), 1e-4f);
    mixer->inputs[0].weight = mixer->inputs[1].weight = 0.5f;
    engine.Step();
    const float toRun = Difference(renderer.pose, PoseOf("Run", 0.1f));
    const float toHeavy = Difference(renderer.pose, PoseOf("HeavyForward", 0.2f));
    EXPECT_GT(toRun, 0.1f);
    // Halfway between two poses is about as far from one as from the other. The measure isn't
    // linear, hence the wide tolerance.
    EXPECT_NEAR(toRun / toHeavy, 1, 0.2f);
    animator.graph.isPlaying = false;
    // Without a controller as well, nothing is left to move the pose. The last comparison can
    // therefore be exact.
    animator.controller = nullptr;
    engine.Step();
    EXPECT_EQ(Difference(renderer.pose, PoseOf("Run", 0.1f)), toRun);
}

TEST_F(DrawingTest, CameraKnowsWhereThingsAreOnTheScreen) {
    SceneObject& object = NewObject("Camera");
    Camera& camera = object.AddComponent<Camera>();
    object.transform.SetPosition({0, 1, -10});
    // At 90 degrees the view reaches as far up as the distance: 10 units in 360 pixels at the
    // origin. 5 units are then 180 pixels, and y grows upwards.
    camera.fieldOfView = 90;
    EXPECT_EQ(Camera::Main(), &camera);
    glm::vec3 middle = camera.WorldToScreen({0, 1, 0});
    EXPECT_NEAR(middle.x, 640, 0.01f);
    EXPECT_NEAR(middle.y, 360, 0.01f);
    EXPECT_NEAR(middle.z, 10, 0.01f);
    EXPECT_NEAR(camera.WorldToScreen({5, 6, 0}).x, 640 + 180, 0.1f);  // to the right and up
    EXPECT_NEAR(camera.WorldToScreen({5, 6, 0}).y, 360 + 180, 0.1f);
    EXPECT_LT(camera.WorldToViewport({0, 1, -20}).z, 0);

    SceneObject& sign = NewObject("Sign");
    auto& rectangle = sign.AddComponent<Rectangle>();
    rectangle.sizeDelta = {4, 2};
    const auto cornersAt = [&](glm::vec3 place) {
        sign.transform.SetPosition(place);
        return CountCornersVisibleFrom(rectangle, camera);
    };
    EXPECT_EQ(cornersAt({0, 1, 0}), 4);
    // The view ends at height 11 there. The sign is 2 high, so its lower corners at 10 are seen
    // and the upper ones at 12 are not.
    EXPECT_EQ(cornersAt({0, 11, 0}), 2);
    EXPECT_EQ(cornersAt({0, 1, -20}), 0) << "it is behind the camera";
}

TEST_F(DrawingTest, ParticlesPlayWheneverTheirObjectIsActivated) {
    SceneObject& hit = Instantiate(*engine.assets.Load<Template>("effects/hit_heavy")->object);
    auto& particles = *hit.GetComponent<ParticleSystem>();
    // The second round shows that switching the object off and on starts the effect afresh after
    // it has died down.
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(particles.IsAlive());
        hit.transform.SetPosition({50, 0, 0});  // whoever makes it puts it in its place afterwards
        engine.Step(0.1f);
        std::vector<EffectSprite> sprites;
        particles.AddTo(sprites);
        EXPECT_GT(sprites.size(), 10u);
        // Particles left where the object was made would be near 0 and fail here.
        for (const EffectSprite& sprite : sprites) EXPECT_NEAR(sprite.position.x, 50, 5);
        for (int i = 0; i < 5; ++i) engine.Step(0.1f);
        EXPECT_FALSE(particles.IsAlive());
        hit.SetActive(false);
        hit.SetActive(true);
    }
}

TEST_F(DrawingTest, LightningStrikesNowAndThenAndIsSoonOver) {
    SceneObject& object = NewObject("Sky");
    auto& light = object.AddComponent<SceneLight>();
    auto& storm = object.AddComponent<Storm>();
    storm.pause = {2, 4};
    std::vector<double> strikes;
    Subscription subscription = storm.onStrike.Add([&] { strikes.push_back(engine.time.elapsed); });
    int brightFrames = 0;
    // A minute at 60 steps a second. With pauses of 2 to 4 seconds, 15 to 30 strikes fit into it,
    // which the bounds below follow roughly.
    for (int i = 0; i < 60 * 60; ++i) {
        engine.Step();
        brightFrames += light.lightning > 0;
    }
    EXPECT_GT(strikes.size(), 13u);
    EXPECT_LT(strikes.size(), 30u);
    // On average a strike stays bright for 20 to 40 steps, a third to two thirds of a second.
    EXPECT_LT(brightFrames, int(strikes.size()) * 40);
    EXPECT_GE(brightFrames, int(strikes.size()) * 20);
}

TEST_F(DrawingTest, EveryEffectAndLookOfTheGameCanBeCopied) {
    LogCapture log;
    // Loaded before the copies are made, and under the eye of the log as well.
    SoundBanks::Current().Load("game", engine.assets.Load<TextAsset>("sounds/game.bank")->text);
    for (const char* folder : {"effects", "looks"}) {
        std::vector<Template*> all = engine.assets.LoadAll<Template>(folder);
        EXPECT_GT(all.size(), 5u);
        for (Template* each : all) Instantiate(*each->object);
    }
    // Half a second of running brings out complaints that come after the copying.
    for (int i = 0; i < 5; ++i) engine.Step(0.1f);
    EXPECT_EQ(log.text, "");
}

}  // namespace
}  // namespace vorlan
