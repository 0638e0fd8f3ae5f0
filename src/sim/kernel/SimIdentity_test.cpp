/*
 * Checks that the game's own source hash is as long as a sample value and differs from it.
 */
#include "sim/kernel/SimIdentity.h"

#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

TEST(SimIdentity, KnowsItsSources) {
    const std::string ofNothing = "e3b0c44298fc";
    EXPECT_EQ(SimIdentity::Own().Sources.size(), ofNothing.size());
    EXPECT_NE(SimIdentity::Own().Sources, ofNothing);
}

}  // namespace
}  // namespace vorlan::sim
