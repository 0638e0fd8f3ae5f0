/*
 * Tests which contacts are signalled and in what order, then how culling by a prediction area
 * affects predicted ticks. Listener writes each signal it hears as a line into the global
 * `contacts`, which the tests compare with an exact list. PhysicsSystemTest supplies a map with a
 * single knockout floor and places box-shaped triggers above it. CullingTest builds on that with a
 * SimTimeline, where predicted ticks may leave distant entities at rest but verified ticks may
 * not.
 */
#include "sim/frame/PhysicsSystem.h"

#include "sim/frame/Frame.h"
#include "sim/kernel/SimManifold.h"
#include "sim/kernel/SimTimeline.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

using testing::ElementsAre;

// Shared by all tests of the file, so the fixture's constructor empties it; a test that checks
// several ticks clears it in between.
std::vector<std::string> contacts;

// The index is counted per type, so Attack0 and Character0 can stand in one frame.
std::string NameOf(const Entity& entity) {
    return std::string(EnumName(entity.Type())) + std::to_string(entity._ref._index);
}

struct Listener : SimSystemBase {
    void OnTriggerDynamic(Frame&, SimDynamicCollisionInfo info) {
        contacts.push_back(NameOf(*info.Source) + " touches " + NameOf(*info.Other));
    }
    void OnTriggerDynamicAttackCharacter(Frame& frame, Attack& attack, Character& character, SimDynamicCollisionInfo) {
        contacts.push_back(NameOf(attack) + " hits " + NameOf(character));
        // An invulnerable attack survives its hit and can hit again on the next tick; others end
        // here, in the middle of the physics system's loop.
        if (attack.Fields.Invulnerable) return;
        frame.DestroyAttack(&attack);
    }
    void OnTriggerStaticCharacter(Frame&, Character& character, SimStaticCollisionInfo info) {
        contacts.push_back(NameOf(character) + " leaves through layer " + std::to_string(info.StaticData->Layer));
    }
};

// Whoever is invulnerable touches nobody, and nobody's head ends a match.
struct Ghosts : SimSystemBase, EntityManifoldFilter {
    // Looks for the attack in Source only, which is where it stands in the contacts that these
    // tests expect.
    bool Accepts(const Frame&, const SimDynamicCollisionInfo& info) const override {
        const auto* attack = info.Source->Type() == EntityTypes::Attack ? static_cast<Attack*>(info.Source) : nullptr;
        return !attack || !attack->Fields.Invulnerable;
    }
    bool AcceptsArena(const Frame&, const SimStaticCollisionInfo& info) const override {
        // Depth decides: a character half a unit into the floor is refused, one that is two units
        // deep is accepted.
        return info.Manifold().Penetration > 1;
    }
};

struct PhysicsSystemTest : testing::Test {
    static std::shared_ptr<SimFrameContext> Context() {
        auto map = std::make_unique<SimMapAsset>();
        map->Guid = "arena";
        // Extents reach out to both sides of the position, so the floor's top lies at -19.
        map->StaticColliders.push_back({.Position = {0, -20}, .Extents = {50, 1}, .Layer = SimLayer::Knockout});
        std::vector<std::unique_ptr<SimAsset>> assets;
        assets.push_back(std::move(map));
        // The map has to be registered before a frame is made from the context, which names it
        // only by its GUID.
        SimAssetDB::Init(std::move(assets));

        auto context = std::make_shared<SimFrameContext>();
        context->RuntimeConfig.Map = "arena";
        context->AddSystem<PhysicsSystem>();
        context->AddSystem<Listener>();
        return context;
    }
    PhysicsSystemTest() { contacts.clear(); }
    ~PhysicsSystemTest() override { SimAssetDB::Dispose(); }

    template <class T>
    T& Place(T* entity, FixedVector2 position) {
        entity->Transform2D.Position = position;
        entity->DynamicBody.Initialise(SimShapeConfig::Box({1, 1}), 1);
        entity->DynamicBody.IsTrigger = true;
        return *entity;
    }

    Frame frame{Context()};
};

// At 3600 units a second the attack covers its 60 units in a sixtieth of a second, so one tick
// brings it to the characters. It hits Character1 and is destroyed, which drops its pair with
// Character0, while the contact between the two characters is still signalled.
TEST_F(PhysicsSystemTest, AnAttackThatEndsWithItsFirstHitTouchesNobodyElse) {
    Place(frame.CreateCharacter(), {0, 0});
    Place(frame.CreateCharacter(), {1, 0});
    Attack& attack = Place(frame.CreateAttack(), {-60, 0});
    attack.DynamicBody.Velocity = {3600, 0};
    frame.Simulate({}, true);
    EXPECT_THAT(contacts,
        ElementsAre("Attack0 touches Character1", "Attack0 hits Character1", "Character1 touches Character0"));
}

// The character's box reaches down to -20, one unit into the floor, and overlaps the attack beside
// it. The attack is invulnerable and so lasts into the second tick, which shows that a lasting
// contact is signalled again and in the same order.
TEST_F(PhysicsSystemTest, AHitComesBeforeTheKnockOutOfTheSameTick) {
    Place(frame.CreateCharacter(), {0, -19});
    Place(frame.CreateAttack(), {1, -19}).Fields.Invulnerable = true;
    for (int i = 0; i < 2; ++i) {
        contacts.clear();
        frame.Simulate({}, true);
        EXPECT_THAT(contacts,
            ElementsAre("Attack0 touches Character0", "Attack0 hits Character0", "Character0 leaves through layer 9"));
    }
}

