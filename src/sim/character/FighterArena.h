/*
 * Builds a whole match in memory for tests of fighters: rules, one fighter, one state of each type
 * and a flat floor. The constructor collects these as assets, which a test may still change or add
 * to until Start hands them to SimAssetDB and makes the frame from them. After that the test adds
 * fighters and drives them itself: Enter and Change set the state, Advance moves one fighter by a
 * tick. Assets refer to each other by the guid they were added under, so a name must be the same
 * in both places.
 */
#pragma once

#include "sim/character/CharacterBody.h"
#include "sim/character/CharacterController.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/tuning/CharacterConfiguration.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/CustomAnimatorGraph.h"
#include "sim/tuning/EdgeGrabData.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/GameModifierConfiguration.h"
#include "sim/tuning/ItemSpec.h"
#include "sim/tuning/KnockbackConfiguration.h"
#include "sim/tuning/MapConfig.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"
#include "sim/tuning/PlayerModifierConfiguration.h"

#include <gtest/gtest.h>

// A small arena for tests of fighters: how they move. The test sets their states by hand.
namespace vorlan::sim {

constexpr double Close = 0.002;  // how near a place has to be to the one worked out by hand

// The size is measured from the middle: position (0, -1) with half size (20, 1) covers -20 to 20
// across and -2 to 0 in height.
inline SimStaticCollider ArenaBox(FixedVector2 position, FixedVector2 halfSize, int layer = SimLayer::Ground) {
    return {.Position = position, .Extents = halfSize, .Layer = layer};
}

inline SimStaticCollider ArenaPolygon(std::vector<FixedVector2> points) { return {.Points = std::move(points)}; }

struct ThreeLives : AbstractGameType {
    GameTypes GetGameType() const override { return GameTypes::Lifes; }
    void Initialize(Frame&) const override {}
    void InitCharacter(Frame&, Character& character) const override { character.CharacterInfo.GeneralInfo.Lifes = 3; }
    // Asking costs a life, so it must be asked once per death. From 3 lives the answers are yes (2
    // left), yes (1 left), then no.
    bool CanRespawn(Frame&, Character& character) const override {
        return --character.CharacterInfo.GeneralInfo.Lifes >= 1;
    }
    bool GameEnd(Frame&) const override { return false; }
};

class FighterArena : public testing::Test {
protected:
    // A sixtieth of a second cut down to a whole number of 65536ths: 65536 / 60 is 1092.27. Sums
    // by hand should use this value, or they drift from the simulation over many ticks.
    static constexpr double Tick = 1092.0 / 65536;  // seconds
    static constexpr double HalfHeight = 0.9;       // of a fighter, whose place is the middle of the body
    static constexpr double HalfWidth = 0.4;
    // This and the two sizes above repeat what the constructor gives the fighter, so change them
    // together.
    static constexpr double Gravity = 26;

    FighterArena() {
        AddRules();
        AddStates();
        PlayerData& fighter = Add<PlayerData>("Fighter");
        fighter.Transform.ShapeConfig = SimShapeConfig::Box({0.4_fp, 0.9_fp});
        fighter.Transform.EdgeGrabOffset = {0.42_fp, 0.8_fp};
        fighter.General.Weight = 100;
        fighter.Shield = {.Strength = 40, .RecoveryPerSecond = 4, .FadePerSecond = 6};
        fighter.Movement = {.GroundSpeed = 7,
            .AirSpeed = 6,
            .AirFriction = 10,
            .AirAcceleration = 18,
            .Gravity = 26,
            .JumpHeight = 3.2_fp,
            .JumpHopHeight = 1.5_fp,
            .JumpAirHeight = 2.8_fp,
            .JumpHopTillFrame = 8,
            .FallingSpeed = 14};
        fighter.AirExecutions = {{AirStateExecutionType::JumpAir, 1}, {AirStateExecutionType::DodgeAir, 1},
            {AirStateExecutionType::SpecialAirUp, 1}};
        fighter.CooldownExecutions = {{CooldownExecutionType::SpecialUp, 0.5_fp, 0}};
        // The guids that AddStates uses for the manager and the animator graph.
        fighter.StateManager = "States";
        fighter.AnimatorGraph = "Graph";
    }
    // The database is reached through static calls, so the assets of one test would otherwise
    // still be there for the next.
    void TearDown() override { SimAssetDB::Dispose(); }

