/*
 * Tests how Format treats good and broken places, and that the limit on repeated messages holds
 * for one kind without silencing others. The second test reads what really reaches the standard
 * error stream, so it needs a log without a sink.
 */
#include "base/Log.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(Format, FillsPlacesAndSurvivesWrongOnes) {
    const struct {
        const char *format, *text;
    } cases[] = {
        {"{0} and {1}", "3.14159 and Thor"},
        {"{1}{1}", "ThorThor"},
        {"{0:0.0}|{0:0.00}|{0:0}|{0:00}", "3.1|3.14|3|03"},
        {"{1:00}", "Thor"},
        {"{2} {-1} {99999999999999999999} {} {x} {0:x}", "{2} {-1} {99999999999999999999} {} {x} {0:x}"},
        {"{ {0", "{ {0"},
        {"{{0}}", "{3.14159}"},
    };
    for (const auto& each : cases) EXPECT_EQ(Format(each.format, {"3.14159", "Thor"}), each.text);
    EXPECT_EQ(Format("{0:00}", {-7}), "-07");
}

TEST(Log, LeavesOutWhatIsSaidTooOftenAndNothingElse) {
    testing::internal::CaptureStderr();
    for (int i = 0; i < 10'000; ++i) LogError("Somebody does it again, for the {0}th time.", i);
    // Each message has 4,007 bytes: the first stays below the limit of 5,000, the second crosses
    // it and carries the note, the third is gone.
    for (int i = 0; i < 100; ++i) LogWarning("It is {0}.", std::string(4'000, 'x'));
    for (int i = 0; i < 10'000; ++i) LogFault("A step fails {0} times a second.", 1000);
    LogError("The database is away.");
    const std::string text = testing::internal::GetCapturedStderr();
    // About 20,000 bytes are expected. A new minute lets the kind being logged just then begin
    // again, which adds some 8,000 at most.
    EXPECT_LT(text.size(), 40'000u);  // a minute may end just now
    for (const char* said : {"again", "left out", "xxx", "a second", "database"})
        EXPECT_NE(text.find(said), text.npos) << said;
}

}  // namespace
}  // namespace vorlan
