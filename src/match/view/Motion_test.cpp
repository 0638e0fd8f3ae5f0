/*
 * Measures what is seen of the fighters against what the simulation says of them. Most tests step
 * a local match and read joints, particles or views after each frame. One samples a made-up clip
 * on a bare engine, and the last joins a match over a simulated network with three other clients.
 * Loops that wait for something to happen have a limit in frames, and a check after them tells
 * whether it did happen.
 */
#include "app/EngineDB.h"
#include "app/VorlanManager.h"
#include "engine/devices/Devices.h"
#include "engine/drawing/Particles.h"
#include "match/flow/GameManager.h"
#include "match/flow/SimInputProvider.h"
#include "match/flow/SimRunner.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/CustomSimAnimator.h"
#include "match/view/EntityTemplateViewUpdaterVorlan.h"
#include "match/view/MatchSceneTest.h"
#include "sim/character/CharacterData.h"
#include "sim/character/Transformation.h"
#include "sim/content/RandomPresses.h"
#include "sim/kernel/TestRoom.h"
#include "sim/tuning/CharacterStateData.h"

#include <map>

namespace vorlan {
namespace {

// Depends on the seat and the tick, so each client gets presses of its own.
sim::Input Presses(const sim::SimGame& game) {
    return sim::RandomPresses(7, game.LocalPlayers()[0], game.Current().Number);
}

// Takes the place of the keys for the game that has the views, with the same kind of presses that
// the other clients send.
class RandomInput : public SimInputProvider {
public:
    std::pair<sim::Input, sim::SimInputFlags> PollInput(int) override {
        return {Presses(*GameManager::Game()), sim::SimInputFlags::Repeatable};
    }
};

// Every joint of a fighter's model, in the world.
std::vector<glm::vec3> JointsOf(const SceneObject& view) {
    const auto& renderer = *view.GetComponentInChildren<ModelRenderer>(true);
    // The joints come in the model's own space. The fourth column of a joint's matrix is its
    // place, which this matrix takes into the world.
    const glm::mat4 place = renderer.ModelToWorld();
    std::vector<glm::vec3> joints;
    for (const glm::mat4& joint : renderer.model->JointPlaces(renderer.pose)) joints.push_back(place * joint[3]);
    return joints;
}

// For each key, compares the joints just before the press with those three frames later and takes
// the one that went furthest, since a move may start in any limb.
TEST_F(MatchSceneTest, AFighterMovesVisiblyWithinThreeFramesOfThePress) {
    constexpr float Visible = 0.04f;  // some four pixels
    auto turn = [](SDL_Scancode key, Uint32 type) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.scancode = key;
        Devices::Current().Handle(event);
    };
    auto standsStill = [] {
        const sim::Character* player = GameManager::GetLocalPlayer();
        const sim::CharacterStateData* state = player ? player->CharacterState.CurrentState() : nullptr;
        // More than 20 ticks of idling, so that the end of the last move isn't taken for an answer
        // to the key.
        return state && state->StateName == "Idle" && player->CharacterState.FramesAlive > 20;
    };
    // Stands for the key that leads the way he faces, which is only known once he stands still.
    constexpr SDL_Scancode Ahead = SDL_SCANCODE_UNKNOWN;
    for (SDL_Scancode key : {Ahead, SDL_SCANCODE_SPACE, SDL_SCANCODE_J, SDL_SCANCODE_L, SDL_SCANCODE_LSHIFT}) {
        // Waits for a minute of match time at most.
        for (int i = 0; i < 60 * 60 && !standsStill(); ++i) Step(1);
        ASSERT_TRUE(standsStill());
        const sim::Character& player = *GameManager::GetLocalPlayer();
        if (key == Ahead) key = player.CollisionInfo.faceDir > 0 ? SDL_SCANCODE_D : SDL_SCANCODE_A;
        const SceneObject& view = GameManager::Instance()->Characters.at(player.EntityRef())->Object();
        const std::vector<glm::vec3> before = JointsOf(view);
        turn(key, SDL_KEYDOWN);
        Step(3);
        const std::vector<glm::vec3> now = JointsOf(view);
        float furthest = 0;
        for (size_t i = 0; i < now.size(); ++i) furthest = std::max(furthest, glm::distance(now[i], before[i]));
        EXPECT_GT(furthest, Visible) << SDL_GetScancodeName(key);
        // Without the release he would go on moving and not come to rest for the next key.
        turn(key, SDL_KEYUP);
    }
}

TEST_F(MatchSceneTest, SmokeStaysWithASpecialThatRestsUntilItsEnd) {
    constexpr SDL_Scancode Special = SDL_SCANCODE_K;
    int resting = 0;
    for (int frame = 0; frame < 60 * 60 && resting < 60; ++frame) {
        // Down for 4 frames of every 12, which makes five fresh presses a second, so the special
        // starts again soon after it may.
        SetKey(Special, frame % 12 < 4);
        Step(1);
        const sim::Character& player = *GameManager::GetLocalPlayer();
        const sim::CharacterState& state = player.CharacterState;
        // The first three ticks of a state are left out, as the view may need them to follow.
        if (!state.IsOnCooldown || state.FramesAlive < 3) continue;
        const SceneObject& view = GameManager::Instance()->Characters.at(player.EntityRef())->Object();
        const SceneObject* smoke = view.Find("Particles/Cooldown");
        ASSERT_TRUE(smoke && smoke->IsActive()) << "in tick " << state.FramesAlive << " of the special";
        EXPECT_TRUE(smoke->GetComponent<ParticleSystem>()->IsPlaying());
        ++resting;
    }
    // Fails if the minute ran out before sixty resting frames were seen, when the checks above
    // would have passed for want of cases.
    EXPECT_EQ(resting, 60);
}

// The simulation holds him in his old pose until the blow's freeze is over.
TEST_F(MatchSceneTest, WhoIsStruckShutsHisEyesAtOnce) {
    auto isJustStruck = [](const sim::Character& character) {
        const sim::PrimaryAnimState reaction = character.CharacterInfo.PrimaryAnimState;
        return reaction == sim::PrimaryAnimState::FlinchStart || reaction == sim::PrimaryAnimState::KnockbackStart;
    };
    constexpr int Blows = 5, Frames = 5;  // until the pose before the blow has melted away
    // Counts for each view the frames in a row that its fighter has been in a reaction; a new
    // entry starts at 0.
    std::map<const CharacterEventHandler*, int> framesSince;
    int blows = 0;
    for (int i = 0; i < 60 * 120 && blows < Blows; ++i) {
        Step(1);
        for (const auto& [entity, view] : GameManager::Instance()->Characters) {
            const sim::Character* character = view->Character();
            int& frames = framesSince[view.Get()];
            // Any other state sets the count back, so the next blow is counted from the start.
            frames = character && isJustStruck(*character) ? frames + 1 : 0;
            // Only the fifth frame is looked at, so a blow counts once however long the reaction
            // lasts.
            if (frames != Frames) continue;
            const auto& renderer = *view->Object().GetComponentInChildren<ModelRenderer>(true);
            // The shut eyes are a joint of their own, shown by its scale; above 0.9 it is nearly
            // at full size.
            EXPECT_GT(renderer.pose[size_t(renderer.model->FindJoint("EyesShut"))].scale.x, 0.9f);
            ++blows;
        }
    }
    EXPECT_GE(blows, Blows);
}

// Runs the animator for five seconds at two paces, outside the match, and counts how often the
// feet change places.
TEST_F(MatchSceneTest, WhoRunsHalfAsFastTakesHalfAsManySteps) {
    LocalMatch::Request = {.Players = {"Thor", "Spartacus"}, .Items = false};
    FindFirst<LocalMatch>()->PlayNext();
    Step(300);
    const sim::Character& player = *GameManager::GetLocalPlayer();
    const SceneObject& view = GameManager::Instance()->Characters.at(player.EntityRef())->Object();
    const auto& graph = *player.Fields.CharacterData()->AnimatorGraph.Instance();
    const Model& model = *view.GetComponentInChildren<ModelRenderer>(true)->model;
    const auto stepsAt = [&](float pace) {
        // A copy, so that the match's own animator stays as it is and both runs start alike.
        sim::CustomAnimator runner = player.CustomAnimator;
        sim::SetFixedPoint(runner, "Horizontal", 1);
        int steps = 0;
        bool wasAhead = false;
        for (int frame = 0; frame < 60 * 5; ++frame) {
            // The graph advances equally at both paces; only Animate is told the pace, so the
            // difference has to come from there.
            graph.UpdateGraphState(runner, sim::Fixed(1) / 60);
            view.GetComponent<CustomSimAnimator>()->Animate(runner, false, pace);
            ModelPose pose = model.RestPose();
            view.GetComponentInChildren<Animator>(true)->graph.source->Sample(pose);
            const std::vector<glm::mat4> joints = model.JointPlaces(pose);
            const auto ahead = [&](const char* foot) { return joints[size_t(model.FindJoint(foot))][3].z; };
            const bool isAhead = ahead("FootL") > ahead("FootR");
            // The exchange returns the old value and stores the new one, so a step is added
            // whenever the other foot comes to the front.
            steps += std::exchange(wasAhead, isAhead) != isAhead;
        }
        return steps;
    };
    const int usual = stepsAt(1);
    // Guards the comparison below, which two runs without steps would pass.
    EXPECT_GT(usual, 20);
    // With 25 steps at full pace, half is 12 and 10 to 14 will do, as a run may begin or end in
    // mid-stride.
    EXPECT_NEAR(stepsAt(0.5f), usual / 2, 2);
}

// There is one fighter in this match, so each frame must show exactly one view: two would mean
// that the old shape lingers, none that there is a gap between the shapes.
TEST_F(MatchSceneTest, WhoTurnsIntoAnotherIsSeenAsOneOfThem) {
    LocalMatch::Request = {.Players = {"Imoogi"}, .Items = false};
    FindFirst<LocalMatch>()->PlayNext();
    Step(300);
    auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
    sim::Character& player = *frame.GetAllCharacters().begin();
    const int now = player.CharacterState.FramesAlive;
    sim::CharacterStateTransformationInfo turn;
    turn.Character.Guid = "ImoogiDragonProperties";
    // The change is open for five ticks from now, and the ten frames below reach past them.
    turn.FrameData = {now, now + 5};
    ASSERT_TRUE(sim::CheckAndExecuteTransformation(frame, turn, player));
    for (int i = 0; i < 10; ++i) {
        Step(1);
        EXPECT_EQ(FindAll<CharacterEventHandler>().size(), 1u) << "in frame " << i;
    }
}

// A clip that takes him two units forward, and a little up on the way.
TEST(MotionTest, TheWayThatTheSimulationMovesHimIsLeftOutOfHisClip) {
    Engine engine;
    Model model;
    model.joints.push_back({.name = "Whole"});
    model.clips.push_back(std::make_unique<ModelClip>());
    model.clips[0]->name = "Lunge";
    // One interval long, so its two poses are its start and its end.
    model.clips[0]->length = 1.0f / ModelClip::Rate;
    model.clips[0]->poses = {{{.position = {0, 0.7f, 0.1f}}}, {{.position = {0, 0.9f, 2.1f}}}};
    SceneObject& fighter = NewObject("Fighter");
    auto& renderer = fighter.AddComponent<ModelRenderer>();
    renderer.model = model;
    fighter.AddComponent<Animator>();
    auto& animator = fighter.AddComponent<CustomSimAnimator>();

    sim::CustomAnimatorGraph graph;
    sim::CustomAnimatorState& state = graph.layers.emplace_back().states.emplace_back();
    state.id = 1;
    sim::AnimatorData& clip = state.motions.emplace_back().animatorData;
    clip.clipName = "Lunge";
    // The simulation's forward is x and the model's is z, so these 2 units match the way from 0.1
    // to 2.1 in the poses.
    clip.frames = {{}, {.time = sim::Fixed(1) / 30, .position = {2, 0, 0}}};
    sim::BlendList end;
    // The very end of the clip at full weight, where the whole way has been covered.
    end.Add({.stateId = 1, .normalTime = 1, .weight = 1});
    for (bool isMoved : {true, false}) {
        graph.rootMotion = isMoved;
        animator.SetAnimationData(graph, end);
        engine.Step();
        // If the simulation moves him, its 2 units are taken off and 2.1 becomes 0.1; otherwise
        // the clip keeps them.
        EXPECT_NEAR(renderer.pose[0].position.z, isMoved ? 0.1f : 2.1f, 1e-4f);
        // The rise is no part of the simulation's way, so it stays in both cases.
        EXPECT_NEAR(renderer.pose[0].position.y, 0.9f, 1e-4f);
    }
}

// A network line and the bound that goes with it; the name becomes part of the test's name.
struct LineOfViews {
    const char* name;
    sim::LineQuality line;
    float jump;  // as far as no view moves in a frame. A fighter runs a tenth of a unit, and is launched at half a unit
};

class ViewsOnALine : public testing::TestWithParam<LineOfViews> {};

// A device with views in a match over the network. Far opponents hurry to where they are.
TEST_P(ViewsOnALine, DontJumpWhenTheMatchIsRolledBack) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    EngineDB::Init();
    const auto& [name, line, jump] = GetParam();
    const sim::MatchSetup setup = sim::PrepareMatch({.Players = {"Spartacus", "Thor", "Anubis", "Cupid"}});
    sim::TestRoom room(setup.Session, setup.FrameMaker(), 4);
    NewObject("Vorlan").AddComponent<VorlanManager>();  // whom the tags over their heads ask
    auto& updater = NewObject("Updater").AddComponent<EntityTemplateViewUpdaterVorlan>();
    NewObject("Input").AddComponent<RandomInput>();

