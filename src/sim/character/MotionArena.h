/*
 * Builds a self-contained simulation in memory, so that movement code can run one fighter at a
 * time against colliders the test chooses. Build fills the static asset database and creates the
 * frame, so it must come before AddFighter, Enter, Change or Advance. Assets refer to one another
 * by guid strings such as "Fighter" and "States", and each state's guid is its enumerator's name.
 * Enter puts a fighter into a state without the manager's hooks, Change runs them, and Advance
 * then lets the controller move the fighter. TearDown disposes of the database before the next
 * test.
 */
#pragma once

#include "sim/character/CharacterConfiguration.h"
#include "sim/character/CharacterController.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterHelper.h"
#include "sim/character/CharacterStateData.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/character/CustomAnimatorGraph.h"
#include "sim/character/EdgeGrabData.h"
#include "sim/combat/KnockbackConfiguration.h"
#include "sim/combat/PlayerAttributesConfiguration.h"
#include "sim/frame/Frame.h"
#include "sim/frame/GameData.h"
#include "sim/kernel/SimPhysics2D.h"

#include <gtest/gtest.h>

// A small arena for tests of movement, with fighters whose state the test sets by hand.
namespace vorlan::sim {

// halfSize reaches from the centre to each side: position (0, -1) with halfSize (5, 1) gives a
// floor whose top is at y = 0.
inline SimStaticCollider ArenaBox(FixedVector2 position, FixedVector2 halfSize, int layer = SimLayer::Ground) {
    SimStaticCollider box{};
    box.Position = position;
    box.Extents = halfSize;
    box.Layer = layer;
    return box;
}

inline SimStaticCollider ArenaPolygon(std::vector<FixedVector2> points) {
    SimStaticCollider polygon{};
    polygon.Points = std::move(points);
    return polygon;
}

class MotionArena : public testing::Test {
protected:
    // About 0.016663: 65536 / 60 is 1092.27, cut down to 1092 whole steps of 1/65536.
    static constexpr double Tick = 1092.0 / 65536;  // seconds
    // Both half sizes must agree with the box given to the fighter in Build, since nothing ties
    // them together.
    static constexpr double HalfHeight = 0.9;
    static constexpr double HalfWidth = 0.4;
    // A magnitude; the fighter's Movement holds the same number with a minus sign, as down is
    // negative Y.
    static constexpr double Gravity = 26;

    // Standing positions are those of the body's centre: feet on the floor are at HalfHeight.
    void Build(std::vector<SimStaticCollider> colliders) {
        std::vector<std::unique_ptr<SimAsset>> assets;
        // Takes the asset by value, so a local passed by name is copied and later changes to it
        // don't reach the database.
        auto add = [&]<class T>(T asset, std::string guid) {
            asset.Guid = std::move(guid);
            assets.push_back(std::make_unique<T>(std::move(asset)));
        };
        SimMapAsset map{};
        map.StaticColliders = std::move(colliders);
        add(std::move(map), "Map");

        PlayerAttributesConfiguration attributes{};  // all curves at 0 leave each value as authored
        add(attributes, "Attributes");
        CharacterConfiguration characters{};
        characters.AirDodgeConfiguration = {12, 12, 0.71_fp, 0.9_fp};
        add(characters, "Characters");
        EdgeConfiguration edges{};
        edges.InvulnerableTime = 0.5_fp;
        edges.InvulnerableCooldown = 4;
        add(edges, "Edges");
        // Links are plain guids and must repeat the names passed to add, letter for letter.
        GameData gameData{};
        gameData.AttributesConfiguration = "Attributes";
        gameData.CharacterConfiguration = "Characters";
        gameData.EdgeConfiguration = "Edges";
        add(gameData, "GameData");
        KnockbackConfiguration knockback{};
        knockback.VelocityPerPower = 1;
        knockback.DragBase = 4;
        knockback.DragPerVelocity = 0.5_fp;
        knockback.VelocityOnBounceMultiplier = 0.8_fp;
        knockback.MaximumDIAngle = 18;
        add(knockback, "Knockback");

        PlayerData fighter{};
        fighter.Transform.ShapeConfig = SimShapeConfig::Box({0.4_fp, 0.9_fp});
        fighter.General.Weight = 100;
        fighter.Movement = {.GroundSpeed = 7,
            .AirSpeed = 6,
            .AirFriction = 10,
            .AirAcceleration = 18,
            .Gravity = -26,
            .JumpHeight = 3.2_fp,
            .JumpHopHeight = 1.5_fp,
            .JumpAirHeight = 2.8_fp,
            .JumpHopTillFrame = 8,
            .FallingSpeed = 14};
        fighter.AirExecutions = {{AirStateExecutionType::JumpAir, 1}, {AirStateExecutionType::DodgeAir, 1}};
        fighter.CooldownExecutions = {{CooldownExecutionType::SpecialUp, 0.5_fp, 0}};
        fighter.Transform.EdgeGrabOffset = {0.42_fp, 0.8_fp};
        fighter.StateManager = "States";
        fighter.AnimatorGraph = "Graph";
        add(fighter, "Fighter");

        CharacterStateManager manager{};
        CustomAnimatorGraph graph{};
        graph.layers.emplace_back();
        // Makes one state and one animator entry per described enumerator, so a new one is covered
        // without a change here.
        boost::mp11::mp_for_each<boost::describe::describe_enumerators<CharacterStateType>>([&](auto entry) {
            bool takesOff = entry.value == CharacterStateType::Jump || entry.value == CharacterStateType::JumpAir ||
                            entry.value == CharacterStateType::DodgeAir;
            CharacterStateData state{};
            state.StateName = entry.name;
            state.StateType = entry.value;
            state.Charge = {true, 2, {50, 0, 0, 0}};
            CharacterMovementStateInfo untilTakeOff{};
            untilTakeOff.FrameData = {0, 3};
            untilTakeOff.Active = true;
            // The other states keep an empty Movement list, and Enter then leaves their window
            // cleared.
            if (takesOff) state.Movement = {untilTakeOff};
            add(state, entry.name);
            manager.States.push_back(entry.name);
            CustomAnimatorState& played = graph.layers[0].states.emplace_back();
            played.id = StateId(entry.value);
            played.name = entry.name;
        });
        // Added after the loop, because add copies what the manager and the graph hold at that
        // moment.
        add(manager, "States");
        add(graph, "Graph");
        SimAssetDB::Init(std::move(assets));

        context = std::make_shared<SimFrameContext>();
        context->RuntimeConfig.GameData = "GameData";
        context->RuntimeConfig.KnockbackConfig = "Knockback";
        context->RuntimeConfig.Map = "Map";
        frame = std::make_unique<Frame>(context);
    }