TEST_F(PhysicsSystemTest, NobodyHearsOfWhatAFilterRefuses) {
    std::shared_ptr<SimFrameContext> context = Context();
    context->AddSystem<Ghosts>();
    Frame filtered(context);
    Place(filtered.CreateCharacter(), {0, -18.5_fp});  // half a unit deep
    Place(filtered.CreateAttack(), {1, -18.5_fp}).Fields.Invulnerable = true;
    filtered.Simulate({}, true);
    EXPECT_THAT(contacts, ElementsAre());
    (*filtered.GetAllCharacters().begin()).Transform2D.Position.Y = -20;
    // At -20 the box reaches down to -21, two units below the floor's top, so the arena contact
    // passes; the attack's contact is still refused.
    filtered.Simulate({}, true);
    EXPECT_THAT(contacts, ElementsAre("Character0 leaves through layer 9"));
}

// The area reaches from x = 0 to x = 10, so character 0 is just inside it, while character 1 at 30
// and the attack at 26 are outside.
struct CullingTest : PhysicsSystemTest {
    std::shared_ptr<SimPredictionArea> area = std::make_shared<SimPredictionArea>(SimPredictionArea{{5, 0, 0}, 5});

    // Two fighters, one of them far away where an arrow is about to meet him.
    SimTimeline Match(std::shared_ptr<const SimPredictionArea> seen) {
        std::shared_ptr<SimFrameContext> context = Context();
        context->PredictionArea = std::move(seen);
        SimTimeline match([context] { return std::make_unique<Frame>(context); }, [](SimFrameBase&) {});
        auto& start = static_cast<Frame&>(match.Verified());
        for (const int x : {0, 30}) Place(start.CreateCharacter(), {x, 0}).DynamicBody.Velocity = {0, 60};
        // With one unit per tick for both, character 1 rises to the attack's height in three ticks
        // as the attack closes the gap of four, so the boxes meet at about that time.
        Place(start.CreateAttack(), {26, 3}).DynamicBody.Velocity = {60, 0};
        return match;
    }
};

TEST_F(CullingTest, WhatNobodySeesRestsInPredictedTicksUnlessItMayNot) {
    SimTimeline match = Match(area);
    // Reads the slot directly, so that it also finds characters which a culled walk leaves out.
    const auto height = [&](const SimFrameBase& tick, int slot) {
        return static_cast<const Frame&>(tick).AllEntities().Characters[size_t(slot)].Transform2D.Position.Y;
    };
    match.Predict({});
    auto& predicted = static_cast<Frame&>(match.Predicted());
    EXPECT_GT(height(predicted, 0), 0);  // on the circle's very edge
    EXPECT_EQ(height(predicted, 1), 0);
    EXPECT_EQ(predicted.GetAllEntities().size(), 3u);
    // Passing true leaves out what is culled: of the three entities only character 0 remains.
    EXPECT_EQ(predicted.GetAllEntities(true).size(), 1u);
    EXPECT_EQ(predicted.GetAllTemplates(true).size(), 1u);
    match.Verify({});
    const Fixed risen = height(match.Verified(), 1);
    EXPECT_GT(risen, 0);

    Character& far = static_cast<Frame&>(match.Verified()).AllEntities().Characters[1];
    // Set on the verified frame, the flag reaches the next predicted tick, where character 1 now
    // rises although it is still out of sight.
    far._flags = far._flags | EntityFlags::NotCullable;
    match.Predict({});
    EXPECT_GT(height(match.Predicted(), 1), risen);
}

// Plays the same match with and without culling. The verified checksums must agree on every tick,
// since culling may alter predictions only. Once the attack is gone from the verified frame, the
// culled match must have dropped it from its prediction too.
TEST_F(CullingTest, WhoIsHitOutOfSightIsHitOnTheScreenOnceThatIsCertain) {
    SimTimeline seen = Match(area), whole = Match(nullptr);
    bool isHit = false;
    for (int tick = 0; tick < 20; ++tick) {
        for (SimTimeline* match : {&seen, &whole}) {
            while (match->PredictedTicks() < 4) match->Predict({});
            match->Verify({});
        }
        ASSERT_EQ(seen.Verified().CalculateChecksum(), whole.Verified().CalculateChecksum()) << tick;
        const auto arrows = [](SimFrameBase& frame) { return static_cast<Frame&>(frame).GetAllAttacks(); };
        // While the attack is still there in the verified frame, there is nothing to compare yet.
        if (arrows(seen.Verified()).begin() != std::default_sentinel) continue;
        isHit = true;
        EXPECT_TRUE(arrows(seen.Predicted()).begin() == std::default_sentinel) << tick;
    }
    // Without this the test would also pass if the attack never hit.
    EXPECT_TRUE(isHit);
    EXPECT_EQ(whole.RollbackCount(), 0);
}

// With every velocity at zero, an entity left at rest ends up just where the verified tick puts
// it, so the prediction needs no correction.
TEST_F(CullingTest, PredictionsStandWhereNothingMovesOutOfSight) {
    SimTimeline match = Match(area);
    auto& start = static_cast<Frame&>(match.Verified());
    for (Entity* entity : start.GetAllEntities()) entity->DynamicBody.Velocity = {};
    for (int tick = 0; tick < 5; ++tick) {
        match.Predict({});
        match.Verify({});
    }
    EXPECT_EQ(match.RollbackCount(), 0);
}

}  // namespace
}  // namespace vorlan::sim