    // Only the connection and the seat are used from this client, since its game is run by
    // SimRunner and drawn by the engine. The clients entered below bring their own games and have
    // no views.
    const sim::TestRoom::Client& here = room.Connect("here", line);
    SimStartParameters start;
    start.RuntimeConfig = setup.RuntimeConfig;
    start.SessionConfig = setup.Session;
    start.Mode = sim::SimGameMode::Multiplayer;
    start.LocalSeats = {here.Seat};
    start.Connection = here.Connection.get();
    SimRunner::StartGame(std::move(start));
    GameManager::Game()->SendPlayerData(0, setup.PlayerPayload(here.Seat));
    for (const char* other : {"b", "c", "d"}) {
        sim::TestRoom::Client& client = room.Enter(other, line, [](sim::SimGame& game) {
            return sim::SimSeatInput{sim::SimInputFlags::Repeatable, sim::WriteInput(Presses(game)), {}};
        });
        client.Game->SendPlayerData(0, setup.PlayerPayload(client.Seat));
    }

    std::map<int, glm::vec3> lastPlaces;
    for (int frame = 0; frame < 60 * 15; ++frame) {
        // The room goes first, so that the engine's step can use what has just arrived.
        room.Advance(1.0 / 60);
        engine.Step();
        for (const sim::Character& character : GameManager::CurrentFrame()->GetAllCharacters()) {
            const auto* view = updater.GetTemplate(character.EntityRef());
            // A fighter may be in the simulation before his view is made.
            if (!view) continue;
            const glm::vec3 place = view->Object().transform.Position();
            auto last = lastPlaces.find(character.EntityRef()._index);
            // The first sight of a fighter has nothing to be compared with and counts as no way.
            const float way = last == lastPlaces.end() ? 0 : glm::distance(place, last->second);
            const sim::CharacterStateData* state = character.CharacterState.CurrentState();
            const bool teleports = state && state->Teleport.Enabled;  // Anubis does that
            EXPECT_TRUE(way < jump || teleports) << way << " in frame " << frame;
            // Forgotten when dead, so that his return at another place isn't taken for a jump.
            if (character.CharacterInfo.GeneralInfo.IsDead) lastPlaces.erase(character.EntityRef()._index);
            else lastPlaces[character.EntityRef()._index] = place;
        }
    }
    // At least two fighters were followed up to the end, so distances really were measured.
    EXPECT_GE(lastPlaces.size(), 2u);
    // Without many rollbacks the views would have had no cause to jump, and the test would show
    // nothing.
    EXPECT_GT(GameManager::Game()->Timeline().RollbackCount(), 100);
    SimRunner::ShutdownAll(true);
}

// The longer the delay, the more a late input can change, so the far line is given the larger
// bound.
INSTANTIATE_TEST_SUITE_P(MotionTest, ViewsOnALine,
    testing::Values(LineOfViews{"near", {.Delay = 0.05, .Jitter = 0.03, .Loss = 0.05}, 0.8f},
        LineOfViews{"far", {.Delay = 0.125, .Jitter = 0.02, .Loss = 0.02}, 2.8f}),
    [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace vorlan