    // Runs before the fixture's members are destroyed, so frame and context still exist when the
    // assets go.
    void TearDown() override { SimAssetDB::Dispose(); }

    // The frame owns the fighter and the caller gets a reference. Data and position are set before
    // the body is initialised from the fighter. Coordinates pass through float on their way to
    // Fixed, so compare them with a tolerance.
    Character& AddFighter(double x, double y) {
        Character& fighter = *frame->CreateCharacter();
        fighter.Fields.CharacterData_.Set(SimAssetDB::Find<CharacterData>("Fighter"));
        fighter.CollisionInfo.faceDir = 1;
        fighter.Transform2D.Position = {Fixed::FromFloat(float(x)), Fixed::FromFloat(float(y))};
        CharacterHelper::InitialiseDynamicBody(fighter);
        Enter(fighter, CharacterStateType::None);
        return fighter;
    }

    void Enter(Character& fighter, CharacterStateType type) {
        const auto* state = SimAssetDB::Find<CharacterStateData>(EnumName(type));
        // Clearing CharacterState wipes LastStateId as well, so a Change right after Enter starts
        // from the default id rather than from this state. Of the state's movement windows, the
        // first is the one copied in.
        fighter.CharacterState = {};
        fighter.CharacterState.CurrentState_.Set(state);
        fighter.CharacterInfo.MovementStateInfo = {};
        if (state->HasMovement()) fighter.CharacterInfo.MovementStateInfo = state->Movement.front();
    }

    static int32_t StateId(CharacterStateType type) { return int32_t(type) + 1; }  // of the animator

    // The whole change of state, as the character system makes it.
    void Change(Character& fighter, CharacterStateType type) {
        const CharacterStateManager& states = *fighter.Fields.CharacterData()->StateManager;
        // Both hooks run before LastStateId is moved on, so the old id has to be read here and
        // stored anew at the end.
        int32_t from = fighter.CharacterState.LastStateId, to = StateId(type);
        CharacterStateChange change{
            fighter.EntityRef(), {from, states.GetStateData(fighter, from)}, {to, states.GetStateData(fighter, to)}};
        states.OnBeforeStateChange(*frame, fighter, change);
        states.OnStateChange(*frame, fighter, change);
        fighter.CharacterState.LastStateId = to;
    }

    // One tick of the fighter alone.
    void Advance(Character& fighter, FixedVector2 stick = {0, 0}, bool jump = false) {
        Input input{};
        input.Directional = stick;
        input.Jump = jump;
        // Counted up before the update, so the controller sees the number of the frame being
        // played. Stun counts down and stops at 0.
        ++fighter.CharacterState.FramesAlive;
        if (fighter.CharacterInfo.StunnedInfo.StunnedFrames > 0) --fighter.CharacterInfo.StunnedInfo.StunnedFrames;
        fighter.CharacterInfo.RawInput = CharacterInput::FromInput(input);
        CharacterController::Update(*frame, input, fighter);
        CharacterController::UpdateFacing(*frame, input, fighter);
    }

    static double X(const Character& fighter) { return fighter.Transform2D.Position.X.ToDouble(); }
    static double Y(const Character& fighter) { return fighter.Transform2D.Position.Y.ToDouble(); }

    std::shared_ptr<SimFrameContext> context;
    std::unique_ptr<Frame> frame;
};

}  // namespace vorlan::sim
