/*
 * Checks point, normal and penetration for boxes, circles, an upright floor and a slope, with a
 * tolerance of 0.001 for rounding. Static colliders are prepared before use.
 */
#include "sim/kernel/SimManifold.h"

#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

constexpr SimShapeConfig Body = SimShapeConfig::Box({0.5_fp, 1}), Ball = SimShapeConfig::Circle(1);

void ExpectTouch(const SimManifold& touch, FixedVector2 point, FixedVector2 normal, double penetration) {
    EXPECT_LT(FixedVector2::Distance(touch.Point, point), 0.001_fp);
    EXPECT_LT(FixedVector2::Distance(touch.Normal, normal), 0.001_fp);
    EXPECT_NEAR(touch.Penetration.ToDouble(), penetration, 0.001);
}

TEST(SimManifoldTest, TellsTheShortestWayOut) {
    ExpectTouch(SimManifold::Of({0, 0}, Body, {0.75_fp, 1}, Body), {0.375_fp, 0.5_fp}, {-1, 0}, 0.25);
    ExpectTouch(SimManifold::Of({0, 0}, Body, {0.5_fp, -1.75_fp}, Body), {0.25_fp, -0.875_fp}, {0, 1}, 0.25);
    ExpectTouch(SimManifold::Of({0, 0}, Ball, {0, 1.5_fp}, Ball), {0, 0.75_fp}, {0, -1}, 0.5);

    SimStaticCollider floor{.Position = {0, -2}, .Extents = {8, 1}};
    floor.Prepare();
    // The body hangs over the floor's right end, so the shared part runs from 7.25 to 8 in X and
    // the point is at 7.625, not below the body's middle.
    ExpectTouch(SimManifold::Of({7.75_fp, -0.1_fp}, Body, floor), {7.625_fp, -1.05_fp}, {0, 1}, 0.1);
    SimStaticCollider ramp{.Points = {{0, 0}, {4, 0}, {4, 4}}};
    ramp.Prepare();
    const Fixed half = FixedMath::Sqrt(0.5_fp);
    // The body's corner at (2, 1.9) lies 0.1 below the slope y = x, which is 0.1 * 0.7071 = 0.0707
    // along the normal. The shortest way out of the ramp's bounding box would be 2.
    ExpectTouch(SimManifold::Of({1.5_fp, 2.9_fp}, Body, ramp), {1.975_fp, 1.925_fp}, {-half, half}, 0.0707);
}

}  // namespace
}  // namespace vorlan::sim
