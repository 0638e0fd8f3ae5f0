/*
 * Checks how the debug switches read and write their stored texts. Only "true" in whatever case
 * turns one on, so "1" and "yes" leave it off, while Set writes "True". Turning on one switch
 * leaves the other off.
 */
#include "app/DebugConfiguration.h"

#include "engine/objects/Engine.h"
#include "engine/platform/Preferences.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(DebugConfigurationTest, SwitchesAreKeptAsTextsThatOthersMayHaveWritten) {
    Engine engine;
    EXPECT_FALSE(DebugConfiguration::DebugAttackBoxes.Get());
    for (auto [text, isOn] : {std::pair("tRUE", true), {"1", false}, {"True", true}, {"yes", false}}) {
        Preferences::Current().SetString("DebugAttackBoxes", text);
        EXPECT_EQ(DebugConfiguration::DebugAttackBoxes.Get(), isOn) << text;
    }
    DebugConfiguration::DebugAttackBoxes.Set(true);
    EXPECT_EQ(Preferences::Current().GetString("DebugAttackBoxes"), "True");
    EXPECT_FALSE(DebugConfiguration::AnimationDataWindow.Get());
}

}  // namespace
}  // namespace vorlan
