/*
 * Checks rays against a box, a slope and a circle, then whole steps with solid bodies and
 * triggers. The step tests collect bodies and transforms with `Add`, set `colliders`, and read
 * positions or contacts after `Run`. Several cases sit exactly on a border, where rays count as
 * hits and overlaps don't, so changing a comparison between strict and inclusive shows up here.
 */
#include "sim/kernel/SimPhysics2D.h"

#include <gtest/gtest.h>

#include <memory>

namespace vorlan::sim::SimPhysics2D {
namespace {

SimStaticCollider Box(FixedVector2 position, FixedVector2 extents, int layer = SimLayer::Ground) {
    SimStaticCollider collider{};
    collider.Position = position;
    collider.Extents = extents;
    collider.Layer = layer;
    collider.Prepare();
    return collider;
}

// A ramp that rises from (0, 0) to (4, 2).
SimStaticCollider Ramp() {
    SimStaticCollider collider{};
    collider.Points = {{0, 0}, {4, 0}, {4, 2}};
    collider.Prepare();
    return collider;
}

TEST(RayCast, HitsABoxOnceWhereItEnters) {
    SimStaticCollider floor = Box({0, -1}, {5, 1});
    struct Case {
        const char* name;
        Ray ray;
        bool isHit;
        Fixed distance;
        FixedVector2 normal;
    };
    for (const Case& c : {
             Case{"from above", {{1, 3}, {0, -1}, 4}, true, 3, {0, 1}},
             {"the very end counts", {{1, 3}, {0, -1}, 3}, true, 3, {0, 1}},
             {"too short", {{1, 3}, {0, -1}, 2.9_fp}, false, 0, {}},
             {"from the side", {{7, -1}, {-1, 0}, 9}, true, 2, {1, 0}},
             {"from inside", {{0, -1}, {0, -1}, 9}, true, 0, {0, 1}},
             {"standing on it, looking away", {{0, 0}, {0, 1}, 9}, true, 0, {0, -1}},
             {"past it", {{6, 3}, {0, -1}, 9}, false, 0, {}},
         }) {
        // Has to start from zero for each case: a miss leaves it as it is, and the misses expect
        // distance 0 and no normal.
        RayHit hit{};
        EXPECT_EQ(RayCast(c.ray, floor, hit), c.isHit) << c.name;
        EXPECT_EQ(hit.Distance, c.distance) << c.name;
        EXPECT_EQ(hit.Normal, c.normal) << c.name;
    }
}

TEST(RayCast, MeetsASlopeWhereItStands) {
    RayHit hit{};
    ASSERT_TRUE(RayCast({{1, 5}, {0, -1}, 10}, Ramp(), hit));
    // The slope rises 2 over 4, so at X = 1 it is at 0.5. Its normal is (-1, 2) divided by the
    // root of 5, about (-0.447, 0.894).
    EXPECT_EQ(hit.Point, (FixedVector2{1, 0.5_fp}));
    EXPECT_GT(hit.Normal.Y, 0.89_fp);
    EXPECT_LT(hit.Normal.X, Fixed(0));
    EXPECT_FALSE(RayCast({{-1, 1}, {0, -1}, 10}, Ramp(), hit));
}

TEST(RayCast, MeetsACircle) {
    SimTransform2D transform{{3, 0}, 0};
    SimDynamicBody body{};
    body.Initialise(SimShapeConfig::Circle(1), 1);
    RayHit hit{};
    ASSERT_TRUE(RayCast({{0, 0}, {1, 0}, 5}, transform, body, hit));
    EXPECT_EQ(hit.Distance, Fixed(2));
    EXPECT_FALSE(RayCast({{0, 0}, {1, 0}, 1}, transform, body, hit));
    // The ray passes the centre at a distance of 2, outside the radius of 1.
    EXPECT_FALSE(RayCast({{0, 2}, {1, 0}, 5}, transform, body, hit));
}

class StepTest : public testing::Test {
protected:
    void Add(FixedVector2 position, FixedVector2 velocity, bool isTrigger) {
        SimDynamicBody body{};
        body.Initialise(SimShapeConfig::Box({0.5_fp, 0.5_fp}), 1);
        body.Velocity = velocity;
        body.IsTrigger = isTrigger;
        bodies.push_back(body);
        transforms.push_back({position, 0});
    }
    void Run(int ticks) {
        std::vector<BodyEntry> entries;
        // The entries point into the two vectors, which `Add` may reallocate, so they are made
        // anew for each run.
        for (size_t i = 0; i < bodies.size(); ++i) entries.push_back({&transforms[i], &bodies[i]});
        for (int i = 0; i < ticks; ++i) Step(entries, colliders, Fixed::FromRaw(1092), *contacts);
    }

    std::vector<SimDynamicBody> bodies;
    std::vector<SimTransform2D> transforms;
    std::vector<SimStaticCollider> colliders;
    std::unique_ptr<Contacts> contacts = std::make_unique<Contacts>();
};

TEST_F(StepTest, SolidBodiesLandAndTriggersFallThrough) {
    colliders = {Box({0, -1}, {5, 1}), Box({0, 3}, {2, 0.1_fp}, SimLayer::Platform), Ramp()};
    Add({0, 6}, {0, -6}, false);  // lands on the platform
    Add({4, 6}, {0, -6}, false);  // lands on the ramp's top corner
    Add({-4, 6}, {0, -6}, true);
    Add({0, 1}, {0, 6}, false);  // rises through the platform
    Run(120);
    // The platform's top is at 3 + 0.1, and the body's half size comes on top. The second body
    // rests on the ramp's corner at Y = 2, hence 2.5. The fourth moves upward, so the platform
    // isn't solid for it, and nothing in `Step` slows it down.
    EXPECT_EQ(transforms[0].Position.Y, 3.1_fp + 0.5_fp);
    EXPECT_EQ(transforms[1].Position.Y, 2.5_fp);
    EXPECT_LT(transforms[2].Position.Y, Fixed(-5));
    EXPECT_GT(transforms[3].Position.Y, Fixed(12));
}

TEST_F(StepTest, ListsPairsInTheOrderOfTheBodies) {
    colliders = {Box({0, -1}, {5, 1})};
    Add({0, 0.4_fp}, {}, true);
    Add({1, 1}, {}, true);            // only touches the border of the first
    Add({0.5_fp, 0.5_fp}, {}, true);  // overlaps both
    Run(1);
    // The first two share only the border at X = 0.5, which leaves the pairs (0, 2) and (1, 2).
    ASSERT_EQ(contacts->DynamicCount, 2);
    EXPECT_EQ(contacts->Dynamic()[0].First, 0);
    EXPECT_EQ(contacts->Dynamic()[0].Second, 2);
    EXPECT_EQ(contacts->Dynamic()[1].First, 1);
    // The floor's top is at 0. The first body reaches down to -0.1, while the third ends exactly
    // at 0 and so doesn't overlap it.
    ASSERT_EQ(contacts->StaticCount, 1);
    EXPECT_EQ(contacts->Static()[0].First, 0);

    bodies[2].Enabled = false;
    Run(1);
    // Both pairs included the third body, so none is left without it.
    EXPECT_EQ(contacts->DynamicCount, 0);
}

}  // namespace
}  // namespace vorlan::sim::SimPhysics2D