    // An asset that the test fills before the start.
    template <class T>
    T& Add(std::string guid) {
        // Each asset has its own allocation, so the returned reference stays good while the list
        // grows. An asset added after Start never reaches the database.
        auto asset = std::make_unique<T>();
        asset->Guid = std::move(guid);
        T& result = *asset;
        assets.push_back(std::move(asset));
        return result;
    }

    void Start(std::vector<std::string> items = {}) {
        // The assets go first, because the game type is looked up in the database below. Systems
        // are added before the frame is made from the context, and the global state is filled in
        // before the frame starts.
        SimAssetDB::Init(std::move(assets));
        context = std::make_shared<SimFrameContext>();
        AddSystems(*context);
        RuntimeConfig& config = context->RuntimeConfig;
        config.GameData = "GameData";
        config.KnockbackConfig = "Knockback";
        config.MapConfig = "MapConfig";
        config.Map = "Map";
        config.ItemConfig = "Items";
        for (std::string& item : items) config.GameConfig.EnabledItems.emplace_back(std::move(item));
        frame = std::make_unique<Frame>(context);
        frame->Global().GameState.GameType_.Set(SimAssetDB::Find<AbstractGameType>("Lifes"));
        frame->Global().GameState.Phase = GamePhase::Gameplay;
        frame->Global().GameState.TeamsCount = 20;
        frame->Start();
    }
    // For fixtures that need systems to run. Start calls it, not the constructor, so an override
    // is reached.
    virtual void AddSystems(SimFrameContext&) {}
    // On other ground than a floor at height 0 from -20 to 20.
    void StartOn(std::vector<SimStaticCollider> ground) {
        // This must come before Start, which gives the map away with the other assets.
        map->StaticColliders = std::move(ground);
        Start();
    }

    // The place is the middle of the body, not its feet. The fighter looks to the right and begins
    // in the state None, with a full shield of 40 and 3 lives.
    Character& AddFighterAt(double x, double y, int team = 0) {
        Character& fighter = *frame->CreateCharacter();
        fighter.Fields.CharacterData_.Set(SimAssetDB::Find<CharacterData>("Fighter"));
        fighter.Fields.TeamId = team;
        fighter.CollisionInfo.faceDir = 1;
        fighter.Transform2D.Position = {Fixed::FromFloat(float(x)), Fixed::FromFloat(float(y))};
        fighter.CharacterInfo.GeneralInfo.ShieldAmount = 40;
        fighter.CharacterInfo.GeneralInfo.Lifes = 3;
        InitialiseDynamicBody(fighter);
        Enter(fighter, CharacterStateType::None);
        return fighter;
    }
    // Standing on the floor.
    Character& AddFighter(double x, int team) {
        // With its middle at 0.9 the feet are at 0, the top of the usual floor. The touch is set
        // by hand, since no tick has looked for ground yet.
        Character& fighter = AddFighterAt(x, HalfHeight, team);
        fighter.CollisionInfo.below = true;
        return fighter;
    }

    // Puts a fighter straight into a state. The old state is wiped and the manager is not told, so
    // nothing that it does on leaving or entering happens; use Change where that matters.
    static void Enter(Character& fighter, CharacterStateType type) {
        fighter.CharacterState = {};
        fighter.CharacterState.CurrentState_.Set(SimAssetDB::Find<CharacterStateData>(EnumName(type)));
        fighter.CharacterInfo.ActiveState = type;
        TakeMovement(fighter);
    }

