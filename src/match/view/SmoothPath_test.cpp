#include "match/view/SmoothPath.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace vorlan {
namespace {

struct Way {
    const char* name;
    glm::vec2 first, middle, then;  // in each tick, at first, in one in the middle, and from then on
};

class SmoothPathTest : public testing::TestWithParam<Way> {};

TEST_P(SmoothPathTest, NobodyIsLongShownBesideHisPlaceOrJumps) {
    const Way& way = GetParam();
    constexpr int Middle = 20, Patience = 18, End = 60;  // ticks
    SmoothPath path;
    glm::vec3 place(0), shown(0);
    for (int tick = 0; tick < End; ++tick) {
        const glm::vec2 step = tick < Middle ? way.first : tick == Middle ? way.middle : way.then;
        const glm::vec3 before = place;
        place += glm::vec3(step, 0);
        const glm::vec3 last = shown;
        shown = path.Follow(before, place, {.factor = 1, .newTicks = 1}, 1 / 60.0f);
        if (tick > 0)
            EXPECT_LT(glm::distance(shown, last), std::max(glm::length(way.then), 0.4f) + 0.2f) << "in tick " << tick;
        if (tick > Middle + Patience) EXPECT_LT(glm::distance(shown, place), 0.15f) << "in tick " << tick;
    }
}

INSTANTIATE_TEST_SUITE_P(SmoothPathTest, SmoothPathTest,
    testing::Values(Way{"GrabbedFromARun", {-0.16f, 0}, {-0.7f, 0}, {0, 0}},
        Way{"GrabbedFromBehind", {0.16f, 0}, {-0.7f, 0}, {0, 0}},
        Way{"CaughtByALedge", {0.1f, -0.3f}, {-0.4f, -1.4f}, {0, 0}},
        Way{"RisesFromAFastFall", {0, -0.36f}, {0, 0.29f}, {0, 0.29f}},
        Way{"IsLaunched", {0, 0}, {0.7f, 0.7f}, {0.7f, 0.7f}}),
    [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace vorlan
