/*
 * Feeds SmoothPath with made-up ways and checks what it shows. The first test plays 60 ticks with
 * one odd tick among them, at one or two ticks a frame, and limits both the jumps between frames
 * and the distance left afterwards. The second shows one tick twice, with the same or another
 * outcome, as a rollback would.
 */
#include "match/view/SmoothPath.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <tuple>
#include <utility>

namespace vorlan {
namespace {

struct Way {
    const char* name;
    glm::vec2 first, middle, then;  // in each tick, at first, in one in the middle, and from then on
};

class SmoothPathTest : public testing::TestWithParam<std::tuple<Way, int>> {};

TEST_P(SmoothPathTest, NobodyIsLongShownBesideHisPlaceOrJumps) {
    const auto& [way, ticksEachFrame] = GetParam();
    constexpr int Middle = 21, Patience = 18, End = 60;  // ticks
    SmoothPath path;
    glm::vec3 before(0), place(0), shown(0);
    for (int tick = 0; tick < End; ++tick) {
        before = place;
        place += glm::vec3(tick < Middle ? way.first : tick == Middle ? way.middle : way.then, 0);
        // At 2 ticks a frame only even ticks are shown. Tick 21 then falls between two calls, and
        // Follow learns of it only through the `before` of tick 22.
        if (tick % ticksEachFrame != 0) continue;
        const glm::vec3 last = shown;
        shown = path.Follow(before, place, {.factor = 1, .newTicks = ticksEachFrame}, float(ticksEachFrame) / 60);
        // GrabbedFromARun may move 0.16 + 0.35 = 0.51 a tick, so at one tick a frame its pull of
        // 0.7 must not be shown at once.
        const float usual = std::max(glm::length(way.first), glm::length(way.then)) + 0.35f;
        if (tick > 0) EXPECT_LT(glm::distance(shown, last), usual * float(ticksEachFrame)) << "in tick " << tick;
        // 18 ticks are 0.3 seconds, in which SmoothPath melts a difference down to about 2%.
        if (tick > Middle + Patience) EXPECT_LT(glm::distance(shown, place), 0.15f) << "in tick " << tick;
    }
}

INSTANTIATE_TEST_SUITE_P(SmoothPathTest, SmoothPathTest,
    testing::Combine(testing::Values(Way{"GrabbedFromARun", {-0.16f, 0}, {-0.7f, 0}, {0, 0}},
                         Way{"GrabbedFromBehind", {0.16f, 0}, {-0.7f, 0}, {0, 0}},
                         Way{"CaughtByALedge", {0.1f, -0.3f}, {-0.4f, -1.4f}, {0, 0}},
                         Way{"RisesFromAFastFall", {0, -0.36f}, {0, 0.29f}, {0, 0.29f}},
                         Way{"IsLaunched", {0, 0}, {0.7f, 0}, {0.7f, 0}}),
        testing::Values(1, 2)),
    [](const auto& info) { return std::get<0>(info.param).name + std::to_string(std::get<1>(info.param)); });

// Fast displays show a tick more than once, and others' presses may come in between and change it.
TEST(SmoothPath, ALeapStaysSmoothWhenItsTickIsPlayedAgain) {
    constexpr float FrameSeconds = 1 / 120.0f;
    const glm::vec3 here(0), ledge(0.4f, 1.5f, 0);
    for (const auto& [foreseen, real] : {std::pair(ledge, ledge), {ledge, here}, {here, ledge}}) {
        SmoothPath path;
        // Gives the path a newest place; without one, no way counts as a leap.
        path.Follow(here, here, {.factor = 0.8f, .newTicks = 1}, FrameSeconds);
        const glm::vec3 first = path.Follow(here, foreseen, {.factor = 0.3f, .newTicks = 1}, FrameSeconds);
        // newTicks stays 0, since the same tick comes again. With the ledge foreseen and
        // confirmed, all three results are `here`: the way of about 1.55 is held back as a leap,
        // and in the last call the difference makes up for it.
        const glm::vec3 second = path.Follow(here, real, {.factor = 0.8f, .wasRolledBack = true}, FrameSeconds);
        const glm::vec3 third = path.Follow(real, real, {.factor = 0.3f, .newTicks = 1}, FrameSeconds);
        EXPECT_LT(glm::distance(first, second), 0.3f);
        EXPECT_LT(glm::distance(second, third), 0.3f);
    }
}

}  // namespace
}  // namespace vorlan