    // The whole change of state, as the character system makes it.
    void Change(Character& fighter, CharacterStateType type) {
        const CharacterStateManager& states = *fighter.Fields.CharacterData()->StateManager;
        int32_t from = fighter.CharacterState.LastStateId, to = StateId(type);
        CharacterStateChange change{
            fighter.EntityRef(), {from, states.GetStateData(fighter, from)}, {to, states.GetStateData(fighter, to)}};
        states.OnBeforeStateChange(*frame, fighter, change);
        states.OnStateChange(*frame, fighter, change);
        // Stored after both calls, so that they still find the old id in the fighter. The movement
        // window is taken last, from the state that is current by then.
        fighter.CharacterState.LastStateId = to;
        TakeMovement(fighter);
    }

    // One tick of the fighter's movement alone.
    void Advance(Character& fighter, FixedVector2 stick = {0, 0}, bool jump = false) {
        Input input{};
        input.Directional = stick;
        input.Jump = jump;
        // The counters move before the controller runs, so it sees the values of the new tick.
        ++fighter.CharacterState.FramesAlive;
        if (fighter.CharacterInfo.StunnedInfo.StunnedFrames > 0) --fighter.CharacterInfo.StunnedInfo.StunnedFrames;
        // Needed besides the input handed to the controller, because a knockback launch reads the
        // stick from here.
        fighter.CharacterInfo.RawInput = CharacterInput::FromInput(input);
        CharacterController::Update(*frame, input, fighter);
        CharacterController::UpdateFacing(*frame, input, fighter);
    }
    void Settle(Character& fighter) {
        // Gives up after 120 ticks, about two seconds. The assertion then leaves only this
        // function, and the calling test goes on.
        for (int i = 0; i < 120 && !fighter.CollisionInfo.below; ++i) Advance(fighter);
        ASSERT_TRUE(fighter.CollisionInfo.below);
    }

    // A button that went down on the tick before.
    static SimButton Held() {
        SimButton button{};
        // Tick 1 presses the button and tick 2 finds it still down, so it is held and no longer
        // newly pressed.
        for (int tick : {1, 2}) button.Update(tick, true);
        return button;
    }

    static double X(const Character& fighter) { return fighter.Transform2D.Position.X.ToDouble(); }
    static double Y(const Character& fighter) { return fighter.Transform2D.Position.Y.ToDouble(); }

    std::shared_ptr<SimFrameContext> context;
    std::unique_ptr<Frame> frame;

private:
    // Used for the animator's layer as well as for changes of state, so both count alike: the type
    // with value 0 has id 1.
    static int32_t StateId(CharacterStateType type) { return int32_t(type) + 1; }  // of the animator

    static void TakeMovement(Character& fighter) {
        const std::vector<CharacterMovementStateInfo>& windows = fighter.CharacterState.CurrentState()->Movement;
        // Only the first window is copied. A state without windows gets a default one, which also
        // clears what the state before it left behind.
        fighter.CharacterInfo.MovementStateInfo = windows.empty() ? CharacterMovementStateInfo{} : windows.front();
    }

    // The numbers are chosen to be easy to follow by hand. With VelocityPerPower at 1, a power of
    // 30 launches at 30 units a second, and drag at that speed is 4 + 30 * 0.5 = 19 units a
    // second, for each second.
    void AddRules() {
        KnockbackConfiguration& knockback = Add<KnockbackConfiguration>("Knockback");
        knockback.CurrentDamageDivider = 9;
        knockback.AttackDamageDivider = 22;
        knockback.GlobalScaling = 1;
        knockback.GloballAdd = 16;
        knockback.WeightDivideOn = 240;
        knockback.WeightAdd = 140;
        knockback.FreezeFramesBase = 1.5f;
        knockback.FreezeFramesPerDamage = 0.3f;
        knockback.StunnedFramesPerPower = 0.4_fp;
        knockback.VelocityPerPower = 1;
        knockback.DragBase = 4;
        knockback.DragPerVelocity = 0.5_fp;
        knockback.VelocityOnBounceMultiplier = 0.8_fp;
        knockback.ShieldStunBase = 3;
        knockback.ShieldStunPerDamage = 0.6_fp;
        knockback.MaximumDIAngle = 18;

        PlayerAttributesConfiguration& attributes = Add<PlayerAttributesConfiguration>("Attributes");
        auto scale = [](std::string_view, PlayerAttributeConfiguration& curve) {
            curve = {PlayerAttributeType::ScalingScaling, 1, 1};
        };
        ForEachField(attributes.Attack, scale);
        ForEachField(attributes.Defence, scale);
        ForEachField(attributes.Agility, scale);
        // These two come after the loops, which would overwrite them.
        attributes.Attack.Damage.maxPointsValue = 1.25_fp;
        attributes.Defence.Damage.maxPointsValue = 1.2_fp;

        GameModifierConfiguration& caps = Add<GameModifierConfiguration>("Caps");
        caps.MaxSizeMultiplier = 2;
        caps.MaxSpeedMultiplier = 2.5_fp;
        caps.MaxWeightMultiplier = 2;
        Add<CharacterConfiguration>("Characters").AirDodgeConfiguration = {12, 12, 0.71_fp, 0.9_fp};
        EdgeConfiguration& edges = Add<EdgeConfiguration>("Edges");
        // In seconds: at 60 ticks each, half a second makes the 30 frames that the edge tests
        // expect.
        edges.InvulnerableTime = 0.5_fp;
        edges.InvulnerableCooldown = 4;
        GameData& gameData = Add<GameData>("GameData");
        gameData.AttributesConfiguration = "Attributes";
        gameData.ModifierConfiguration = "Caps";
        gameData.CharacterConfiguration = "Characters";
        gameData.EdgeConfiguration = "Edges";

        Add<ThreeLives>("Lifes").RespawnDelay = 2;
        Add<PointsData>("Points").Points = {{.Position = {0, 2}}};
        Add<MapConfig>("MapConfig").SpawnPoints = "Points";
        map = &Add<SimMapAsset>("Map");
        // The top of the floor is at height 0, which AddFighter counts on.
        map->StaticColliders = {ArenaBox({0, -1}, {20, 1})};
    }

    // One of each type.
    void AddStates() {
        CharacterStateManager& manager = Add<CharacterStateManager>("States");
        // The reference stays good because the graph gets no second layer.
        CustomAnimatorLayer& layer = Add<CustomAnimatorGraph>("Graph").layers.emplace_back();
        // Going through the whole enum lets Enter find a state by the name of its type, with no
        // list to keep up when types are added.
        for (const auto& [type, text] : EnumEntries<CharacterStateType>) {
            const std::string name(text);
            CharacterStateData& state = Add<CharacterStateData>(name);
            state.StateName = name;
            state.StateType = type;
            state.Charge = {true, 2, {50, 0, 0, 0}};
            manager.States.push_back(name);
            layer.states.push_back({.id = StateId(type), .name = name});

            CharacterMovementStateInfo window{};
            window.Active = true;
            switch (type) {
                case CharacterStateType::Jump:
                case CharacterStateType::JumpAir:
                case CharacterStateType::DodgeAir:
                    window.FrameData = {0, 3};  // its end is the take-off
                    break;
                case CharacterStateType::DodgeForward:
                    window.FrameData = {4, 16};
                    window.Velocity = {10, 0};
                    break;
                default:
                    // Goes on with the next type, so this state keeps an empty Movement and the
                    // window made above is thrown away.
                    continue;
            }
            state.Movement = {window};
        }
    }

    // Owns the assets until Start moves them into the database.
    std::vector<std::unique_ptr<SimAsset>> assets;
    // Not an owner: it points to the map among the assets, so that StartOn can change its ground.
    SimMapAsset* map = nullptr;
};

}  // namespace vorlan::sim
